#include "view/items/MonoTrain.h"

#include "battle/engine/EngineBattle.h"
#include "battle/stages/LogicStageManager.h"
#include "battle/stages/items/ItemTrain.h"
#include "battle/stages/modes/PVERaceMode.h"
#include "config/DataManager.h"
#include "core/Clock.h"
#include "platform/animation/Animator.h"
#include "platform/audio/AudioSource.h"
#include "platform/scene/Transform.h"
#include "view/flow/BaseMonoManager.h"
#include "view/flow/MonoSoundManager.h"

#include "PB_MapStationData.pb.h"
#include "battleinfo.pb.h"
#include "train.pb.h"

#include <cmath>
#include <limits>
#include <optional>

namespace brigade
{

namespace
{

/// A start or an end that the schedule does not reach.
constexpr float Never = std::numeric_limits<float>::infinity();

/// Null when the record's path leads nowhere.
Transform* FindTrainPart(const PB_MapStationData::PB_MapSceneObject& record)
{
    const Handle<SceneObject>& root = BaseMonoManager::Instance()->SceneRoot;
    Transform* node = root ? &root->GetTransform() : nullptr;
    for (const int index : record.pathindex())
        node = node ? node->GetChild(index) : nullptr;
    return node;
}

/// The schedule's clock, in milliseconds: battle time, which is the same for whoever comes back. In an adventure it
/// stands until the opening story is over.
float ScheduleTime()
{
    const EngineBattle& engine = *EngineBattle::Instance();
    const auto* const adventure = dynamic_cast<PVERaceMode*>(LogicStageManager::Instance()->RaceMode());
    const int start = adventure ? adventure->StartStep() : 1;
    return start == 0 ? 0 : (FP(engine.StepCountClient() - start) * engine.FrameLength()).AsFloat();
}

/// The latest of the moments first, first + period ... that lies in (from, to].
std::optional<float> LatestRecurrence(float first, float period, float from, float to)
{
    if (to < first)
        return std::nullopt;
    const float latest = first + std::floor((to - first) / period) * period;
    return latest > from ? std::optional(latest) : std::nullopt;
}

} // namespace

void MonoTrain::MonoRebind(SceneObject& object)
{
    MonoMove::MonoRebind(object);
    ResetTrain();
    // Where something rides on it, its model lies one level deeper.
    if (const Transform* const model = transform->GetChild(0))
        if (const auto animators = model->Object().GetComponentsInChildren<Animator>(true); !animators.empty())
            mAnim = animators.front();

    const auto* const train = dynamic_cast<ItemTrain*>(LogicSelf());
    if (train && train->PbTrain())
    {
        ReadSchedule(train->PbTrain()->train_id());
        SetTrain(*train->PbTrain());
    }
}

void MonoTrain::ReadSchedule(int trainId)
{
    for (const int id : EngineBattle::Instance()->DataStage()->train_resource())
    {
        const auto* const row = DataManager::Instance()->Get<RES::PB_Train>(id);
        if (!row || row->train_id() != trainId || row->loop_time() <= 0)
            continue;
        const auto first = static_cast<float>(row->start_time());
        const auto loop = static_cast<float>(row->loop_time());
        for (const auto& time : row->play_time())
        {
            // What lies beyond the loop is never reached; nor is an end at its start or at the loop's end.
            const auto start = static_cast<float>(time.start_time());
            const auto end = static_cast<float>(time.end_time());
            mTrainResource.push_back({.start = start >= loop ? Never : first + start,
                                      .end = end >= loop || end == start ? Never : first + end,
                                      .loopTime = loop,
                                      .isLight = row->resource_type() == RES::TRAIN_RESOURCE_TYPE_ANIMATOR,
                                      .resourceId = row->resource_id()});
        }
    }
}

void MonoTrain::SetTrain(const PB_MapStationData::PB_MapTrain& record)
{
    for (const auto& wheel : record.wheels())
        if (Transform* const node = FindTrainPart(wheel))
            mWheels.emplace_back(node);
    for (const auto& light : record.lights())
        if (const Transform* const node = FindTrainPart(light))
            mLights.emplace_back(node->GetComponent<Animator>());
}

void MonoTrain::MonoClear()
{
    ResetTrain();
    MonoMove::MonoClear();
}

void MonoTrain::ResetTrain()
{
    for (const auto& [id, source] : mAudioResource)
        MonoSoundManager::Instance()->StopSound(source);
    mAudioResource.clear();
    mWheels.clear();
    mLights.clear();
    mTrainResource.clear();
    mAnim = nullptr;
    mRunTime = 0;
    mIsMove = false;
}

void MonoTrain::OnItemMoving(bool move)
{
    mIsMove = move;
    if (mAnim)
        mAnim->SetBool("Train_Run", move);
}

void MonoTrain::Update()
{
    MonoMove::Update();
    if (Clock::DeltaTime() == 0 || EngineBattle::Instance()->GetEnginePeriod() == EnginePeriod::Settle)
        return;
    if (mIsMove)
        UpdateWheels();
    TrainStart(mRunTime, ScheduleTime());
    mRunTime = ScheduleTime();
}

void MonoTrain::UpdateWheels()
{
    const Quaternion turn = FromEuler({0, 0, 2});
    for (const auto& wheel : mWheels)
        if (wheel)
            wheel->SetLocalRotation(Normalized(wheel->LocalRotation() * turn));
}

void MonoTrain::TrainStart(float preTime, float time)
{
    // Ends come first, so that a window which begins as another one ends stays open.
    for (const Window& window : mTrainResource)
        if (LatestRecurrence(window.end, window.loopTime, preTime, time))
            Switch(window, false);

    // One that has both begun and ended since the last frame stays closed.
    for (const Window& window : mTrainResource)
        if (const auto start = LatestRecurrence(window.start, window.loopTime, preTime, time))
            if (time - *start < window.Length())
                Switch(window, true);
}

void MonoTrain::Switch(const Window& window, bool on)
{
    MonoSoundManager& sounds = *MonoSoundManager::Instance();
    if (window.isLight)
        SetLight(on);
    else if (on && !mAudioResource.contains(window.resourceId))
        mAudioResource[window.resourceId] = sounds.PlaySound(window.resourceId, true);
    else if (!on)
        if (const auto playing = mAudioResource.extract(window.resourceId))
            sounds.StopSound(playing.mapped());
}

void MonoTrain::SetLight(bool work)
{
    for (const auto& light : mLights)
    {
        if (!light)
            continue;
        light->ResetTrigger(work ? LightStop : LightWork);
        light->SetTrigger(work ? LightWork : LightStop);
    }
}

} // namespace brigade
