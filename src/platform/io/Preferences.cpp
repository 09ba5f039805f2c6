/*
 * Keeps preferences in memory and merges them into a JSON file that other processes may write,
 * too. The constructor loads the file; Set, Delete and Clear change only the memory and note what
 * Save has to carry over. Save locks the folder, reads the file again, applies the noted changes
 * and replaces the file. The notes are dropped only after a successful write.
 */
#include "platform/io/Preferences.h"

#include "core/Console.h"
#include "platform/io/Files.h"
#include "platform/io/FolderLock.h"
#include "platform/io/Json.h"

#include <cmath>
#include <cstdio>
#include <filesystem>

namespace brigade
{

Preferences::Preferences(std::string path) : mPath(std::move(path))
{
    if (auto values = Read())
        mValues = std::move(*values);
}

Preferences& Preferences::OfDevice()
{
    static Preferences preferences(Files::WritableFolder() + "/preferences.json");
    return preferences;
}

std::optional<Preferences::Values> Preferences::Read() const
{
    if (!Files::Exists(mPath))
        return std::nullopt;
    const auto text = Files::Read(mPath);
    const auto document = Json::Parse(text.value_or(""));
    if (!document || !document->IsObject())
    {
        Console::Write(LogLevel::Error, "The preferences cannot be read and are set aside: " + mPath);
        // The next save would overwrite what may still be recovered by hand.
        std::rename(mPath.c_str(), (mPath + ".damaged").c_str());
        return std::nullopt;
    }

    Values values;
    for (const auto& [name, value] : document->GetObject())
    {
        const auto key = name.Get<std::string>();
        // A whole number too large for an int, such as 3000000000, falls through to the next case
        // and becomes a float. Values of other kinds, such as true or null, are left out.
        if (value.IsInt())
            values[key] = value.GetInt();
        else if (value.IsNumber())
            values[key] = value.GetFloat();
        else if (value.IsString())
            values[key] = value.Get<std::string>();
    }
    return values;
}

void Preferences::Set(std::string_view key, Value value)
{
    // A new entry starts as the int 0. Without isNew, setting a new key to 0 would look like no
    // change and would not be saved.
    const auto [entry, isNew] = mValues.try_emplace(std::string(key));
    // What stays as it was here must not replace what another process has stored since.
    if (!isNew && entry->second == value)
        return;
    entry->second = std::move(value);
    mChangedKeys.emplace(key);
}

void Preferences::SetAll(const Preferences& others)
{
    for (const auto& [key, value] : others.mValues)
        Set(key, value);
}

void Preferences::Delete(std::string_view key)
{
    const auto found = mValues.find(key);
    if (found == mValues.end())
        return;
    mValues.erase(found);
    // Save finds the key among the changed ones but not in mValues, and therefore erases it from
    // the file.
    mChangedKeys.emplace(key);
}

void Preferences::Clear()
{
    mValues.clear();
    // Makes Save skip the merge, so that the file ends up with only what is set after this.
    mWasCleared = true;
}

std::string Preferences::Save()
{
    if (mChangedKeys.empty() && !mWasCleared)
        return {};

    // Held until Save returns: a save of another process between the reading and the writing would
    // be lost. The folder is locked, not the file, because Files::Write puts a new file in its
    // place.
    const FolderLock lock(std::filesystem::path(mPath).parent_path());
    Values values = mValues;
    // If the file holds a=1 and c=3 by now, and only a=5 was set here, a=5 and c=3 are written.
    // The merged values go to the file, not back into mValues.
    if (auto stored = mWasCleared ? std::nullopt : Read())
    {
        for (const std::string& key : mChangedKeys)
            if (const auto changed = mValues.find(key); changed != mValues.end())
                stored->insert_or_assign(key, changed->second);
            else
                stored->erase(key);
        values = std::move(*stored);
    }

    rapidjson::StringBuffer buffer;
    JsonWriter writer(buffer);
    writer.StartObject();
    for (const auto& [key, value] : values)
    {
        const float* const real = std::get_if<float>(&value);
        if (real && !std::isfinite(*real))
            continue; // JSON has no way to write it, and the whole file would be lost
        writer.Key(key.data(), key.size());
        // Double writes 2.0f as 2.0, not 2, so that Read makes it a float again and Get<float>
        // finds it.
        if (const int* number = std::get_if<int>(&value))
            writer.Int(*number);
        else if (real)
            writer.Double(*real);
        else
            writer.String(std::get<std::string>(value));
    }
    writer.EndObject();
    std::string reason;
    if (Files::Write(mPath, {buffer.GetString(), buffer.GetSize()}, &reason))
    {
        mChangedKeys.clear();
        mWasCleared = false;
    }
    return reason;
}

} // namespace brigade
