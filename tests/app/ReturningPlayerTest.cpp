#include "battle/engine/EngineBattle.h"
#include "battle/engine/LockStepActionManager.h"
#include "battle/engine/room/GameRoom.h"
#include "battle/ports/BattleServer.h"
#include "client/states/GameStateManager.h"
#include "client/states/LoadingScene.h"
#include "data/BattleFrame.h"
#include "platform/animation/Animation.h"
#include "platform/animation/Animator.h"
#include "platform/audio/AudioSource.h"
#include "platform/render/SpriteRenderer.h"
#include "platform/scene/VectorMath.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/Image.h"
#include "platform/ui/Label.h"
#include "support/Plugged.h"
#include "support/app/AppTest.h"
#include "support/battle/LocalBattle.h"
#include "view/camera/CameraControl.h"
#include "view/flow/BaseMonoManager.h"

#include <fmt/format.h>

namespace brigade
{
namespace
{

/// A battle server whose steps are empty, since computer chefs play in every seat.
class EmptySteps : public Plugged<BattleServer>
{
public:
    /// The client asks for what came before.
    explicit EmptySteps(int first) : mSent(first - 1) {}

    int Sent() const { return mSent; }
    void SendNext() { Send(++mSent); }

private:
    void ReportHistoryReq(int startFrame, int count) override
    {
        for (int step = startFrame; step < startFrame + count; ++step)
            Send(step);
        EngineBattle::Instance()->SetFlagHistoryRequesting(false);
    }

    static void Send(int step)
    {
        BattleFrame frame;
        frame.step = step;
        LockStepActionManager::Instance()->AddLockStepAction(frame);
    }

    int mSent;
};

/// Something that a player sees or hears, and where.
struct Impression
{
    std::string what;
    Vector3 place;

