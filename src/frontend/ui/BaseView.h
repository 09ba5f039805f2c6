#pragma once

#include "frontend/ui/BaseUI.h"

#include <vector>

namespace brigade
{

class BaseController;

/// A whole screen: a node "Base", the children of "Stage" of which one shows, and perhaps a button "_btn_close".
class BaseView : public BaseUI
{
public:
    int CurStage = 0;

    /// Shows one stage and hides the others. Stages are known from the view's start on.
    void ChangeStage(int stage, bool callback);

    void SetControl(BaseController* controller) { mControl = controller; }

    /// Null without a controller; throws std::bad_cast for one of another class.
    template <class T>
    T* GetControl() const
    {
        return mControl ? &dynamic_cast<T&>(*mControl) : nullptr;
    }

    // Both go to the controller.
    void DoClose();
    void SetActive(bool active);
    using BaseUI::SetActive;

    /// Looks in the base, then in each stage, then below the view itself.
    Transform* Find(std::string_view name) override;

protected:
    void StartBase() override;
    void OnDestroyBase() override {}
    virtual void ChangeStageCallBack(int /*stage*/) {}

private:
    void CollectStages();

    Handle<Transform> mBase;
    std::vector<Handle<SceneObject>> mStages;
    BaseController* mControl = nullptr;
};

} // namespace brigade
