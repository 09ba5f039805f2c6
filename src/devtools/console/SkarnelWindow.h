#pragma once

#include "devtools/console/DebugConfigType.h"
#include "devtools/console/ScrollableDebuggerWindow.h"

#include <array>

namespace brigade
{

/// The debug switches, and the game server's time.
class SkarnelWindow : public ScrollableDebuggerWindow
{
public:
    /// Applies all switches.
    static void SetState();

    void Initialize(std::span<Component* const> args) override;

    /// Stores and applies the switches that have changed.
    void OnUpdate(float elapseSeconds, float realElapseSeconds) override;

protected:
    void OnDrawScrollableWindow() override;

private:
    static inline std::array<bool, DebugConfigType::Max> m_curConfigType{};  ///< as the toggles stand
    static inline std::array<bool, DebugConfigType::Max> m_lastConfigType{}; ///< as stored
};

} // namespace brigade
