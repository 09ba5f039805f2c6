/*
 * Turns the argument types of a battle event into a trace id while compiling, and writes the trace
 * entry at run time. Letter gives each type one character, IdOf joins them and looks the word up
 * in Signatures, and Log sends the id, the event number and the arguments that Traced lets
 * through. The case of a letter decides the last point, so one table governs both the choice of id
 * and what is written.
 */
#pragma once

#include "battle/engine/EvolutionManager.h"
#include "events/EventArgument.h"
#include "fixedpoint/FPVector.h"

#include <cstdint>
#include <span>
#include <string_view>
#include <tuple>

namespace brigade
{

// Declared with their underlying type so that this header can name them without their definitions.
// Those definitions must keep int, or the program does not compile.
enum class ContainerType : int;
enum class ItemType : int;
enum class KitchenUtensilState : int;
enum class OBRecordType : int;
enum class PlateState : int;
enum class PlayerStateType : int;
enum class StationType : int;
enum class Team : int;

/// How a battle event enters the frame trace: its argument types select the trace id.
namespace event_trace
{

/// The letter of an argument type in a signature. Capitals are traced; small letters are left out.
template <class T>
inline constexpr char Letter = std::is_pointer_v<T> ? 'o' : '?';
// clang-format off
template <> inline constexpr char Letter<int> = 'I';
template <> inline constexpr char Letter<bool> = 'B';
template <> inline constexpr char Letter<FP> = 'F';
template <> inline constexpr char Letter<FPVector> = 'V';
template <> inline constexpr char Letter<Team> = 'T';
template <> inline constexpr char Letter<ContainerType> = 'C';
template <> inline constexpr char Letter<ItemType> = 'M';
template <> inline constexpr char Letter<KitchenUtensilState> = 'U';
template <> inline constexpr char Letter<PlateState> = 'P';
template <> inline constexpr char Letter<PlayerStateType> = 'Y';
template <> inline constexpr char Letter<StationType> = 'S';
// From here on the letters are small: the type still helps to select the id, but its value stays
// out of the trace.
template <> inline constexpr char Letter<OBRecordType> = 'r';
template <> inline constexpr char Letter<uint64_t> = 'u';
template <> inline constexpr char Letter<float> = 'f';
template <> inline constexpr char Letter<std::string_view> = 't';
template <> inline constexpr char Letter<std::span<const int>> = 'l';
// clang-format on

struct Signature
{
    // One letter for each argument, in the order in which the event passes them.
    std::string_view letters;
    TraceId id;
};

// An event with a new combination of arguments needs a row here. Order counts: "IIt" and "tII" are
// different rows. The search stops at the first match, so a word that is listed twice would use
// the upper id.
inline constexpr Signature Signatures[] = {
    {"", TraceId::EventPlain},
    {"T", TraceId::EventTeam},
    {"B", TraceId::EventBool},
    {"t", TraceId::EventText},
    {"o", TraceId::EventObject},
    {"I", TraceId::EventInt},
    {"II", TraceId::EventIntInt},
    {"IB", TraceId::EventIntBool},
    {"IT", TraceId::EventIntTeam},
    {"IU", TraceId::EventIntState},
    {"IP", TraceId::EventIntPlate},
    {"IF", TraceId::EventIntFix},
    {"IV", TraceId::EventIntVector},
    {"Il", TraceId::EventIntList},
    {"TF", TraceId::EventTeamFix},
    {"oI", TraceId::EventObjectInt},
    {"oo", TraceId::EventObjectObject},
    {"III", TraceId::EventIntIntInt},
    {"IIB", TraceId::EventIntIntBool},
    {"IBB", TraceId::EventIntBoolBool},
    {"ITI", TraceId::EventIntTeamInt},
    {"TII", TraceId::EventTeamIntInt},
    {"ITC", TraceId::EventIntTeamContainer},
    {"IYB", TraceId::EventIntPlayerStateBool},
    {"ITu", TraceId::EventIntTeamId},
    {"IIt", TraceId::EventIntIntText},
    {"tII", TraceId::EventTextIntInt},
    {"IIF", TraceId::EventIntIntFix},
    {"IFB", TraceId::EventIntFixBool},
    {"IVB", TraceId::EventIntVectorBool},
    {"IlC", TraceId::EventIntListContainer},
    {"oII", TraceId::EventObjectIntInt},
    {"ruI", TraceId::EventRecordIdInt},
    {"IIIB", TraceId::EventIntIntIntBool},
    {"ItIB", TraceId::EventIntTextIntBool},
    {"ItII", TraceId::EventIntTextIntInt},
    {"ItIf", TraceId::EventIntTextIntFloat},
    {"IItI", TraceId::EventIntIntTextInt},
    {"ITSI", TraceId::EventIntTeamStationInt},
    {"ITSl", TraceId::EventIntTeamStationList},
    {"IIFB", TraceId::EventIntIntFixBool},
    {"IIFI", TraceId::EventIntIntFixInt},
    {"FITI", TraceId::EventFixIntTeamInt},
    {"IVFI", TraceId::EventIntVectorFixInt},
    {"IMlI", TraceId::EventIntItemListInt},
    {"ToIo", TraceId::EventTeamObjectIntObject},
    {"IIFFV", TraceId::EventIntIntFixFixVector},
    {"IIITT", TraceId::EventIntIntIntTeamTeam},
    {"ITlCU", TraceId::EventIntTeamListContainerState},
};

/// The trace id of an argument list. A list that has none does not compile.
template <class... Arguments>
consteval TraceId IdOf()
{
    // The closing zero ends the text for the comparison below. It also keeps the array from being
    // empty when there are no arguments, so that such an event matches the row "".
    constexpr char letters[] = {Letter<EventCarried<Arguments>>..., '\0'};
    for (const Signature& signature : Signatures)
    {
        if (signature.letters == letters)
            return signature.id;
    }
    // Reaching a throw in a consteval function is a compile error, which is how a missing row
    // shows up.
    throw "no battle event has these argument types";
}

/// The argument in a tuple when it is traced, otherwise an empty tuple.
template <class T>
auto Traced([[maybe_unused]] const T& argument)
{
    // In ASCII the capitals end at 'Z' (90) and the small letters start at 'a' (97). The '?' of an
    // unknown type (63) would pass this test too, but it is in no row, so IdOf stops the build
    // first.
    if constexpr (Letter<EventCarried<T>> <= 'Z')
        return std::tuple<T>(argument);
    else
        return std::tuple<>();
}

/// Traces the event's number and its deterministic arguments.
template <class... Arguments>
void Log(int key, const Arguments&... arguments)
{
    constexpr TraceId id = IdOf<Arguments...>();
    // Joining the tuples closes the gaps that untraced arguments leave. An int, a Team and a
    // uint64_t give "ITu", so the entry is EventIntTeamId with the key, the int and the team.
    std::apply([&](const auto&... traced) { EvolutionManager::LogTrack(id, key, traced...); },
               std::tuple_cat(Traced(arguments)...));
}

} // namespace event_trace
} // namespace brigade
