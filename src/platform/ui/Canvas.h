#pragma once

#include "platform/scene/Instances.h"
#include "platform/ui/Graphic.h"

#include <span>

namespace brigade
{

class Camera;

/// Shows the UI elements below it, parents first. A canvas with none above it covers the screen and scales what it
/// holds; one within another only sorts and hides.
class Canvas : public UiComponent, public Instances<Canvas>
{
public:
    /// A graphic as it stands on the screen.
    struct Item
    {
        Graphic* graphic;
        Placement placement;
        bool catchesPresses;
        int sortingOrder, sequence;
    };

    /// A greater one is in front. Within another canvas, 0 keeps its place there; any other also escapes its masks.
    int sortingOrder = 0;

    /// What must fit on the screen, in its own units; it grows along one axis to cover the rest. Zero counts pixels.
    Vector2 referenceResolution{1280, 720};

    /// With a camera it stands in the world so as to fill its view; without, a unit of the world is a pixel.
    Handle<Camera> camera;
    float planeDistance = 100;

    Canvas() : Instances(this) {}

    /// Fits the canvases to the screen and lays their elements out. The frame loop calls it.
    static void UpdateAll();

    /// Every graphic that shows, back to front. Good until the scene changes or this is called again.
    static std::span<const Item> Collect();

    /// Fills a list with all that shows.
    static void DrawAll(UiDrawList& list);

    /// The map from the space of a UI element to the screen.
    static UiFrame FrameOf(const Transform& element);

protected:
    void Describe(Fields& fields) override;

private:
    bool IsRoot() const;
    void Fit();

    /// Pixels for each of its units.
    float ScaleFactor() const;
    Vector2 ScreenSize() const;
    UiFrame RootFrame() const { return {ScreenSize() * 0.5f, {ScaleFactor(), 0}, {0, ScaleFactor()}}; }
};

} // namespace brigade
