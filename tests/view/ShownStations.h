#pragma once

#include "battle/entities/MoveableManager.h"
#include "battle/kitchen/Station.h"
#include "framework/resources/ResManager.h"
#include "platform/FrameLoop.h"
#include "platform/animation/Animator.h"
#include "platform/audio/AudioSource.h"
#include "platform/io/Json.h"
#include "platform/scene/SceneManager.h"
#include "support/CapturedLog.h"
#include "support/Existing.h"
#include "support/battle/Kitchen.h"
#include "support/battle/ShownBattle.h"
#include "view/flow/MonoMoveableManager.h"
#include "view/stations/MonoStation.h"

#include <fmt/format.h>
#include <gtest/gtest.h>
#include <optional>

namespace brigade
{

/// A sample stage with its views, in which nobody moves. Stations are named by their keys in its plan. An error in the
/// log fails the test.
class ShownStations : public testing::Test
{
protected:
    void Start(const RoomSetup& setup) { battle.emplace(game, setup); }

    void TearDown() override
    {
        battle.reset();
        for (const CapturedLog::Line& line : log.lines)
            EXPECT_NE(line.level, LogLevel::Error) << line.text;
    }

    static Station& Logic(std::string_view key) { return LocalBattle::StationOf(key); }

    template <class View = MonoStation>
    static View& ViewOf(const AbstractMoveable& object)
    {
        return dynamic_cast<View&>(Existing(MonoMoveableManager::Instance()->Find(object.GetGuid())));
    }

    template <class View = MonoStation>
    static View& ViewOf(std::string_view key)
    {
        return ViewOf<View>(Logic(key));
    }

    /// Lets frames pass while the battle stands still.
    static void Wait(double seconds)
    {
        for (int frame = 0; frame < Seconds(seconds); ++frame)
            FrameLoop::Run(1 / 30.0);
    }

    /// The first object of that name, at any depth, that is switched on; null when there is none.
    static Transform* Visible(const MonoMoveable& view, std::string_view name)
    {
        for (Transform* const node : view.sceneObject->GetComponentsInChildren<Transform>())
            if (node->Object().Name().starts_with(name))
                return node;
        return nullptr;
    }

    static Animator& AnimatorOf(const MonoMoveable& view)
    {
        return *view.sceneObject->GetComponentsInChildren<Animator>().at(0);
    }

    /// Gives it these triggers, and no transition that takes them.
    static void KeepTriggers(Animator& animator, std::string_view names)
    {
        animator.SetController(AnimatorController::Read(
            *Json::Parse(fmt::format(R"({{"triggers": {}, "states": {{"Idle": {{}}}}}})", names))));
    }

    /// Those of these triggers that are set, which are then reset.
    static std::string TakeTriggers(Animator& animator, std::initializer_list<std::string_view> names)
    {
        std::string set;
        for (const std::string_view name : names)
        {
            if (animator.GetBool(name))
                set += (set.empty() ? "" : " ") + std::string(name);
            animator.ResetTrigger(name);
        }
        return set;
    }

    /// Whether the sound of that file's name is playing.
    static bool Sounds(const std::string& name)
    {
        const auto clip =
            ResManager::Load<AudioClip>("SoundClips/Effect/@stations/" + name + ".wav", ResLoaderType::Add);
        return SceneManager::FindComponent<AudioSource>([&](const AudioSource& source)
                                                        { return source.IsPlaying() && source.Clip() == clip; });
    }

    CapturedLog log;
    SampleGame game;
    std::optional<ShownBattle> battle;
};

} // namespace brigade
