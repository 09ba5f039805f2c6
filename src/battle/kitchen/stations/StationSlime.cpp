/*
 * Drives a station that is a living slime: it hops around its own cells with a load, dies once
 * that is taken and returns as the next slime. Reset fills the birth lists, GetSlime starts a life
 * from them, and each successful InitArea adds one cell to the area that hops and rebirths use.
 * Update picks the phase from the flags in mSlime: TakeContent sets robbed, StartDying turns that
 * into a burst or goes straight to OnDeath, whose timer sets dead, and after a wait Reborn begins
 * again.
 */
#include "battle/kitchen/stations/StationSlime.h"

#include "battle/engine/RandomManager.h"
#include "battle/engine/room/GameRoom.h"
#include "battle/entities/food/Food.h"
#include "battle/entities/food/FoodFactory.h"
#include "battle/kitchen/utensils/Utensil.h"
#include "battle/kitchen/utensils/UtensilFactory.h"
#include "battle/map/Grid.h"
#include "battle/map/LatticeManager.h"
#include "config/DataManager.h"
#include "core/Debugger.h"
#include "events/EventToView.h"

#include <algorithm>

#include "battleinfo.pb.h"
#include "station_slime.pb.h"

namespace brigade
{

namespace
{

struct Heading
{
    // One step; added to a cell's centre, it has to land in the next cell.
    FPVector direction;
    int degrees;
};

/// In the order in which a slime tries them, from a drawn start.
constexpr Heading Headings[] = {
    {FPVector::Forward, 0}, {FPVector::Back, 180}, {FPVector::Right, 90}, {FPVector::Left, 270}};
constexpr int HeadingCount = std::size(Headings);

int DrawForSlime(size_t count)
{
    // Results serve as indexes, so the upper bound has to be exclusive.
    return RandomManager::Instance()->Range(0, static_cast<int>(count), Team::NoTeam);
}

Grid* CellAt(FPVector position)
{
    return LatticeManager::Instance()->GetGridByPos(position.X, position.Z);
}

FPVector CenterOf(const Grid& cell)
{
    const FPVector2 center = cell.GetPos();
    return {center.X, 0, center.Y};
}

/// Whether the cell was among the free ones.
bool ClaimSlimeCell(const Grid& cell)
{
    // A reference to the manager's own list: erasing from a copy would let two slimes claim one
    // cell.
    std::vector<int>& free = LatticeManager::Instance()->SlimeGrid();
    const auto found = std::ranges::find(free, cell.Index());
    if (found == free.end())
        return false;
    free.erase(found);
    return true;
}

AbstractMoveable* MakeLoad(const RES::Slime& row, Station* slime)
{
    // The content is a food id here, but a utensil id for a plate. An unknown utensil gives null,
    // and the slime is born without a load.
    if (static_cast<ContainerType>(row.content_type()) != ContainerType::Plate)
        return FoodFactory::Get(row.content(), ContainerType::Table, Team::NoTeam);

    const auto* const kind = DataManager::Instance()->Get<RES::PB_KitchenUtensil>(row.content());
    Utensil* const utensil =
        kind ? UtensilFactory::Get(static_cast<ContainerType>(kind->type()), Team::NoTeam) : nullptr;
    if (utensil)
        utensil->SetBornStation(slime);
    return utensil;
}

} // namespace

void StationSlime::Reset(const MapRecord& record, int /*resId*/)
{
    // The view takes each slime's model from an event of its own.
    Station::Reset(record, 0);
    // Has to run first, as GetSlime picks from these lists. It appends to them, so without a Clear
    // in between, a second Reset would double the births.
    ReadBirthLists();
    GetSlime();
}

void StationSlime::ReadBirthLists()
{
    DataManager& tables = *DataManager::Instance();
    const auto* const stage = tables.Get<RES::SlimeBirthInfo>(GameRoom::Instance()->StageId);
    if (!stage)
        return;

    // A station without a number matches no entry, because an empty optional equals no id; the
    // lists then stay empty.
    const auto place = std::find_if(stage->info().begin(), stage->info().end(),
                                    [id = StationNumber()](const auto& entry) { return entry.id() == id; });
    const auto* const births =
        place == stage->info().end() ? nullptr : tables.Get<RES::SlimeBirthConfig>(place->config_id());
    if (!births)
        return;

    // A weight of -1 puts the birth into the pool for draws; the others are born once each, in
    // table order.
    for (const auto& birth : births->config())
        (birth.weight() == -1 ? mRandomSlime : mOrderSlime).push_back(birth.id());
}

void StationSlime::Clear()
{
    mSlime = {};
    mAreaGrids.clear();
    mOrderSlime.clear();
    mRandomSlime.clear();
    Station::Clear();
}

void StationSlime::Rebuild2()
{
    Station::Rebuild2();
    // GetSlime does not announce its choice, so the view learns the model here or from Reborn.
    if (mSlime.row)
        DispatchEvent(EventToView::EVT_SLIME_NEW, GetGuid(), mSlime.row->res_id());
}

void StationSlime::GetSlime()
{
    mSlime = {};
    if (mOrderSlime.empty() && mRandomSlime.empty())
    {
        Debugger::LogError("Station {0} has no slime left to be born.", GetStationId());
        return;
    }

    // The ordered list is used up first, while the random one never shrinks: with 7, 8 in order
    // and 3, 4 random, the births are 7, 8 and then 3 or 4 each time.
    const int id = mOrderSlime.empty() ? mRandomSlime[DrawForSlime(mRandomSlime.size())] : mOrderSlime.front();
    if (!mOrderSlime.empty())
        mOrderSlime.erase(mOrderSlime.begin());
    mSlime.row = DataManager::Instance()->Get<RES::Slime>(id);
    if (AbstractMoveable* const load = mSlime.row ? MakeLoad(*mSlime.row, this) : nullptr)
        PutContent(load, 0, true);
}

bool StationSlime::InitArea()
{
    if (mAreaGrids.empty())
    {
        Grid* const home = CellAt(Position());
        if (!home)
            return false;
        // The answer is ignored: the home cell belongs to the area even if it was not on the free
        // list.
        ClaimSlimeCell(*home);
        mAreaGrids.push_back(home);
        return true;
    }
    if (LatticeManager::Instance()->SlimeGrid().empty())
        return false;

    const int first = DrawForSlime(HeadingCount);
    // Starts at the newest cell, so the area grows like a trail and goes back to older cells only
    // when newer ones have no free neighbour. The drawn start holds for all cells: a first of 2
    // tries right, left, forward, back.
    for (size_t cell = mAreaGrids.size(); cell-- > 0;)
    {
        for (int turn = 0; turn < HeadingCount; ++turn)
        {
            if (CheckGrid(CellAt(CenterOf(*mAreaGrids[cell]) + Headings[(first + turn) % HeadingCount].direction)))
                return true;
        }
    }
    return false;
}

bool StationSlime::CheckGrid(Grid* grid)
{
    // Claiming comes last because it takes the cell off the free list, where one with a station on
    // it has to stay.
    if (!grid || !grid->Stations().empty() || !ClaimSlimeCell(*grid))
        return false;
    mAreaGrids.push_back(grid);
    return true;
}

void StationSlime::Update(FP deltaTime)
{
    Station::Update(deltaTime);
    if (!mSlime.row)
        return;

    if (mSlime.robbed && !mSlime.bursting)
        StartDying();

    if (mSlime.dead || mSlime.bursting)
    {
        // Runs while the slime bursts and while it is dead, but not during the death animation in
        // between. With a death_time of 2000 and a born_time of 5000, about 3000 remain once it is
        // dead.
        mSlime.waitToReborn += deltaTime;
        if (mSlime.waitToReborn >= mSlime.row->born_time())
            Reborn();
        // Reborn may have replaced mSlime, so it is read afresh: a newborn starts to rest in this
        // same tick, and a null row ends the update.
        if (mSlime.dead || !mSlime.row)
            return;
    }

    if (mSlime.hopping)
        Hop(deltaTime);
    else if (!mSlime.bursting)
        Rest(deltaTime);
}

void StationSlime::StartDying()
{
    if (HasContent())
    {
        AddTimer(mSlime.row->death_time(), [this] { OnDeath(DeathTriggerType::Normal); });
        DispatchEvent(EventToView::EVT_SLIME_PLAY_BLEW, GetGuid());
        mSlime.bursting = true;
    }
    else
    {
        OnDeath(DeathTriggerType::Normal);
    }
    mSlime.robbed = false;
}

void StationSlime::Rest(FP deltaTime)
{
    mSlime.restTime += deltaTime;
    if (mSlime.restTime < mSlime.row->rest_time())
        return;

    mSlime.hopping = true;
    mSlime.restTime = 0;
    SetSlimeMoveDir(mSlime.row->move_range());
    DispatchEvent(EventToView::EVT_SLIME_RUN, GetGuid(), true);
}

void StationSlime::Hop(FP deltaTime)
{
    const FP duration = mSlime.row->move_time();
    mSlime.hopTime += deltaTime;
    if (mSlime.hopTime < duration)
    {
        // Covers the share of moveDir that this tick has in the hop: 100 of 1000 moves a tenth. A
        // zero moveDir makes the slime hop on the spot. As duration exceeds hopTime here, it
        // cannot be 0.
        SetPosition(Position() + mSlime.moveDir * (deltaTime / duration));
        return;
    }

    mSlime.hopping = false;
    mSlime.hopTime = 0;
    DispatchEvent(EventToView::EVT_SLIME_RUN, GetGuid(), false);
}

void StationSlime::SetSlimeMoveDir(int range)
{
    mSlime.moveDir = {};
    // The weight is the chance of hopping on the spot: at 3000, draws from 0 to 3000 leave moveDir
    // zero, and 3001 to 9999 look for a direction.
    if (mSlime.row->jump_weight() >= DrawForSlime(10000))
        return;

    const int first = DrawForSlime(HeadingCount);
    for (int turn = 0; turn < HeadingCount; ++turn)
    {
        const Heading& heading = Headings[(first + turn) % HeadingCount];
        // A null cell from CellAt never matches, since only existing cells enter mAreaGrids. If no
        // heading fits, moveDir stays zero.
        if (std::ranges::find(mAreaGrids, CellAt(Position() + heading.direction * range)) != mAreaGrids.end())
        {
            mSlime.moveDir = heading.direction;
            SetAngle(heading.degrees);
            return;
        }
    }
}

void StationSlime::TakeContent(AbstractMoveable* content, int handler)
{
    Station::TakeContent(content, handler);
    DispatchEvent(EventToView::EVT_SLIME_PLAY_TAKE, GetGuid());
    // Only marks the theft; the next Update starts the dying.
    mSlime.robbed = true;
    mSlime.hopping = false;
    DispatchEvent(EventToView::EVT_SLIME_RUN, GetGuid(), false);
}

void StationSlime::OnDeath(DeathTriggerType /*deathType*/)
{
    if (!mSlime.row)
        return;

    SetInteractiveAuthority(InteractiveAuthority::Not);
    int animationTime = mSlime.row->death_ani_time();
    // A load still here is destroyed with the slime. A robbed one needs take_time as well: 500 and
    // 200 give 700, against 500 with a load.
    if (HasContent())
    {
        GetBottomContent()->Release();
        ClearContent();
    }
    else
    {
        animationTime += mSlime.row->take_time();
    }

    mSlime.robbed = false;
    mSlime.bursting = false;
    DispatchEvent(EventToView::EVT_SLIME_PLAY_DEATH, GetGuid());
    AddTimer(animationTime,
             [this]
             {
                 mSlime.dead = true;
                 SetPosition({-10, -10, -10});
                 DispatchEvent(EventToView::EVT_SLIME_DEATH, GetGuid());
             });
}

void StationSlime::Reborn()
{
    // Drawn before GetSlime, which may draw too; swapping them would change what each gets from
    // the shared random sequence.
    const size_t cell = DrawForSlime(mAreaGrids.size());
    GetSlime();
    // With no slime left, chefs stay locked out, and the null row keeps Update from coming here
    // again.
    if (!mSlime.row)
        return;

    DispatchEvent(EventToView::EVT_SLIME_NEW, GetGuid(), mSlime.row->res_id());
    if (cell < mAreaGrids.size())
        SetPosition(CenterOf(*mAreaGrids[cell]));
    SetInteractiveAuthority(InteractiveAuthority::All);
}

} // namespace brigade
