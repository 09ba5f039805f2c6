#pragma once

#include "view/stations/MonoStation.h"

namespace brigade
{

class Order;

/// The lucky cat, which waves an arm for each team that it owes food.
class MonoLuckyCat final : public MonoStation
{
public:
    /// The sound of food appearing; known once a cat has been bound.
    static inline int CreateFood = 0;

    MonoLuckyCat() : MonoStation(ContainerType::LuckyCat) {}

    void MonoRebind(SceneObject& object) override;
    void MonoClear() override;
    void OnShowDialogTips(std::string_view tips) override;

    void OnNewLuckyCatOrder(Order* order);

    /// Team A has the right arm with a blue token, team B the left one with a red one.
    void ShowCatArm(Team team, bool show);

    /// Shows smoke on a station that the cat fills.
    void ShowCatSmoke(int guid);

private:
    struct Arm
    {
        Arm() = default;

        /// From a node whose children are the red and the blue token; may be null.
        explicit Arm(const Transform* node);

        Handle<Animator> animator;
        Handle<SceneObject> red;
        Handle<SceneObject> blue;
    };

    Arm mLeftArm;
    Arm mRightArm;
    PooledObject mParticle; ///< the hearts
    int mShowArm = 0;       ///< arms raised less arms lowered
    int mNewOrder = 0;      ///< a sound
    int mFinishOrder = 0;   ///< a sound
};

} // namespace brigade
