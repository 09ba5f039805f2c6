/*
 * Converts the values that need more than a plain getter between JSON and C++: choices, colours,
 * paddings, fixed-point vectors, shared assets and object references. The templates of the header
 * reach these functions by the type of the field, also for elements of lists and nested structs.
 * References are resolved from mTop, the top of the tree being read or written.
 */
#include "platform/scene/Fields.h"

#include "platform/scene/Palette.h"
#include "platform/scene/SceneManager.h"
#include "platform/scene/Transform.h"

#include <algorithm>
#include <map>
#include <stdexcept>

namespace brigade
{

int Fields::ReadChoice(const JsonValue& json, std::initializer_list<std::string_view> names)
{
    // An unknown name gives the position past the last one, which the check below refuses along
    // with numbers out of range. With three names, 0 to 2 pass.
    const auto index = json.IsString() ? std::ranges::find(names, json.GetString()) - names.begin() : json.GetInt();
    if (index < 0 || index >= std::ssize(names))
        throw std::runtime_error("there is no choice " + Json::Write(json));
    return static_cast<int>(index);
}

std::shared_ptr<Asset> Fields::ReadInPlace(const JsonValue& json, std::type_index kind,
                                           std::shared_ptr<Asset> (*read)(const JsonValue&))
{
    // Weak pointers let an asset go once nobody holds it; its entry stays and is filled again by
    // the next equal description. The kind is part of the key, so that the same text read as two
    // classes gives two assets.
    static std::map<std::pair<std::type_index, std::string>, std::weak_ptr<Asset>> sShared;
    std::weak_ptr<Asset>& shared = sShared[{kind, Json::Write(json)}];
    auto asset = shared.lock();
    if (!asset)
        shared = asset = read(json);
    return asset;
}

void Fields::Read(const JsonValue& json, Color& value) const
{
    if (json.IsString())
        value = Palette::ColorOf(json.Get<std::string>());
    else if (json.GetArray().Size() == 3)
    {
        ReadFloats(json, {&value.r, &value.g, &value.b});
        value.a = 1;
    }
    else
        ReadFloats(json, {&value.r, &value.g, &value.b, &value.a});
}

void Fields::ReadFloats(const JsonValue& json, std::initializer_list<float*> values)
{
    if (json.IsNumber())
    {
        for (float* const value : values)
            *value = static_cast<float>(json.GetDouble());
        return;
    }
    const auto array = json.GetArray();
    if (array.Size() != values.size())
        throw std::runtime_error("a list of numbers has the wrong length");
    const JsonValue* number = array.begin();
    for (float* const value : values)
        *value = static_cast<float>((number++)->GetDouble());
}

void Fields::Read(const JsonValue& json, Padding& value) const
{
    // Four numbers are min x, min y, max x, max y. Anything else is read as one Vector2 for both
    // corners: [2, 3] gives min and max (2, 3), and a plain 4 gives 4 throughout.
    if (json.IsArray() && json.Size() == 4)
        return ReadFloats(json, {&value.min.x, &value.min.y, &value.max.x, &value.max.y});
    Read(json, value.min);
    value.max = value.min;
}

JsonValue Fields::WriteFloats(std::initializer_list<float> values) const
{
    JsonValue json(rapidjson::kArrayType);
    for (const float value : values)
        json.PushBack(value, *mAllocator);
    return json;
}

void Fields::Read(const JsonValue& json, FPVector& value) const
{
    // Read as FP elements rather than through ReadFloats, so the numbers are not first rounded to
    // float.
    std::vector<FP> numbers;
    Read(json, numbers);
    if (numbers.size() != 3)
        throw std::runtime_error("a list of numbers has the wrong length");
    value = {numbers[0], numbers[1], numbers[2]};
}

JsonValue Fields::Write(FPVector& value) const
{
    std::vector<FP> numbers{value.X, value.Y, value.Z};
    return Write(numbers);
}

SceneObject* Fields::ReadReference(const JsonValue& json) const
{
    if (json.IsNull() || !mTop)
        return nullptr;
    if (json.IsInt())
        return SceneManager::Find(json.GetInt());

    Transform* found = &mTop->GetTransform();
    if (json.IsString())
    {
        if (json.GetStringLength() > 0)
            found = found->Find({json.GetString(), json.GetStringLength()});
    }
    else
    {
        // An empty list leaves the top itself. Once a step finds no child, the remaining indexes
        // are passed over and the result is null.
        for (const JsonValue& index : json.GetArray())
            found = found ? found->GetChild(index.GetInt()) : nullptr;
    }
    return found ? &found->Object() : nullptr;
}

JsonValue Fields::WriteReference(const SceneObject* object) const
{
    if (!object)
        return JsonValue();
    const Transform& top = mTop->GetTransform();
    // Only an object at or below the top may go on: the walk below ends when it meets the top, and
    // would otherwise run past a root.
    if (object != mTop && !object->GetTransform().IsBelow(top))
        return JsonValue(object->InstanceId());

    // The walk goes upwards, so each index is put in front. An object with sibling index 1, under
    // a child of the top with index 0, gives [0, 1].
    std::vector<int> path;
    for (const Transform* step = &object->GetTransform(); step != &top; step = step->Parent())
        path.insert(path.begin(), step->SiblingIndex());
    JsonValue json(rapidjson::kArrayType);
    for (const int index : path)
        json.PushBack(index, *mAllocator);
    return json;
}

} // namespace brigade
