#pragma once

#include "battle/types/Team.h"
#include "fixedpoint/FP.h"
#include "platform/scene/Component.h"
#include "platform/scene/Handle.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace brigade
{

class Animator;
class Sprite;
class SpriteRenderer;

/// The three reels of a slot machine. Its owner passes the time, in milliseconds.
class SlotMachineControl final : public Component
{
public:
    std::string aimationName = "SlotMachineOpen"; ///< the trigger that opens the machine
    int changeTime = 2000;                        ///< when the reels show their result
    Handle<Animator> animator;
    Handle<Animator> animatorLamp;
    Handle<SpriteRenderer> renderA, renderB, renderC;

    /// The callback comes 700 ms before the duration is over.
    void Init(FP duration, std::function<void(Team)> callback);
    bool IsPlaying() const { return enableUpdate; }
    /// Ignored while it plays.
    void Play(std::vector<std::shared_ptr<Sprite>> results, Team player);
    void OnUpdate(FP time);

protected:
    void Describe(Fields& fields) override;

private:
    bool enableUpdate = false;
    FP waitTime;
    FP targetTime;
    FP durationTime;
    std::vector<std::shared_ptr<Sprite>> sprites;
    std::function<void(Team)> finishCallback;
    Team team = Team::NoTeam;
};

} // namespace brigade
