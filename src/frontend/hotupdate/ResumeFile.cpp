/*
 * Keeps names in a text file of its version, each written after a '|'. Append adds to the end and
 * flushes at once, so an interrupted update still finds the earlier names, and Read gathers them
 * into a set in which duplicates collapse.
 */
#include "frontend/hotupdate/ResumeFile.h"

#include "frontend/hotupdate/AbPathHelper.h"

#include <filesystem>
#include <fstream>

namespace brigade
{

ResumeFile::ResumeFile(std::string_view version)
    : mPath(AbPathHelper::ToPersistantPath("ResumeTemp" + std::string(version) + ".txt"))
{
}

std::set<std::string> ResumeFile::Read() const
{
    std::set<std::string> names;
    std::ifstream file(mPath, std::ios::binary);
    // The leading separator yields an empty first name: "|a|b" is read as "", "a" and "b".
    for (std::string name; std::getline(file, name, '|');)
        if (!name.empty())
            names.insert(name);
    return names;
}

bool ResumeFile::Append(std::string_view name) const
{
    std::error_code ignored;
    // Opening a file for appending creates the file but not its folder.
    std::filesystem::create_directories(std::filesystem::path(mPath).parent_path(), ignored);
    std::ofstream file(mPath, std::ios::binary | std::ios::app);
    return static_cast<bool>(file << '|' << name << std::flush);
}

void ResumeFile::Delete() const
{
    std::error_code ignored;
    std::filesystem::remove(mPath, ignored);
}

} // namespace brigade
