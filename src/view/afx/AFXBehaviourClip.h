#pragma once

namespace brigade
{

class AFXBehaviour;

/// One timed element of an effect animation. Times are seconds on its player's clock.
class AFXBehaviourClip
{
public:
    const int InstanceID = sGenId++; ///< never used twice
    float StartTime = 0;
    float Duration = 0;
    bool IsAnimStopStop = true; ///< ends when the animation stops
    bool IsAnimEndStop = true;  ///< ends when the animation ends

    explicit AFXBehaviourClip(AFXBehaviour& player) : Afx(player) {}
    virtual ~AFXBehaviourClip() = default;

    float EndTime() const { return StartTime + Duration; }
    bool Done() const { return mDone; }

    virtual void Start() {}
    virtual void Update(float /*deltaTime*/) {}

    /// Only the first stop has an effect, and answers true.
    bool Stop()
    {
        if (mDone)
            return false;
        mDone = true;
        OnStop();
        return true;
    }

protected:
    /// Takes the timing fields that every kind of record has.
    template <class Record>
    AFXBehaviourClip(AFXBehaviour& player, const Record& record)
        : StartTime(record.starttime()), Duration(record.duration()), IsAnimStopStop(record.stopatanimationstop()),
          IsAnimEndStop(record.stopatanimationend()), Afx(player)
    {
    }

    /// Also runs for a clip that never started.
    virtual void OnStop() {}

    AFXBehaviour& Afx;

private:
    static inline int sGenId = 1;

    bool mDone = false;
};

} // namespace brigade
