#pragma once

#include "platform/animation/AnimatorController.h"
#include "platform/animation/LookAt.h"
#include "platform/scene/Component.h"

#include <memory>
#include <optional>
#include <span>
#include <string_view>
#include <vector>

namespace brigade
{

/// Where a layer of an animator is.
struct AnimatorStateInfo
{
    AnimatorId id;
    float normalizedTime = 0; ///< 1 after one pass, and counting on
    float length = 0;         ///< of one pass at speed 1, in seconds
    float speed = 1;          ///< the state's own

    bool IsName(std::string_view name) const { return id == name; }
};

/// Moves a model by the state machines of a controller. Parameters, states and layers that the controller lacks are
/// ignored. When its object is deactivated it forgets its states and parameters, so a pooled model starts like a new
/// one.
class Animator : public Component
{
public:
    static constexpr int AnyLayer = -1;

    float speed = 1; ///< 0 holds it still; nothing plays backwards

    static constexpr int StringToHash(std::string_view name) { return AnimatorId(name).hash; }

    /// May be null.
    const std::shared_ptr<AnimatorController>& Controller() const { return mController; }

    /// Starts over with another controller.
    void SetController(std::shared_ptr<AnimatorController> controller);

    std::span<const AnimatorParameter> Parameters() const;

    void SetBool(AnimatorId name, bool value) { Set(name, value); }
    void SetInteger(AnimatorId name, int value) { Set(name, value); }
    void SetFloat(AnimatorId name, float value) { Set(name, value); }
    /// Several in one frame, as in a catch-up, act in their order.
    void SetTrigger(AnimatorId name);
    void ResetTrigger(AnimatorId name) { Set(name, 0); }

    /// Also tells whether a trigger is set.
    bool GetBool(AnimatorId name) const { return Get(name) != 0; }
    int GetInteger(AnimatorId name) const;
    float GetFloat(AnimatorId name) const { return static_cast<float>(Get(name)); }

    /// Jumps to a state. Without a time it starts at the beginning, or runs on when it is the current state already.
    /// False when there is no such state.
    bool Play(AnimatorId state, int layer = AnyLayer, std::optional<float> normalizedTime = std::nullopt);

    /// Plays so many seconds at once, for a model that is shown late.
    void RunAhead(float seconds);

    AnimatorStateInfo GetCurrentAnimatorStateInfo(int layer) const;

    float GetLayerWeight(int layer) const;
    void SetLayerWeight(int layer, float weight);

    /// For an AnimatorIKHandler to call; they count for this frame.
    void SetLookAtWeight(float weight, float bodyWeight, float headWeight, float eyesWeight, float clampWeight);
    void SetLookAtPosition(Vector3 position) { mLookAt.position = position; }

protected:
    void Describe(Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override;
    void Update() override;

private:
    struct Machine;

    /// Made at its first use, which may come before this component wakes. Null without a controller.
    Machine* GetMachine() const;

    double Get(AnimatorId name) const;
    void Set(AnimatorId name, double value);

    std::shared_ptr<AnimatorController> mController;
    mutable std::shared_ptr<Machine> mMachine; ///< shared with a running update, whose listeners may replace it
    LookAt mLookAt;
};

} // namespace brigade
