/*
 * Builds the shader programs for meshes and sets what they share. BeginPass writes the camera and
 * the light into one uniform buffer, which the programs read as the block Pass; Use then selects
 * the program of a variant and compiles it if it is new. A variant becomes a few definitions in
 * front of the common code, and these cut the shaders down to what it needs. Finish, tint and the
 * other plain uniforms are left to the caller, who gets the program back for that.
 */
#include "screen/SurfacePrograms.h"

#include <fmt/format.h>

#include <string>

namespace brigade
{

namespace
{

/// The block "Pass" of the shaders.
struct PassUniforms
{
    // The fields must keep the order and the packing of the std140 block: two matrices of 64 bytes
    // and seven vectors of 16, 240 bytes in all. The block is declared row_major, so the matrices
    // are copied without being transposed.
    Matrix4x4 viewProjection;
    Matrix4x4 shadowProjection;
    Color eye, forward, range, toSun, sunColor, skyColor, groundColor;
};

// SURFACE is set from the value of a Surface, so these numbers must agree with that enumeration.
constexpr std::string_view SurfaceCommonCode = R"(
#define LIT 0
#define HULL 1
#define UNLIT 2
#define ADDITIVE 3
#define FLAT 4
#define DEPTH 5
layout(std140, row_major) uniform Pass
{
    mat4 viewProjection;
    mat4 shadowProjection;
    vec4 eye;     // w: 1 when the view is orthographic
    vec4 forward;
    vec4 range;   // the near plane, the far plane, the floor shade
    vec4 toSun;
    vec4 sunColor;
    vec4 skyColor;
    vec4 groundColor;
};
uniform vec4 finish; // gloss, glow, cover, cutoff
uniform vec4 tint;
)";

// Under a scale of (2, 1, 1) the cofactors are (1, 2, 2): the normal (1, 1, 0) becomes (1, 2, 0),
// which is still at right angles to the stretched edge (2, -1, 0). The sign is that of the
// determinant and turns the normals of mirrored placements outwards again. With finish.z at 0 a
// mesh keeps its own colour, and at 1 it takes that of the instance. The pattern arrives as a
// fraction of 255, so 3/255 becomes 3 again.
constexpr std::string_view SurfaceVertexCode = R"(
layout(location = 0) in vec3 position;
layout(location = 1) in vec3 normal;
layout(location = 2) in vec2 uv;
layout(location = 3) in vec4 color;
layout(location = 4) in vec4 ownFinish; // gloss, glow, pattern, whether it is tinted
layout(location = 5) in mat4x3 placement;
layout(location = 9) in vec4 instanceColor;
uniform vec4 tiling;
uniform float outlineWidth;
out vec3 vPosition;
out vec3 vNormal;
flat out vec4 vColor;
flat out vec3 vFinish;
#if TEXTURED
out vec2 vUv;
#endif

void main()
{
    // The cofactors keep normals upright under any scale.
    mat3 cofactors = mat3(cross(placement[1], placement[2]), cross(placement[2], placement[0]),
                          cross(placement[0], placement[1]));
    vNormal = normalize(cofactors * normal) * sign(dot(cofactors[0], placement[0]));
    vPosition = placement * vec4(position, 1.0);
#if SURFACE == HULL
    // Towards the eye, so that the neighbours that it touches do not hide it.
    vPosition += vNormal * outlineWidth;
    vPosition += 0.3 * (eye.w > 0.5 ? -forward.xyz : normalize(eye.xyz - vPosition));
#endif
    gl_Position = viewProjection * vec4(vPosition, 1.0);

    vec3 own = ownFinish.w > 0.0 ? color.rgb * instanceColor.rgb : color.rgb;
    vColor = vec4(mix(own, instanceColor.rgb, finish.z), color.a * instanceColor.a) * tint;
    vFinish = vec3(ownFinish.x + finish.x, min(ownFinish.y + finish.y, 1.0), ownFinish.z * 255.0);
#if TEXTURED
    vUv = uv * tiling.xy + tiling.zw;
#endif
}
)";

