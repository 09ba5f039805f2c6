/*
 * Gathers helpers for files, the application and its Android activity. The methods that accept
 * content addresses look for "://" in the path and fetch such a source through HttpRequest or
 * HttpHelper; other paths go to Files or std::filesystem. Copying and the existence test hold up
 * their caller until a fetch ends, while ReadFileBytes, ReadFile and HttpPost are coroutines. The
 * methods that need Android forward to the activity by the name of its method.
 */
#include "framework/io/GFUtils.h"

#include "core/Debugger.h"
#include "framework/io/HttpHelper.h"
#include "framework/ports/AppTelemetry.h"
#include "platform/device/AndroidHost.h"
#include "platform/device/Device.h"
#include "platform/input/Lifecycle.h"
#include "platform/io/Files.h"
#include "platform/net/HttpRequest.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/EventSystem.h"

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <system_error>

namespace brigade
{

namespace
{

namespace fs = std::filesystem;

bool IsContentAddress(std::string_view path)
{
    return path.find("://") != std::string_view::npos;
}

/// Fetches a content address synchronously. It blocks the main thread, so it always has a timeout.
std::optional<std::string> Fetch(const std::string& address, int timeoutSeconds)
{
    const HttpRequest request({.address = address, .timeoutSeconds = timeoutSeconds});
    request.Wait();
    if (request.Error().empty())
        return request.Body();
    Console::Write(LogLevel::Error, HttpRequest::Redact(address) + ": " + request.Error());
    return std::nullopt;
}

// True only when the source was read and the target written; a failed read leaves the target
// untouched. The whole content is held in memory in between.
bool CopyOneFile(const std::string& source, const std::string& target)
{
    constexpr int TimeoutSeconds = 120;
    const auto bytes = IsContentAddress(source) ? Fetch(source, TimeoutSeconds) : Files::Read(source);
    return bytes && Files::Write(target, *bytes);
}

} // namespace

void GFUtils::Quit()
{
    // Only sets the flag, so the code after the call still runs.
    Lifecycle::IsQuitting = true;
}

std::string GFUtils::GetVersion()
{
    auto version = AndroidHost::Instance().Activity()->Call<std::string>("GetVersion");
    Debugger::Log("GetVersion:{0}", version);
    return version;
}

std::string GFUtils::GetDLLDescDirPath()
{
    std::string path = "/data/data/" + Device::Current().applicationId + "/files/";
    Console::Write(LogLevel::Info, "GetDLLDescDirPath_Android:" + path);
    return path;
}

std::string GFUtils::InternalGetPersistentDataPath_Android()
{
    const auto storage = AndroidHost::Instance().Activity()->Call<std::string>("getExternalStorageDirectory");
    // An empty answer is passed on as it is; with the rest appended it would look like a real
    // folder, and PersistentDataPath could not see that there is none.
    return storage.empty() ? storage : storage + "/Android/data/" + Device::Current().applicationId + "/files";
}

std::string GFUtils::PersistentDataPath()
{
    std::string path = Files::WritableFolder();
    if (path.empty())
        path = InternalGetPersistentDataPath_Android();
    if (path.empty())
        Console::Write(LogLevel::Error, "GetPersistentDataPath: ");
    return path;
}

void GFUtils::DeleteDir(const std::string& path)
{
    std::error_code error;
    // A missing folder or a plain file ends here silently, so only a deletion that fails is logged
    // and sent as a log point. The error code keeps both calls from throwing a filesystem_error.
    if (!fs::is_directory(path, error))
        return;
    fs::remove_all(path, error);
    if (!error)
        return;
    constexpr int CheckVersionError1 = 1301;
    Console::Write(LogLevel::Error, "DeleteDir: " + path + " " + error.message());
    AppTelemetry::Instance().LogPoint(CheckVersionError1);
}

// The path is taken by value because the coroutine may be suspended while the caller's own string
// goes away.
Routine<std::optional<std::string>> GFUtils::ReadFileBytes(std::string path)
{
    if (IsContentAddress(path))
        co_return co_await HttpHelper::GetBytes(path);
    co_return Files::Read(path);
}

Routine<std::optional<std::string>> GFUtils::ReadFile(std::string path)
{
    if (IsContentAddress(path))
        co_return co_await HttpHelper::GetString(path);
    // Only a local file that cannot be read becomes an empty text; for a content address the
    // caller gets whatever GetString gives.
    co_return Files::Read(path).value_or("");
}

std::string GFUtils::WriteFile(const std::string& path, std::string_view text)
{
    std::string reason;
    if (!IsContentAddress(path))
        Files::Write(path, text, &reason);
    return reason;
}

void GFUtils::CopyFile(const std::string& source, const std::string& target)
{
    std::error_code ignored;
    // A source that does not exist also counts as a single file, since is_directory then answers
    // false and its error is ignored.
    if (IsContentAddress(source) || !fs::is_directory(source, ignored))
    {
        CopyOneFile(source, target);
        return;
    }

    try
    {
        // Subfolders are skipped, and a file that cannot be copied does not stop the ones after
        // it.
        for (const auto& entry : fs::directory_iterator(source))
            if (entry.is_regular_file())
                CopyOneFile(entry.path(), fs::path(target) / entry.path().filename());
    }
    catch (const fs::filesystem_error& error)
    {
        Console::Write(LogLevel::Error, source + ": " + error.what());
    }
}

void GFUtils::CopyDirectory(const std::string& source, const std::string& target)
{
    try
    {
        fs::create_directories(target);
        // A file that cannot be copied ends the loop for its own folder only: the recursive call
        // returns no result, so the folders above go on with their next entry.
        for (const auto& entry : fs::directory_iterator(source))
        {
            const std::string copy = fs::path(target) / entry.path().filename();
            if (entry.is_directory())
                CopyDirectory(entry.path(), copy);
            else if (!CopyOneFile(entry.path(), copy))
                return;
        }
    }
    catch (const fs::filesystem_error& error)
    {
        Console::Write(LogLevel::Error, source + ": " + error.what());
    }
}

Routine<> GFUtils::HttpPost(std::string address, std::string bytes)
{
    const HttpRequest request(
        {.address = address, .body = std::move(bytes), .headers = {"Content-Type: application/json"}});
    // Looking once per frame lets the game run on while the request is under way; the request
    // itself lives in the coroutine's frame until then.
    while (!request.IsDone())
        co_await NextFrame();
    if (!request.Error().empty())
        Console::Write(LogLevel::Error, request.Error());
}

// A folder with z.txt, b/x.txt and a.txt gives a.txt, z.txt, b/x.txt: names are sorted within each
// folder, not over the whole list. Existing entries of the list stay in front.
void GFUtils::Recursive(const std::string& folder, std::vector<std::string>& files)
{
    std::vector<std::string> found;
    std::vector<std::string> folders;
    for (const auto& entry : fs::directory_iterator(folder))
        (entry.is_directory() ? folders : found).push_back(entry.path().generic_string());

    // A folder tells its content in any order; the callers get one they can rely on.
    std::sort(found.begin(), found.end());
    std::sort(folders.begin(), folders.end());
    files.insert(files.end(), found.begin(), found.end());
    for (const std::string& each : folders)
        Recursive(each, files);
}

bool GFUtils::isFileExist(const std::string& path)
{
    // For a content address the whole body is fetched and dropped again, and a failure leaves an
    // error in the log, so a mere test costs as much as a download.
    return IsContentAddress(path) ? Fetch(path, HttpHelper::TIMEOUT).has_value() : Files::Exists(path);
}

AndroidObject::Pointer GFUtils::GetActivityChannel()
{
    const auto channel = AndroidHost::Instance().Activity()->Field("channel");
    // A field that holds another type gives null here instead of an exception.
    const auto* object = std::get_if<AndroidObject::Pointer>(&channel);
    return object ? *object : nullptr;
}

void GFUtils::MoveTaskToBack_Android()
{
    AndroidHost::Instance().Activity()->Call("moveTaskToBack", true);
}

void GFUtils::Finish_Android()
{
    AndroidHost::Instance().Activity()->Call("finish");
}

void GFUtils::CustomApplicationQuit_Android()
{
    // Runs no destructors and no atexit handlers, so whatever must be kept has to be written
    // before this call.
    std::_Exit(0);
}

void GFUtils::RestartApplication_Android()
{
    Debugger::Log("RestartApplication start");
    AndroidHost::Instance().Activity()->Call("restartApp");
    Debugger::Log("restartApplication over");
}

void GFUtils::CopyFileJava(const std::string& file, const std::string& target)
{
    AndroidHost::Instance().Activity()->Call("CopyFile", file, target);
}

void GFUtils::CopyDirJava(const std::string& folder, const std::string& target)
{
    AndroidHost::Instance().Activity()->Call("CopyDir", folder, target);
}

void GFUtils::CopyResAsyn(const SceneObject& object, const std::string& callback)
{
    // Only the names of the object and the method cross over to Android, so this call does not
    // keep the object alive until the copy is done.
    AndroidHost::Instance().Activity()->Call("CopyResAsyn", object.Name(), callback, std::string("assetbundle"),
                                             PersistentDataPath() + "/assetbundle/");
}

void GFUtils::SetActive(SceneObject* object, bool active)
{
    // Compares the object's own switch, not its state in the hierarchy, so an object that is
    // switched on below an inactive parent is not switched on again.
    if (object && object->ActiveSelf() != active)
        object->SetActive(active);
}

bool GFUtils::IsPointerOverUI()
{
    return EventSystem::IsPointerOverUI();
}

} // namespace brigade
