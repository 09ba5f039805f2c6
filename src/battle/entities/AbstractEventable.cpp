#include "battle/entities/AbstractEventable.h"

namespace brigade
{

AbstractEventable::~AbstractEventable()
{
    RemoveListeners();
}

void AbstractEventable::Clear()
{
    EvolutionManager::LogTrack(TraceId::EventableClear);
    RemoveListeners();
    mEventEnable = true;
}

void AbstractEventable::RemoveEventListener(int key, const EventListener& listener)
{
    // Another listener of that key stays recorded, so that Clear still takes it off the bus.
    if (const EventListener* recorded = mListeners.Find(key); recorded && *recorded == listener)
        mListeners.Remove(key);
    EventManager.RemoveListener(key, listener);
}

void AbstractEventable::RemoveListeners()
{
    for (const auto& [key, listener] : mListeners)
        EventManager.RemoveListener(key, listener);
    mListeners.clear();
}

} // namespace brigade
