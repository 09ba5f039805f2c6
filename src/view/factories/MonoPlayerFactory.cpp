/*
 * Builds views for chefs and NPCs on pooled models. A chef's model id comes from the hero display
 * of the room player, an NPC's from the NPC itself, which also needs a place in the map. In both
 * cases the view takes over the model in the last step, so an earlier return sends it back to the
 * pool.
 */
#include "view/factories/MonoPlayerFactory.h"

#include "battle/engine/room/RoomPlayer.h"
#include "battle/stages/npcs/Npc.h"
#include "core/Debugger.h"
#include "view/characters/MonoNpc.h"
#include "view/characters/MonoPlayer.h"
#include "view/factories/ViewBinding.h"
#include "view/flow/BaseMonoManager.h"
#include <PB_MapStationData.pb.h>
#include <chef.pb.h>

namespace brigade
{

std::unique_ptr<MonoPlayer> MonoPlayerFactory::Get(int guid, Team team, const RoomPlayer& roomPlayer)
{
    const int resId = roomPlayer.HeroDisplay ? roomPlayer.HeroDisplay->modelbattle() : 0;
    PooledObject model(resId);
    if (!model)
    {
        Debugger::LogError("Player Res:[{0}] is exist.", resId);
        return nullptr;
    }

    auto view = std::make_unique<MonoPlayer>();
    // Bind sets the same guid and team again later; they are set here too so that Reset already
    // finds them.
    view->SetBind(guid, team);
    view->Reset(&roomPlayer);
    return ViewBinding::Bind(std::move(view), guid, team, std::move(model));
}

std::unique_ptr<MonoNpc> MonoPlayerFactory::Get(const Npc& npc)
{
    PooledObject model(npc.NpcRes());
    if (!model)
    {
        Debugger::LogError("Player Res:[{0}] is not exist.", npc.NpcRes());
        return nullptr;
    }

    const Handle<SceneObject> root = BaseMonoManager::Instance()->SceneRoot;
    if (!root || !npc.PbMapNpc())
        return nullptr;
    const auto& path = npc.PbMapNpc()->npc().pathindex();
    SceneObject* const node = ViewBinding::NodeAt(root->GetTransform(), {path.data(), path.data() + path.size()});
    if (!node)
        return nullptr;
    // The model is hung under its node before the view is bound, so MonoRebind sees it in its
    // final place in the scene.
    model->GetTransform().SetParent(&node->GetTransform());
    return ViewBinding::Bind(std::make_unique<MonoNpc>(), npc.GetGuid(), npc.GetTeam(), std::move(model));
}

} // namespace brigade
