#pragma once

#include "battle/ai/trees/TreeAgent.h"

#include <deque>
#include <map>
#include <typeindex>
#include <utility>

namespace brigade
{

/// A type that trees can name. Its values are numbers (int, bool, enumerations) or objects (lists, points).
struct TreeType
{
    struct Constant
    {
        std::string_view name;
        int value;
    };

    bool IsObject() const { return makeObject != nullptr; }

    std::string name;
    std::type_index id;
    std::vector<Constant> constants = {};
    std::any (*makeObject)() = nullptr;
};

/// A function that trees can call.
struct TreeOperation
{
    using Arguments = std::array<int, 8>;
    using Function = void (*)();

    const TreeType* result;
    std::vector<const TreeType*> parameters;
    bool forOwner; ///< the trees leave the first argument out: it is the field `owner`
    Function function;
    int (*invoke)(Function, TreeAgent&, const Arguments&); ///< knows the real type of the function
};

/// How a parameter of an operation is written in a tree, and made from what that evaluates to. Specialise it for
/// parameters that need a conversion.
template <class T>
struct TreeArgument
{
    using Written = T;

    static decltype(auto) From(TreeAgent& agent, int value)
    {
        if constexpr (std::is_class_v<T>)
            return agent.Object<T>(value);
        else
            return static_cast<T>(value);
    }
};

template <class T>
struct TreeArgument<std::span<const T>> : TreeArgument<std::vector<T>>
{
};

template <>
struct TreeArgument<std::string_view>
{
    using Written = std::string_view;

    static std::string_view From(TreeAgent& agent, int value) { return agent.Library().texts[value]; }
};

/// The types and operations that trees may use. Add a type before the operations that need it.
class TreeVocabulary
{
public:
    /// Knows int, bool, string, FPVector, list<int> and TreeStatus.
    TreeVocabulary();
    TreeVocabulary(TreeVocabulary&&) = default;

    /// Adds an enumeration with the members that trees may write, and lists of it.
    template <class Enum>
    void AddEnum(const std::string& name, std::vector<TreeType::Constant> members)
    {
        mTypes.push_back({name, typeid(Enum), std::move(members)});
        mTypes.push_back({"list<" + name + ">", typeid(std::vector<Enum>), {}, &MakeList<Enum>});
    }

    /// Adds an operation. One that returns nothing always succeeds.
    template <class Result, class... Parameters>
    void Add(const std::string& name, Result (*function)(Parameters...))
    {
        static_assert(sizeof...(Parameters) <= std::tuple_size_v<TreeOperation::Arguments>);
        using Answer = std::conditional_t<std::is_void_v<Result>, TreeStatus, Result>;
        mOperations[name] = {&TypeOf(typeid(Answer)),
                             {&TypeOf(typeid(typename ArgumentOf<Parameters>::Written))...},
                             false,
                             reinterpret_cast<TreeOperation::Function>(function),
                             &Invoke<Result, Parameters...>};
    }

    /// Adds an operation whose first argument is always the agent's own character.
    template <class Function>
    void AddForOwner(const std::string& name, Function* function)
    {
        Add(name, function);
        mOperations[name].forOwner = true;
    }

    /// Null for an unknown name.
    const TreeType* FindType(std::string_view name) const;
    const TreeOperation* FindOperation(std::string_view name) const;

    /// Throws std::invalid_argument for a type that was not added.
    const TreeType& TypeOf(std::type_index id) const;

private:
    template <class Parameter>
    using ArgumentOf = TreeArgument<std::remove_cvref_t<Parameter>>;

    template <class Element>
    static std::any MakeList()
    {
        // Room for every station of a kitchen, so that no tick allocates.
        std::vector<Element> list;
        list.reserve(256);
        return std::any(std::move(list));
    }

    template <class Result, class... Parameters>
    static int Invoke(TreeOperation::Function function, [[maybe_unused]] TreeAgent& agent,
                      [[maybe_unused]] const TreeOperation::Arguments& arguments)
    {
        const auto call = [&]<size_t... I>(std::index_sequence<I...>)
        {
            const auto typed = reinterpret_cast<Result (*)(Parameters...)>(function);
            return typed(ArgumentOf<Parameters>::From(agent, arguments[I])...);
        };
        if constexpr (std::is_void_v<Result>)
        {
            call(std::index_sequence_for<Parameters...>());
            return static_cast<int>(TreeStatus::Success);
        }
        else
            return static_cast<int>(call(std::index_sequence_for<Parameters...>()));
    }

    std::deque<TreeType> mTypes; ///< others point at them
    std::map<std::string, TreeOperation, std::less<>> mOperations;
};

} // namespace brigade
