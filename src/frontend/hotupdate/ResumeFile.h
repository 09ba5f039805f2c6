#pragma once

#include <set>
#include <string>
#include <string_view>

namespace brigade
{

/// The names of the bundles of one resource version that have been downloaded, so that an interrupted update goes on.
class ResumeFile
{
public:
    explicit ResumeFile(std::string_view version);

    /// None when there is no file.
    std::set<std::string> Read() const;

    /// False when the name could not be written.
    bool Append(std::string_view name) const;

    void Delete() const;

private:
    std::string mPath;
};

} // namespace brigade
