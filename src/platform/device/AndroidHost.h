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

    /// The same with arguments. An object among them that is ours is called through its Invoke, on any thread.
    virtual AndroidObject::Pointer Construct(std::string_view /*className*/,
                                             const std::vector<AndroidObject::Value>& /*arguments*/)
    {
        return nullptr;
    }

    /// Shows the page of an application in a store application; both are named by their package identifiers.
    virtual void OpenStorePage(std::string_view /*application*/, std::string_view /*store*/) {}
};

} // namespace brigade
