#include "screen/IgnoredXErrors.h"

#include <dlfcn.h>

namespace brigade
{

IgnoredXErrors::IgnoredXErrors()
{
    // SDL loads Xlib when it finds an X server, so the program does not link it.
    if (void* const library = dlopen("libX11.so.6", RTLD_LAZY | RTLD_NOLOAD))
    {
        mSetHandler = reinterpret_cast<SetHandler>(dlsym(library, "XSetErrorHandler"));
        dlclose(library);
    }
    if (mSetHandler)
        mPrevious = mSetHandler([](void*, void*) { return 0; });
}

IgnoredXErrors::~IgnoredXErrors()
{
    if (mSetHandler)
        mSetHandler(mPrevious);
}

} // namespace brigade
