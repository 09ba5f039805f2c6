#pragma once

#include "battle/stages/items/Item.h"

namespace brigade
{

/// Blocks everybody.
class ItemWall final : public Item
{
public:
    using Item::Reset;
    void Reset(ItemRecord record, const PB_MapTrain* train) override;
    void Rebuild() override { Announce(ItemType::Wall); }
};

/// A piece of floor.
class ItemPlane final : public Item
{
public:
    using Item::Reset;
    void Reset(ItemRecord record, const PB_MapTrain* train) override;
    void Clear() override;
};

/// Kills the chefs who touch it. One below the floor has no body: it sets the height at which a fall kills.
class ItemDeath final : public Item
{
public:
    using Item::Reset;
    void Reset(ItemRecord record, const PB_MapTrain* train) override;

private:
    void OnContact(int guid);
};

/// Drags what touches it along its own facing.
class ItemTrap final : public Item
{
public:
    using Item::Reset;
    void Reset(ItemRecord record, const PB_MapTrain* train) override;
    void Update(FP deltaTime) override;
    void Clear() override;

private:
    void OnContactBegin(int guid);
    void OnContactEnd(int guid);

    std::vector<int> mTargetGuids; ///< once for each contact
};

/// A wall that lets some teams through.
class ItemEnergy final : public Item
{
public:
    using Item::Reset;
    void Reset(ItemRecord record, const PB_MapTrain* train) override;
    void Rebuild() override;

    bool LetsPass(Team team) const;
};

/// Where a fishing rod catches something.
class ItemFishpond final : public Item
{
public:
    using Item::Reset;
    void Reset(ItemRecord record, const PB_MapTrain* train) override;
    void Rebuild() override { Announce(ItemType::Fishpond); }

    /// What is caught here; 0 for nothing.
    int GetElementId() const;
};

} // namespace brigade
