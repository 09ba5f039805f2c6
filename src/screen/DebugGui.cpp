/*
 * Connects Dear ImGui to SDL's events and to the program's own OpenGL drawing. Handle passes
 * events to ImGui and decides which ones the game must not see; Draw starts a frame, lets the
 * debug windows build it, and Submit turns the resulting lists into draw calls on the window's
 * framebuffer. The font atlas is an ordinary Texture whose address serves as ImGui's texture id.
 * Construction needs a current GL context.
 */
#include "screen/DebugGui.h"

#include "core/Console.h"
#include "platform/io/Files.h"
#include "screen/DebugWindow.h"

#if __has_include(<backends/imgui_impl_sdl2.h>)
#include <backends/imgui_impl_sdl2.h>
#else
#include <backends/imgui_impl_sdl.h>
#endif
#include <imgui.h>
#include <imgui_internal.h>

#include <algorithm>
#include <cstddef>
#include <exception>
#include <string>

namespace brigade
{

namespace
{

constexpr const char* DebugFontPath = "/usr/share/fonts/truetype/wqy/wqy-microhei.ttc";

// The library's own backend is built for desktop OpenGL.
constexpr std::string_view DebugVertexCode = R"(
layout(location = 0) in vec2 position;
layout(location = 1) in vec2 uv;
layout(location = 2) in vec4 color;
uniform vec2 size;
out vec2 vUv;
out vec4 vColor;
void main()
{
    gl_Position = vec4((position / size * 2.0 - 1.0) * vec2(1.0, -1.0), 0.0, 1.0);
    vUv = uv;
    vColor = vec4(color.rgb, 1.0) * color.a;
}
)";

// The colour arrives multiplied by its alpha, as the blending of GlDrawFlat expects: red at half
// alpha is (0.5, 0, 0, 0.5).
constexpr std::string_view DebugFragmentCode = R"(
uniform sampler2D picture;
in vec2 vUv;
in vec4 vColor;
out vec4 result;
void main() { result = vColor * texture(picture, vUv); }
)";

/// ImGui's own answer is a frame old, and a finger does not hover before it presses.
bool IsOnDebugWindow(ImVec2 point)
{
    const ImGuiContext& context = *ImGui::GetCurrentContext();
    // While a popup is open, every point counts as on a window, so the press that closes it does
    // not reach the game.
    return !context.OpenPopupStack.empty() ||
           std::ranges::any_of(context.Windows,
                               [&](const ImGuiWindow* window)
                               {
                                   return window->Active && !window->Hidden &&
                                          !(window->Flags & ImGuiWindowFlags_NoMouseInputs) &&
                                          window->OuterRectClipped.Contains(point);
                               });
}

} // namespace

DebugGui::DebugGui(Window& window, TextureCache& textures)
    : mWindow(window), mTextures(textures), mProgram(DebugVertexCode, DebugFragmentCode)
{
    ImGui::CreateContext();
    // Without a file name ImGui does not save the window layout to disk.
    ImGui::GetIO().IniFilename = nullptr;
    ImGui_ImplSDL2_InitForOpenGL(window.Native(), nullptr);
    LoadFont();

    // The vertex array records the attributes and the index buffer, but not the GL_ARRAY_BUFFER
    // binding. That is why Submit binds mVertices again before it uploads.
    glBindVertexArray(mLayout.Name());
    glBindBuffer(GL_ARRAY_BUFFER, mVertices.Name());
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, mIndices.Name());
    GlAttribute(0, 2, GL_FLOAT, sizeof(ImDrawVert), offsetof(ImDrawVert, pos));
    GlAttribute(1, 2, GL_FLOAT, sizeof(ImDrawVert), offsetof(ImDrawVert, uv));
    GlAttribute(2, 4, GL_UNSIGNED_BYTE, sizeof(ImDrawVert), offsetof(ImDrawVert, col));
}

DebugGui::~DebugGui()
{
    // The backend keeps its data in the context, so it has to go first.
    ImGui_ImplSDL2_Shutdown();
    ImGui::DestroyContext();
}

void DebugGui::LoadFont()
{
    ImFontAtlas& atlas = *ImGui::GetIO().Fonts;
    ImFontConfig config;
    // One sample per pixel keeps the atlas small despite its thousands of glyphs; snapping to
    // whole pixels suits that.
    config.OversampleH = 1;
    config.PixelSnapH = true;
    if (Files::Exists(DebugFontPath))
        atlas.AddFontFromFileTTF(DebugFontPath, 17, &config, atlas.GetGlyphRangesChineseFull());

    unsigned char* coverage = nullptr;
    int width = 0, height = 0;
    // The flag must be set before the next call, which builds the atlas. If no font was added,
    // ImGui puts in its default one.
    atlas.Flags |= ImFontAtlasFlags_NoPowerOfTwoHeight;
    atlas.GetTexDataAsAlpha8(&coverage, &width, &height);
    mFont = std::make_unique<Texture>(width, height);
    // The atlas has one byte of coverage per pixel, which becomes the alpha of a white pixel, so
    // the vertex colour alone tints the text.
    for (Color32& pixel : mFont->Pixels())
        pixel = {255, 255, 255, *coverage++};
    // Submit casts this id back to a Texture, so mFont must live as long as anything is drawn with
    // it.
    atlas.SetTexID(mFont.get());
    atlas.ClearTexData();
}

