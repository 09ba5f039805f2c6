#pragma once

#include <utility>

namespace brigade
{

/// Base of a port: a small interface through which a folder calls what lies below it, such as
/// `class TableSource : public Port<TableSource>`. The interface's own methods are its do-nothing default.
template <class Interface>
class Port
{
public:
    virtual ~Port() = default;

    /// The implementation that is plugged in, or the default.
    static Interface& Instance() { return sPlugged ? *sPlugged : Default(); }

    /// Whether it is more than the default.
    static bool IsPlugged() { return sPlugged != nullptr; }

    /// Plugs an implementation in, or none, and returns the one before. The caller keeps it alive.
    static Interface* Plug(Interface* implementation) { return std::exchange(sPlugged, implementation); }

private:
    static Interface& Default()
    {
        static Interface nothing;
        return nothing;
    }

    static inline Interface* sPlugged = nullptr;
};

/// Keeps an implementation plugged into its port while it lives, then restores the one before.
template <class Interface>
class ScopedPlug
{
public:
    explicit ScopedPlug(Interface& implementation) : mPrevious(Interface::Plug(&implementation)) {}
    ~ScopedPlug() { Interface::Plug(mPrevious); }
    ScopedPlug(const ScopedPlug&) = delete;
    ScopedPlug& operator=(const ScopedPlug&) = delete;

private:
    Interface* mPrevious;
};

} // namespace brigade
