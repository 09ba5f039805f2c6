#include "bindings/Bindings.h"
#include "client/states/GameState.h"
#include "framework/device/GraphicSettings.h"
#include "framework/ui/ShortName.h"
#include "frontend/preload/ResourceLoader.h"
#include "frontend/settings/DataSaveManager.h"
#include "frontend/settings/LocalizationText.h"
#include "frontend/settings/SettingManager.h"
#include "frontend/ui/ItemBrokenLineLoading.h"
#include "frontend/ui/UIManager.h"
#include "frontend/widgets/CircleScrollRect.h"
#include "frontend/widgets/Curve.h"
#include "frontend/widgets/Dialog.h"
#include "frontend/widgets/LuaEventScrollRect.h"
#include "frontend/widgets/NewFunctionUnlock.h"
#include "frontend/widgets/NoDrawingRayCast.h"
#include "frontend/widgets/OpenPotChest.h"
#include "frontend/widgets/PanelStatus.h"
#include "frontend/widgets/RefillSlider.h"
#include "frontend/widgets/SetPlayerShadowConstraint.h"
#include "frontend/widgets/SpriteList.h"
#include "frontend/widgets/VHScrollRect.h"
#include "frontend/widgets/WorldTypeHelper.h"
#include "platform/script/ScriptType.h"
#include "platform/text/Font.h"

#include "keywords.pb.h"
#include "keywords_client.pb.h"

