#pragma once

#include "platform/device/AndroidHost.h"
#include "platform/device/AndroidObject.h"
#include "platform/scene/Routine.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace brigade
{

class SceneObject;

/// What the client and its scripts do with files, the application and its Android half. A path with "://" in it is a
/// content address, which can only be fetched. Failures are logged.
class GFUtils
{
public:
    /// Ends the application after this frame.
    static void Quit();

    /// The version of the installed package.
    static std::string GetVersion();

    /// The application's private folder on Android.
    static std::string GetDLLDescDirPath();

    /// The application's folder on the external storage of Android; empty when there is none.
    static std::string InternalGetPersistentDataPath_Android();

    /// The writable folder, or else the one above; empty, and logged, when the device has neither.
    static std::string PersistentDataPath();

    /// Deletes a folder with everything in it.
    static void DeleteDir(const std::string& path);

    /// The content of a file or a content address; nothing when it cannot be read.
    static Routine<std::optional<std::string>> ReadFileBytes(std::string path);

    /// The same for a text, but a file that cannot be read is an empty one.
    static Routine<std::optional<std::string>> ReadFile(std::string path);

    /// Creates or replaces a file, and answers why that failed; empty when it did not. Nothing happens for a content
    /// address.
    static std::string WriteFile(const std::string& path, std::string_view text);

    /// Copies a file, the files directly in a folder, or what a content address holds. Waits until it is done.
    static void CopyFile(const std::string& source, const std::string& target);

    /// Copies a folder with everything in it, into one that may exist already.
    static void CopyDirectory(const std::string& source, const std::string& target);

    /// Sends the bytes as JSON. The answer does not matter.
    static Routine<> HttpPost(std::string address, std::string bytes);

    /// Appends every file of the folder and below, a folder's own files first. Throws when a folder cannot be read.
    static void Recursive(const std::string& folder, std::vector<std::string>& files);

    /// Whether there is a file, or something at a content address. Waits for the answer.
    static bool isFileExist(const std::string& path);

    /// The Android activity of the application, and the object that it holds as its channel.
    static AndroidObject::Pointer GetPlayerActivity() { return AndroidHost::Instance().Activity(); }
    static AndroidObject::Pointer GetActivityChannel();

    /// Sends the application to the background.
    static void MoveTaskToBack_Android();

    /// Closes the activity.
    static void Finish_Android();

    /// Ends the process at once; nothing is saved.
    [[noreturn]] static void CustomApplicationQuit_Android();

    /// Starts the application anew.
    static void RestartApplication_Android();

    /// Copies a file or a folder by way of Android.
    static void CopyFileJava(const std::string& file, const std::string& target);
    static void CopyDirJava(const std::string& folder, const std::string& target);

    /// Has Android copy the packaged bundles to the writable folder, and then call a method of the scene object.
    static void CopyResAsyn(const SceneObject& object, const std::string& callback);

    /// Switches an object on or off, if there is one and it is not so already.
    static void SetActive(SceneObject* object, bool active);

    /// Whether the pointer, or the first finger, is on an element of the user interface.
    static bool IsPointerOverUI();
};

} // namespace brigade
