/*
 * Moves the arms of a lucky cat and announces its orders, its tips and the stations that it fills.
 * Binding takes the arms by their place in the model and reads the ids of the sounds from the
 * option table, so the other calls depend on it. One count of raised arms is shared by both teams
 * and decides whether a call shows the hearts.
 */
#include "view/stations/MonoLuckyCat.h"

#include "battle/orders/Order.h"
#include "config/DataManager.h"
#include "events/EventViewToView.h"
#include "platform/animation/Animator.h"
#include "pve.pb.h"
#include "view/base/DB_RES_CONST.h"
#include "view/flow/MonoMoveableManager.h"
#include "view/flow/MonoSoundManager.h"
#include "view/model/BindPointType.h"

namespace brigade
{

namespace
{

constexpr FP HeartTime = 3000;
constexpr FP CatSmokeTime = 2000;

int CatSound(RES::PveOptionType option)
{
    const auto* const row = DataManager::Instance()->Get<RES::PveOption>(option);
    // An option without a row gives 0 as the id of its sound.
    return row ? row->value() : 0;
}

} // namespace

MonoLuckyCat::Arm::Arm(const Transform* node)
{
    if (!node)
        return;

    animator = node->GetComponent<Animator>();
    // The order of the children decides the colour. A node with a single child has a red token,
    // and the handle of the blue one stays null.
    red = node->ChildCount() > 0 ? &node->GetChild(0)->Object() : nullptr;
    blue = node->ChildCount() > 1 ? &node->GetChild(1)->Object() : nullptr;
}

void MonoLuckyCat::MonoRebind(SceneObject& object)
{
    MonoStation::MonoRebind(object);
    const Transform* const model = transform->GetChild(0);
    // The arms are known by position alone: the first child of the model is the left one, the
    // second the right. A model that is built in another order would wave for the wrong team.
    mLeftArm = Arm(model ? model->GetChild(0) : nullptr);
    mRightArm = Arm(model ? model->GetChild(1) : nullptr);
    mShowArm = 0;
    mParticle = PooledObject(DB_RES_CONST::PFB_luckycat_heart, transform.Get());
    Show(mParticle.Get(), false);

    mNewOrder = CatSound(RES::PVE_OPTION_TYPE_LUCKY_CAT_REFRESH_ORDER_OGG);
    mFinishOrder = CatSound(RES::PVE_OPTION_TYPE_LUCKY_CAT_FINISH_ORDER_OGG);
    CreateFood = CatSound(RES::PVE_OPTION_TYPE_LUCKY_CAT_CREATE_FOOD_OGG);
}

void MonoLuckyCat::MonoClear()
{
    mParticle.Reset();
    MonoStation::MonoClear();
}

void MonoLuckyCat::OnShowDialogTips(std::string_view tips)
{
    DispatchEvent(EventViewToView::EVT_BATTLE_DIALOG_TIPS, GetBindPoint(BindPointType::Tip), tips);
}

void MonoLuckyCat::OnNewLuckyCatOrder(Order* order)
{
    DispatchEvent(EventViewToView::EVT_NEW_LUCKY_CAT_ORDER, GetBindPoint(BindPointType::Order), order);
    MonoSoundManager::Instance()->PlaySound(mNewOrder, false);
}

void MonoLuckyCat::ShowCatArm(Team team, bool show)
{
    // Raising and lowering must come in pairs, or the count drifts. Team A up, team B up and team
    // A down give 1, 2 and 1, so the third call still shows the hearts for team B. The count moves
    // for any team, even one that has no arm.
    mShowArm += show ? 1 : -1;
    if (team == Team::TeamA || team == Team::TeamB)
    {
        const bool isRight = team == Team::TeamA;
        const Arm& arm = isRight ? mRightArm : mLeftArm;
        if (arm.animator)
            arm.animator->SetBool(isRight ? AnimatorId("luckycat_r") : AnimatorId("luckycat_l"), show);
        // Lowering an arm hides both of its tokens; raising it shows only the one of its team.
        Show(arm.blue.Get(), show && isRight);
        Show(arm.red.Get(), show && !isRight);
    }

    if (mShowArm > 0 && mParticle)
    {
        mParticle->SetActive(true);
        // The hearts go after a fixed time, even if an arm is still up. They mark a change, not
        // the whole time that food is owed.
        Delay(HeartTime, [this] { Show(mParticle.Get(), false); });
    }
    if (show)
        MonoSoundManager::Instance()->PlaySound(mFinishOrder, false);
}

void MonoLuckyCat::ShowCatSmoke(int guid)
{
    // A guid that belongs to no station is passed over. The smoke hangs at the station and not at
    // the cat, and DestroyDelay takes it over, so no member has to hold it.
    if (MonoMoveable* const station = MonoMoveableManager::Instance()->Find(guid))
        DestroyDelay(PooledObject(DB_RES_CONST::PFB_luckycat_skill, station->GetBindPoint(BindPointType::AttachPoint)),
                     CatSmokeTime);
}

} // namespace brigade
