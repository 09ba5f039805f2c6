/*
 * Picks the station that a chef at a given place and angle aims at. One way scores the stations in
 * range by closeness and facing; the other two try the side cells, around the chef or around a
 * point ahead of him, and turn to the diagonal cells only when those yield nothing. The stations
 * come from LatticeManager into one shared list, so two calls on the same selector must not
 * overlap. A null result means that there is no target.
 */
#include "battle/entities/player/HighlightSelector.h"

#include "battle/entities/player/Player.h"
#include "battle/kitchen/Station.h"
#include "battle/map/LatticeManager.h"
#include "config/DataManager.h"
#include "core/InsertionSort.h"
#include "core/PooledList.h"

#include "keywords_client.pb.h"

namespace brigade
{
namespace
{

/// From a station's centre to the middle of one of its two cells; zero for a station of any other size.
FPVector HalfCellOffset(const Station& station)
{
    // A station 2 wide is centred on the border between its cells: with its centre at x = 4 they
    // lie at 3.5 and 4.5. X is tested first, so one of 2 by 2 is split along X alone.
    const FPVector size = station.TransformSize();
    if ((size.X - 2).IsFloatZero())
        return {FP::Half, 0, 0};
    if ((size.Z - 2).IsFloatZero())
        return {0, 0, FP::Half};
    return {};
}

/// The cosine of the angle between the chef's facing and a point.
FP Facing(FPVector position, FPVector forward, FPVector point)
{
    // The chef's height is dropped, so that raised ground under him does not tilt the line to the
    // point.
    return forward.Dot((point - FPVector(position.X, 0, position.Z)).Normalized());
}

/// That of the station's better faced cell.
FP BestFacing(const Station& station, FPVector position, FPVector forward)
{
    const FPVector offset = HalfCellOffset(station);
    const FP facing = Facing(position, forward, station.Position() + offset);
    if (offset == FPVector::Zero)
        return facing;
    return FPMath::Max(facing, Facing(position, forward, station.Position() - offset));
}

/// In degrees, to the station's nearer cell.
FP AngleToNearerCell(const Station& station, FPVector position, FPVector forward)
{
    const FPVector offset = HalfCellOffset(station);
    const FPVector plus = station.Position() + offset;
    const FPVector minus = station.Position() - offset;
    const FPVector nearer = FPVector::DistanceSq(plus, position) < FPVector::DistanceSq(minus, position) ? plus : minus;
    // Rounding can push the cosine a little past 1 or -1, where Acos has no answer.
    return FPMath::Acos(FPMath::Clamp(Facing(position, forward, nearer), -1, 1));
}

} // namespace

HighlightOptions HighlightOptions::FromTables()
{
    DataManager& tables = *DataManager::Instance();
    HighlightOptions options;
    options.DistanceWeight = tables.GetBattleOptionValue(RES::BATTLE_OPTION_CLIENT_TYPE_CONTROL_PARAM_DISTANCE_WEIGHT);
    options.DegreeWeight = tables.GetBattleOptionValue(RES::BATTLE_OPTION_CLIENT_TYPE_CONTROL_PARAM_ANGLE_WEIGHT);
    options.MaxDegreeWeight =
        tables.GetBattleOptionValue(RES::BATTLE_OPTION_CLIENT_TYPE_CONTROL_PARAM_MAX_ANGLE_WEIGHT);
    options.MaxDetectDegree = tables.GetBattleOptionValue(RES::BATTLE_OPTION_CLIENT_TYPE_CONTROL_PARAM_MAX_ANGLE);
    // Adding 1 turns the range of -1 to 1 into 0 to 2, the scale on which ByScore measures facing:
    // a limit of 60 degrees gives 1.5.
    options.MaxDetectDegreeCosValue = FPMath::Cos(options.MaxDetectDegree) + 1;
    options.MaxDetectDistance = tables.GetBattleOptionValue(RES::BATTLE_OPTION_CLIENT_TYPE_CONTROL_PARAM_MAX_DISTANCE);
    options.MaxCheckDistance =
        tables.GetBattleOptionValue(RES::BATTLE_OPTION_CLIENT_TYPE_CONTROL_PARAM_MAX_VALID_DISTANCE);
    options.AngleBuffer = tables.GetBattleOptionValue(RES::BATTLE_OPTION_CLIENT_TYPE_ANGLE_BUFFER);
    options.HighLightOffsetDistance = tables.GetBattleOptionValue(RES::BATTLE_OPTION_CLIENT_TYPE_HIGHLIGHT_OFFSET);
    return options;
}

HighlightSelector::HighlightSelector(const Player& chef) : mChef(chef)
{
    mCandidates.reserve(32);
}

Station* HighlightSelector::ByScore(FPVector position, FP angle)
{
    const FP reach = options.MaxDetectDistance;
    const FP cut = options.MaxDetectDegreeCosValue;
    mCandidates.clear();
    LatticeManager& lattice = *LatticeManager::Instance();
    lattice.GetStationsInRange(
        position, reach, mCandidates, [](Station* station) { return station->CanSelected(); }, /*includeCorner=*/true);

    // Stations in a corner are no candidates. That test is the costliest, so it comes last.
    const auto isCorner = [&](Station* station) { return lattice.IsCorner(*station, position); };

    // A chef with free hands who stands among conveyors aims at what they bring.
    const auto isConveyor = [](Station* station) { return station->GetContainerType() == ContainerType::Convey; };
    // The test for at least one conveyor is needed because all_of is also true for an empty list
    // and for one of corners alone.
    const bool prefersLoaded =
        !mChef.OperationStation() && !mChef.HasContent() && std::ranges::any_of(mCandidates, isConveyor) &&
        std::ranges::all_of(mCandidates, [&](Station* station) { return isConveyor(station) || isCorner(station); });

    const FPVector forward = AbstractMoveable::GetDirection(angle);
    PooledList<std::pair<FP, Station*>> scored;
    for (Station* station : mCandidates)
    {
        const FP facing = BestFacing(*station, position, forward) + 1;
        if (facing < cut)
            continue;
        const FP distance = EdgeDistance(*station, position);
        if (distance > reach)
            continue;

        // An overlapped station gets the full 1, and one at the end of the reach gets 0: with a
        // reach of 2 and a distance of 0.5 it is 0.75.
        const FP closeness = distance < 0 ? FP::One : (reach - distance) / reach;
        const FP facingWeight = prefersLoaded && station->HasContent() ? options.MaxDegreeWeight : options.DegreeWeight;
        // The facing share runs from 0 at the limit to 1 straight ahead: with cut 1.5, a facing of
        // 1.8 gives 0.3 / 0.5 = 0.6 before the weight.
        const FP score = closeness * options.DistanceWeight + (facing - cut) / (2 - cut) * facingWeight +
                         mChef.WorkplaceBonus(*station);
        if (score >= -1000)
            scored.emplace_back(score, station);
    }

    // The highest score, and of equal ones the last.
    InsertionSort(scored, [](const auto& a, const auto& b) { return a.first < b.first; });
    // Going down from the best score, the corner test runs only until the first station passes.
    const auto best =
        std::find_if_not(scored.rbegin(), scored.rend(), [&](const auto& it) { return isCorner(it.second); });
    return best == scored.rend() ? nullptr : best->second;
}

Station* HighlightSelector::BySideCells(FPVector position, FP angle)
{
    LatticeManager& lattice = *LatticeManager::Instance();
    lattice.GetNeighborStation(position, mCandidates);
    if (const Grid* const cell = lattice.GetGridByPos(position.X, position.Z))
        std::ranges::copy(cell->Stations(), std::back_inserter(mCandidates));
    // BestFaced sets no limit to the angle, so even a selectable station behind the chef keeps the
    // diagonal cells out of the choice.
    if (Station* const beside = BestFaced(mCandidates, position, angle))
        return beside;

    mCandidates.clear();
    lattice.Get4CornerStation(position, mCandidates);
    return BestFaced(mCandidates, position, angle);
}

Station* HighlightSelector::ByLookAhead(FPVector position, FP angle)
{
    LatticeManager& lattice = *LatticeManager::Instance();
    const FPVector ahead = position + AbstractMoveable::GetDirection(angle) * options.HighLightOffsetDistance;
    lattice.GetNeighborStation(ahead, mCandidates);
    // Distances are taken from the point ahead, so turning on the spot can change the target.
    if (Station* const beside = Nearest(mCandidates, ahead))
        return beside;

    mCandidates.clear();
    lattice.Get4CornerStation(ahead, mCandidates);
    return Nearest(mCandidates, ahead);
}

Station* HighlightSelector::BestFaced(std::span<Station* const> targets, FPVector position, FP angle) const
{
    struct Rank
    {
        Station* station = nullptr;
        // Larger than any angle that can come up, as Acos ends at 180, so the first selectable
        // station takes its place.
        FP angle = 360;
    };

    const FPVector forward = AbstractMoveable::GetDirection(angle);
    Rank first;
    Rank second;
    for (Station* station : targets)
    {
        if (!station->CanSelected())
            continue;
        const Rank rank{station, AngleToNearerCell(*station, position, forward)};
        if (rank.angle < first.angle)
            second = std::exchange(first, rank);
        else if (rank.angle < second.angle)
            second = rank;
    }

    // With a buffer of 20, angles 10 and 35 settle it for the first, while 10 and 25 leave it to
    // the distance. Without a selectable target both ranks are empty, and null is returned.
    if (!second.station || second.angle - first.angle > options.AngleBuffer)
        return first.station;
    // Equal distances go to the second. A third station within the buffer is not considered.
    return EdgeDistance(*first.station, position) < EdgeDistance(*second.station, position) ? first.station
                                                                                            : second.station;
}

Station* HighlightSelector::Nearest(std::span<Station* const> targets, FPVector position) const
{
    Station* nearest = nullptr;
    FP shortest = FP::MaxValue;
    for (Station* station : targets)
    {
        if (!station->CanSelected())
            continue;
        if (const FP distance = EdgeDistance(*station, position); distance < shortest)
        {
            shortest = distance;
            nearest = station;
        }
    }
    return nearest;
}

FP HighlightSelector::EdgeDistance(Station& station, FPVector position) const
{
    // Taking off the radius makes the reach in ByScore count from the chef's edge, not from his
    // centre.
    return FPVector::Distance(position, station.ClosestPointOnBounds(position)) - mChef.Radius();
}

} // namespace brigade
