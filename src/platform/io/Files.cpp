#include "platform/io/Files.h"

#include "core/Console.h"

#include <SDL_filesystem.h>
#include <SDL_stdinc.h>

#include <cerrno>
#include <cstdio>
#include <filesystem>
#include <memory>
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

std::string FolderFrom(char* pathOfSdl)
{
    std::string path = pathOfSdl ? pathOfSdl : "";
    SDL_free(pathOfSdl);
    while (path.size() > 1 && path.back() == '/')
        path.pop_back();
    return path;
}

Folders& TheFolders()
{
    static Folders folders{FolderFrom(SDL_GetPrefPath("", "brigade")), FolderFrom(SDL_GetBasePath())};
    return folders;
}

using File = std::unique_ptr<std::FILE, int (*)(std::FILE*)>;

void LogFailure(const std::string& path, int error)
{
    Console::Write(LogLevel::Error, path + ": " + std::generic_category().message(error));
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

bool Files::Write(const std::string& path, std::string_view bytes)
{
    std::error_code error;
    if (const auto folder = std::filesystem::path(path).parent_path(); !folder.empty())
        std::filesystem::create_directories(folder, error);

    const std::string beside = path + ".new";
    File file(std::fopen(beside.c_str(), "wb"), std::fclose);
    const bool written =
        file && (bytes.empty() || std::fwrite(bytes.data(), 1, bytes.size(), file.get()) == bytes.size());
    // Without the sync, a power cut may leave the new name on an empty file.
    const bool synced = written && std::fflush(file.get()) == 0 && fsync(fileno(file.get())) == 0;
    const bool closed = file && std::fclose(file.release()) == 0;
    if (synced && closed && std::rename(beside.c_str(), path.c_str()) == 0)
        return true;

    LogFailure(path, errno);
    std::remove(beside.c_str());
    return false;
}

} // namespace brigade
