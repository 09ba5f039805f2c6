// The component classes of all rooms, which blueprints may name.

#include "platform/animation/Animation.h"
#include "platform/animation/Animator.h"
#include "platform/animation/CameraPath.h"
#include "platform/animation/MotionBone.h"
#include "platform/animation/RotationConstraint.h"
#include "platform/animation/TimelinePlayer.h"
#include "platform/audio/AudioListener.h"
#include "platform/audio/AudioSource.h"
#include "platform/collision/BoxCollider.h"
#include "platform/collision/CharacterController.h"
#include "platform/render/Camera.h"
#include "platform/render/Light.h"
#include "platform/render/MeshRenderer.h"
#include "platform/render/ParticleSystem.h"
#include "platform/render/SpriteRenderer.h"
#include "platform/scene/ComponentTypes.h"
#include "platform/scene/RectTransform.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Image.h"

namespace brigade
{

void ComponentTypes::RegisterBuiltIns()
{
    Register<Animation>();
    Register<Animator>();
    Register<AudioListener>();
    Register<AudioSource>();
    Register<BoxCollider>();
    Register<Camera>();
    Register<CameraPath>();
    Register<CharacterController>();
    Register<CanvasGroup>();
    Register<Image>();
    Register<Light>();
    Register<MeshRenderer>();
    Register<MotionBone>();
    Register<MotionBoneCollider>();
    Register<ParticleSystem>();
    Register<RectTransform>();
    Register<RotationConstraint>();
    Register<SpriteRenderer>();
    Register<TimelinePlayer>();
    Register<Transform>();
}

} // namespace brigade
