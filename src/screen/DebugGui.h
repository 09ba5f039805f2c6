#pragma once

#include "platform/scene/VectorMath.h"
#include "screen/GlProgram.h"
#include "screen/TextureCache.h"
#include "screen/Window.h"

#include <SDL_events.h>

#include <memory>

namespace brigade
{

/// Hosts Dear ImGui for the debug windows, with a font that has Chinese glyphs.
class DebugGui
{
public:
    DebugGui(Window& window, TextureCache& textures);
    ~DebugGui();

    /// Takes an event. True when it was meant for a debug window, and the game must not see it.
    bool Handle(const SDL_Event& event);

    /// Whether a field of a debug window wants text.
    bool IsTyping() const;

    /// Runs the debug windows and draws them into the window.
    void Draw();

private:
    void LoadFont();
    void Submit();

    Window& mWindow;
    TextureCache& mTextures;
    std::unique_ptr<Texture> mFont;
    GlProgram mProgram;
    GlVertexArray mLayout;
    GlBuffer mVertices;
    GlBuffer mIndices;
    Vector2 mPointer{-1e6f, -1e6f}; ///< as the events tell it, in points from the upper left corner
};

} // namespace brigade
