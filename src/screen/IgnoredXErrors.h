#pragma once

namespace brigade
{

/// While it lives, an error of the X server fails the call that made it. Xlib itself would print it raw and end the
/// program, as happens without an OpenGL driver. It does nothing where there is no Xlib.
class IgnoredXErrors
{
public:
    IgnoredXErrors();
    ~IgnoredXErrors();

    IgnoredXErrors(const IgnoredXErrors&) = delete;
    IgnoredXErrors& operator=(const IgnoredXErrors&) = delete;

private:
    using Handler = int (*)(void* display, void* event);
    using SetHandler = Handler (*)(Handler handler);

    SetHandler mSetHandler = nullptr;
    Handler mPrevious = nullptr;
};

} // namespace brigade
