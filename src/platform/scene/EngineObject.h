#pragma once

#include <memory>

namespace brigade
{

template <class T>
class Handle;

/// What the scene can destroy while others still refer to it. Keep a Handle to it, never a pointer, beyond one call.
class EngineObject
{
public:
    virtual ~EngineObject() { *mLife = Life::Gone; }
    EngineObject(const EngineObject&) = delete;
    EngineObject& operator=(const EngineObject&) = delete;

    /// A number of its own, never used again in this process.
    int InstanceId() const { return mInstanceId; }

    /// False from the moment of its destruction on; the memory stays until the end of the frame.
    bool IsAlive() const { return *mLife == Life::Alive; }

protected:
    EngineObject() = default;

    void MarkDead() { *mLife = Life::Ending; }

private:
    template <class T>
    friend class Handle;

    enum class Life
    {
        Alive,
        Ending, ///< destroyed, but still there for its last callbacks
        Gone
    };

    static inline int sLastId = 0;

    const std::shared_ptr<Life> mLife = std::make_shared<Life>(Life::Alive);
    const int mInstanceId = ++sLastId;
};

} // namespace brigade
