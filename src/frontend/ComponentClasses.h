#pragma once

namespace brigade
{

/// Makes the components of the front end known to scenes, models and scripts. Once, before the first scene loads.
void RegisterFrontendComponents();

} // namespace brigade
