#pragma once

#include "fixedpoint/FPVector.h"
#include "platform/io/Json.h"
#include "platform/scene/Color.h"
#include "platform/scene/SceneObject.h"

#include <initializer_list>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

namespace brigade
{

/// The values that a component takes from a blueprint, and gives to one when its object is copied. The component names
/// each of them once, `fields("alpha", mAlpha)`, and so may any struct that it holds. A value that the blueprint lacks
/// stays as it is; one of the wrong kind is thrown.
///
/// A reference to an object or component is written as a path of names below the blueprint's top: "Body/Hand", or ""
/// for the top itself.
class Fields
{
public:
    /// Takes the values out of `from`.
    Fields(const JsonValue& from, SceneObject& top) : mFrom(&from), mTop(top) {}

    /// Puts the values into the object `to`.
    Fields(JsonValue& to, JsonDocument::AllocatorType& allocator, SceneObject& top)
        : mTo(&to), mAllocator(&allocator), mTop(top)
    {
    }

    /// Whether the component gives its values, rather than takes them.
    bool IsWriting() const { return mTo != nullptr; }

    template <class T>
    void operator()(std::string_view name, T& value)
    {
        if (mTo)
            mTo->AddMember(Json::Text(name, *mAllocator), Write(value), *mAllocator);
        else if (const JsonValue* const json = Json::Find(*mFrom, name))
            Read(*json, value);
    }

private:
    template <class T>
    void Read(const JsonValue& json, T& value) const
    {
        if constexpr (std::is_enum_v<T>)
            value = static_cast<T>(json.GetInt());
        else if constexpr (std::is_floating_point_v<T>)
            value = static_cast<T>(json.GetDouble());
        else if constexpr (std::is_arithmetic_v<T>)
            value = json.Get<T>();
        else
        {
            Fields fields(json, mTop);
            value.Describe(fields);
        }
    }

    void Read(const JsonValue& json, std::string& value) const { value = json.Get<std::string>(); }
    void Read(const JsonValue& json, Vector2& value) const { ReadFloats(json, {&value.x, &value.y}); }
    void Read(const JsonValue& json, Vector3& value) const { ReadFloats(json, {&value.x, &value.y, &value.z}); }
    void Read(const JsonValue& json, Color& value) const { ReadFloats(json, {&value.r, &value.g, &value.b, &value.a}); }
    void Read(const JsonValue& json, FP& value) const { value = FP::FromDouble(json.GetDouble()); }
    void Read(const JsonValue& json, FPVector& value) const;

    template <class T>
    void Read(const JsonValue& json, std::vector<T>& values) const
    {
        values.clear();
        for (const JsonValue& element : json.GetArray())
            Read(element, values.emplace_back());
    }

    template <class T>
    void Read(const JsonValue& json, Handle<T>& value) const
    {
        SceneObject* const object = ReadReference(json);
        if constexpr (std::is_same_v<T, SceneObject>)
            value = object;
        else
            value = object ? object->GetComponent<T>() : nullptr;
    }

    template <class T>
    JsonValue Write(T& value) const
    {
        if constexpr (std::is_enum_v<T>)
            return JsonValue(static_cast<int>(value));
        else if constexpr (std::is_arithmetic_v<T>)
            return JsonValue(value);
        else
        {
            JsonValue json(rapidjson::kObjectType);
            Fields fields(json, *mAllocator, mTop);
            value.Describe(fields);
            return json;
        }
    }

    JsonValue Write(std::string& value) const { return Json::Text(value, *mAllocator); }
    JsonValue Write(Vector2& value) const { return WriteFloats({value.x, value.y}); }
    JsonValue Write(Vector3& value) const { return WriteFloats({value.x, value.y, value.z}); }
    JsonValue Write(Color& value) const { return WriteFloats({value.r, value.g, value.b, value.a}); }
    JsonValue Write(FP& value) const { return JsonValue(value.AsDouble()); }
    JsonValue Write(FPVector& value) const;

    template <class T>
    JsonValue Write(std::vector<T>& values) const
    {
        JsonValue json(rapidjson::kArrayType);
        for (T& value : values)
            json.PushBack(Write(value), *mAllocator);
        return json;
    }

    template <class T>
    JsonValue Write(Handle<T>& value) const
    {
        if constexpr (std::is_same_v<T, SceneObject>)
            return WriteReference(value.Get());
        else
            return WriteReference(value ? &value->Object() : nullptr);
    }

    static void ReadFloats(const JsonValue& json, std::initializer_list<float*> values);
    JsonValue WriteFloats(std::initializer_list<float> values) const;

    // Within a copy, an object is better told by the places of its ancestors among their siblings, since names may
    // repeat; one outside of the copied tree by its id.
    SceneObject* ReadReference(const JsonValue& json) const;
    JsonValue WriteReference(const SceneObject* object) const;

    const JsonValue* mFrom = nullptr;
    JsonValue* mTo = nullptr;
    JsonDocument::AllocatorType* mAllocator = nullptr;
    SceneObject& mTop;
};

} // namespace brigade
