#include "framework/Singleton.h"

#include <gtest/gtest.h>

namespace brigade
{

struct Cellar : Singleton<Cellar>
{
    Cellar() { ++sCreated; }
    void Clear() override { IsInit = false; }
    static inline int sCreated = 0;
};

TEST(Singleton, IsCreatedOnceAndNeverAgainAfterDestroy)
{
    Cellar* const cellar = Cellar::Instance();
    ASSERT_NE(cellar, nullptr);
    EXPECT_EQ(Cellar::Instance(), cellar);
    Cellar::Destroy();
    EXPECT_EQ(Cellar::Instance(), nullptr);
    EXPECT_EQ(Cellar::sCreated, 1);
}

} // namespace brigade
