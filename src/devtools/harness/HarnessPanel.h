/*
 * Gives the harness's panels one way to be created from a resource, to reach their controls and to
 * hook up buttons, so that a template that does not fit the code fails at the first use.
 */
#pragma once

#include "framework/resources/InstancePoolManager.h"
#include "platform/ui/controls/Button.h"

#include <functional>
#include <stdexcept>
#include <string>

namespace brigade
{

/// Base of the harness's panels and list entries, which find their controls by name. A template that lacks one throws
/// std::runtime_error.
class HarnessPanel : public UiComponent
{
public:
    // An override has to end by calling this, as GameTestOB's does, or the panel stays.
    virtual void Close() { Object().Destroy(); }

protected:
    template <class T>
    static T& Instantiate(int resId, Transform& container)
    {
        SceneObject* const instance = InstancePoolManager::Instance()->Get(resId, &container);
        T* const panel = instance ? instance->GetComponent<T>() : nullptr;
        if (!panel)
            throw std::runtime_error("The resource " + std::to_string(resId) + " is no " + std::string(TypeName<T>()));
        return *panel;
    }

    // Looks the control up anew at each call and never returns null, so callers use the result
    // unchecked.
    template <class T>
    T& Control(std::string_view name) const
    {
        T* const control = FindBelow<T>(name);
        if (!control)
            throw std::runtime_error(Object().Name() + " lacks the control " + std::string(name));
        return *control;
    }

    void OnClick(std::string_view button, std::function<void()> action)
    {
        Control<Button>(button).onClick.AddListener(std::move(action), this);
    }
};

} // namespace brigade