// Texels come premultiplied, so their colour is divided by their opacity before lighting, and the
// result is multiplied by the opacity at the end. ADDITIVE writes an opacity of 0, which under
// premultiplied blending adds the colour and hides nothing behind it. In Sunlit the depth is moved
// a little towards the sun, so that surfaces do not shade themselves; the square root spreads the
// taps evenly over the disc, and points outside the map count as lit. The depth surface is linear:
// with planes at 1 and 101, a distance of 51 gives 0.5.
constexpr std::string_view SurfaceFragmentCode = R"(
uniform sampler2D mainTexture;
uniform vec4 emission;
in vec3 vPosition;
in vec3 vNormal;
flat in vec4 vColor;
flat in vec3 vFinish;
#if TEXTURED
in vec2 vUv;
#endif
out vec4 result;

#if TAPS > 0
uniform sampler2DShadow shadowMap;

float Sunlit(vec3 p, vec3 n)
{
    vec3 at = (shadowProjection * vec4(p + n * 0.05, 1.0)).xyz;
    bool isOutside = any(greaterThan(abs(at), vec3(1.0)));
    at = at * 0.5 + vec3(0.5, 0.5, 0.4988);

    // The taps lie on a golden spiral.
    float sum = 0.0;
    for (int i = 0; i < TAPS; i++)
    {
        float angle = float(i) * 2.39996;
        float radius = TAPS == 1 ? 0.0 : 0.0021 * sqrt((float(i) + 0.5) / float(TAPS));
        sum += texture(shadowMap, at + vec3(cos(angle), sin(angle) * 1.4, 0.0) * radius);
    }
    return isOutside ? 1.0 : sum / float(TAPS);
}
#else
float Sunlit(vec3 p, vec3 n) { return 1.0; }
#endif

// 1 on a line of that width at every whole number.
float Line(float x, float width) { return 1.0 - smoothstep(width * 0.5, width * 1.5, abs(fract(x + 0.5) - 0.5)); }

#define HAS(number) ((PATTERNS & (1 << number)) != 0 && pattern == number)
vec3 Patterned(vec3 base, vec3 p, vec3 n)
{
    int pattern = int(vFinish.z + 0.5);
    if (HAS(1))
        base *= 1.0 - 0.05 * Line(p.z * 4.0 + 0.5, 0.06);
    if (HAS(2))
        base = mix(vec3(1.0, 0.98, 0.95), base, 0.45 * dot(vec2(1.0), smoothstep(-0.25, 0.25, sin(p.xz * 21.0))));
    if (HAS(3))
    {
        float along = abs(n.x) > abs(n.z) ? p.z : p.x;
        float joints = max(Line(p.y * 3.5, 0.05), Line(along * 1.7 + floor(p.y * 3.5) * 0.5, 0.025));
        base *= 1.0 - 0.08 * (1.0 - abs(n.y)) * joints;
    }
    if (HAS(4))
        base *= 1.0 + 0.03 * smoothstep(-0.1, 0.1, sin((p.x + p.z) * 2.4));
    if (HAS(5))
    {
        float row = floor(p.z * 2.6);
        float along = p.x * 0.4 + row * 0.37;
        base *= 1.0 + 0.03 * sin(row * 4.1 + floor(along) * 2.3) - 0.2 * max(Line(p.z * 2.6, 0.04), Line(along, 0.006));
    }
    return base;
}

// Colours are squared to be lit, and the root is taken again: a cheap gamma.
vec3 Lit(vec3 base, vec3 p, vec3 n)
{
    vec3 toEye = eye.w > 0.5 ? -forward.xyz : normalize(eye.xyz - p);
    vec3 albedo = base * base;
    float sunlit = Sunlit(p, n);

    // The sides of things darken towards the floor, but not those of the preview stages far below it.
    float nearFloor = (1.0 - smoothstep(-0.1, 0.75, p.y)) * (1.0 - smoothstep(0.7, 1.0, n.y)) * step(-10.0, p.y);
    vec3 ambient = mix(groundColor.rgb, skyColor.rgb, n.y * 0.5 + 0.5) * (1.0 - range.z * nearFloor);
    float sun = clamp((dot(n, toSun.xyz) + 0.15) / 1.15, 0.0, 1.0) * sunlit;
    vec3 light = albedo * (ambient + sunColor.rgb * sun);

    light += vFinish.x * 0.45 * pow(max(dot(n, normalize(toSun.xyz + toEye)), 0.0), 48.0) * sunlit;
    float rim = 1.0 - clamp(dot(n, toEye), 0.0, 1.0);
    light += rim * rim * rim * 0.2 * mix(albedo, vec3(1.0), 0.35) * max(n.y * 0.6 + 0.4, 0.0);
    return sqrt(mix(light, albedo * 1.1, vFinish.y));
}

