#pragma once

#include "events/DeclaredEvent.h"

#include <cstdint>
#include <span>
#include <string_view>

namespace brigade
{

class FP;
class Order;
class RoomPlayer;
struct AxesDirection;
struct FPVector;
enum class ContainerType : int;
enum class ItemType : int;
enum class KitchenUtensilState : int;
enum class OBRecordType : int;
enum class PlateState : int;
enum class PlayerStateType : int;
enum class StationType : int;
enum class Team : int;

/// What the simulation tells the views. EventToView.inc declares what each carries.
struct EventToView
{
#define EVENT(name, number, ...) static constexpr DeclaredEvent<void(__VA_ARGS__)> name{number};
#include "events/EventToView.inc"
#undef EVENT
};

} // namespace brigade
