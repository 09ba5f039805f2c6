#include "platform/io/Files.h"

#include "core/Console.h"

#include <SDL_filesystem.h>
#include <SDL_stdinc.h>

#include <cerrno>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <memory>
#include <pwd.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <system_error>
#include <unistd.h>

namespace brigade
{

namespace
{

struct Folders
{
    std::string writable;
    std::string packaged;
};

/// Where the writable folder belongs when SDL cannot make it. To write there fails, and tells why, unless the
/// environment merely names no home.
std::string FallbackFolder()
{
    const char* const data = std::getenv("XDG_DATA_HOME");
    const char* home = std::getenv("HOME");
    if (const passwd* const account = home ? nullptr : getpwuid(getuid()))
        home = account->pw_dir;
    return data ? std::string(data) + "/brigade" : std::string(home ? home : "") + "/.local/share/brigade";
}

std::string FolderFrom(char* pathOfSdl, const std::string& fallback)
{
    std::string path = pathOfSdl ? pathOfSdl : fallback;
    SDL_free(pathOfSdl);
    while (path.size() > 1 && path.back() == '/')
        path.pop_back();
    return path;
}

Folders& TheFolders()
{
    static Folders folders{FolderFrom(SDL_GetPrefPath("", "brigade"), FallbackFolder()),
                           FolderFrom(SDL_GetBasePath(), "")};
    return folders;
}

using File = std::unique_ptr<std::FILE, int (*)(std::FILE*)>;

/// Creates the file that a new content is written to, or empties one that a killed process has left. It is locked,
/// since another process or thread may write the same content.
File OpenTemporary(const std::string& path)
{
    while (true)
    {
        File file(std::fopen(path.c_str(), "abe"), std::fclose);
        if (!file)
            return file;
        const int descriptor = fileno(file.get());
        // A signal ends the wait.
        if (flock(descriptor, LOCK_EX) != 0 && errno == EINTR)
            continue;

        // Whoever had the lock has renamed or deleted the file.
        struct stat locked, named;
        if (fstat(descriptor, &locked) != 0 || stat(path.c_str(), &named) != 0 || locked.st_ino != named.st_ino)
            continue;
        if (ftruncate(descriptor, 0) != 0)
            file.reset();
        return file;
    }
}

std::string LogFailure(const std::string& path, int error)
{
    std::string reason = std::generic_category().message(error);
    Console::Write(LogLevel::Error, path + ": " + reason);
    return reason;
}

} // namespace

const std::string& Files::WritableFolder()
{
    return TheFolders().writable;
}

const std::string& Files::PackagedFolder()
{
    return TheFolders().packaged;
}

void Files::SetFolders(std::string writable, std::string packaged)
{
    TheFolders() = {std::move(writable), std::move(packaged)};
}

bool Files::Exists(const std::string& path)
{
    std::error_code ignored;
    return std::filesystem::is_regular_file(path, ignored);
}

std::optional<std::string> Files::Read(const std::string& path)
{
    const File file(std::fopen(path.c_str(), "rb"), std::fclose);
    std::string bytes;
    if (file)
    {
        char block[64 * 1024];
        while (const size_t count = std::fread(block, 1, sizeof block, file.get()))
            bytes.append(block, count);
    }
    if (!file || std::ferror(file.get()))
    {
        LogFailure(path, errno);
        return std::nullopt;
    }
    return bytes;
}

bool Files::Write(const std::string& path, std::string_view bytes, std::string* reason)
{
    const auto fail = [&](int error)
    {
        std::string text = LogFailure(path, error);
        if (reason)
            *reason = std::move(text);
        return false;
    };

    std::error_code error;
    if (const auto folder = std::filesystem::path(path).parent_path(); !folder.empty())
        std::filesystem::create_directories(folder, error);
    if (error)
        return fail(error.value());

    const std::string beside = path + ".new";
    const File file = OpenTemporary(beside);
    const bool isWritten =
        file && (bytes.empty() || std::fwrite(bytes.data(), 1, bytes.size(), file.get()) == bytes.size());
    // Without the sync, a power cut may leave the new name on an empty file.
    if (isWritten && std::fflush(file.get()) == 0 && fsync(fileno(file.get())) == 0 &&
        std::rename(beside.c_str(), path.c_str()) == 0)
        return true;

    const int failure = errno;
    std::remove(beside.c_str());
    return fail(failure);
}

} // namespace brigade
