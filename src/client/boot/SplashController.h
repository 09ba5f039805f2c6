#pragma once

#include "client/boot/SplashView.h"
#include "frontend/ui/BaseController.h"

namespace brigade
{

/// Owns the splash view, to which it hands the hot update.
class SplashController : public BaseController
{
public:
    explicit SplashController(std::unique_ptr<HotResourceManager> update)
    {
        Init<SplashView>(SplashView::ResourceId, nullptr);
        if (SplashView* const view = GetView<SplashView>())
            view->SetUpdate(std::move(update));
    }
};

} // namespace brigade
