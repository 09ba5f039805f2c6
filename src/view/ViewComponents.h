#pragma once

namespace brigade
{

/// Makes the components of the views known to scenes, models and scripts. Once, before the first scene loads.
void RegisterViewComponents();

} // namespace brigade
