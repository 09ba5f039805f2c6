#include "fixedpoint/FPMath.h"

#include <gtest/gtest.h>

using namespace brigade;

TEST(FP, Smoke)
{
    EXPECT_EQ(FP::SinRadian(1).RawValue(), 0xD76A9DA9);
    EXPECT_EQ((FP::One / 3).RawValue(), 0x55555555);
    EXPECT_EQ(FP::Tan(FP::PiOver2).RawValue(), 0x7FFFFFFF8001FFFE);
    EXPECT_EQ(FP::Acos(FP::Half).RawValue(), 0x10C152387);
    EXPECT_EQ(FP::Sqrt(FP::FromRaw(0x531C1322D703108A)).RawValue(), 0x91DCFB0AF1E4);
    EXPECT_EQ(FPMath::Exp(2).RawValue(), 0x763992E32);
}
