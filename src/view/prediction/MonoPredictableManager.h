#pragma once

#include "core/Singleton.h"
#include "events/Subscription.h"

#include <array>
#include <vector>

namespace brigade
{

class MonoPlayer;
class MonoPredictable;

/// Turns the lockstep clock's three events into the prediction of the registered views: begin queues a move, revise
/// confirms one, end replays the rest. In every mode the end also moves the models that glide, and then the camera.
class MonoPredictableManager : public Singleton<MonoPredictableManager>
{
public:
    void Initialize();
    void Clear() override;

    /// The views that are predicted. They unregister before they end.
    void Add(MonoPredictable* view) { mPredictions.push_back(view); }
    void Remove(MonoPredictable* view) { std::erase(mPredictions, view); }

    /// Every chef, predicted or not.
    void AddPlayer(MonoPlayer* view) { mPlayerPredictions.push_back(view); }
    void RemovePlayer(MonoPlayer* view) { std::erase(mPlayerPredictions, view); }

    void OnAxisViewPredictionBegin();
    void OnAxisViewPredictionRevise();
    void OnAxisViewPredictionEnd();

private:
    void PushChefsApart();

    std::vector<MonoPredictable*> mPredictions;
    std::vector<MonoPlayer*> mPlayerPredictions;
    std::array<Subscription, 3> mSubscriptions;
};

} // namespace brigade
