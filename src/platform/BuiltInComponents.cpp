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
#include "platform/ui/Canvas.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/GraphicRaycaster.h"
#include "platform/ui/Image.h"
#include "platform/ui/Mask.h"
#include "platform/ui/RawImage.h"
#include "platform/ui/WorldLabel.h"
#include "platform/ui/controls/Button.h"
#include "platform/ui/controls/Dropdown.h"
#include "platform/ui/controls/InputField.h"
#include "platform/ui/controls/LoopScrollRect.h"
#include "platform/ui/controls/Slider.h"
#include "platform/ui/controls/Toggle.h"
#include "platform/ui/controls/ToggleGroup.h"
#include "platform/ui/layout/ContentSizeFitter.h"
#include "platform/ui/layout/GridLayoutGroup.h"
#include "platform/ui/layout/LayoutElement.h"
#include "platform/ui/layout/LinearLayoutGroup.h"

namespace brigade
{

// Registers the component classes one by one, so a new built-in class needs a line here as well as
// its header above. Some headers bring more than one class: MotionBoneCollider, Graphic, Label,
// RichLabel and ScrollRect, for example, have no include of their own name here.
void ComponentTypes::RegisterBuiltIns()
{
    // The first group holds the classes for animation, sound, collision, rendering and the scene.
    // It is in alphabetical order, which makes a missing or doubled line easy to spot.
    Register<Animation>();
    Register<Animator>();
    Register<AudioListener>();
    Register<AudioSource>();
    Register<BoxCollider>();
    Register<Camera>();
    Register<CameraPath>();
    Register<CharacterController>();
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

    // The second group holds the classes of the user interface, again in alphabetical order.
    Register<Button>();
    Register<Canvas>();
    Register<CanvasGroup>();
    Register<ContentSizeFitter>();
    Register<Dropdown>();
    Register<Graphic>();
    Register<GraphicRaycaster>();
    Register<GridLayoutGroup>();
    Register<HorizontalLayoutGroup>();
    Register<Image>();
    Register<InputField>();
    Register<Label>();
    Register<LayoutElement>();
    Register<LoopScrollRect>();
    Register<Mask>();
    Register<RawImage>();
    Register<RichLabel>();
    Register<ScrollRect>();
    Register<Slider>();
    Register<Toggle>();
    Register<ToggleGroup>();
    Register<VerticalLayoutGroup>();
    Register<WorldLabel>();

    // These three go through RegisterBase instead of Register, so they are kept apart from the
    // groups above.
    RegisterBase<LinearLayoutGroup>();
    RegisterBase<Renderer>();
    RegisterBase<Selectable>();
}

} // namespace brigade
