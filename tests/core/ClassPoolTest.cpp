/*
 * Exercises the pools behind ClassPoolManager, which are shared through one instance, so the
 * fixture clears them before and after each test. Objects leave through Get and return through Put
 * or PutExact. Comparing pointers then shows which pool took an object and in which order objects
 * come out again.
 */
#include "core/ClassPoolManager.h"

#include <gtest/gtest.h>
#include <map>
#include <vector>

namespace brigade
{
namespace
{

struct Dish
{
    virtual ~Dish() = default;
    int portions = 0;
};

struct Soup : Dish
{
};

/// A list that resets itself: only its own Clear runs.
struct Ledger : std::vector<int>, IClassPoolImpl
{
    void Clear() override { push_back(-1); }
};

class ClassPoolTest : public testing::Test
{
protected:
    void SetUp() override { ClassPoolManager::Instance()->Clear(); }
    void TearDown() override { ClassPoolManager::Instance()->Clear(); }
};

TEST_F(ClassPoolTest, GivesBackTheLatestFirstAndCounts)
{
    auto& pool = ClassPoolManager::Pool<Dish>();
    Dish* const a = ClassPoolManager::Get<Dish>();
    Dish* const b = ClassPoolManager::Get<Dish>();
    EXPECT_EQ(pool.GetCountAll(), 2);
    EXPECT_EQ(pool.ToString(), "countActive:2   countInactive:0");

    a->portions = 4;
    ClassPoolManager::Put(a);
    ClassPoolManager::Put(b);
    // A null is ignored: the count below stays at 2.
    ClassPoolManager::Put<Dish>(nullptr);
    EXPECT_EQ(pool.CountInactive(), 2);
    // With nothing out, 2 created less 2 kept, the text is empty.
    EXPECT_EQ(pool.ToString(), "");

    EXPECT_EQ(ClassPoolManager::Get<Dish>(), b);
    EXPECT_EQ(ClassPoolManager::Get<Dish>(), a);
    EXPECT_EQ(a->portions, 4) << "plain objects come back as they were left";
    ClassPoolManager::Put(a);
    ClassPoolManager::Put(b);

    // The pool did not create this one, so only the kept side grows: 2 created less 3 kept gives
    // -1 active.
    ClassPoolManager::Put(new Dish);
    EXPECT_EQ(pool.ToString(), "countActive:-1   countInactive:3");
}

TEST_F(ClassPoolTest, EmptiesContainersUnlessTheyResetThemselves)
{
    auto* list = ClassPoolManager::Get<std::vector<int>>();
    list->assign(100, 1);
    ClassPoolManager::Put(list);
    EXPECT_TRUE(list->empty());
    // Emptying keeps the memory, so the next user can fill the list without allocating.
    EXPECT_GE(list->capacity(), 100u);

    auto* map = ClassPoolManager::Get<std::map<int, int>>();
    map->emplace(1, 1);
    ClassPoolManager::Put(map);
    EXPECT_TRUE(map->empty());

    auto* ledger = ClassPoolManager::Get<Ledger>();
    ledger->push_back(5);
    ClassPoolManager::Put(ledger);
    // The 5 stays and Clear adds -1. Had the pool emptied the vector as well, fewer than two would
    // be left.
    EXPECT_EQ(ledger->size(), 2u);
}

TEST_F(ClassPoolTest, TypeOfTheCallOrOfTheObjectPicksThePool)
{
    Dish* const soup = new Soup;
    ClassPoolManager::Put<Dish>(soup);
    // Put goes by the type named in the call, so the Soup lies among the dishes.
    EXPECT_EQ(ClassPoolManager::Get<Dish>(), soup);

    // No pool of soups yet: the object is dropped. With one, it is kept there.
    ClassPoolManager::PutExact(soup);
    Soup* const fresh = ClassPoolManager::Get<Soup>();
    EXPECT_EQ(ClassPoolManager::Pool<Soup>().GetCountAll(), 1);
    // PutExact goes by the object's own type, so naming Dish here still reaches the pool of soups.
    ClassPoolManager::PutExact<Dish>(fresh);
    EXPECT_EQ(ClassPoolManager::Get<Soup>(), fresh);

    // What is out during a Clear goes into the new pool.
    ClassPoolManager::Instance()->Clear();
    ClassPoolManager::Put(fresh);
    // The total counts only what this pool created itself, so a foreign object leaves it at 0.
    EXPECT_EQ(ClassPoolManager::Pool<Soup>().GetCountAll(), 0);
    EXPECT_EQ(ClassPoolManager::Get<Soup>(), fresh);
    delete fresh;
}

} // namespace
} // namespace brigade
