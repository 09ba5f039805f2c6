#pragma once

#include "client/boot/SplashView.h"
#include "frontend/ui/BaseController.h"

namespace brigade
{

/// Owns the splash view.
class SplashController : public BaseController
{
public:
    SplashController() { Init<SplashView>(SplashView::ResourceId, nullptr); }
};

} // namespace brigade
