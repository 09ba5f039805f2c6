/*
 * Computes MD5 through OpenSSL's EVP interface, for bytes in memory or a file read block by block.
 * Both ways feed a Hasher, which frees its context itself and turns a refused library call into an
 * exception. A file that cannot be read gives nothing instead of throwing.
 */
#include "platform/io/Digest.h"

#include <openssl/evp.h>

#include <fstream>
#include <memory>
#include <stdexcept>

namespace brigade
{

namespace
{

/// An incremental digest.
class Hasher
{
public:
    Hasher() : mContext(EVP_MD_CTX_new(), EVP_MD_CTX_free)
    {
        Check(EVP_DigestInit_ex(mContext.get(), EVP_md5(), nullptr));
    }

    void Add(const void* bytes, size_t count) { Check(EVP_DigestUpdate(mContext.get(), bytes, count)); }

    Digest::Bytes Finish()
    {
        Digest::Bytes digest;
        Check(EVP_DigestFinal_ex(mContext.get(), digest.data(), nullptr));
        return digest;
    }

private:
    static void Check(int success)
    {
        if (!success)
            throw std::runtime_error("the cryptographic library offers no MD5");
    }

    std::unique_ptr<EVP_MD_CTX, void (*)(EVP_MD_CTX*)> mContext;
};

} // namespace

Digest::Bytes Digest::Of(std::string_view bytes)
{
    Hasher hasher;
    hasher.Add(bytes.data(), bytes.size());
    return hasher.Finish();
}

std::optional<Digest::Bytes> Digest::OfFile(const std::string& path)
{
    std::ifstream file(path, std::ios::binary);
    if (!file)
        return std::nullopt;

    Hasher hasher;
    char block[64 * 1024];
    // The last read usually falls short and fails, yet gcount still tells what it got: 100000
    // bytes come as 65536, then 34464, then 0, which ends the loop.
    while (file.read(block, sizeof block), file.gcount() > 0)
        hasher.Add(block, static_cast<size_t>(file.gcount()));
    if (file.bad())
        return std::nullopt;
    return hasher.Finish();
}

std::string Digest::ShortText(const Bytes& digest)
{
    constexpr char Digits[] = "0123456789abcdef";
    std::string text;
    for (size_t i = 4; i < 12; i++)
    {
        // The high half comes first, so 0x3f gives "3f".
        text += Digits[digest[i] >> 4];
        text += Digits[digest[i] & 15];
    }
    return text;
}

} // namespace brigade
