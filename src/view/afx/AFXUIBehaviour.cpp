/*
 * Chains animations by starting the next one whenever one ends. PlayAnimation picks what follows,
 * and OnAnimationEnd counts idle plays down until the show-off is due.
 */
#include "view/afx/AFXUIBehaviour.h"

#include "platform/scene/Fields.h"

namespace brigade
{

void AFXUIBehaviour::PlayAnimation(const std::string& name, bool loop, bool force)
{
    if (!IsActiveAndEnabled())
        return;
    PlayAnimation(name, force);
    mAutoLoop = loop;
    if (loop)
        return;

    // After a win or a loss both names are the same loop, so the countdown no longer changes what
    // plays.
    if (name == winName || name == loseName)
        idleName = randomToName = name == winName ? winLoopName : loseLoopName;
    else
    {
        idleName = "UIIdle";
        randomToName = "UIShowIdle";
    }
}

void AFXUIBehaviour::OnAnimationEnd(const std::string& name)
{
    AFXSceneBehaviour::OnAnimationEnd(name);
    if (mAutoLoop)
        return PlayAnimation(name, false);

    if (name == idleName)
        --mIdleTimes;
    else
        DrawIdleTimes();
    // A draw of 5 gives five idle plays, counting 4, 3, 2, 1, 0, and then the show-off.
    const bool showsOff = mIdleTimes < 1;
    if (showsOff)
        DrawIdleTimes();
    PlayAnimation(showsOff ? randomToName : idleName, false);
}

void AFXUIBehaviour::Describe(Fields& fields)
{
    fields("idleName", idleName);
    fields("randomToName", randomToName);
    fields("randomMin", randomMin);
    fields("randomMax", randomMax);
    fields("winName", winName);
    fields("loseName", loseName);
    fields("winLoopName", winLoopName);
    fields("loseLoopName", loseLoopName);
}

} // namespace brigade
