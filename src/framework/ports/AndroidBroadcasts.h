#pragma once

#include "core/Port.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace brigade
{

class AndroidObject;

/// Android's broadcast receivers.
class AndroidBroadcasts : public Port<AndroidBroadcasts>
{
public:
    using Listener = std::function<void(const std::shared_ptr<AndroidObject>& intent)>;

    /// Calls the listener, on any thread, for each broadcast of these actions.
    virtual void ListenToBroadcasts(const std::vector<std::string>& /*actions*/, Listener /*listener*/) {}

    /// Unregisters all listeners; none runs any more once this returns.
    virtual void ClearBroadcastReceivers() {}
};

} // namespace brigade
