/*
 * Reads and writes zip archives with libzip, and gzip texts with zlib. ZipReader lists the entries
 * on opening and unpacks one at a time. ZipWriter only queues what Add gets; the compression and
 * writing happen in Close, and a writer destroyed before that discards its changes. Gzip runs both
 * directions through Pump, which differ only in the zlib function that is called. Failures of
 * either library become std::runtime_error.
 */
#include "platform/io/Zip.h"

#include <zip.h>
#include <zlib.h>

#include <stdexcept>

namespace brigade
{

namespace
{

zip_t* Open(const std::string& path, int flags)
{
    int code = 0;
    if (zip_t* opened = zip_open(path.c_str(), flags, &code))
        return opened;

    // There is no archive yet to ask for a message, so it is made from the code. The text is
    // copied before zip_error_fini frees it.
    zip_error_t error;
    zip_error_init_with_code(&error, code);
    const std::string text = zip_error_strerror(&error);
    zip_error_fini(&error);
    throw std::runtime_error(text);
}

} // namespace

ZipReader::ZipReader(const std::string& path, std::string password)
    : mZip(Open(path, ZIP_RDONLY), zip_discard), mPassword(std::move(password))
{
    const zip_int64_t count = zip_get_num_entries(mZip.get(), 0);
    for (zip_int64_t i = 0; i < count; i++)
    {
        zip_stat_t stat;
        if (zip_stat_index(mZip.get(), i, 0, &stat) != 0)
            throw std::runtime_error(zip_strerror(mZip.get()));
        // Entries are kept in the order of the archive's indices, so that an index into Entries()
        // also serves Read.
        mEntries.push_back({stat.name, stat.size});
    }
}

std::string ZipReader::Read(size_t index) const
{
    const char* password = mPassword.empty() ? nullptr : mPassword.c_str();
    const std::unique_ptr<zip_file_t, int (*)(zip_file_t*)> file(
        zip_fopen_index_encrypted(mZip.get(), index, 0, password), zip_fclose);
    if (!file)
        throw std::runtime_error(zip_strerror(mZip.get()));

    // Block by block, since the declared size is not to be trusted with an allocation.
    std::string bytes;
    char block[64 * 1024];
    zip_int64_t count;
    while ((count = zip_fread(file.get(), block, sizeof block)) > 0)
    {
        bytes.append(block, static_cast<size_t>(count));
        // Checked after each block, so that an entry that declares 100 bytes but unpacks to a
        // gigabyte stops at the first block.
        if (bytes.size() > mEntries[index].size)
            throw std::runtime_error("The entry " + mEntries[index].name + " is larger than it declares");
    }
    if (count < 0)
        throw std::runtime_error(zip_file_strerror(file.get()));
    return bytes;
}

ZipWriter::ZipWriter(const std::string& path, std::string password, Time time)
    : mZip(Open(path, ZIP_CREATE), zip_discard), mPassword(std::move(password)), mTime(time)
{
}

void ZipWriter::Add(const std::string& name, std::string bytes)
{
    // The library neither copies nor frees these bytes, and reads them only in Close. A deque
    // leaves its elements in place as it grows; a vector would move them.
    const std::string& kept = mContents.emplace_back(std::move(bytes));
    zip_source_t* source = zip_source_buffer(mZip.get(), kept.data(), kept.size(), 0);
    Check(source);

    const zip_int64_t index = zip_file_add(mZip.get(), name.c_str(), source, ZIP_FL_ENC_UTF_8);
    // Once added, the source belongs to the archive; only after a failure must it be freed here.
    if (index < 0)
        zip_source_free(source);
    Check(index >= 0);

    Check(zip_set_file_compression(mZip.get(), index, ZIP_CM_DEFLATE, 9) == 0);
    if (!mPassword.empty())
        Check(zip_file_set_encryption(mZip.get(), index, ZIP_EM_AES_256, mPassword.c_str()) == 0);
    if (mTime == Time::None)
    {
        // A DOS date holds the years since 1980 from bit 9, the month from bit 5 and the day
        // below: 0, 1 and 1 make 33.
        constexpr zip_uint16_t FirstOfJanuary1980 = 1 << 5 | 1;
        Check(zip_file_set_dostime(mZip.get(), index, 0, FirstOfJanuary1980, 0) == 0);
    }
}

void ZipWriter::Close()
{
    Check(zip_close(mZip.get()) == 0);
    // A successful zip_close has freed the archive, and zip_discard must not free it again. After
    // a failure it is still there, for Check to read the message and the destructor to discard.
    // Nothing can be added after a successful Close.
    static_cast<void>(mZip.release());
}

void ZipWriter::Check(bool success) const
{
    if (!success)
        throw std::runtime_error(zip_strerror(mZip.get()));
}

namespace
{

constexpr int GzipWindow = MAX_WBITS + 16; ///< the 16 asks for the gzip format

/// Feeds all bytes to one of the library's functions and collects what it puts out; false when that is not the end.
template <typename Step>
bool Pump(z_stream& stream, std::string_view bytes, Step step, std::string& output)
{
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(bytes.data()));
    stream.avail_in = static_cast<uInt>(bytes.size());
    char block[64 * 1024];
    int result;
    do
    {
        stream.next_out = reinterpret_cast<Bytef*>(block);
        stream.avail_out = sizeof block;
        // Z_OK means that there is more to do, often because the block is full. Input that is cut
        // off lets inflate make no progress; it then answers Z_BUF_ERROR, which ends the loop as a
        // failure.
        result = step(&stream);
        output.append(block, sizeof block - stream.avail_out);
    } while (result == Z_OK && output.size() <= Gzip::MaxBytes);
    return result == Z_STREAM_END;
}

} // namespace

std::string Gzip::Compress(std::string_view bytes)
{
    // Zeroed, so that zlib uses its own allocator, and deflateEnd finds nothing to free if the
    // initialization fails.
    z_stream stream{};
    constexpr int MemoryLevel = 8;
    std::string output;
    // Z_FINISH fits from the first call on, since Pump hands over the whole input at once.
    const bool complete =
        deflateInit2(&stream, Z_BEST_COMPRESSION, Z_DEFLATED, GzipWindow, MemoryLevel, Z_DEFAULT_STRATEGY) == Z_OK &&
        Pump(
            stream, bytes, [](z_stream* each) { return deflate(each, Z_FINISH); }, output);
    deflateEnd(&stream);
    if (!complete)
        throw std::runtime_error("The bytes cannot be compressed");
    return output;
}

std::string Gzip::Decompress(std::string_view compressed)
{
    z_stream stream{};
    std::string output;
    const bool complete = inflateInit2(&stream, GzipWindow) == Z_OK &&
                          Pump(
                              stream, compressed, [](z_stream* each) { return inflate(each, Z_NO_FLUSH); }, output);
    // Comes before the throw, which would otherwise leak the state of zlib.
    inflateEnd(&stream);
    if (!complete)
        throw std::runtime_error("The bytes are not a whole gzip text");
    return output;
}

} // namespace brigade
