/*
 * Registers functions of LuaUtils as one script type of the same name. BindLuaUtils makes the type
 * and hands it by reference to three helpers, which add functions for scene objects, for text and
 * looks, and for the client at large. A function in a plain list takes its script name from its
 * C++ name, so renaming it in C++ changes what scripts must call. Overloaded functions are listed
 * signature by signature, with their script name given as text.
 */
#include "frontend/ui/LuaUtils.h"
#include "bindings/Bindings.h"
#include "platform/animation/Tween.h"
#include "platform/render/Material.h"
#include "platform/render/Sprite.h"
#include "platform/script/ScriptType.h"
#include "platform/ui/Label.h"
#include "sdk/XQManager.h"

namespace brigade
{

namespace
{

using U = LuaUtils;

void BindSceneServices(ScriptType<U>& type)
{
    using Node = EngineObject*;
    // A bare &U::CreateObj would be ambiguous, so Pick selects one overload by its signature. Both
    // go under one script name and differ in their first argument, which is text in one and a
    // whole number in the other. SetLayerRecursively has the same pair in its second argument.
    type.Function<Pick<SceneObject*(const std::string&, Transform*, std::string_view, bool)>(&U::CreateObj),
                  Pick<SceneObject*(int, Transform*, std::string_view, bool)>(&U::CreateObj)>("CreateObj")
        .Function<Pick<void(Node, std::string_view)>(&U::SetLayerRecursively),
                  Pick<void(Node, int)>(&U::SetLayerRecursively)>("SetLayerRecursively")
        .Functions<&U::DestroyObj, &U::ClearChild, &U::ClearPoolChild, &U::HideChild, &U::SetActive, &U::SetCompEnable,
                   &U::AddComponent, &U::RemoveComponent, &U::GetComponentInChildren, &U::SetParent,
                   &U::SetParentAndTransform, &U::PreloadResource, &U::GetResPathById>();

    // SetLocalPosition takes x, y and z apart or as one Vector3; SetRotation takes three numbers
    // or a second SceneObject. A new C++ overload has to be added to its list here, or scripts
    // cannot reach it.
    type.Function<Pick<void(Node, float, float, float)>(&U::SetLocalPosition),
                  Pick<void(Node, Vector3)>(&U::SetLocalPosition)>("SetLocalPosition")
        .Function<Pick<void(Node, float, float, float)>(&U::SetRotation),
                  Pick<void(SceneObject*, SceneObject*)>(&U::SetRotation)>("SetRotation")
        .Function<Pick<void(Component*, Vector2)>(&U::SetAnchoredPosition),
                  Pick<void(Component*, float, float, float)>(&U::SetAnchoredPosition)>("SetAnchoredPosition")
        .Function<Pick<void(Transform*, int)>(&U::SetRectSize), Pick<void(Transform*, float, float)>(&U::SetRectSize)>(
            "SetRectSize")
        .Functions<&U::Move, &U::SetPosition, &U::SetLocalRotation, &U::SetRectRotation, &U::SetLocalScale,
                   &U::SetTargetTransform, &U::SetAnchoredPositionX, &U::SetAnchoredPivot,
                   &U::SetAnchorPosInNomalCanvas, &U::LayoutRebuild, &U::SetContentSizeFilterSize,
                   &U::SetCanvasGroupAlpha, &U::CenterOnItem>();
}

void BindLookServices(ScriptType<U>& type)
{
    // A plain list needs names that stand for exactly one function. If one of these gains an
    // overload, its entry no longer compiles and has to become a Function with a Pick for each
    // signature.
    type.Functions<&U::SetText, &U::Set3dText, &U::ReplaceText, &U::AppendText, &U::SetTextSize, &U::GetStringForKey,
                   &U::GetStringFormatByTable, &U::CheckStringLength, &U::GetStringPlaceholder,
                   &U::GetChatLineBreakString, &U::LimitInputField, &U::LimitRichInputField,
                   &U::SetServerListDropdownOptions>();

    type.Functions<&U::SetSpriteAtlasInfo, &U::SetSpriteResource, &U::GetSprites, &U::SetImageBytes,
                   &U::SetImageFromUrl, &U::SetImageGray, &U::SetButtonInteractable, &U::SetColor, &U::HexToColor,
                   &U::ChangeShader, &U::ChangeMaterial, &U::LoadMaterial, &U::UnloadMaterial, &U::SetMeshRenderQueue,
                   &U::SetRenderMatColor, &U::SetParticleOrder, &U::SetDisplay>();
}

void BindClientServices(ScriptType<U>& type)
{
    type.Functions<&U::Raycast, &U::RaycastReturnPoint, &U::PlaneRaycast, &U::IsScenePointer, &U::IsMobilePointer,
                   &U::CheckClickScene, &U::SetDragThreshold, &U::ResetDragThreshold, &U::GetDpi>();

    type.Functions<&U::OpenCmdLoading, &U::CloseCmdLoading, &U::IsGameStateLogin, &U::IsGameStateMain,
                   &U::IsGameStatePlay, &U::IsGameStateRestaurant, &U::IsGameStateLoading, &U::GetFirstGameMain,
                   &U::LeaveRoom>();

    type.Functions<&U::GetAnimatorClipLength, &U::SetAnimatorCallBack, &U::SetAnimatorLayerWeight, &U::SetPlayerAudio,
                   &U::AddFrameAction, &U::StartFrameActions, &U::IsTimeToOpenActivity, &U::GetTimeDifference,
                   &U::GetActivityStatusByBitMap, &U::SetMainCameraActive>();

    type.Functions<&U::CopyToClipboard, &U::SharePhoto, &U::AddLocalNotification, &U::GetSystemLanguage,
                   &U::GetKpiAttrsCountry, &U::FixToFloat, &U::FPVectorToEngine, &U::GetTeamIndex, &U::EnumToInt>();
}

} // namespace

void BindLuaUtils(ScriptMachine& scripts)
{
    // The helpers all add to this one object, so their functions share a single set of script
    // names. A name used in one helper must not be given to something else in another.
    ScriptType<U> type(scripts, "LuaUtils");
    BindSceneServices(type);
    BindLookServices(type);
    BindClientServices(type);

    // Scripts call these, but they have nothing to do and answer nil.
    for (const char* const name : {"Clear", "PlayVideo", "SetSpriteInfo_Gray", "GetSpriteTexture", "GetSprite"})
        type.Function<[] { return std::optional<int>(); }>(name);
}

} // namespace brigade
