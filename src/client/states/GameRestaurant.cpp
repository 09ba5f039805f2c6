/*
 * Plays the kitchen music while the restaurant state lasts; the exit also destroys the restaurant
 * and closes the developers' tools.
 */
#include "client/states/GameRestaurant.h"

#include "client/ports/DeveloperTools.h"
#include "framework/sound/MusicManager.h"
#include "frontend/restaurant/RestaurantManager.h"

namespace brigade
{

void GameRestaurant::Enter()
{
    constexpr int Kitchen_BGM = 90000012;
    MusicManager::Instance()->Play(Kitchen_BGM);
}

void GameRestaurant::Exit()
{
    // The restaurant may be gone or never created.
    if (RestaurantManager* const restaurant = RestaurantManager::Instance())
        restaurant->Destroy();
    DeveloperTools::Instance().CloseGameMain();
    MusicManager::Instance()->Stop(false);
}

} // namespace brigade