void main()
{
    vec4 color = vColor;
#if TEXTURED
    vec4 texel = texture(mainTexture, vUv);
    color *= vec4(texel.rgb / max(texel.a, 0.002), texel.a);
#endif
#if CUT
    if (color.a < finish.w)
        discard;
#endif

#if SURFACE == LIT
    vec3 n = normalize(vNormal);
    result = vec4(Lit(Patterned(color.rgb, vPosition, n), vPosition, n) + emission.rgb, 1.0) * color.a;
#elif SURFACE == HULL
    result = vec4(emission.rgb, 1.0);
#elif SURFACE == UNLIT || SURFACE == ADDITIVE
    result = vec4(color.rgb + emission.rgb, SURFACE == UNLIT ? 1.0 : 0.0) * color.a;
#elif SURFACE == FLAT
    result = vec4(1.0);
#else
    result = vec4(vec3((dot(vPosition - eye.xyz, forward.xyz) - range.x) / (range.y - range.x)), 1.0);
#endif
}
)";

// A vec4 needs all four floats. The last is free for a flag, as with the eye, where 1 means an
// orthographic view.
Color Padded(Vector3 vector, float w = 0)
{
    return {vector.x, vector.y, vector.z, w};
}

} // namespace

// The values follow the order of the fields of PassUniforms. Without a shadow view its matrix is
// left empty, which does no harm as long as the variants have no taps, since only the shadow
// lookup reads it. The light's direction is reversed because the shaders want the way to the sun.
void SurfacePrograms::BeginPass(const View& view, const Lighting& lighting)
{
    const PassUniforms uniforms{view.ViewProjection(),
                                lighting.shadowView ? lighting.shadowView->ViewProjection() : Matrix4x4{},
                                Padded(view.placement.origin, view.isOrthographic ? 1 : 0),
                                Padded(view.placement.z),
                                Padded({view.nearest, view.farthest, lighting.floorShade}),
                                Padded(lighting.direction * -1),
                                lighting.colors.color,
                                lighting.colors.skyColor,
                                lighting.colors.groundColor};
    // This also binds the buffer to the general target, which the next call writes to. Uniform
    // blocks use binding point 0 unless a program says otherwise.
    glBindBufferBase(GL_UNIFORM_BUFFER, 0, mPassUniforms.Name());
    // Each pass gets new storage, so draws already queued keep the values of their own pass.
    glBufferData(GL_UNIFORM_BUFFER, sizeof uniforms, &uniforms, GL_STREAM_DRAW);
}

// Leaves the program in use. The reference stays valid when more variants are added, since a map
// does not move its elements.
const GlProgram& SurfacePrograms::Use(const Variant& variant)
{
    if (const auto found = mPrograms.find(variant); found != mPrograms.end())
    {
        found->second.Use();
        return found->second;
    }

    // The common code begins with a line break, and that is what ends the definition of CUT. The
    // flags are printed as 0 or 1 for the preprocessor's conditions.
    const std::string common = fmt::format(
        "#define SURFACE {}\n#define TAPS {}\n#define PATTERNS {}\n#define TEXTURED {:d}\n#define CUT {:d}{}",
        static_cast<int>(variant.surface), variant.shadowTaps, variant.patterns, variant.isTextured, variant.isCut,
        SurfaceCommonCode);
    const GlProgram& program =
        mPrograms
            .try_emplace(variant, common + std::string(SurfaceVertexCode), common + std::string(SurfaceFragmentCode))
            .first->second;
    program.Use();
    // A sampler's unit is stored in its program, so setting it once after compiling is enough; the
    // program must be in use by then. The main texture needs no such call, as samplers start at
    // unit 0.
    glUniform1i(program.Uniform("shadowMap"), ShadowUnit);
    return program;
}

} // namespace brigade
