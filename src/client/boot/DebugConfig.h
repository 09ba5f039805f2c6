#pragma once

namespace brigade
{

class SceneObject;

/// The debug switches.
class DebugConfig
{
public:
#ifdef NDEBUG
    static constexpr bool IsDevelopmentBuild = false;
#else
    static constexpr bool IsDevelopmentBuild = true;
#endif

    /// The local configuration's "gm" is "true": the debug console and the test harness are on.
    static inline bool SHOW_GM = false;

    /// Reads the switch, and with it adds the console to the boot object.
    static void Init(SceneObject& parent);

    /// Switches every logger between all lines and errors only.
    static void SetDebug(bool debug);
};

} // namespace brigade
