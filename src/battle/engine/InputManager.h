#pragma once

#include "core/Singleton.h"
#include "data/SingleCommand.h"
#include "fixedpoint/EngineVectors.h"

namespace brigade
{

/// Turns the local player's stick and buttons into commands, which it stores or sends as the lockstep mode says. Input
/// is dropped while the engine takes none.
class InputManager : public Singleton<InputManager>
{
public:
    bool EnablePlayerInput = false; ///< kept for the scripts
    float NormalizedMagnitude = 0;  ///< kept for the scripts

    /// The stick moved; its two axes are x and y.
    void SendMove(Vector3 axes);

    /// The interaction button.
    void OnButtonADown();

    /// The skill button.
    void OnButtonBDown();

    /// A quick chat; it only ever goes to the server.
    void SendBattleTips(int id);

    /// Points a station out.
    void SendBattlePing(int playerGuid, int stationGuid, int pingType);

    /// A debug command; taken at any time.
    void OnGmTool(GMCommandType commandType);

    /// A command without arguments.
    static SingleCommand MadeFrameData(OperateCommandType commandType, int subCommandType = 0);

    /// The last stick value as it came.
    Vector3 RealAxis() const { return mRealAxis; }

    /// Forgets the last stick value.
    void Clear() override;

private:
    Vector3 mRealAxis;
    Vector3 mPreviousAxes; ///< the last direction that was forwarded
};

} // namespace brigade
