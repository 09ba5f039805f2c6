#pragma once

#include "devtools/console/ScrollableDebuggerWindow.h"

#include <string>

namespace brigade
{

class DebuggerComponent;

/// A command line for the game server's game-master commands, with a list of templates.
class SkarnelWindowGM : public ScrollableDebuggerWindow
{
public:
    /// The first argument is the console; throws std::invalid_argument when it is not.
    void Initialize(std::span<Component* const> args) override;

protected:
    void OnDrawScrollableWindow() override;

private:
    void DrawTemplates();

    const DebuggerComponent* m_DebuggerHost = nullptr;
    std::string m_GM;
    size_t mSelect = 0;
};

} // namespace brigade
