/*
 * Helpers for tests of robot chefs: some build table rows to hand to a Kitchen when it is made,
 * others reach into the running kitchen to change a chef or read his mind, tree and dish count.
 */
#pragma once

#include "battle/ai/decisions/AiManager.h"
#include "battle/ai/decisions/CommonCharacterAgent.h"
#include "battle/ai/decisions/PlayerAiComponent.h"
#include "battle/ports/IState.h"
#include "battle/properties/PropertyData.h"
#include "battle/statistics/GameInfoRecorder.h"
#include "support/battle/Kitchen.h"

#include <fmt/core.h>

namespace brigade::robots
{

/// The sample dishes, by their formulas.
enum Dish
{
    // The numbers go into the menu row as they are, so they have to match the formulas in the
    // tables, gaps included.
    Stew = 1,
    Salad = 2,
    Shake = 3,
    Sashimi = 4,
    FishermansPlate = 8,
    Sushi = 9,
    Dumplings = 10,
    Pizza = 11,
    IceCream = 12,
    PumpkinSoup = 13
};

/// Rows for a score race that always has so many orders, all for one dish.
inline TableRowTexts OrdersOf(Dish dish, int count, TableRowTexts more = {})
{
    more.push_back(MenuRow(1, {dish}));
    // All three counts take the same number, so a count of 1 keeps exactly one order open.
    more.emplace_back(
        "order", fmt::format("id_key: 1001 first_order_count: {0} min_order_count: {0} max_order_count: {0}", count));
    return more;
}

/// A change to the behaviour of all sample robots.
inline TableRowTexts Behaviour(const std::string& fields)
{
    // The fields are appended as text after the key, so they must be written as "name: value"
    // pairs.
    return {{"robot_behavior_config", "robot_id_key: 1 " + fields}};
}

/// A debuff that does nothing but stay.
struct Affliction : IState
{
    // Keeps only a view of the text, which must outlive the state; a string literal does.
    explicit Affliction(std::string_view stateId) : id(stateId) {}
    int _id() const override { return 1; }
    int _uuid() const override { return 1; }
    std::string_view _state_id() const override { return id; }
    Superposition _superposition() const override { return Superposition::Replace; }
    int _buff_level() const override { return 1; }
    int _priority() const override { return 0; }
    int _status() const override { return -1; }
    bool HasEffectType(EffectType) const override { return false; }
    // It lasts because of this flag; all its times are 0 and their setters do nothing.
    bool _forever() const override { return true; }
    FP _default_full_time() const override { return 0; }
    FP _full_time() const override { return 0; }
    void SetFullTime(FP) override {}
    FP _exist_time() const override { return 0; }
    void SetExistTime(FP) override {}
    void SetLeftTime(FP) override {}
    void enter_state() override {}
    void update_state(FP) override {}
    void level_up(int) override {}
    void end_state() override {}
    void anim_action() override {}

    std::string_view id;
};

inline void Afflict(AbstractMoveable& victim, std::string_view stateId)
{
    victim.Data()->AddState(std::make_shared<Affliction>(stateId));
}

inline PlayerAiComponent& MindOf(const Kitchen& kitchen, int seat = 0)
{
    return *PlayerAiComponent::Of(&kitchen.Chef(seat));
}

inline std::string_view TreeOf(const Kitchen& kitchen, int seat = 0)
{
    // A seat played by a human has no agent, so ask only for seats that a robot holds.
    return MindOf(kitchen, seat).Agent()->CurrentTree();
}

inline int DishesOf(const Kitchen& kitchen, int seat)
{
    // Finished orders are counted by player id, not by seat.
    return GameInfoRecorder::Instance()->GetFinishOrderTimes(kitchen.Chef(seat).PlayerId());
}

} // namespace brigade::robots
