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

    /// A new object of a Java class, made without arguments; null without Android.
    virtual AndroidObject::Pointer NewObject(std::string_view /*className*/) { return nullptr; }
};

} // namespace brigade
