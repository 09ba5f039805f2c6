#pragma once

#include "view/stations/MonoStation.h"

namespace brigade
{

/// The blossoming table that the ninja cat visits.
class MonoSakura final : public MonoStation
{
public:
    MonoSakura() : MonoStation(ContainerType::Sakura) {}

    /// The state is 1 when the cat appears, 2 when it has done its cutting and 3 when it leaves; `num` counts its cuts.
    void OnShowEffect(int state, int num);

private:
    /// Switches the cat's mood on or off: the more it has cut, the happier it is.
    void NpcPlayAnimator(int num, bool isPlay);
};

} // namespace brigade
