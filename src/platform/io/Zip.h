#pragma once

#include <cstdint>
#include <deque>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

struct zip;

namespace brigade
{

/// An open zip archive. Whatever is wrong with it is thrown as std::runtime_error.
class ZipReader
{
public:
    struct Entry
    {
        std::string name;
        uint64_t size;
    };

    /// Opens the archive and reads its directory; the password serves for protected entries.
    explicit ZipReader(const std::string& path, std::string password = {});

    /// What the archive says it holds, in its own order.
    const std::vector<Entry>& Entries() const { return mEntries; }

    /// The whole content of an entry; never more than its declared size.
    std::string Read(size_t index) const;

private:
    std::unique_ptr<zip, void (*)(zip*)> mZip;
    std::string mPassword;
    std::vector<Entry> mEntries;
};

/// Adds entries to a zip archive, which it creates when there is none. Failures are thrown as std::runtime_error.
class ZipWriter
{
public:
    /// Which time the entries carry. Without one, the same content always makes the same file.
    enum class Time
    {
        Now,
        None
    };

    /// With a password the entries are encrypted.
    explicit ZipWriter(const std::string& path, std::string password = {}, Time time = Time::Now);

    /// Adds an entry, compressed as well as the format can.
    void Add(const std::string& name, std::string bytes);

    /// Writes the archive beside its place and renames it. Without this call nothing changes.
    void Close();

private:
    void Check(bool success) const;

    std::deque<std::string> mContents; ///< the library reads them when it closes the archive
    std::unique_ptr<zip, void (*)(zip*)> mZip;
    std::string mPassword;
    Time mTime;
};

/// Single texts in the gzip format.
class Gzip
{
public:
    /// A longer result is a failure: a small download must not unpack to fill the memory.
    static constexpr size_t MaxBytes = 256 << 20;

    /// The bytes, compressed as well as the format can.
    static std::string Compress(std::string_view bytes);

    /// The original bytes. Throws std::runtime_error when these are damaged or cut off.
    static std::string Decompress(std::string_view compressed);
};

} // namespace brigade
