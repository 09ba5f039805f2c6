/*
 * Keeps the settings for drawing the lattice in public fields and lists them in Describe under the
 * names by which they are stored.
 */
#pragma once

#include "authoring/AuthoringComponent.h"

namespace brigade
{

/// How the editor draws the lattice.
class GridEditorHelper final : public AuthoringComponent
{
public:
    Color lineColor{0, 0, 1, 1};
    float gridUnit = 1;
    int rangeW = 40;
    int rangeH = 40;
    Vector3 gridOffset{0.5F, 0, 0.5F};
    bool showLabel = true;
    Color labelColor{0, 1, 0, 1};
    bool topDownGrid = true;

    void Reset() override
    {
        Object().SetName("~~ 显示格子 ~~");
        GetTransform().SetPosition({});
    }

private:
    void Describe(Fields& fields) override
    {
        // A key is what ties a stored value to its field, so renaming one cuts it off from data
        // saved earlier.
        fields("LineColor", lineColor);
        fields("GridUnit", gridUnit);
        fields("RangeW", rangeW);
        fields("RangeH", rangeH);
        fields("GridOffset", gridOffset);
        fields("ShowLabel", showLabel);
        fields("LabelColor", labelColor);
        fields("topDownGrid", topDownGrid);
    }
};

} // namespace brigade