namespace brigade
{

namespace
{

void BindEnumeration(ScriptMachine& scripts, const google::protobuf::EnumDescriptor& enumeration)
{
    std::map<std::string, int> values;
    for (int i = 0; i < enumeration.value_count(); ++i)
        values[ShortName(*enumeration.value(i))] = enumeration.value(i)->number();
    scripts.SetConstants(enumeration.name().c_str(), values);
}

void BindSettings(ScriptMachine& scripts)
{
    BindEnumeration(scripts, *RES::LanguageType_descriptor());
    BindEnumeration(scripts, *RES::SettingItemType_descriptor());
    BindEnumeration(scripts, *RES::GraphicLevel_descriptor());
    scripts.SetConstants("SystemLanguage", {{"Unknown", 0},
                                            {"English", 1},
                                            {"Chinese", 2},
                                            {"ChineseSimplified", 3},
                                            {"ChineseTraditional", 4},
                                            {"Thai", 5}});

    using Settings = SettingManager;
    ScriptType<Settings>(scripts, "SettingManager")
        .Functions<&Settings::GetDeviceGraphicLevel, &Settings::SetGraphicsQuality, &Settings::ChangeLanguage,
                   &Settings::ChangeFrameRate, &Settings::GetDeviceQualityString,
                   &Settings::GetGraphicsQualityString>();

    ScriptType<GraphicSettings>(scripts, "GraphicSettings")
        .Functions<&GraphicSettings::RefreshGraphicsQuality, &GraphicSettings::GetLightShadows>();

    using Texts = LocalizationManager;
    ScriptType<Texts>(scripts, "LocalizationManager")
        .Property<&Texts::Instance>("Instance")
        .Fields<&Texts::CurLanguageType, &Texts::CurFont, &Texts::CurFontAsset, &Texts::CurPath>()
        .Property<&Texts::CurLanguageName>("CurLanguageName")
        .Methods<&Texts::Init, &Texts::ChangeLanguage, &Texts::Clear>()
        .Method<[](Texts&, std::string_view key, bool noShowError) { return Texts::GetString(key, noShowError); }>(
            "GetString")
        .Method<[](Texts&, SystemLanguage lang) { return Texts::SysLanguageMapping(lang); }>("SysLanguageMapping")
        .Method<[](Texts&, RES::LanguageType lan) { return Texts::GetLanguageName(lan); }>("GetLanguageName");

    using Text = LocalizationText;
    ScriptType<Text, Component>(scripts, "LocalizationText")
        .Fields<&Text::fontType, &Text::Alias, &Text::ExampleContent, &Text::materialType>()
        .Methods<&Text::SetAlias, &Text::SetContent, &Text::RefreshText, &Text::OnLanguageChange>();
}

void BindStoredData(ScriptMachine& scripts)
{
    using Data = DataSaveManager;
    ScriptType<Data>(scripts, "DataSaveManager")
        .Functions<&Data::ReadLocalDataCache, &Data::BeginSavePlayerDataCache, &Data::EndSavePlayerDataCache,
                   &Data::CachePlayerDataControlPos, &Data::ResetPlayerDataControlPos, &Data::GetVector2s,
                   &Data::GetInt, &Data::GetVector2>();
}

void BindPreloading(ScriptMachine& scripts)
{
    using Loader = ResourceLoader;
    ScriptType<Loader>(scripts, "ResourceLoader")
        .Property<&Loader::Instance>("Instance")
        .Methods<&Loader::Clear, &Loader::AddPreLoadResources, &Loader::AddPreLoadSprites,
                 &Loader::AddPreInstanceResources>()
        // Scripts cannot await it: it runs by itself.
        .Method<[](Loader& loader, const GameState* state, int id, PreloadHelper::Progress progress,
                   std::function<void()> end)
                {
                    const auto kind = state ? state->Kind() : GameStates::State::None;
                    Routines::Start(loader.CoPreLoadResourceAsync(kind, id, std::move(progress), std::move(end)));
                }>("CoPreLoadResourceAsync");
}

void BindUiRoot(ScriptMachine& scripts)
{
    ScriptType<BaseUI, Component>(scripts, "BaseUI");
    ScriptType<BaseItem, BaseUI>(scripts, "BaseItem")
        .Methods<&BaseItem::DoOpen, &BaseItem::DoClose, &BaseItem::DoShow>();

    using Root = UIManager;
    ScriptType<Root, Component>(scripts, "UIManager")
        .Property<&Root::Instance>("Instance")
        .Fields<&Root::IsInit>()
        .Property<&Root::NormalCanvas>("NormalCanvas")
        .Property<&Root::BGCanvas>("BGCanvas")
        .Property<&Root::PopUpCanvas>("PopUpCanvas")
        .Property<&Root::Invite>("Invite")
        .Property<&Root::TipsCanvas>("TipsCanvas")
        .Property<&Root::LoadingCanvas>("LoadingCanvas")
        .Property<&Root::NormalCanvasCamera>("NormalCanvasCamera")
        .Methods<&Root::Clear, &Root::AddNormal, &Root::AddBG, &Root::AddPopUp, &Root::AddInvite, &Root::AddTips,
                 &Root::AddLoading, &Root::AddCanvas, &Root::ShowFPS, &Root::ShowDebugBG>();
}

void BindCircleList(ScriptMachine& scripts)
{
    using Ring = CircleLayoutGroup;
    ScriptType<Ring, Component>(scripts, "CircleLayoutGroup")
        .Fields<&Ring::RadiusX, &Ring::RadiusY, &Ring::MinScale, &Ring::MaxScale, &Ring::OriginalRotation>()
        .Fields<&Ring::mItemTransformList, &Ring::mAssistmItemTransformList, &Ring::mRotateAngle, &Ring::mDeltaAngle>()
        .Field<&Ring::mItemTransformList>("ItemTransformList")
        .Methods<&Ring::AddItem, &Ring::InsertItem, &Ring::BatchAddItem, &Ring::RemoveItem, &Ring::ClearItem,
                 &Ring::GetItemCount, &Ring::GetAngleOffset, &Ring::AddToRotateAngle, &Ring::SetPositionByDistance,
                 &Ring::IndexToAngle, &Ring::AngleToIndex, &Ring::ItemToIndex, &Ring::CurrentIndex>();

    using Scroll = CircleScrollRect;
    ScriptType<Scroll, Component>(scripts, "CircleScrollRect")
        .Fields<&Scroll::circleListGroup, &Scroll::OnChildSelect, &Scroll::currentIndex, &Scroll::attachSpeed,
                &Scroll::dragSpeed, &Scroll::autoMoveSpeed, &Scroll::AutoMove, &Scroll::mIsDragging>()
        .Property<&Scroll::SnapRoutine>("_snapRoutine")
        .Methods<&Scroll::SetSelectIndex, &Scroll::OnBeginDrag, &Scroll::OnDrag, &Scroll::OnEndDrag>();
}

void BindWidgets(ScriptMachine& scripts)
{
    using Typer = WorldTypeHelper;
    ScriptType<Typer>(scripts, "WorldTypeHelper")
        .Functions<&Typer::Init, &Typer::GetWord>()
        .Property<[] { return Typer::RawLength; }, [](int length) { Typer::RawLength = length; }>("RawLength");

    ScriptType<Dialog, Component>(scripts, "Dialog")
        .Fields<&Dialog::IsReadOver>()
        .Methods<&Dialog::Init, &Dialog::OnDespawned>();
    ScriptType<AnimationCurve>(scripts, "AnimationCurve")
        .Functions<&AnimationCurve::EaseInOut>()
        .Methods<&AnimationCurve::Evaluate>();
    ScriptType<Curve, Component>(scripts, "Curve")
        .Fields<&Curve::AnimationCurve, &Curve::_time>()
        .Methods<&Curve::OrderLerp>();

    using Unlock = NewFunctionUnlock;
    ScriptType<Unlock, Component>(scripts, "NewFunctionUnlock")
        .Fields<&Unlock::BeforeMoveTime, &Unlock::MoveTime, &Unlock::AfterMoveTime>()
        .Methods<&Unlock::Set>();

    ScriptType<NoDrawingRayCast, Graphic>(scripts, "NoDrawingRayCast").Field<&Graphic::raycastTarget>("CastRay");
    ScriptType<LuaEventScrollRect, ScrollRect>(scripts, "LuaEventScrollRect")
        .Fields<&LuaEventScrollRect::onBeginDrag, &LuaEventScrollRect::onEndDrag>();
    ScriptType<VHScrollRect, ScrollRect>(scripts, "VHScrollRect")
        .Fields<&VHScrollRect::parentScroll, &VHScrollRect::isVertical>();
    ScriptType<PanelStatus, Component>(scripts, "PanelStatus")
        .Methods<&PanelStatus::OnSettingCLick, &PanelStatus::OnStatusClick, &PanelStatus::OnControlClick>();
    ScriptType<SetPlayerShadowConstraint, Component>(scripts, "SetPlayerShadowConstraint")
        .Methods<&SetPlayerShadowConstraint::SetConstraint>();
    ScriptType<RefillSlider, Component>(scripts, "RefillSlider")
        .Property<&RefillSlider::Instance>("Instance")
        .Methods<&RefillSlider::Refill>();
    ScriptType<SpriteList, Component>(scripts, "SpriteList").Fields<&SpriteList::spriteContent>();
    ScriptType<OpenPotChest, Component>(scripts, "OpenPotChest").Methods<&OpenPotChest::Open>();
}

} // namespace

void BindFrontend(ScriptMachine& scripts)
{
    BindSettings(scripts);
    BindStoredData(scripts);
    BindPreloading(scripts);
    BindUiRoot(scripts);
    BindCircleList(scripts);
    BindWidgets(scripts);
}

} // namespace brigade
