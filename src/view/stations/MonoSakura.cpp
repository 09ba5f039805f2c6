/*
 * Turns the steps of the cat's visit into smoke, sounds and an animator flag on the cat's own
 * view. OnShowEffect hands the count of cuts to NpcPlayAnimator, which picks a mood from it and
 * switches that mood on or off. No mood is stored between the calls, so the caller has to pass the
 * count each time.
 */
#include "view/stations/MonoSakura.h"

#include "battle/kitchen/stations/StationSakura.h"
#include "view/base/DB_RES_CONST.h"
#include "view/characters/MonoNpc.h"
#include "view/flow/MonoMoveableManager.h"
#include "view/flow/MonoSoundManager.h"

namespace brigade
{

namespace
{

enum class CatVisit : int
{
    Appears = 1,
    HasCut = 2,
    Leaves = 3
};

struct CatMood
{
    std::string_view animation;
    int sound;
};

constexpr CatMood Angry{"BlackCatAnger", DB_RES_CONST::blackcat_jump_attack_00};
constexpr CatMood Pleased{"BlackCatHappy01", DB_RES_CONST::blackcat_jump_attack_01};
constexpr CatMood Delighted{"BlackCatHappy02", DB_RES_CONST::blackcat_jump_attack_03};

} // namespace

void MonoSakura::OnShowEffect(int state, int num)
{
    switch (static_cast<CatVisit>(state))
    {
    case CatVisit::Appears:
        MonoSoundManager::Instance()->PlaySound(DB_RES_CONST::blackcat_chuxian, false);
        ChangeFx(DB_RES_CONST::PFB_Common_Smoke_001);
        break;
    case CatVisit::HasCut:
        NpcPlayAnimator(num, true);
        break;
    // The count must be the one given at HasCut, as it selects the flag to clear: 2 and then 0
    // would leave BlackCatHappy02 on.
    case CatVisit::Leaves:
        ChangeFx(DB_RES_CONST::PFB_Common_Smoke_001);
        NpcPlayAnimator(num, false);
        MonoSoundManager::Instance()->PlaySound(DB_RES_CONST::blackcat_xiaoshi, false);
        break;
    }
}

void MonoSakura::NpcPlayAnimator(int num, bool isPlay)
{
    constexpr int BoolParameter = 1;
    // No cuts give Angry, 1 gives Pleased, and 2 or more give Delighted.
    const CatMood& mood = num == 0 ? Angry : num > 1 ? Delighted : Pleased;
    const auto* const station = dynamic_cast<const StationSakura*>(LogicSelf());
    if (MonoNpc* const cat = station ? MonoMoveableManager::Instance()->Find<MonoNpc>(station->GetNpcGuid()) : nullptr)
        cat->PlayAnimator(mood.animation, BoolParameter, isPlay);
    // Heard even when the cat's view is not found.
    if (isPlay)
        MonoSoundManager::Instance()->PlaySound(mood.sound, false);
}

} // namespace brigade
