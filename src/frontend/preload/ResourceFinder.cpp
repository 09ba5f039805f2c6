/*
 * Gathers what a battle will need, as asset paths, sprite ids and counts of pooled instances, from
 * table rows and from the live battle managers. The ids pass through a few small adders that drop
 * those below 1 and list each asset once, so the readers can hand on optional columns unchecked.
 * Nothing is loaded here. The room, orders, elements and stations must be set up before the
 * reading starts.
 */
#include "frontend/preload/ResourceFinder.h"

#include "battle/engine/DbStageManager.h"
#include "battle/engine/room/GameRoom.h"
#include "battle/engine/room/RoomPlayer.h"
#include "battle/entities/MoveableManager.h"
#include "battle/entities/food/ElementData.h"
#include "battle/kitchen/Station.h"
#include "battle/orders/OrderBaseMode.h"
#include "battle/orders/OrderManager.h"
#include "battle/tables/DataFormula.h"
#include "config/DataManager.h"
#include "core/Debugger.h"
#include "framework/resources/ResManager.h"
#include "framework/resources/Theme.h"

#include <algorithm>

#include "PB_MapStationData.pb.h"
#include "battleinfo.pb.h"
#include "chef.pb.h"
#include "common.pb.h"
#include "element.pb.h"

namespace brigade
{

namespace
{

/// A row that need not exist.
template <class Row>
const Row* OptionalRow(int key)
{
    return DataManager::Instance()->Has<Row>(key) ? DataManager::Instance()->Get<Row>(key) : nullptr;
}

/// The resource id of an element's model in a kind of holder; 0 when it has none.
int ElementModelId(int elementId, int containerType)
{
    const auto* const model = elementId > 0 ? ElementData::GetElementsModel(std::span(&elementId, 1),
                                                                            static_cast<ContainerType>(containerType))
                                            : nullptr;
    // Callers pass the 0 straight to PreloadEffect, where both adders ignore it.
    return model ? model->model_path() : 0;
}

std::vector<std::string> MaterialNamesOf(const RES::PB_KitchenUtensil& utensil)
{
    // One without a material of its own has those of its model.
    const std::string& base = utensil.normal_material();
    if (base.empty())
        return {};
    std::vector<std::string> names{base, utensil.highlight_material()};
    // The assignment replaces both names, so the highlight column goes unused for a team utensil.
    // A team plate with the base "Plate" ends up with six names: these four, and the two dirty
    // ones, which have no team.
    if (utensil.differentiate_team())
        names = {base + "_TeamA", base + "_TeamB", base + "_TeamA_HighLight", base + "_TeamB_HighLight"};
    if (utensil.type() == RES::CONTAINER_TYPE_PLATE)
        names.insert(names.end(), {base + "_Dirty_HighLight", base + "_Dirty"});
    // The highlight column may be empty; the other names all contain the base.
    std::erase(names, "");
    return names;
}

} // namespace

void ResourceFinder::AddPreLoadResources(int id)
{
    if (std::string path = id > 0 ? ResManager::GetResourcePath(id) : ""; !path.empty())
        AddPreLoadResources(std::move(path));
}

void ResourceFinder::AddPreLoadResources(std::string path)
{
    // Searching the vector keeps the order of first requests, which the loader follows.
    if (std::ranges::count(PreLoadResources, path) == 0)
        PreLoadResources.push_back(std::move(path));
}

void ResourceFinder::AddPreLoadSprites(int id)
{
    if (id > 0 && std::ranges::count(PreLoadSprites, id) == 0)
        PreLoadSprites.push_back(id);
}

void ResourceFinder::AddPreInstanceResources(int id, int count)
{
    // Two utensils that share an effect, with counts 2 and 3, leave 5 for the pool.
    if (id > 0)
        PreInstanceResources[id] += count;
}

void ResourceFinder::PreloadEffect(int id, int count)
{
    // The two steps are independent: an id without a path is still counted for the pool.
    AddPreLoadResources(id);
    AddPreInstanceResources(id, count);
}

void ResourceFinder::ReadStageResource(int stageId)
{
    // The order of these calls is the order of loading within each list, since the first request
    // for an asset fixes its place.
    PreloadChefs();
    PreloadFormula();
    PreloadFood();
    PreloadKitchenUtensil();
    PreloadStation();
    PreloadDeath();
    // The option holds the key of a row that does not depend on the stage. The stage's own row is
    // in the same table, under the stage id.
    PreloadStage(
        DataManager::Instance()->GetBattleOptionValue(RES::BATTLE_OPTION_CLIENT_TYPE_COMMON_PRELOAD_ID).AsInt());
    PreloadStage(stageId);
}

void ResourceFinder::PreloadChefs()
{
    for (const auto& member : GameRoom::Instance()->GetPlayer())
    {
        // A member without a display adds neither interface elements nor pendants. Four displayed
        // members ask for 4 instances of each element.
        if (!member->HeroDisplay)
            continue;
        // The interface's two elements for each chef.
        AddPreInstanceResources(30001080, 1);
        AddPreInstanceResources(30001052, 1);
        for (const int id : member->pendant_ids)
            if (const auto* const pendant = OptionalRow<RES::PB_Pendant>(id))
                for (const auto& model : pendant->model())
                    AddPreLoadResources(model.pendantmodelbattle());
    }
}

void ResourceFinder::PreloadFormula()
{
    const OrderBaseMode* const mode = OrderManager::Instance()->Mode();
    if (!mode || !mode->Data())
        return;
    mode->Data()->VisitAllOrderIds(
        [this](int id)
        {
            if (const auto* const formula = OptionalRow<RES::PB_Formula>(id))
            {
                for (const int material : formula->formula_group().mat_array())
                    AddPreLoadResources(material);
                for (const int icon : formula->element_operation_icon())
                    AddPreLoadSprites(icon);
                AddPreLoadSprites(formula->order_icon());
            }
            return false;
        });
}

void ResourceFinder::PreloadFood()
{
    for (const auto& [id, element] : DbStageManager::Instance()->Elements())
    {
        if (!element)
            continue;
        AddPreLoadSprites(element->icon());
        AddPreLoadSprites(element->order_icon());
    }
    for (const RES::PB_ElementsModel* const model : DbStageManager::Instance()->ElementModels())
    {
        // The model is pooled as well as loaded, but its materials are only loaded, and of each
        // array only the first.
        PreloadEffect(model->model_path(), 1);
        if (model->mat_arrays_size() > 0)
            AddPreLoadResources(model->mat_arrays(0));
        if (model->mat_h_arrays_size() > 0)
            AddPreLoadResources(model->mat_h_arrays(0));
    }
}

void ResourceFinder::PreloadKitchenUtensil()
{
    // The stage comes from the room, not from the id given to ReadStageResource, so the room must
    // already hold it.
    const auto* const stage = OptionalRow<RES::PB_BattleInfo>(GameRoom::Instance()->StageId);
    const auto* const set =
        stage ? OptionalRow<RES::PB_BattleKitchenUtensil>(stage->battle_kitchen_utensil_id()) : nullptr;
    if (!set)
        return;
    for (const auto& entry : set->single_utensil_init_config_array())
    {
        const auto* const row = OptionalRow<RES::PB_KitchenUtensil>(entry.utensil_id());
        if (!row)
        {
            Debugger::LogError("kitchen utensil null: {0}", entry.utensil_id());
            continue;
        }
        for (const std::string& material : MaterialNamesOf(*row))
            AddPreLoadResources(Theme::GetMaterial(static_cast<StageThemeType>(row->theme_type()), material));
        // The count applies to each id: an entry of 3 utensils asks for 3 instances of the model
        // and 3 of each particle. A column of 0 drops out.
        for (const int id : {row->mode_path(), row->particle_idle(), row->particle_working(), row->particle_complete(),
                             row->particle_warning(), row->particle_overcooked()})
            PreloadEffect(id, entry.utensil_count());
        // One instance is enough for the whole entry here, whatever its count. The utensil's type
        // serves as the kind of holder.
        PreloadEffect(ElementModelId(row->garbage_id(), row->type()), 1);
        AddPreLoadResources(row->start_work_audio());
        AddPreLoadResources(row->working_audio());
    }
}

void ResourceFinder::PreloadStation()
{
    // This runs for each station, so two stations with the same row pool two instances of its
    // effects but list its sounds once.
    for (const Station* const station : MoveableManager::Instance()->GetAllStation())
    {
        if (const RES::PB_Station* const row = station->PbStation())
        {
            for (const int id : {row->particle_idle(), row->particle_working(), row->particle_complete(),
                                 row->particle_warning(), row->particle_overcooked()})
                PreloadEffect(id, 1);
            for (const int id : {row->start_work_audio(), row->working_audio(), row->finish_audio(),
                                 row->warning_audio(), row->overcooked_audio()})
                AddPreLoadResources(id);
            PreloadEffect(ElementModelId(row->garbage_id(), row->type()), 1);
        }
        // The map record is read apart from the station's row, so its element is prepared even
        // where that row is missing.
        if (const auto* const record = station->PbMapStation())
            PreloadEffect(ElementModelId(record->elementid(), RES::CONTAINER_TYPE_TABLE), 1);
    }
}

void ResourceFinder::PreloadDeath()
{
    struct Fall
    {
        DeathTriggerType trigger;
        int effect, sound;
    };
    // An effect of 0 means that only a sound is added.
    constexpr Fall Falls[] = {{DeathTriggerType::Water, 41000001, 41001001},
                              {DeathTriggerType::Sky, 0, 41001002},
                              {DeathTriggerType::Electrocution, 41000003, 41001003},
                              {DeathTriggerType::Fire, 41000004, 41001004},
                              {DeathTriggerType::Trap, 0, 41001002}};
    for (const Fall& fall : Falls)
        if (fall.trigger == MoveableManager::Instance()->DeathTrigger())
        {
            PreloadEffect(fall.effect, 1);
            AddPreLoadResources(fall.sound);
        }
    // These two are added whatever the trigger is, even when no line of the table matches it.
    PreloadEffect(41000000, 1);
    AddPreLoadResources(41001000);
}

void ResourceFinder::PreloadStage(int key)
{
    const auto* const row = OptionalRow<RES::PB_ResPreload>(key);
    if (!row)
        return;
    for (const auto& entry : row->preload_data())
    {
        // A type other than 0 is a sprite, and its count is ignored. For type 0, a count of 2
        // loads the asset and pools two instances, while a count of 0 only loads it.
        if (entry.preload_type() != 0)
            AddPreLoadSprites(entry.res_id());
        else if (entry.preload_count() > 0)
            PreloadEffect(entry.res_id(), entry.preload_count());
        else
            AddPreLoadResources(entry.res_id());
    }
}

} // namespace brigade