    bool Resembles(const Impression& other) const { return what == other.what && Length(place - other.place) < 0.2F; }
};
using Impressions = std::vector<Impression>;

std::string PathOf(const Transform& node)
{
    return (node.Parent() ? PathOf(*node.Parent()) + "/" : "") + node.Object().Name();
}

/// What differs by chance or by its phase, or tells a newcomer where he is.
bool IsPassing(std::string_view name)
{
    static constexpr std::array Names{"Lamp", "HeadArrow", "Notice", "Npc", "InnerPoint", "VFX", "Popup"};
    return std::ranges::count(Names, name) > 0;
}

/// Of a model that moves by itself, only where it stands counts.
void AddKitchen(Impressions& all, const Transform& node, const Transform* animated = nullptr)
{
    if (!node.Object().ActiveSelf() || IsPassing(node.Object().Name()))
        return;
    const auto* const animator = node.GetComponent<Animator>();
    if (!animated && (animator || node.GetComponent<Animation>()))
        animated = &node;
    const Vector3 place = animated ? animated->Position() : node.Position();
    if (const auto* const renderer = node.GetComponent<Renderer>())
    {
        const auto* const sprite = dynamic_cast<const SpriteRenderer*>(renderer);
        all.push_back({PathOf(node) + " " + (sprite && sprite->sprite ? sprite->sprite->Name() : ""), place});
    }
    if (animator && animator->Controller())
    {
        std::string flags;
        for (const AnimatorParameter& parameter : animator->Parameters())
            if (parameter.type == AnimatorParameterType::Bool && animator->GetBool(parameter.id))
                flags += " " + parameter.name;
        all.push_back(
            {fmt::format("{} plays{} with weight {}", PathOf(node), flags, animator->GetLayerWeight(1)), place});
    }
    for (int i = 0; i < node.ChildCount(); ++i)
        AddKitchen(all, *node.GetChild(i), animated);
}

void AddInterface(Impressions& all)
{
    for (const Canvas::Item& item : Canvas::Collect())
    {
        const Transform& node = item.graphic->GetTransform();
        bool isPassing = item.placement.alpha < 0.05F;
        for (const Transform* above = &node; above && !isPassing; above = above->Parent())
            isPassing = IsPassing(above->Object().Name());
        if (isPassing)
            continue;

        const auto* const label = dynamic_cast<const Label*>(item.graphic);
        const auto* const image = dynamic_cast<const Image*>(item.graphic);
        const Vector2 place = item.placement.frame.Bounds(item.placement.rect).Center() * 0.01F;
        const float fill = (image ? image->fillAmount : 1) * item.placement.alpha;
        all.push_back({PathOf(node) + " " +
                           (label                    ? label->text
                            : image && image->sprite ? image->sprite->Name()
                                                     : ""),
                       {place.x, place.y, fill}});
    }
}

Impressions LookAndListen()
{
    Impressions all;
    AddKitchen(all, BaseMonoManager::Instance()->SceneRoot->GetTransform());
    AddInterface(all);
    SceneManager::FindComponent<AudioSource>(
        [&](const AudioSource& source)
        {
            if (source.IsPlaying() && source.Loops())
                all.push_back({"sound " + source.Clip()->Name(), {}});
            return false;
        });
    const CameraControl& camera = *CameraControl::Instance();
    all.push_back({fmt::format("camera {}", static_cast<int>(camera.Mode())), camera.GetTransform().Position()});
    return all;
}

/// A line for each impression of only one of them: - for who stayed, and + for who came back.
std::string Difference(const Impressions& stayed, Impressions returned)
{
    std::string lines;
    const auto add = [&](char sign, const Impression& seen) {
        lines +=
            fmt::format("{} {} at {:.1f} {:.1f} {:.1f}\n", sign, seen.what, seen.place.x, seen.place.y, seen.place.z);
    };
    for (const Impression& seen : stayed)
    {
        const auto match = std::ranges::find_if(returned, [&](const auto& other) { return seen.Resembles(other); });
        if (match == returned.end())
            add('-', seen);
        else
            returned.erase(match);
    }
    for (const Impression& seen : returned)
        add('+', seen);
    return lines;
}

class ReturningPlayer : public AppTest, public testing::WithParamInterface<int>
{
protected:
    /// Enters the battle when it has got to that step.
    void Enter(int step)
    {
        app->EnterLobby();
        GameRoom& room = *GameRoom::Instance();
        room.InitStandAloneRoom(GetParam(), false);
        room.Seed = 1;
        for (int seat = 0; seat < std::ssize(room.GetPlayer()); ++seat)
        {
            auto& member = room.GetPlayer()[seat];
            member = std::make_shared<RoomPlayer>(seat, 1 + seat % 3, member->teamId);
        }
        room.SetSelfPlayer(room.GetPlayer()[0].get());
        EngineBattle::Instance()->SetAutoBeginBattle(true);
        server.emplace(step);
        GameStateManager::Instance()->ChangeState2GamePlay(LockStepMode::Server);
        ASSERT_TRUE(app->RunUntil([] { return EngineBattle::Instance()->GetEnginePeriod() > EnginePeriod::Init; }));
        const auto isShown = [&]
        {
            server->SendNext();
            return RunningApp::State() == "GamePlay" && !LoadingScene::Instance()->IsLoading();
        };
        ASSERT_TRUE(app->RunUntil(isShown));
    }

    /// Plays up to that step, and lets the picture come to rest.
    Impressions LookAt(int step)
    {
        while (server->Sent() < step)
        {
            server->SendNext();
            app->Frame();
        }
        app->Run(1);
        return RunningApp::State() == "GamePlay" ? LookAndListen() : Impressions();
    }

    std::optional<EmptySteps> server;
};

TEST_P(ReturningPlayer, SeesAndHearsWhatTheOthersDo)
{
    constexpr int Settling = Seconds(5);
    const std::array moments{Seconds(12), Seconds(30), Seconds(50), Seconds(75), Seconds(90)};
    Start();
    std::vector<Impressions> stayed;
    Enter(1);
    for (const int moment : moments)
    {
        Impressions seen = LookAt(moment + Settling);
        if (EngineBattle::Instance()->GetEnginePeriod() != EnginePeriod::Running)
            break;
        stayed.push_back(std::move(seen));
    }
    EXPECT_GE(stayed.size(), 2U);
    for (std::size_t i = 0; i < stayed.size(); ++i)
    {
        Enter(moments[i]);
        EXPECT_EQ(Difference(stayed[i], LookAt(moments[i] + Settling)), "") << moments[i] / 30 << " s";
    }
    server.reset();
}

INSTANTIATE_TEST_SUITE_P(Stages, ReturningPlayer, testing::ValuesIn(Stages::All), testing::PrintToStringParamName());

} // namespace
} // namespace brigade
