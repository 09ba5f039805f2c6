#pragma once

#include "fixedpoint/FPVector.h"
#include "platform/assets/AssetSource.h"
#include "platform/io/Json.h"
#include "platform/scene/Color.h"
#include "platform/scene/Padding.h"
#include "platform/scene/SceneObject.h"

#include <initializer_list>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeindex>
#include <vector>

namespace brigade
{

/// Serialisation in both directions: a component declares each field once, `fields("alpha", mAlpha)`, and so may any
/// struct that it holds. A field that the blueprint lacks keeps its value; one of the wrong type throws.
///
/// A reference to an object or component is written as a path of names below the blueprint's top: "Body/Hand", or ""
/// for the top itself. An asset, held as a shared pointer, is written as its path; one whose class has a static
/// `Read(const JsonValue&)` may be written out in place, and equal descriptions then share one asset. A colour is a
/// list of three or four numbers, or a text of Palette::ColorOf. One number stands for a vector of equal parts. A class
/// with a notation of its own has a static `FromJson` and a `ToJson`.
class Fields
{
public:
    /// The assets of a copy, which its description names by their index.
    using Assets = std::vector<std::shared_ptr<Asset>>;

    /// Takes the values out of the description of an asset, which refers to no objects.
    explicit Fields(const JsonValue& from) : mFrom(&from) {}

    /// Takes the values out of `from`.
    Fields(const JsonValue& from, SceneObject& top, const Assets* assets = nullptr)
        : mFrom(&from), mTop(&top), mFromAssets(assets)
    {
    }

    /// Puts the values into the object `to`.
    Fields(JsonValue& to, JsonDocument::AllocatorType& allocator, SceneObject& top, Assets& assets)
        : mTo(&to), mAllocator(&allocator), mTop(&top), mToAssets(&assets)
    {
    }

    /// Whether there is a value of that name to take.
    bool Has(std::string_view name) const { return mFrom && Json::Find(*mFrom, name); }

    /// True when serialising, false when deserialising.
    bool IsWriting() const { return mTo != nullptr; }

    template <class T>
    void operator()(std::string_view name, T& value)
    {
        if (mTo)
            mTo->AddMember(Json::Text(name, *mAllocator), Write(value), *mAllocator);
        else if (const JsonValue* const json = Json::Find(*mFrom, name))
            Read(*json, value);
    }

    /// One value by itself, which refers to no objects.
    template <class T>
    static T ValueOf(const JsonValue& json)
    {
        T value{};
        Fields(json).Read(json, value);
        return value;
    }

    /// An enumeration that counts from 0, and may be written as one of these names.
    template <class Enum>
    void operator()(std::string_view name, Enum& value, std::initializer_list<std::string_view> names)
    {
        if (mTo)
            (*this)(name, value);
        else if (const JsonValue* const json = Json::Find(*mFrom, name))
            value = static_cast<Enum>(ReadChoice(*json, names));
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
        else if constexpr (requires { T::FromJson(json); })
            value = T::FromJson(json);
        else
        {
            Fields fields = *this;
            fields.mFrom = &json;
            value.Describe(fields);
        }
    }

    void Read(const JsonValue& json, std::string& value) const { value = json.Get<std::string>(); }
    void Read(const JsonValue& json, Vector2& value) const { ReadFloats(json, {&value.x, &value.y}); }
    void Read(const JsonValue& json, Vector3& value) const { ReadFloats(json, {&value.x, &value.y, &value.z}); }
    void Read(const JsonValue& json, Color& value) const;
    void Read(const JsonValue& json, Padding& value) const;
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
    void Read(const JsonValue& json, std::shared_ptr<T>& value) const
    {
        using Kind = std::remove_const_t<T>;
        if (json.IsNull())
            value = nullptr;
        else if (json.IsInt() && mFromAssets)
            value = std::dynamic_pointer_cast<T>(mFromAssets->at(json.GetInt()));
        else if (json.IsString())
            value = AssetSource::Load<Kind>(json.Get<std::string>());
        else if constexpr (requires { Kind::Read(json); })
            value = std::static_pointer_cast<T>(ReadInPlace(json, typeid(T),
                                                            [](const JsonValue& from) -> std::shared_ptr<Asset> {
                                                                return std::const_pointer_cast<Kind>(Kind::Read(from));
                                                            }));
        else
            throw std::runtime_error("an asset is not named by its path");
    }

    template <class T>
    JsonValue Write(std::shared_ptr<T>& value) const
    {
        mToAssets->push_back(std::const_pointer_cast<std::remove_const_t<T>>(value));
        return JsonValue(static_cast<int>(mToAssets->size()) - 1);
    }

    template <class T>
    JsonValue Write(T& value) const
    {
        if constexpr (std::is_enum_v<T>)
            return JsonValue(static_cast<int>(value));
        else if constexpr (std::is_arithmetic_v<T>)
            return JsonValue(value);
        else if constexpr (requires { value.ToJson(*mAllocator); })
            return value.ToJson(*mAllocator);
        else
        {
            JsonValue json(rapidjson::kObjectType);
            Fields fields(json, *mAllocator, *mTop, *mToAssets);
            value.Describe(fields);
            return json;
        }
    }

    JsonValue Write(std::string& value) const { return Json::Text(value, *mAllocator); }
    JsonValue Write(Vector2& value) const { return WriteFloats({value.x, value.y}); }
    JsonValue Write(Vector3& value) const { return WriteFloats({value.x, value.y, value.z}); }
    JsonValue Write(Color& value) const { return WriteFloats({value.r, value.g, value.b, value.a}); }
    JsonValue Write(Padding& value) const { return WriteFloats({value.min.x, value.min.y, value.max.x, value.max.y}); }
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

    static int ReadChoice(const JsonValue& json, std::initializer_list<std::string_view> names);
    static std::shared_ptr<Asset> ReadInPlace(const JsonValue& json, std::type_index kind,
                                              std::shared_ptr<Asset> (*read)(const JsonValue&));

    static void ReadFloats(const JsonValue& json, std::initializer_list<float*> values);
    JsonValue WriteFloats(std::initializer_list<float> values) const;

    // A reference within a cloned tree is a path of sibling indexes, since names may repeat; one to the outside is an
    // instance id.
    SceneObject* ReadReference(const JsonValue& json) const;
    JsonValue WriteReference(const SceneObject* object) const;

    const JsonValue* mFrom = nullptr;
    JsonValue* mTo = nullptr;
    JsonDocument::AllocatorType* mAllocator = nullptr;
    SceneObject* mTop = nullptr;
    const Assets* mFromAssets = nullptr;
    Assets* mToAssets = nullptr;
};

} // namespace brigade
