#pragma once

#include "platform/scene/AnimationCurve.h"
#include "platform/scene/Component.h"
#include "platform/scene/Gradient.h"
#include "platform/scene/Instances.h"
#include "platform/scene/VectorMath.h"

#include <memory>
#include <vector>

namespace brigade
{

class Texture;

/// A particle as it is drawn: a square that faces the camera.
struct ParticleQuad
{
    Vector3 position; ///< in the world
    float size;       ///< from side to side
    float rotation;   ///< in degrees
    Color color;
};

/// What fills the square of a particle without a texture.
enum class ParticleShape
{
    Puff, ///< round, with a soft edge
    Disc,
    Star,
    Square
};

/// The particles of an effect. They start within a box about the object and fly along its +Y; sizes and distances
/// follow its scale. A Vector2 is a range, from which each particle draws its own value.
class ParticleSystem : public Component, public Instances<ParticleSystem>
{
public:
    bool playOnAwake = true; ///< each time it is enabled
    bool loop = true;
    float duration = 1; ///< seconds of one pass of emission
    float rate = 0;     ///< particles a second
    int burst = 0;      ///< particles at the beginning of each pass
    int maxParticles = 256;

    Vector3 box;      ///< its full size
    float spread = 0; ///< degrees away from +Y; 180 is every direction
    Vector2 lifetime{1, 1};
    Vector2 speed{1, 1};
    Vector2 size{0.2f, 0.2f};
    Vector2 spin;         ///< degrees a second
    Vector3 acceleration; ///< along the axes of the world
    float drag = 0;       ///< the rate, per second, at which speed decays
    bool isLocal = false; ///< whether they move along with the object

    Gradient color;              ///< each particle draws one
    Gradient colorOverLife;      ///< multiplies it
    AnimationCurve sizeOverLife; ///< multiplies the size, when it has keys

    ParticleShape shape = ParticleShape::Puff;
    std::shared_ptr<Texture> texture;
    bool isAdditive = false;
    int sortingOrder = 0;

    ParticleSystem() : Instances(this) {}

    // These three also reach the systems below.

    /// Begins to emit, unless it does so already. On a paused system it only resumes what is paused.
    void Play();
    void Pause();

    /// Ends the emission; the particles live on.
    void Stop();

    /// While it emits or has particles, and is not paused.
    bool IsPlaying() const { return !mIsPaused && (mIsEmitting || !mParticles.empty()); }
    bool IsPaused() const { return mIsPaused; }

    int ParticleCount() const { return static_cast<int>(mParticles.size()); }

    /// Adds particles at once.
    void Emit(int count);

    /// Takes away all particles of this system, not of those below it.
    void Clear() { mParticles.clear(); }

    /// The oldest first; none while it is switched off.
    void AppendQuads(std::vector<ParticleQuad>& quads) const;

protected:
    void Describe(Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override;
    void LateUpdate() override;

private:
    struct Particle
    {
        Vector3 position; ///< in the object's space when it is local, like the velocity and the size
        Vector3 velocity;
        float size;
        float spin;
        float age;
        float lifetime;
        Color color;
    };

    void BeginEmission();
    void Simulate(float seconds);
    void EmitDue(float seconds);

    std::vector<Particle> mParticles;
    float mPassTime = 0;
    float mOwed = 0; ///< particles that are due, with their fraction
    bool mIsEmitting = false;
    bool mIsPaused = false;
};

} // namespace brigade
