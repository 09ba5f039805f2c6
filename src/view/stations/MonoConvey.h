#pragma once

#include "view/stations/MonoStation.h"

namespace brigade
{

/// A piece of conveyor belt.
class MonoConvey final : public MonoStation
{
public:
    MonoConvey() : MonoStation(ContainerType::Convey) { SetConveyor(true); }

    /// For a chef with empty hands it lights only what that chef would pick up.
    void SetHighLight(bool highLight, bool forbidden, MonoContainer* mono) override
    {
        if (!highLight || (mono && mono->GetTopContent()))
            return MonoStation::SetHighLight(highLight, forbidden, mono);

        // The belt itself stays dark, and its contents are not those of a table.
        MonoMoveable::SetHighLight(false, forbidden, mono); // NOLINT(bugprone-parent-virtual-call)
        for (const Handle<MonoMoveable>& content : _contents)
        {
            if (content)
                content->SetHighLight(true, forbidden, mono);
        }
    }
};

} // namespace brigade
