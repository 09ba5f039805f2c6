/*
 * Draws a page of name and value pairs, gathered anew in every frame except for the memory figure,
 * which OnEnter samples.
 */
#include "devtools/console/InformationWindow.h"

#include "client/config/VersionManager.h"
#include "framework/device/Platform.h"
#include "platform/device/Device.h"
#include "platform/io/Files.h"
#include "platform/scene/SceneManager.h"

#include <fmt/core.h>
#include <imgui.h>

namespace brigade
{

namespace
{

void Fact(const char* name, const std::string& value)
{
    // The name goes through "%s" and the value through TextUnformatted, so a percent sign in
    // either is shown as it is.
    ImGui::TextDisabled("%s", name);
    // A fixed offset lines up the values in one column, whatever the length of the name.
    ImGui::SameLine(160);
    ImGui::TextUnformatted(value.c_str());
}

} // namespace

void InformationWindow::OnEnter()
{
    // The figure stays as it was on entry; selecting another window and coming back refreshes it.
    mMemory = Platform::GetPSS();
}

void InformationWindow::OnDrawScrollableWindow()
{
    Heading("Client");
    Fact("Package", VersionManager::GetApkVersion());
    Fact("Resources", VersionManager::GetResVersion());
    Fact("Data folder", Files::WritableFolder());
    Space();

    const Device& device = Device::Current();
    Heading("Device");
    Fact("Model", device.model);
    Fact("System", device.operatingSystem);
    Fact("Processor", fmt::format("{} x {}", device.processorCount, device.processorType));
    Fact("Graphics", device.graphicsName);
    Fact("Screen", fmt::format("{} x {}", device.screenWidth, device.screenHeight));
    Space();

    Heading("Profiler");
    Fact("Frame rate", fmt::format("{:.1f}", ImGui::GetIO().Framerate));
    Fact("Memory", fmt::format("{} of {} MB", mMemory, device.systemMemory));
    Fact("Scene", fmt::format("{}, {} objects", SceneManager::ActiveScene(), SceneManager::ObjectCount()));
}

} // namespace brigade
