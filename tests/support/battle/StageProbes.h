/*
 * Gives tests short access to the running battle's managers and records what the battle sends out.
 * SentReports and SentAnalytics take the place of a port for as long as they live and store each
 * call in public members. HeardNumbers does the same for one event of either bus. A probe must
 * exist before the calls that it is to record.
 */
#pragma once

#include "battle/ports/BattleAnalytics.h"
#include "battle/ports/BattleServer.h"
#include "battle/stages/LogicStageManager.h"
#include "battle/stages/TeamManager.h"
#include "battle/statistics/GameInfoRecorder.h"
#include "data/BattleStatistics.h"
#include "events/EventBus.h"

#include <map>
#include <memory>
#include <string>
#include <vector>

namespace brigade
{

inline LogicStageManager& TheStage()
{
    return *LogicStageManager::Instance();
}

inline TeamManager& TheTeams()
{
    return *TeamManager::Instance();
}

inline GameInfoRecorder& TheRecorder()
{
    return *GameInfoRecorder::Instance();
}

/// The stage mode; throws when it is of another kind.
template <class Mode = AbstractStageMode>
Mode& TheMode()
{
    // The cast is to a reference, so a mode of another kind raises std::bad_cast instead of giving
    // a null pointer. A race mode must already exist, as its pointer is dereferenced first.
    return dynamic_cast<Mode&>(*TheStage().RaceMode());
}

/// Keeps what a battle reports to the servers while it lives.
class SentReports : public BattleServer
{
public:
    void SendResult(const BattleStatistics& report) override { toBattleServer.push_back(report); }
    void SendMissionEnd(bool win, bool) override { missionsWon.push_back(win); }
    void CloseBattleSession() override { closed = true; }

    std::string SendPveStageEnd(const BattleStatistics& report) override
    {
        toGameServer.push_back(report);
        return "encoded";
    }
    std::string EncodePveStageEnd(const BattleStatistics&) override { return "encoded"; }

    std::vector<BattleStatistics> toBattleServer;
    std::vector<BattleStatistics> toGameServer;
    std::vector<bool> missionsWon;
    bool closed = false;

private:
    // Declared after the lists, so it is destroyed before them and the port is given back while
    // they still exist.
    ScopedPlug<BattleServer> mPlug{*this};
};

/// Keeps the analytics and monitoring events while it lives.
class SentAnalytics : public BattleAnalytics
{
public:
    void LogAppEvent(std::string_view name, Params params) override { Keep(name, params); }
    void LogAppQdaEvent(std::string_view name, Params params) override { Keep(name, params); }
    void RUM(std::string_view name, Params params) override { Keep(name, params); }
    std::string ServerBattleUid() override { return "uid"; }

    std::vector<std::string> names;
    // Holds the last value for each key, while names holds every event in order. If an event is
    // sent with n=1 and again with n=2, names has it twice and values has just "2".
    std::map<std::string, std::map<std::string, std::string>> values; ///< by event and key

private:
    void Keep(std::string_view name, Params params)
    {
        names.emplace_back(name);
        for (const auto& [key, value] : params)
        {
            const int* number = std::get_if<int>(&value);
            values[names.back()][std::string(key)] =
                number ? std::to_string(*number) : std::string(std::get<std::string_view>(value));
        }
    }

    ScopedPlug<BattleAnalytics> mPlug{*this};
};

/// Keeps the whole numbers of each dispatch of an event while it lives.
class HeardNumbers
{
public:
    using Calls = std::vector<std::vector<int64_t>>;

    /// Listens as a script does, to any event of the view bus.
    explicit HeardNumbers(int event) : mEvent(event) { EventManager.AddEventListener(mEvent, mScript); }

    /// Listens to an event of the logic bus that carries whole numbers only.
    template <class... Numbers>
    explicit HeardNumbers(LogicEvent<void(Numbers...)> event)
        : mFacts(LogicEventManager.Subscribe(event, Listen<&Script::Hear<Numbers...>>(mScript.get())))
    {
    }

    ~HeardNumbers() { EventManager.RemoveListener(mEvent, *mScript); }

    const Calls& All() const { return mScript->calls; }
    size_t Count() const { return All().size(); }

private:
    struct Script : ScriptListener
    {
        // Adds an entry even when no argument is a number, so Count is the number of dispatches.
        // Flags become 0 or 1 and other kinds are dropped: 5, a text and true give {5, 1}.
        void Call(std::span<const EventValue> arguments) override
        {
            std::vector<int64_t>& numbers = calls.emplace_back();
            for (const EventValue& argument : arguments)
            {
                if (const auto* number = std::get_if<int64_t>(&argument))
                    numbers.push_back(*number);
                else if (const auto* flag = std::get_if<bool>(&argument))
                    numbers.push_back(*flag);
            }
        }
        // Compares by identity, so removal takes out this probe's listener and not another one on
        // the same event.
        bool Equals(const ScriptListener& other) const override { return this == &other; }

        template <class... Numbers>
        void Hear(Numbers... numbers)
        {
            calls.push_back({static_cast<int64_t>(numbers)...});
        }

        Calls calls;
    };

    int mEvent = 0;
    // Must stay above mFacts, whose initializer already uses the script; it also outlives the
    // subscription that way.
    std::shared_ptr<Script> mScript = std::make_shared<Script>();
    Subscription mFacts;
};

} // namespace brigade
