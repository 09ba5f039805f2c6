/*
 * Enters the scene components of the two directories, and one state machine behaviour, in the
 * registries of the platform. The types are passed as template arguments, so each needs its full
 * definition from the includes above.
 */
#include "view/scenery/SceneryComponents.h"

#include "platform/scene/ComponentTypes.h"
#include "view/art/AnimateUV.h"
#include "view/art/AnimationSetActive.h"
#include "view/art/AnimatiorRandomControl.h"
#include "view/art/FollowPosition.h"
#include "view/art/FollowRotation.h"
#include "view/art/LightSettingMono.h"
#include "view/art/MoveAnim.h"
#include "view/art/PlateStationShake.h"
#include "view/art/RandomAnim.h"
#include "view/art/RandomAnimTrigger.h"
#include "view/art/SelfRotate.h"
#include "view/art/ShaderCurves.h"
#include "view/art/SlotMachineControl.h"
#include "view/art/TimeMono.h"
#include "view/art/TransformCurves.h"
#include "view/art/UEff_RotationAround.h"
#include "view/scenery/LatticeDrawer.h"
#include "view/scenery/LiveRaceDeathUtil.h"
#include "view/scenery/LiveRaceSceneConfig.h"
#include "view/scenery/LiveRaceThrone.h"
#include "view/scenery/StoneEventUtil.h"
#include "view/scenery/TeamPaint.h"
#include "view/scenery/TreasureCardRefresh.h"
#include "view/scenery/TweenStationMoveWarning.h"

namespace brigade
{

// Has to run before a blueprint that names one of these types is read. A new component needs both
// its include and a line here.
void RegisterSceneryComponents()
{
    // The components of scenery/. BaseLiveRaceUtil is absent because its Init and Clear are pure
    // virtual and no object of it can be made; the two utilities derived from it stand here
    // instead.
    ComponentTypes::Register<LatticeDrawer>();
    ComponentTypes::Register<LiveRaceDeathUtil>();
    ComponentTypes::Register<LiveRaceSceneConfig>();
    ComponentTypes::Register<LiveRaceThrone>();
    ComponentTypes::Register<StoneEventUtil>();
    ComponentTypes::Register<TeamPaint>();
    ComponentTypes::Register<TreasureCardRefresh>();
    ComponentTypes::Register<TweenStationMoveWarning>();

    ComponentTypes::Register<AnimateUV>();
    ComponentTypes::Register<AnimationSetActive>();
    ComponentTypes::Register<FollowPosition>();
    ComponentTypes::Register<FollowRotation>();
    ComponentTypes::Register<LightSettingMono>();
    ComponentTypes::Register<MoveAnim>();
    ComponentTypes::Register<PlateStationShake>();
    ComponentTypes::Register<RandomAnim>();
    ComponentTypes::Register<RandomAnimTrigger>();
    ComponentTypes::Register<SelfRotate>();
    ComponentTypes::Register<SlotMachineControl>();
    ComponentTypes::Register<TimeMono>();
    ComponentTypes::Register<UEff_RotationAround>();
    // The last five components have no header of their own name among the includes; ShaderCurves.h
    // and TransformCurves.h are the two includes without a type of the same name.
    ComponentTypes::Register<UEff_ScaleCurves>();
    ComponentTypes::Register<UEff_ScaleCurves_NonUniform>();
    ComponentTypes::Register<UEff_ShaderColorGradient>();
    ComponentTypes::Register<UEff_ShaderKeywordCurves>();
    ComponentTypes::Register<UEff_TranslateCurves>();
    // This one goes through StateMachineBehaviour and not ComponentTypes, so it does not belong in
    // the list above.
    StateMachineBehaviour::Register<AnimatiorRandomControl>();
}

} // namespace brigade
