#pragma once

#include "view/items/MonoMove.h"

#include <map>
#include <vector>

namespace PB_MapStationData
{
class PB_MapTrain;
} // namespace PB_MapStationData

namespace brigade
{

/// The view of a train. Its wheels follow the simulation; its lights and sounds follow a schedule of their own.
class MonoTrain final : public MonoMove
{
public:
    static constexpr std::string_view LightWork = "work";
    static constexpr std::string_view LightStop = "timeout";

    void MonoRebind(SceneObject& object) override;
    void MonoClear() override;
    void Update() override;
    void OnItemMoving(bool move) override;

    /// Plays the part of the schedule between two readings of its clock, in milliseconds.
    void TrainStart(float preTime, float time);
    void SetLight(bool work);

private:
    /// A period in which the lights are on or a sound loops. It returns with each loop of its row of the table "train".
    struct Window
    {
        float start; ///< the first time, on the schedule's clock
        float end;
        float loopTime;
        bool isLight;
        int resourceId;

        /// An end before the start is that of the next loop.
        float Length() const { return end > start ? end - start : end + loopTime - start; }
    };

    void SetTrain(const PB_MapStationData::PB_MapTrain& record);
    void ReadSchedule(int trainId);
    void UpdateWheels();
    void Switch(const Window& window, bool on);
    /// Stops its sounds and forgets its parts and its schedule.
    void ResetTrain();

    std::vector<Handle<Transform>> mWheels;
    std::vector<Handle<Animator>> mLights;
    std::vector<Window> mTrainResource;
    std::map<int, Handle<AudioSource>> mAudioResource; ///< what is playing, by resource id
    Handle<Animator> mAnim;
    float mRunTime = 0; ///< up to where the schedule has been played
    bool mIsMove = false;
};

} // namespace brigade
