#pragma once

#include "view/stations/MonoStation.h"
#include "view/stations/ParticleEffect.h"

namespace brigade
{

/// What a customer can be told to do. Come, Idle and WrongFood show nothing.
enum class NpcAction : int
{
    Come = 0,
    Idle = 1,
    Relax = 2,
    Angry = 3,
    EatFood = 4,
    WrongFood = 5,
    Leave = 6,
    Cheer = 7,
    Cheer_L = 8,
    Cheer_R = 9,
    StopCheer = 10,
    Happy = 11,
    Hungry = 12
};

/// A table and the customer who sits at it. In a live race it has no customer.
class MonoCustomer final : public MonoStation
{
public:
    MonoCustomer() : MonoStation(ContainerType::CustomerTable) {}

    void MonoRebind(SceneObject& object) override;
    void MonoReset(KitchenUtensilState state) override;
    void MonoClear() override;
    void Update() override;
    void PutContent(MonoMoveable& content, int handler, bool top) override;

    /// The customer cheers towards the chef who aims at the table.
    void SetHighLight(bool highLight, bool forbidden, MonoContainer* mono) override;
    void OnShowDialogTips(std::string_view tips) override;
    void OnShowDialogImageTips(std::string_view tips, int img) override;

    /// The customer's model, or null.
    SceneObject* Npc() const { return NpcSceneObject.Get(); }

    void ExecuteAction(NpcAction action);

    /// Cheers to the front, the right or the left, whichever a place lies in; not to the back.
    void Cheers(Vector3 position);
    void StopCheers() { ExecuteAction(NpcAction::StopCheer); }

    void OnEatDone() { mPuff.Play(); }
    void OnGetScore() { mCoins.Play(); }

    /// A random event has begun.
    void OnCasting();

private:
    void CreateNpc();
    void NpcUpdate();
    Transform* Speaker() const;

    ParticleEffect mPuff;
    ParticleEffect mCoins;
    Handle<SceneObject> NpcSceneObject;
    Handle<Animator> _npcAnimator;
    float _relaxWaitTime = 0; ///< seconds until the customer fidgets
};

} // namespace brigade