bool DebugGui::Handle(const SDL_Event& event)
{
    ImGui_ImplSDL2_ProcessEvent(&event);
    const ImGuiIO& io = ImGui::GetIO();

    // The game always hears of releases, or what it holds would stay pressed.
    switch (event.type)
    {
    case SDL_MOUSEMOTION:
        // Remembered because the wheel case below, and Draw, take the position from here.
        mPointer = {static_cast<float>(event.motion.x), static_cast<float>(event.motion.y)};
        return false;
    case SDL_MOUSEBUTTONDOWN:
        mPointer = {static_cast<float>(event.button.x), static_cast<float>(event.button.y)};
        [[fallthrough]];
    case SDL_MOUSEWHEEL:
        return IsOnDebugWindow({mPointer.x, mPointer.y});
    case SDL_FINGERDOWN:
        // SDL gives fingers as fractions of the window: 0.5 in a width of 800 is 400.
        return IsOnDebugWindow({event.tfinger.x * io.DisplaySize.x, event.tfinger.y * io.DisplaySize.y});
    case SDL_KEYDOWN:
    case SDL_TEXTINPUT:
        return io.WantCaptureKeyboard;
    default:
        return false;
    }
}

bool DebugGui::IsTyping() const
{
    return ImGui::GetIO().WantTextInput;
}

void DebugGui::Draw()
{
    ImGui_ImplSDL2_NewFrame();
    // This has to be in place before ImGui::NewFrame, which works out from it what is hovered.
    ImGui::GetIO().MousePos = {mPointer.x, mPointer.y};
    ImGui::NewFrame();
    // By index, since a window may open or close others.
    for (std::size_t i = 0; i < DebugWindow::All().size(); ++i)
        try
        {
            DebugWindow::All()[i]->OnGUI();
        }
        catch (const std::exception& error)
        {
            Console::Write(LogLevel::Error, std::string("A debug window failed: ") + error.what());
            // A window that threw may have left a Begin without its End. This closes what is open,
            // so that the other windows and Render find ImGui's stacks balanced.
            ImGui::ErrorCheckEndFrameRecover(nullptr);
        }
    ImGui::Render();
    Submit();
}

void DebugGui::Submit()
{
    const ImDrawData& data = *ImGui::GetDrawData();
    const ImVec2 scale = data.FramebufferScale;
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glViewport(0, 0, mWindow.Width(), mWindow.Height());
    GlDrawFlat(true);
    glEnable(GL_SCISSOR_TEST);
    mProgram.Use();
    // The size is in points, while the viewport is in pixels; dividing by it makes the vertices
    // independent of the display's density.
    glUniform2f(mProgram.Uniform("size"), data.DisplaySize.x, data.DisplaySize.y);
    glBindVertexArray(mLayout.Name());
    glBindBuffer(GL_ARRAY_BUFFER, mVertices.Name());

    for (int i = 0; i < data.CmdListsCount; ++i)
    {
        const ImDrawList* const list = data.CmdLists[i];
        glBufferData(GL_ARRAY_BUFFER, list->VtxBuffer.size_in_bytes(), list->VtxBuffer.Data, GL_STREAM_DRAW);
        glBufferData(GL_ELEMENT_ARRAY_BUFFER, list->IdxBuffer.size_in_bytes(), list->IdxBuffer.Data, GL_STREAM_DRAW);
        for (const ImDrawCmd& command : list->CmdBuffer)
        {
            const ImVec4 clip = command.ClipRect;
            // An empty rectangle shows nothing, and GL rejects a negative scissor size.
            if (clip.z <= clip.x || clip.w <= clip.y)
                continue;
            // ImGui measures from the top, GL from the bottom. At scale 1 in a window 600 high, a
            // clip from (10, 20) to (110, 70) becomes x 10, y 530, width 100, height 50.
            glScissor(clip.x * scale.x, mWindow.Height() - clip.w * scale.y, (clip.z - clip.x) * scale.x,
                      (clip.w - clip.y) * scale.y);
            mTextures.Bind(static_cast<const Texture*>(command.GetTexID()));
            // IdxOffset counts indices, while GL wants bytes: with 16-bit indices, 30 becomes 60.
            glDrawElements(GL_TRIANGLES, command.ElemCount, GL_UNSIGNED_SHORT,
                           reinterpret_cast<const void*>(command.IdxOffset * sizeof(ImDrawIdx)));
            ++gDrawCalls;
        }
    }
    // Left on, it would cut later draws and clears to the last rectangle.
    glDisable(GL_SCISSOR_TEST);
}

} // namespace brigade
