#pragma once

#include "core/Port.h"
#include <string_view>

namespace brigade
{

/// The script functions that the views call.
class ViewScripts : public Port<ViewScripts>
{
public:
    virtual void InitLuaMonoBattle() {}
    virtual void ClearLuaMonoBattle() {}
    virtual void ShowPanel(int /*panelId*/) {}
    virtual void BackPanel(int /*panelId*/) {}
    /// Shows the error tip of a text key.
    virtual void OpenTipWithError(std::string_view /*key*/, bool /*flag*/) {}
};

} // namespace brigade
