/*
 * Gives scripts the fixed-point numbers, their maths, vectors, matrices and quaternions, together
 * with the float types of the presentation and the conversions between the two. BindFixedPoint
 * calls one helper for each group. BindVector registers what the three fixed-point vectors share
 * and returns the registration, to which each vector's helper adds its own members. Most members
 * are bound from typed C++ functions, but the constructor of FP and the Equals methods work on the
 * Lua stack themselves, because they must see an argument before it is converted.
 */
#include "bindings/Bindings.h"
#include "fixedpoint/EngineVectorExtension.h"
#include "fixedpoint/FPMatrix.h"
#include "fixedpoint/FPVector4.h"
#include "platform/scene/VectorMath.h"
#include "platform/script/ScriptType.h"

namespace brigade
{
namespace
{

/// The new value, and the velocity after it. A velocity that is an FP object changes as well.
template <class Velocity, class... Limits>
std::tuple<FP, FP> SmoothDampForScript(FP current, FP target, Velocity velocity, FP smoothTime, Limits... limits)
{
    // With Velocity as FP& this call writes into the script's own FP object; with Velocity as FP
    // it changes only the local copy. The optional limits are passed on as given, and when there
    // are none, the defaults of FPMath::SmoothDamp apply.
    const FP value = FPMath::SmoothDamp(current, target, velocity, smoothTime, limits...);
    // The velocity is read after the call, so both forms return the updated one. A script that
    // passed a plain number has to take it from here.
    return {value, velocity};
}

/// `FP(3)`. A fraction is refused, since its whole part would slip into a battle unnoticed.
int MakeNumber(lua_State* lua)
{
    // The called class comes first on the stack, as with Lua's __call. Once it is gone, the
    // script's first argument has index 1.
    lua_remove(lua, 1);
    int isWhole = 0;
    // The flag is set for whatever Lua can turn into an integer without loss: 3 and 3.0 pass, 2.5
    // does not.
    lua_tointegerx(lua, 1, &isWhole);
    // FP() without an argument goes on to the conversion below, but FP(nil) is refused, since nil
    // is an argument and not a whole number.
    if (!isWhole && !lua_isnone(lua, 1))
        RefuseScriptArgument(lua, 1, ScriptConversion<int>::Name());
    return PushScriptResult(lua, FP(ScriptArgument<int>(lua, 1)));
}

/// `a:Equals(b)`. Nil and whatever else is no T are unequal, but a number must be one that an FP can be.
template <class T>
int EqualsForScript(lua_State* lua)
{
    const T& self = ScriptArgument<T>(lua, 1);
    // The exact Lua type is asked because lua_isnumber would also accept a string such as "3". For
    // the vectors this is false at once, so a number is left to their own conversion check.
    const bool isNumber = std::same_as<T, FP> && lua_type(lua, 2) == LUA_TNUMBER;
    // A number counts as comparable even if Is would reject it. The conversion below then gets to
    // refuse it, instead of the result quietly being false.
    const bool isComparable = isNumber || ScriptConversion<T>::Is(lua, 2);
    // The order matters: the second argument is converted only if it is comparable, so
    // a:Equals(nil) returns false and does not end in a refused argument.
    return PushScriptResult(lua, isComparable && self.Equals(ScriptArgument<T>(lua, 2)));
}

template <class T>
void BindEquals(ScriptMachine& scripts)
{
    // Added to the class directly, as a raw Lua function, because a typed parameter could not let
    // nil or a foreign object through to be answered with false.
    ScriptClassOf<T>.Add(scripts.Lua(), ScriptClass::Members::Methods, "Equals", &EqualsForScript<T>);
}

void BindNumber(ScriptMachine& scripts)
{
    // Lua asks the left operand's metamethod first, so an FP times a vector arrives here and not
    // at the vector's class; that is why __mul also lists the three vector types. Lua turns a > b
    // into b < a, and a >= b into b <= a, so __lt and __le cover all four orderings. Pick names
    // the signature wanted where a C++ function is overloaded, since its bare address would be
    // ambiguous.
    ScriptType<FP>(scripts, "FP")
        .Operator<[](FP a, FP b) { return a + b; }>("__add")
        .Operator<[](FP a, FP b) { return a - b; }>("__sub")
        .Operator<[](FP a, FP b) { return a * b; }, [](FP scale, FPVector v) { return scale * v; },
                  [](FP scale, FPVector2 v) { return scale * v; }, [](FP scale, FPVector4 v) { return scale * v; }>(
            "__mul")
        .Operator<[](FP a, FP b) { return a / b; }>("__div")
        .Operator<[](FP a, FP b) { return a % b; }>("__mod")
        .Operator<[](FP x) { return -x; }>("__unm")
        .Operator<[](FP a, FP b) { return a < b; }>("__lt")
        .Operator<[](FP a, FP b) { return a <= b; }>("__le")
        .Operator<[](FP x) { return x.ToString(); }>("__tostring")

        .Property<&FP::RawValue>("RawValue")
        .Methods<&FP::AsLong, &FP::AsInt, &FP::AsFloat, &FP::AsDouble, &FP::AsDecimal, &FP::CompareTo, &FP::GetHashCode,
                 &FP::CheckFloatZero>()
        .Method<Pick<std::string() const>(&FP::ToString), Pick<std::string(std::string_view) const>(&FP::ToString)>(
            "ToString")
        .Method<Pick<bool() const>(&FP::IsFloatZero), Pick<bool(FP) const>(&FP::IsFloatZero)>("IsFloatZero")

        .Functions<&FP::FromRaw, &FP::FromInt, &FP::FromLong, &FP::FromFloat, &FP::FromDouble, &FP::Ratio, &FP::Mix,
                   &FP::StringToFix, &FP::ToInt, &FP::ToFloat>()
        .Functions<&FP::FastAdd, &FP::FastSub, &FP::FastMul, &FP::FastMod, &FP::OverflowAdd, &FP::OverflowSub,
                   &FP::OverflowMul, &FP::CountLeadingZeroes>()
        .Functions<&FP::Floor, &FP::Ceiling, &FP::Round, &FP::Sign, &FP::Abs, &FP::FastAbs, &FP::IsInfinity,
                   &FP::IsNaN>()
        .Functions<&FP::Sqrt, &FP::SinRadian, &FP::CosRadian, &FP::FastSin, &FP::FastCos, &FP::Tan, &FP::Atan,
                   &FP::Atan2, &FP::Asin, &FP::Acos>()

        .Constants<&FP::Precision, &FP::FPrecision, &FP::MaxValue, &FP::MinValue, &FP::PositiveInfinity,
                   &FP::NegativeInfinity, &FP::NaN>()
        .Constants<&FP::Zero, &FP::One, &FP::NegativeOne, &FP::Two, &FP::Ten, &FP::Half, &FP::EN1, &FP::EN2, &FP::EN3,
                   &FP::EN4, &FP::EN5, &FP::EN6, &FP::EN7, &FP::EN8, &FP::Epsilon, &FP::FloatZero>()
        .Constants<&FP::Pi, &FP::PiOver2, &FP::PiTimes2, &FP::PiInv, &FP::PiOver2Inv, &FP::Deg2Rad, &FP::Rad2Deg,
                   &FP::LutInterval, &FP::Log2Max, &FP::Log2Min, &FP::Ln2, &FP::E, &FP::EPow4, &FP::FP0_2, &FP::FP0_5,
                   &FP::FP0_7, &FP::Sqrt_2>()
        .Constants<&FP::MAX_VALUE, &FP::MIN_VALUE, &FP::NUM_BITS, &FP::FRACTIONAL_PLACES, &FP::INTEGER_BITS,
                   &FP::FRACTIONAL_BITS, &FP::ONE, &FP::TEN, &FP::HALF, &FP::PI_TIMES_2, &FP::PI, &FP::PI_OVER_2,
                   &FP::LN2, &FP::LOG2MAX, &FP::LOG2MIN, &FP::E_RAW, &FP::EPOW4, &FP::FRACTION_MASK, &FP::INTEGER_MASK,
                   &FP::FRACTION_RANGE, &FP::LUT_SIZE>();
    // Set by hand because a typed constructor would see only the converted value, and MakeNumber
    // has to judge the Lua number itself.
    ScriptClassOf<FP>.SetConstructor(scripts.Lua(), &MakeNumber);
    BindEquals<FP>(scripts);
}

void BindMaths(ScriptMachine& scripts)
{
    // Only constants and functions of the class are bound, so scripts need no FPMath object.
    // SmoothDamp has six forms: a velocity by reference or by value, each with no, one or two
    // limits. The reference forms stand first and are meant for FP objects, which they update in
    // place; a plain Lua number cannot be changed that way and needs the value forms.
    ScriptType<FPMath>(scripts, "FPMath")
        .Constants<&FPMath::Pi, &FPMath::PiOver2, &FPMath::Epsilon, &FPMath::Deg2Rad, &FPMath::Rad2Deg,
                   &FPMath::Infinity>()
        .Functions<&FPMath::Sqrt, &FPMath::Min, &FPMath::Clamp, &FPMath::Clamp01, &FPMath::Abs, &FPMath::Sign,
                   &FPMath::Floor, &FPMath::Ceiling, &FPMath::Round, &FPMath::Frac, &FPMath::Distance,
                   &FPMath::EqualAbs, &FPMath::Absolute>()
        .Functions<&FPMath::Sin, &FPMath::Cos, &FPMath::Tan, &FPMath::SinRadian, &FPMath::CosRadian, &FPMath::Asin,
                   &FPMath::Acos, &FPMath::Atan, &FPMath::Atan2>()
        .Functions<&FPMath::Lerp, &FPMath::InverseLerp, &FPMath::Barycentric, &FPMath::CatmullRom, &FPMath::Hermite,
                   &FPMath::SmoothStep, &FPMath::MoveTowards>()
        .Functions<&FPMath::Ln, &FPMath::Pow, &FPMath::Exp, &FPMath::Pow2, &FPMath::Log2>()
        .Functions<&FPMath::Repeat, &FPMath::DeltaAngle, &FPMath::MoveTowardsAngle, &FPMath::GetRotationDegree,
                   &FPMath::GetDirection>()
        .Function<Pick<FP(FP, FP)>(&FPMath::Max), Pick<FP(FP, FP, FP)>(&FPMath::Max)>("Max")
        .Function<&SmoothDampForScript<FP&>, &SmoothDampForScript<FP&, FP>, &SmoothDampForScript<FP&, FP, FP>,
                  &SmoothDampForScript<FP>, &SmoothDampForScript<FP, FP>, &SmoothDampForScript<FP, FP, FP>>(
            "SmoothDamp")
        .Function<Pick<FP(FPVector)>(&FPMath::GetDegree), Pick<FP(FPVector, FPVector)>(&FPMath::GetDegree)>("GetDegree")
        .Function<Pick<FPVector(FPVector, FPVector, FPVector, FP)>(&FPMath::GetPoint),
                  Pick<FPVector(FPVector, FPVector, FPVector, FPVector, FP)>(&FPMath::GetPoint)>("GetPoint")
        .Function<Pick<FPVector(FPVector, FPVector, FPVector, FP)>(&FPMath::GetFirstDerivative),
                  Pick<FPVector(FPVector, FPVector, FPVector, FPVector, FP)>(&FPMath::GetFirstDerivative)>(
            "GetFirstDerivative");
}

/// What all vectors have in common.
template <class V>
ScriptType<V> BindVector(ScriptMachine& scripts, const char* name)
{
    // The word template is required since the type of the registration depends on V. __mul takes a
    // scale on either side: for 2 * v the plain number has no metamethod, so Lua uses the vector's
    // and passes the operands in their written order. Scale exists twice: as a method it returns
    // nothing and works on the object, as a function it returns a new vector. Fields beyond X and
    // Y are left to the caller.
    return ScriptType<V>(scripts, name)
        .template Fields<&V::X, &V::Y>()
        .template Operator<[](const V& a, const V& b) { return a + b; }>("__add")
        .template Operator<[](const V& a, const V& b) { return a - b; }>("__sub")
        .template Operator<[](const V& a, const V& b) { return a * b; }, [](const V& v, FP scale) { return v * scale; },
                           [](FP scale, const V& v) { return v * scale; }>("__mul")
        .template Operator<[](const V& v) { return V::Negate(v); }>("__unm")
        .template Operator<&V::ToString>("__tostring")
        .template Methods<&V::Set, &V::ToString, &V::GetHashCode>()
        .template Method<Pick<void(V)>(&V::Scale)>("Scale")
        .template Functions<&V::Add, &V::Subtract, &V::Min, &V::Max, &V::Lerp, &V::Distance, &V::ClampMagnitude>()
        .template Function<Pick<V(V, V)>(&V::Scale)>("Scale")
        .template Function<Pick<V(V)>(&V::Abs)>("Abs")
        .template Function<Pick<V(V)>(&V::Negate)>("Negate")
        .template Function<Pick<V(V)>(&V::Normalize)>("Normalize")
        .template Function<Pick<FP(V, V)>(&V::Dot)>("Dot");
}

void BindVector2(ScriptMachine& scripts)
{
    using V = FPVector2;
    // Division takes a number or another vector here, while the other two vectors accept only a
    // number. Script names are exactly the strings given: this class has normalized in lower case,
    // but FPVector has Normalized. Normalize is both a method without arguments and, from
    // BindVector, a function that takes the vector.
    BindVector<V>(scripts, "FPVector2")
        .Constructor<V(), V(FP), V(Vector2), V(FP, FP)>()
        .Operator<[](V v, FP divisor) { return v / divisor; }, [](V a, V b) { return a / b; }>("__div")
        .Property<&V::Magnitude>("Magnitude")
        .Property<&V::Normalized>("normalized")
        .Methods<&V::ToFPVector, &V::GetVector, &V::Cross, &V::LengthSquared, &V::SquareMagnitude>()
        .Method<Pick<V()>(&V::Normalize)>("Normalize")
        .Method<Pick<FP(V) const>(&V::Dot)>("Dot")
        .Functions<&V::OrientedCCW, &V::DistanceSquared, &V::Angle, &V::Reflect, &V::Clamp, &V::LerpUnclamped,
                   &V::SmoothStep, &V::Barycentric, &V::CatmullRom, &V::Hermite>()
        .Function<Pick<V(V, FP)>(&V::Multiply), Pick<V(V, V)>(&V::Multiply)>("Multiply")
        .Function<Pick<V(V, FP)>(&V::Divide), Pick<V(V, V)>(&V::Divide)>("Divide")
        .Constants<&V::Zero, &V::One, &V::Right, &V::Left, &V::Up, &V::Down, &V::NaN, &V::UnitX, &V::UnitY>();
}

void BindVector3(ScriptMachine& scripts)
{
    using V = FPVector;
    // Default arguments are not part of a C++ function pointer, so the address of Perpendicular
    // alone would demand every argument. The two lambdas before it add the forms with no argument
    // and with just a hint; AnotherPerpendicular is treated likewise. The method Negate returns
    // nothing and works on the object, whereas the function of that name from BindVector returns
    // the negated vector.
    BindVector<V>(scripts, "FPVector")
        .Constructor<V(), V(FP), V(FPVector2), V(Vector3), V(FP, FP, FP)>()
        .Fields<&V::Z>()
        .Operator<[](V v, FP divisor) { return v / divisor; }>("__div")
        .Operator<[](V a, V b) { return a % b; }>("__mod")
        .Property<&V::SqrMagnitude>("SqrMagnitude")
        .Property<&V::Magnitude>("Magnitude")
        .Property<&V::Normalized>("Normalized")
        .Methods<&V::ToFPVector2, &V::ToXY, &V::ToXZ, &V::ToFPVector4, &V::ToVector3Int, &V::GetVector>()
        .Methods<&V::MakeZero, &V::SquareMagnitude, &V::IsZero, &V::IsNearlyZero, &V::IsNormalized, &V::IsPerpendicular,
                 &V::Reflect, &V::Refract>()
        .Method<Pick<void()>(&V::Negate)>("Negate")
        .Method<Pick<V()>(&V::Abs)>("Abs")
        .Method<Pick<V()>(&V::Normalize)>("Normalize")
        .Method<Pick<FP(V) const>(&V::Dot)>("Dot")
        .Method<[](V v) { return v.Perpendicular(); }, [](V v, V hint) { return v.Perpendicular(hint); },
                &V::Perpendicular>("Perpendicular")
        .Method<[](V v) { return v.AnotherPerpendicular(); }, [](V v, V hint) { return v.AnotherPerpendicular(hint); },
                &V::AnotherPerpendicular>("AnotherPerpendicular")
        .Functions<&V::FromVector3Int, &V::Multiply, &V::Divide, &V::Cross, &V::DistanceSq, &V::Project,
                   &V::ProjectToNorm, &V::ProjectOnPlane, &V::Angle, &V::SignedAngle, &V::Transform,
                   &V::TransposedTransform, &V::Swap>()
        .Constants<&V::Zero, &V::One, &V::MinValue, &V::MaxValue, &V::NaN, &V::Left, &V::Right, &V::Up, &V::Down,
                   &V::Back, &V::Forward, &V::UnitX, &V::NegativeUnitX, &V::UnitY, &V::NegativeUnitY, &V::UnitZ,
                   &V::NegativeUnitZ, &V::LeftDown, &V::RightDown, &V::LeftUp, &V::RightUp>();
}

void BindVector4(ScriptMachine& scripts)
{
    using V = FPVector4;
    // The method Normalize returns nothing here, so a script cannot chain on it as it can with the
    // other two vectors. The properties zero and one run a lambda that returns a copy, so changing
    // the value a script receives leaves V::Zero and V::One alone. Transform also accepts an
    // FPVector in place of a four-part vector, and Pick tells the two apart.
    BindVector<V>(scripts, "FPVector4")
        .Constructor<V(), V(FP), V(FP, FP, FP, FP)>()
        .Fields<&V::Z, &V::W>()
        .Operator<[](const V& v, FP divisor) { return v / divisor; }>("__div")
        // Unlike those of the other vectors, these names are in lower case.
        .Property<&V::SqrMagnitude>("sqrMagnitude")
        .Property<&V::Magnitude>("magnitude")
        .Property<&V::Normalized>("normalized")
        .Property<[] { return V::Zero; }>("zero")
        .Property<[] { return V::One; }>("one")
        .Methods<&V::ToFPVector2, &V::ToFPVector, &V::MakeZero, &V::IsZero, &V::IsNearlyZero>()
        .Method<Pick<void()>(&V::Negate)>("Negate")
        .Method<Pick<void()>(&V::Normalize)>("Normalize")
        .Functions<&V::Multiply, &V::Divide, &V::Swap>()
        .Function<Pick<V(V, const FPMatrix4x4&)>(&V::Transform), Pick<V(FPVector, const FPMatrix4x4&)>(&V::Transform)>(
            "Transform")
        .Constants<&V::MinValue, &V::MaxValue>();
}

/// Quaternions and matrices, and the float vectors of the presentation.
void BindCompanions(ScriptMachine& scripts)
{
    using M3 = FPMatrix;
    // The nine numbers can be given at once or set one by one through the fields.
    ScriptType<M3>(scripts, "FPMatrix")
        .Constructor<M3(), M3(FP, FP, FP, FP, FP, FP, FP, FP, FP)>()
        .Fields<&M3::M11, &M3::M12, &M3::M13, &M3::M21, &M3::M22, &M3::M23, &M3::M31, &M3::M32, &M3::M33>();
    using M4 = FPMatrix4x4;
    // Scripts can only create this one with its default contents and then set the fields, because
    // no constructor with values is bound.
    ScriptType<M4>(scripts, "FPMatrix4x4")
        .Constructor<M4()>()
        .Fields<&M4::M11, &M4::M12, &M4::M13, &M4::M14, &M4::M21, &M4::M22, &M4::M23, &M4::M24>()
        .Fields<&M4::M31, &M4::M32, &M4::M33, &M4::M34, &M4::M41, &M4::M42, &M4::M43, &M4::M44>();
    using Q = FPQuaternion;
    // The numbered components are plain fields, so nothing here keeps the quaternion at unit
    // length when a script sets them.
    ScriptType<Q>(scripts, "FPQuaternion").Constructor<Q(), Q(FP, FP, FP, FP)>().Fields<&Q::X, &Q::Y, &Q::Z, &Q::W>();

    // std::hypot avoids the overflow that squaring large components could cause. The factor must
    // stand on the right: v * 2 is bound, and there is no form for 2 * v. The same holds for
    // Vector3 below.
    ScriptType<Vector2>(scripts, "Vector2")
        .Constructor<Vector2(), Vector2(float, float)>()
        .Fields<&Vector2::x, &Vector2::y>()
        .Property<[](Vector2 v) { return std::hypot(v.x, v.y); }>("magnitude")
        .Operator<[](Vector2 a, Vector2 b) { return a + b; }>("__add")
        .Operator<[](Vector2 a, Vector2 b) { return a - b; }>("__sub")
        .Operator<[](Vector2 v, float factor) { return v * factor; }>("__mul");
    ScriptType<Vector3>(scripts, "Vector3")
        .Constructor<Vector3(), Vector3(float, float, float)>()
        .Fields<&Vector3::x, &Vector3::y, &Vector3::z>()
        .Property<[](Vector3 v) { return Length(v); }>("magnitude")
        .Operator<[](Vector3 a, Vector3 b) { return a + b; }>("__add")
        .Operator<[](Vector3 a, Vector3 b) { return a - b; }>("__sub")
        .Operator<[](Vector3 v, float factor) { return v * factor; }>("__mul");
    // Has no operators, so scripts calculate with its three integers themselves.
    ScriptType<Vector3Int>(scripts, "Vector3Int")
        .Constructor<Vector3Int(), Vector3Int(int, int, int)>()
        .Fields<&Vector3Int::x, &Vector3Int::y, &Vector3Int::z>();
    ScriptType<Quaternion>(scripts, "Quaternion")
        .Constructor<Quaternion(), Quaternion(float, float, float, float)>()
        .Function<[](float x, float y, float z) {
            // The three numbers are packed into one vector because FromEuler takes its angles
            // together.
            return FromEuler({x, y, z});
        }>("Euler")
        .Fields<&Quaternion::x, &Quaternion::y, &Quaternion::z, &Quaternion::w>();
    // No constructor and no fields are bound, so scripts can only read a matrix they are given.
    // Row and column count from zero: Get(0, 3) reads the last element of the first row. The at
    // calls check both, so an index of 4 or -1 throws and does not read beyond the matrix.
    ScriptType<Matrix4x4>(scripts, "Matrix4x4")
        .Method<[](const Matrix4x4& matrix, int row, int column) { return matrix.m.at(row).at(column); }>("Get");

    using Way = EngineVectorExtension;
    // ToFP picks its form by the argument: a number gives an FP, and a Vector2, Vector3 or
    // Quaternion gives its fixed-point counterpart. ToEngine goes the other way for quaternions
    // and 4x4 matrices.
    ScriptType<Way>(scripts, "EngineVectorExtension")
        .Function<Pick<FP(float)>(&Way::ToFP), Pick<FPVector2(Vector2)>(&Way::ToFP),
                  Pick<FPVector(Vector3)>(&Way::ToFP), Pick<FPQuaternion(Quaternion)>(&Way::ToFP)>("ToFP")
        .Function<Pick<Quaternion(FPQuaternion)>(&Way::ToEngine), Pick<Matrix4x4(const FPMatrix4x4&)>(&Way::ToEngine)>(
            "ToEngine")
        .Functions<&Way::ToFloat, &Way::ToYZero3D, &Way::To3D>();
}

} // namespace

void BindFixedPoint(ScriptMachine& scripts)
{
    BindNumber(scripts);
    BindMaths(scripts);
    BindVector2(scripts);
    BindVector3(scripts);
    BindVector4(scripts);
    // The vectors get Equals only after their classes have been registered above. FP is not in
    // this list because BindNumber already added its own.
    BindEquals<FPVector2>(scripts);
    BindEquals<FPVector>(scripts);
    BindEquals<FPVector4>(scripts);
    BindCompanions(scripts);
}

} // namespace brigade
