#pragma once

#include <memory>

namespace brigade
{

template <class T>
class Handle;

/// Base of scene objects and components, which may be destroyed while others refer to them. Keep a Handle, never a
/// pointer, beyond one call.
class EngineObject
{
public:
    virtual ~EngineObject() { *mLife = Life::Gone; }
    EngineObject(const EngineObject&) = delete;
    EngineObject& operator=(const EngineObject&) = delete;

    /// An id that is unique within this process.
    int InstanceId() const { return mInstanceId; }

    /// False from the callback of its destruction on; the memory stays until the end of the frame.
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
        Ending, ///< destroyed, but not freed before its final callbacks
        Gone
    };

    static inline int sLastId = 0;

    const std::shared_ptr<Life> mLife = std::make_shared<Life>(Life::Alive);
    const int mInstanceId = ++sLastId;
};

} // namespace brigade
