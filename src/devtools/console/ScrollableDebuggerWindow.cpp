/*
 * Wraps the drawing of a derived window in its own scroll area and offers shared layout helpers.
 */
#include "devtools/console/ScrollableDebuggerWindow.h"

#include <imgui.h>

namespace brigade
{

void ScrollableDebuggerWindow::OnDraw()
{
    // Each window keeps its own scroll position.
    ImGui::BeginChild(ImGui::GetID(this), {}, false, ImGuiWindowFlags_HorizontalScrollbar);
    OnDrawScrollableWindow();
    // ImGui needs this call whatever BeginChild returned.
    ImGui::EndChild();
}

void ScrollableDebuggerWindow::Heading(const char* text)
{
    ImGui::TextColored({1, 0.8f, 0.3f, 1}, "%s", text);
    ImGui::Separator();
}

void ScrollableDebuggerWindow::Space()
{
    ImGui::Dummy({0, 20});
}

} // namespace brigade
