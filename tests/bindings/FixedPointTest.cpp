/*
 * Compares what scripts compute through the fixed-point bindings with what the C++ types hold.
 * Each test binds the types to a fresh ScriptMachine and runs Lua text on it. Results are checked
 * either in C++ as FP values or by asserts inside the Lua text, where a wrong value ends the run
 * with an error.
 */
#include "bindings/Bindings.h"
#include "fixedpoint/FPVector.h"
#include "platform/script/ScriptMachine.h"

#include <gmock/gmock.h>

namespace brigade
{
namespace
{

TEST(FixedPointBindings, ScriptsComputeTheSameBits)
{
    ScriptMachine scripts;
    BindFixedPoint(scripts);

    // Whole script numbers mix with FP, so 2 * 0.5 - 1 + 5 % 3 gives 2. The first raw value is
    // 2^32 / 3 with the remainder dropped. Multiplying two vectors gives their dot product: 1 + 2
    // + 3 = 6.
    const std::pair<const char*, FP> cases[] = {
        {"FP.One / 3", FP::FromRaw(0x55555555)},
        {"2 * FP.Half - 1 + FP(5) % 3", 2},
        {"-FP.FromRaw(1)", FP::FromRaw(-1)},
        {"FPMath.Max(1, 2, FP.Pi)", FP::Pi},
        {"FP.StringToFix('-3.5')", FP::Ratio(-7, 2)},
        {"FPVector(1, 2, 3) * FPVector.One", 6},
        {"(2 * FPVector2(1, 2) * FP.Half).Y", 2},
        {"FPMath.GetDegree(FPVector.Right)", FPMath::GetDegree(FPVector::Right)},
        {"FPVector.Up:Perpendicular().Magnitude", 1},
        {"FP('7') - FP(2.0)", 5},
    };
    for (const auto& [expression, result] : cases)
        EXPECT_EQ(scripts.Run<FP>(std::string("return ") + expression, "test"), result) << expression;

    // Lua orders mixed operands through metamethods but never calls __eq for a number and a
    // userdata, hence FP(1) on the right of ==.
    scripts.Run("assert(FP.One < FP(2) and FP.One <= 1 and FP.One == FP(1) and tostring(FP.Half) == '0.5')", "test");
    scripts.Run("assert(FP.One ~= FPVector.One and FPVector2.One ~= FPVector.One)", "test");
    scripts.Run(R"(
        for _, make in ipairs { function(x) return Vector3Int(x, 2, 3) end, function(x) return Vector2(x, 2) end,
                                function(x) return Quaternion(x, 0, 0, 1) end, function(x) return FPQuaternion(x, 0, 0, 1) end } do
            assert(make(1) == make(1) and make(1) ~= make(2))
        end
        assert(FP.Ratio(2, 3):ToString("f1") == "0.7" and FP.Half:ToString("f") == "0.50"))",
                "test");
    // A fraction must not slip into a battle.
    for (const char* const mistake : {"return FP.One * 1.5", "return FP(0.5)", "FPMath.Pi = FP.One", "FP.Sqrt(-1)"})
        EXPECT_THROW(scripts.Run(mistake, "test"), ScriptError) << mistake;
}

TEST(FixedPointBindings, WhatIsOfAnotherTypeIsUnequal)
{
    ScriptMachine scripts;
    BindFixedPoint(scripts);
    // Equals must answer false for nil, no argument or another type, so each of the four values
    // matches just itself. A whole number counts as an FP, while 1.5 raises an error instead of
    // comparing unequal.
    scripts.Run(R"(
        local values = { FP(1), FPVector2(1, 2), FPVector(1, 2, 3), FPVector4(1, 2, 3, 4), "1", {}, true }
        for i = 1, 4 do
            assert(values[i]:Equals(nil) == false and values[i]:Equals() == false)
            for j, other in ipairs(values) do assert(values[i]:Equals(other) == (i == j)) end
        end
        assert(FP(1):Equals(1) and not FP(1):Equals(2) and not FPVector.One:Equals(1))
        assert(FPMath.Absolute(FPMatrix(-1, 2, -3, 4, -5, 6, -7, 8, -9)) == FPMatrix(1, 2, 3, 4, 5, 6, 7, 8, 9))
        local ok, message = pcall(function() return FP(1):Equals(1.5) end)
        assert(not ok and message:find("FP expected"), message))",
                "test");
}

TEST(FixedPointBindings, FunctionsChangeWhatTheyAreGivenByReference)
{
    ScriptMachine scripts;
    BindFixedPoint(scripts);
    // An FP passed as the speed is changed in place. A plain 0 cannot be, so the new speed comes
    // back as a second result. Zeroing a value read from FP.FPrecision must leave the constant
    // itself as it was.
    scripts.Run(R"(
        local speed = FP(0)
        local place = FPMath.SmoothDamp(0, 10, speed, 1)
        assert(speed > 0 and place > 0)
        local again, speedAgain = FPMath.SmoothDamp(0, 10, 0, 1)
        assert(again == place and speedAgain == speed)
        local small = FP.FPrecision
        small:CheckFloatZero()
        assert(small == FP.Zero and FP.FPrecision ~= FP.Zero)
        local direction = FPVector(0, 0, 5)
        direction:Normalize()
        direction.X = 1
        assert(direction == FPVector(1, 0, FPVector(0, 0, 5).Normalized.Z))
    )",
                "test");
}

} // namespace
} // namespace brigade
