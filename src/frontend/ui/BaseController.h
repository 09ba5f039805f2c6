#pragma once

#include "framework/ui/IUIActionHandler.h"
#include "frontend/ui/BaseView.h"

#include <concepts>
#include <string>

namespace brigade
{

class Canvas;

/// Owns one screen: makes its object, attaches its view, and ends both.
class BaseController : public IUIActionHandler
{
public:
    BaseController() = default;
    ~BaseController() override { DoClose(); }
    BaseController(const BaseController&) = delete;
    BaseController& operator=(const BaseController&) = delete;

    /// Makes the screen of a resource id. Without a parent or a canvas of its own it goes to the normal layer.
    template <std::derived_from<BaseView> View>
    void Init(int pathId, Transform* parent)
    {
        Init<View>(Instantiate(pathId), parent);
    }

    /// The same for a model among the packaged resources, named without its extension.
    template <std::derived_from<BaseView> View>
    void Init(const std::string& path, Transform* parent)
    {
        Init<View>(Instantiate(path), parent);
    }

    /// The same for an object that exists. The view starts before the next frame's updates.
    template <std::derived_from<BaseView> View>
    void Init(SceneObject* object, Transform* parent)
    {
        if (!object)
            return;
        Adopt(*object, parent, object->GetComponent<View>());
        mView = &object->AddComponent<View>();
        mView->SetControl(this);
    }

    /// Null without a view of that class.
    template <class View>
    View* GetView() const
    {
        return dynamic_cast<View*>(mView.Get());
    }

    void ChangeStage(int stage);
    void DoOpen() override {}
    void DoClose() final;
    void EnableCanvas(bool show);
    void SetActive(bool active);
    bool GetActive() const { return mObject && mObject->ActiveSelf(); }

private:
    static SceneObject* Instantiate(int pathId);
    static SceneObject* Instantiate(const std::string& path);

    /// `strayView` is one that the object's model brought along.
    void Adopt(SceneObject& object, Transform* parent, BaseView* strayView);

    Handle<BaseView> mView;
    Handle<SceneObject> mObject;
    Handle<Canvas> mCanvas; ///< the one that the model brought along
};

} // namespace brigade
