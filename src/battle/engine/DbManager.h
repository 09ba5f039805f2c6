#pragma once

#include "core/Singleton.h"

namespace RES
{
class PB_MissionProp;
} // namespace RES

namespace brigade
{

/// Finds the rows of missions.
class DbManager : public Singleton<DbManager>
{
public:
    /// The mission of an id, or null.
    const RES::PB_MissionProp* GetMission(int id) const;

    /// The first mission that is played on a stage, or null.
    const RES::PB_MissionProp* GetMissionByStageId(int stageId) const;

    /// Keeps nothing.
    void Clear() override {}
};

} // namespace brigade
