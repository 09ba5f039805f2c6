#pragma once

#include "core/Singleton.h"

namespace brigade
{

/// The server's switch "ifix", which asks for compiled methods to be replaced by a downloaded patch. A native build
/// cannot do that, so it only says so in the log.
class HotPatchManager : public Singleton<HotPatchManager>
{
public:
    void Init();

    /// Not implemented: throws std::logic_error.
    void Clear() override;
};

} // namespace brigade
