#pragma once

#include "core/DebugModel.h"
#include "events/EventBus.h"
#include "events/Subscription.h"

#include <utility>
#include <vector>

namespace brigade
{

/// One kind of hint. Disabled, it has no listener and no timer and shows nothing; so it begins.
class WeakGuideBase
{
public:
    WeakGuideBase(const WeakGuideBase&) = delete;
    WeakGuideBase& operator=(const WeakGuideBase&) = delete;
    virtual ~WeakGuideBase() = default;

    bool Enable() const { return mEnable; }

    void EnableGuide(bool enable)
    {
        if (std::exchange(mEnable, enable) == enable)
            return;
        if (enable)
        {
            AddListener();
            OnEnable();
        }
        else
        {
            mListeners.clear();
            OnDisable();
        }
    }

    /// Ends the guide for good.
    virtual void Clear() { EnableGuide(false); }

    virtual void ShowGuide(bool show) = 0;

protected:
    explicit WeakGuideBase(std::string_view name) : mLog("green", name) { mLog.SetDebug(true); }

    /// Calls ListenTo for each of its events.
    virtual void AddListener() = 0;
    virtual void OnEnable() = 0;
    virtual void OnDisable() = 0;

    /// Listens on the view bus until the guide is disabled.
    void ListenTo(auto event, const auto& listener) { mListeners.push_back(EventManager.Subscribe(event, listener)); }

    DebugModel mLog;

private:
    bool mEnable = false;
    std::vector<Subscription> mListeners;
};

} // namespace brigade
