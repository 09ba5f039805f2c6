#pragma once

#include "fixedpoint/FPVector.h"
#include "view/base/MonoEventable.h"
#include "view/base/PredictionViewData.h"
#include <optional>
#include <vector>

namespace brigade
{

/// A view with a logic position, which it may run ahead of while prediction is on.
class MonoPredictable : public MonoEventable
{
public:
    ~MonoPredictable() override;

    int BindGuid = 0;        ///< the battle object that it shows
    bool IsConveyor = false; ///< a container that carries its content along

    int GetBindGUID() const { return BindGuid; }
    void SetConveyor(bool value) { IsConveyor = value; }

    // Prediction; these do nothing while it is off.

    /// Registers the view with the prediction manager, or unregisters it.
    void SetPredictionEnable(bool enable);
    virtual void PredictionReset();
    virtual void PredictionClear();
    virtual void ClearPredictionData();
    virtual void OnPredictionAxisBegin();
    virtual void OnPredictionAxisRevise();
    virtual void OnPredictionAxisEnd();
    virtual void CachePredictionData(Vector3 axis, int stepCount);
    /// The logic delta: the movement of the latest step.
    Vector3 GetPredictionAxis() const;

    // Placement

    /// The model glides there, so that it moves in every frame, unless that is further than a step goes.
    virtual void SetPosition(FPVector position);
    /// Moves a gliding model for one frame.
    void Glide();
    /// Sets the yaw in degrees.
    virtual void SetRotation(FP angle);
    /// Jumps there in every mode.
    virtual void SetForcePosition(FPVector position);
    virtual void SetForceRotation(FP angle);
    /// Does nothing without a parent, while the model glides, or while predicted moves are queued.
    void SetLocalPosition(Vector3 position);
    /// Takes x and z as they are, and adds y to the recorded height.
    void AppendPosition(Vector3 position);

protected:
    /// Takes a logic position; the first one of a step also moves the previous position on.
    void RecordPosition(FPVector position);
    /// Makes the logic delta zero after a step without a position.
    void ForgetDeltaWhenStill();
    /// Moves the model for one frame on a critically damped spring.
    void SmoothTowards(Vector3 target);
    /// Turns the model for one frame.
    void TurnTowards(Quaternion target);
    /// Leaves the model where it is, turned as the simulation has it.
    void StopGliding();

    std::vector<PredictionViewData> PredictionViewQueue; ///< oldest first
    bool PredictableNode = false;                        ///< registered with the prediction manager
    Vector3 RealPositionCurrent;                         ///< the latest logic position
    Vector3 RealPositionPrevious;                        ///< the one before the latest step; zero when unknown
    int RealPositionUpdateFrame = 0;                     ///< the step in which that was taken
    Vector3 PositionDampVelocity;
    float PositionSmoothDampTime = 0.04F;

private:
    struct Pose
    {
        Vector3 position;
        Quaternion rotation;
    };
    std::optional<Pose> mGlide; ///< where the simulation has it, until the model is there too
};

} // namespace brigade
