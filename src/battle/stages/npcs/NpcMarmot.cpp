/*
 * Walks an NPC in fixed steps and lets it exchange content with stations in two phases.
 * MoveInDirection stores the wanted direction and switches running on or off, and UpdateAxisMove
 * turns that into a position in each update. DealClick stops the walk, tries the exchange and
 * starts a timer, after which DoDealClick carries it out. The AI and navigation components are
 * made anew in each Reset.
 */
#include "battle/stages/npcs/NpcMarmot.h"

#include "battle/ai/decisions/NpcAiComponent.h"
#include "battle/ai/navigation/NavigateComponent.h"
#include "battle/entities/MoveableManager.h"
#include "battle/kitchen/Station.h"
#include "config/DataManager.h"

#include <charconv>

#include "PB_MapStationData.pb.h"
#include "battleinfo.pb.h"

namespace brigade
{
namespace
{

constexpr FP MarmotStepLength = FP::EN1; ///< in each step, however long that is
constexpr FP MarmotReach = FP::One + FP::Half;

// The whole text must be the number: for 12, "12" and "012" match, while "12a" and an empty text
// do not.
bool IsNumber(std::string_view text, int number)
{
    int value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    return error == std::errc() && end == text.data() + text.size() && value == number;
}

} // namespace

void NpcMarmot::Reset(const PB_MapNpc* npc)
{
    EvolutionManager::LogTrack(TraceId::MarmotReset);
    DataManager& tables = *DataManager::Instance();
    mMarmot.putTakeAnimationTime = tables.GetBattleOptionNumerator(RES::BATTLE_OPTION_CLIENT_TYPE_MARMOT_PUT_TIME);
    mMarmot.downAnimationTime = tables.GetBattleOptionNumerator(RES::BATTLE_OPTION_CLIENT_TYPE_MARMOT_DOWN_TIME);
    Npc::Reset(npc);

    SetAIComponent(std::make_shared<NpcAiComponent>(this));
    AIComponent()->Init();
    SetNavigateComponent(std::make_shared<NavigateComponent>(this));
}

// Needs the record from Reset. Ids without a matching station are skipped, and the finds are
// appended, so a second call in the same life would list them twice.
void NpcMarmot::InitBonfire()
{
    const auto bonfires = MoveableManager::Instance()->GetAllContainers(ContainerType::Bonfire);
    for (const int id : PbMapNpc()->bonfires())
    {
        const auto found = std::ranges::find_if(bonfires, [id](AbstractContainer* bonfire)
                                                { return IsNumber(As<Station>(bonfire)->GetStationId(), id); });
        if (found != bonfires.end())
            mTargetBonfires.push_back(*found);
    }
}

void NpcMarmot::Update(FP deltaTime)
{
    Npc::Update(deltaTime);

    // The base has stepped the navigation already. Other clients step it twice too.
    if (NavigateComponent* const navigation = GetNavigateComponent())
        navigation->Update();
}

void NpcMarmot::Clear()
{
    EvolutionManager::LogTrack(TraceId::MarmotClear);
    mMarmot = {};
    mTargetBonfires.clear();
    Npc::Clear();
}

void NpcMarmot::MoveInDirection(FPVector direction)
{
    // A direction within EN1 of the last one counts as the same order, so repeating it starts no
    // further timer.
    if (FPVector::Distance(mMarmot.waitToMove, direction) < FP::EN1)
        return;
    mMarmot.waitToMove = direction;

    // Reads the stored direction when it runs, not when the timer was set. If a stop arrives
    // during the delay, the late timer finds zero and leaves the marmot standing.
    const auto obey = [this] { mMarmot.isRun = !mMarmot.waitToMove.IsNearlyZero(); };
    if (direction == FPVector::Zero || mMarmot.isRun)
    {
        obey();
        return;
    }
    NpcChangeState(NpcState::Idle);
    AddTimer(mMarmot.downAnimationTime, obey);
}

void NpcMarmot::UpdateAxisMove()
{
    if (!mMarmot.isRun)
        return;
    // Normalizing makes the step independent of the length of the direction: (3, 0, 4) moves it by
    // 0.06 and 0.08.
    SetPosition(Position() + mMarmot.waitToMove.Normalized() * MarmotStepLength);
    OnPlayerRotation(GetDegree(mMarmot.waitToMove));
}

void NpcMarmot::CheckPlayerMove()
{
    NpcChangeState(mMarmot.isRun ? NpcState::Run : NpcState::Stop);
}

bool NpcMarmot::DealClick(Station* target)
{
    MoveInDirection(FPVector::Zero);
    // With valid false the exchange is only tried, so the hands are unchanged when the next line
    // reads them to choose between Put and Take.
    if (!CanReach(target) || !Transfer(*target, /*valid=*/false))
        return false;

    NpcChangeState(HasContent() ? NpcState::Put : NpcState::Take);
    SetTarget(target);
    AddTimer(mMarmot.putTakeAnimationTime, [this] { DoDealClick(); });
    return true;
}

void NpcMarmot::DoDealClick()
{
    // Checked again because the distance may have changed while the animation ran.
    if (!CanReach(Target()))
        return;
    Transfer(*Target(), /*valid=*/true);
    SetTarget(nullptr);
    NpcChangeState(NpcState::Idle);
}

bool NpcMarmot::CanReach(const Station* station) const
{
    return station && FPVector::Distance(Position(), station->Position()) <= MarmotReach;
}

bool NpcMarmot::Transfer(Station& station, bool valid)
{
    // Whoever receives does the mixing: the station when the marmot holds something, otherwise the
    // marmot itself.
    return HasContent() ? station.TryMix(this, GetGuid(), valid, false) : TryMix(&station, GetGuid(), valid, false);
}

} // namespace brigade
