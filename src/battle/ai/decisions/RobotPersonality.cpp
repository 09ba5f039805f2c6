/*
 * Builds a robot's personality from the table row of its level and later finds the correction
 * factor for a lead. The values are copied out, so the row is not needed afterwards.
 */
#include "battle/ai/decisions/RobotPersonality.h"

#include "config/DataManager.h"

#include "robot_behavior_config.pb.h"

namespace brigade
{

RobotPersonality RobotPersonality::OfLevel(int iqLevel)
{
    DataManager& tables = *DataManager::Instance();
    const auto* row = tables.Get<RES::PB_RobotBehaviorConfig>(iqLevel);
    if (!row && tables.Has<RES::PB_RobotBehaviorConfig>(1))
        row = tables.Get<RES::PB_RobotBehaviorConfig>(1);
    if (!row)
        return {};

    RobotPersonality personality;
    personality.serveWhenBehindBy = row->ai_start_socre_behind();
    personality.skillIqLevel = row->iq_skill();
    // The order must follow IdleType, whose number is the index into this array: entry 4 is
    // CutFinish.
    personality.idles = {{{row->game_start_idle_probability(), row->game_start_idle_time()},
                          {row->pick_up_food_idle_probability(), row->pick_up_food_idle_time()},
                          {row->pick_up_plate_idle_probability(), row->pick_up_plate_idle_time()},
                          {row->pick_up_cooker_idle_probability(), row->pick_up_cooker_idle_time()},
                          {row->cut_idle_probability(), row->cut_idle_time()},
                          {row->mix_in_plate_idle_probability(), row->mix_in_plate_idle_time()},
                          {row->put_to_cooker_idle_probability(), row->put_to_cooker_idle_time()}}};
    personality.correctionInterval = row->score_range_correction_delta();
    for (const RES::ScoreRangeCorrection& range : row->score_range_correction())
    {
        // The table's whole number becomes a fraction: 500 / 10000 gives a factor of 0.05.
        personality.corrections.push_back(
            {range.score_range_min(), range.score_range_max(), FP(range.correction_factor()) / FP(Certain)});
    }
    return personality;
}

FP RobotPersonality::CorrectionFactor(int lead) const
{
    FP factor;
    // There is no break on a hit: with ranges [0, 100) and [50, 200), a lead of 60 takes the
    // second factor, and a lead of 200 finds none.
    for (const Correction& correction : corrections)
    {
        if (correction.min <= lead && lead < correction.max)
            factor = correction.factor;
    }
    return factor;
}

} // namespace brigade
