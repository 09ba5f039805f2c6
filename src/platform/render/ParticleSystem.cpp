/*
 * Simulates particles and hands them out as quads. In each LateUpdate of a playing system the
 * living particles move and age first, then EmitDue turns the elapsed time into new ones.
 * Particles that are not local take on the object's place, turn and scale at birth; local ones get
 * them in AppendQuads. Play, Pause and Stop set flags on the whole subtree, and LateUpdate acts on
 * them.
 */
#include "platform/render/ParticleSystem.h"

#include "core/Clock.h"
#include "platform/render/Texture.h"
#include "platform/scene/EngineRandom.h"
#include "platform/scene/Fields.h"
#include "platform/scene/Transform.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace brigade
{
namespace
{

/// A damaged model must not exhaust the memory.
constexpr int MostParticles = 10'000;

float DrawFrom(Vector2 range)
{
    return EngineRandom::Range(range.x, range.y);
}

/// Evenly spread over the cone about +Y.
Vector3 DirectionWithin(float degrees)
{
    constexpr float HalfTurn = std::numbers::pi_v<float>;
    // Bands of equal height on a sphere have equal areas, so an even draw of the height spreads
    // directions evenly, where an even draw of the angle would crowd them around the axis. At 90
    // degrees the height runs from 0 to 1, a half sphere.
    const float y = EngineRandom::Range(std::cos(degrees * HalfTurn / 180), 1.0f);
    // Rounding could push the difference just below 0, and the root would then be no number.
    const float across = std::sqrt(std::max(0.0f, 1 - y * y));
    const float around = EngineRandom::Range(-HalfTurn, HalfTurn);
    return {across * std::cos(around), y, across * std::sin(around)};
}

} // namespace

void ParticleSystem::Play()
{
    // Read before the loop, which may clear this system's own flag.
    const bool isResuming = mIsPaused;
    for (ParticleSystem* const system : Object().GetComponentsInChildren<ParticleSystem>())
        if (!std::exchange(system->mIsPaused, false) && !isResuming)
            system->BeginEmission();
}

void ParticleSystem::Pause()
{
    for (ParticleSystem* const system : Object().GetComponentsInChildren<ParticleSystem>())
        system->mIsPaused |= system->IsPlaying();
}

void ParticleSystem::Stop()
{
    // Clearing the pause lets the remaining particles age and die, since IsPlaying holds while
    // there are some.
    for (ParticleSystem* const system : Object().GetComponentsInChildren<ParticleSystem>())
        system->mIsEmitting = system->mIsPaused = false;
}

void ParticleSystem::BeginEmission()
{
    // An emission that is under way keeps its pass and gets no second burst.
    if (std::exchange(mIsEmitting, true))
        return;

    // The burst waits for the frame's end: an effect is often placed after it has been started.
    mPassTime = 0;
    mOwed = static_cast<float>(burst);
}

void ParticleSystem::Emit(int count)
{
    const Transform& transform = GetTransform();
    // For local particles the rotation and scale are left to AppendQuads; applying them here as
    // well would count them twice.
    const Quaternion rotation = isLocal ? Quaternion() : transform.Rotation();
    const float scale = isLocal ? 1 : std::abs(transform.LossyScale().x);
    // With room for 256 and 250 alive, a call for 20 adds 6. The result may be negative when the
    // limit was lowered, and then the loop does not run.
    count = std::min(count, std::clamp(maxParticles, 0, MostParticles) - ParticleCount());
    for (int i = 0; i < count; ++i)
    {
        const Vector2 centred{-0.5f, 0.5f};
        const Vector3 start = Scale(box, {DrawFrom(centred), DrawFrom(centred), DrawFrom(centred)});
        // The lower limit on the lifetime keeps the division by it in AppendQuads away from zero.
        mParticles.push_back({isLocal ? start : transform.TransformPoint(start),
                              rotation * DirectionWithin(spread) * (DrawFrom(speed) * scale), DrawFrom(size) * scale,
                              DrawFrom(spin), 0, std::max(0.001f, DrawFrom(lifetime)),
                              color.Evaluate(EngineRandom::Value())});
    }
}

void ParticleSystem::AppendQuads(std::vector<ParticleQuad>& quads) const
{
    if (mParticles.empty() || !IsActiveAndEnabled() || !IsAlive())
        return;
    const Transform& transform = GetTransform();
    const float scale = isLocal ? std::abs(transform.LossyScale().x) : 1;
    for (const Particle& particle : mParticles)
    {
        const float life = particle.age / particle.lifetime;
        // A curve without keys counts as a factor of 1.
        const float growth = sizeOverLife.Keys().empty() ? 1 : sizeOverLife.Evaluate(life);
        const Color own = particle.color;
        const Color tint = colorOverLife.Evaluate(life);
        quads.push_back({isLocal ? transform.TransformPoint(particle.position) : particle.position,
                         particle.size * scale * growth,
                         particle.spin * particle.age,
                         {own.r * tint.r, own.g * tint.g, own.b * tint.b, own.a * tint.a}});
    }
}

void ParticleSystem::Describe(Fields& fields)
{
    fields("playOnAwake", playOnAwake);
    fields("loop", loop);
    fields("duration", duration);
    fields("rate", rate);
    fields("burst", burst);
    fields("maxParticles", maxParticles);
    fields("box", box);
    fields("spread", spread);
    fields("lifetime", lifetime);
    fields("speed", speed);
    fields("size", size);
    fields("spin", spin);
    fields("acceleration", acceleration);
    fields("drag", drag);
    fields("isLocal", isLocal);
    fields("color", color);
    fields("colorOverLife", colorOverLife);
    fields("sizeOverLife", sizeOverLife);
    fields("shape", shape, {"puff", "disc", "star", "square"});
    fields("texture", texture);
    fields("isAdditive", isAdditive);
    fields("sortingOrder", sortingOrder);
}

void ParticleSystem::OnEnable()
{
    if (playOnAwake)
        BeginEmission();
}

void ParticleSystem::OnDisable()
{
    mIsEmitting = mIsPaused = false;
    // Enabling the system again thus starts with no leftovers.
    Clear();
}

void ParticleSystem::LateUpdate()
{
    if (!IsPlaying())
        return;
    // Moving comes before emitting, so new particles are first drawn where they started, at age 0.
    Simulate(Clock::DeltaTime());
    if (mIsEmitting)
        EmitDue(Clock::DeltaTime());
}

void ParticleSystem::Simulate(float seconds)
{
    const Transform& transform = GetTransform();
    // Local velocities are in the object's space, so the world's pull is turned into it. Otherwise
    // the scale is applied here, as Emit applied it to the speed.
    const Vector3 pull =
        isLocal ? Inverse(transform.Rotation()) * acceleration : acceleration * std::abs(transform.LossyScale().x);
    // Exponential decay does not depend on the frame rate: two steps of half a second keep the
    // same share of speed as one step of a second.
    const float kept = std::exp(-drag * seconds);
    for (Particle& particle : mParticles)
    {
        particle.age += seconds;
        particle.velocity = particle.velocity * kept + pull * seconds;
        particle.position = particle.position + particle.velocity * seconds;
    }
    // This keeps the order of the rest, on which the oldest-first order of AppendQuads rests.
    std::erase_if(mParticles, [](const Particle& particle) { return particle.age >= particle.lifetime; });
}

void ParticleSystem::EmitDue(float seconds)
{
    // Without looping, time past the end of the pass yields nothing: at 0.75 of a 1 second pass, a
    // step of 0.5 with a rate of 40 owes 10 particles, not 20.
    mOwed += rate * (loop ? seconds : std::min(seconds, duration - mPassTime));
    // The limit keeps the conversion to int in range after a long frame or with a huge rate.
    mOwed = mOwed > 0 ? std::min<float>(mOwed, MostParticles) : 0;
    const int due = static_cast<int>(mOwed);
    // The fraction carries over, so low rates still emit: of 2.75 owed, 2 appear now and 0.75
    // waits.
    mOwed -= static_cast<float>(due);
    Emit(due);

    mPassTime += seconds;
    if (mPassTime < duration)
        return;
    // The overshoot counts towards the next pass: 2.25 seconds with a duration of 1 leave 0.25. A
    // long step that spans several passes still adds one burst.
    mPassTime = duration > 0 ? std::fmod(mPassTime, duration) : 0;
    // A looping system emits this burst in its next update. One that does not loop stops here, and
    // BeginEmission sets the amount afresh.
    mOwed += static_cast<float>(burst);
    mIsEmitting = loop;
}

} // namespace brigade
