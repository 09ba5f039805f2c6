#include "platform/io/Preferences.h"

#include "core/Console.h"
#include "platform/io/Files.h"
#include "platform/io/Json.h"

#include <cmath>
#include <cstdio>

namespace brigade
{

Preferences::Preferences(std::string path) : mPath(std::move(path))
{
    if (Files::Exists(mPath))
        Load();
}

Preferences& Preferences::OfDevice()
{
    static Preferences preferences(Files::WritableFolder() + "/preferences.json");
    return preferences;
}

void Preferences::Load()
{
    const auto text = Files::Read(mPath);
    const auto document = Json::Parse(text.value_or(""));
    if (!document || !document->IsObject())
    {
        Console::Write(LogLevel::Error, "The preferences cannot be read and start anew: " + mPath);
        // The next save would overwrite what may still be recovered by hand.
        std::rename(mPath.c_str(), (mPath + ".damaged").c_str());
        return;
    }

    for (const auto& [name, value] : document->GetObject())
    {
        const auto key = name.Get<std::string>();
        if (value.IsInt())
            mValues[key] = value.GetInt();
        else if (value.IsNumber())
            mValues[key] = value.GetFloat();
        else if (value.IsString())
            mValues[key] = value.Get<std::string>();
    }
}

void Preferences::Set(std::string_view key, Value value)
{
    mValues.insert_or_assign(std::string(key), std::move(value));
    mChanged = true;
}

void Preferences::Delete(std::string_view key)
{
    const auto found = mValues.find(key);
    if (found == mValues.end())
        return;
    mValues.erase(found);
    mChanged = true;
}

void Preferences::Clear()
{
    mChanged = mChanged || !mValues.empty();
    mValues.clear();
}

void Preferences::Save()
{
    if (!mChanged)
        return;

    rapidjson::StringBuffer buffer;
    JsonWriter writer(buffer);
    writer.StartObject();
    for (const auto& [key, value] : mValues)
    {
        const float* const real = std::get_if<float>(&value);
        if (real && !std::isfinite(*real))
            continue; // JSON has no way to write it, and the whole file would be lost
        writer.Key(key.data(), key.size());
        if (const int* number = std::get_if<int>(&value))
            writer.Int(*number);
        else if (real)
            writer.Double(*real);
        else
            writer.String(std::get<std::string>(value));
    }
    writer.EndObject();
    mChanged = !Files::Write(mPath, {buffer.GetString(), buffer.GetSize()});
}

} // namespace brigade
