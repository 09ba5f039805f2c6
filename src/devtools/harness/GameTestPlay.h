#pragma once

#include "devtools/harness/HarnessPanel.h"

#include <string>

namespace brigade
{

/// The harness's panel in a battle: pause and exit. Neither touches a battle that a server drives.
class GameTestPlay : public HarnessPanel
{
public:
    static GameTestPlay& CreateInstance(Transform& container);

    static bool IsPause();
    void OnPauseClick();
    static void OnExitClick();

protected:
    void Start() override;

private:
    void SetButton(std::string label);
};

} // namespace brigade
