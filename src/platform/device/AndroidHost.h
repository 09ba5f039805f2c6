#pragma once

#include "core/Port.h"
#include "platform/device/AndroidObject.h"

#include <memory>

namespace brigade
{

/// The way into the application's Android half.
class AndroidHost : public Port<AndroidHost>
{
public:
    /// The activity of the running application. Never null: by default the device answers for itself.
    virtual AndroidObject::Pointer Activity() { return std::make_shared<AndroidObject>(); }
};

} // namespace brigade
