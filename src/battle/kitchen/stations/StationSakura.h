#pragma once

#include "battle/kitchen/Station.h"

namespace RES
{
class PB_SakuraStation;
} // namespace RES

namespace brigade
{

class NpcNinjaCat;

/// A tree that calls its ninja cat out of hiding, by a timetable, to cut the food in one direction.
class StationSakura final : public Station
{
public:
    StationSakura() : Station(ContainerType::Sakura) {}

    using Station::Reset;
    void Reset(const MapRecord& record, int resId) override;
    void Clear() override;
    void Update(FP deltaTime) override;

    /// The cat's guid; 0 when the map has none for this tree.
    int GetNpcGuid() const { return mLife.catGuid; }

private:
    NpcNinjaCat* Cat() const;
    void GetNextTriggerGroup();
    void OnShowNpc(int direction);
    void OnSkillFinished(int cutCount);
    void OnHideNpc();

    struct Life
    {
        const RES::PB_SakuraStation* timetable = nullptr; ///< null when the tree cannot work
        int catGuid = 0;
        int entry = -1;
        int direction = 0; ///< of the next call, in degrees
        FP timer;          ///< until the next call
        FP warningTime;    ///< from the call to the cut
        FP emotionTime;    ///< from the cut to hiding
        int cutCount = 0;
    };

    Life mLife;
};

} // namespace brigade
