#pragma once

#include <string>
#include <utility>

namespace brigade
{

/// Something that a bundle holds. It belongs to whoever keeps its shared pointer, and so outlives the bundle it came
/// from.
class Asset
{
public:
    virtual ~Asset() = default;

    /// The path that names it inside its bundle; empty for an asset that came from none.
    const std::string& Name() const { return mName; }

private:
    friend class Bundle;

    std::string mName;
};

/// An asset without a kind of its own: a table, a script, a text.
class TextAsset : public Asset
{
public:
    explicit TextAsset(std::string bytes) : mBytes(std::move(bytes)) {}

    /// The file's content, without a byte order mark.
    const std::string& Bytes() const { return mBytes; }

private:
    std::string mBytes;
};

} // namespace brigade
