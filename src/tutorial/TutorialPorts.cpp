/*
 * Forwards the calls of two ports to the tutorial, the hints and the chart content. It keeps no
 * state of its own besides the plugs, which connect the ports for as long as the object lives.
 */
#include "tutorial/TutorialPorts.h"

#include "platform/scene/ComponentTypes.h"
#include "tutorial/Hole.h"
#include "tutorial/TutorialManager.h"
#include "tutorial/chart/GraphContent.h"
#include "tutorial/chart/GraphDemo.h"
#include "tutorial/hints/WeakGuideManager.h"

namespace brigade
{

TutorialPorts::TutorialPorts()
{
    // Members are built before this body runs, so both plugs are already made when the component
    // types are registered.
    ComponentTypes::Register<Hole>();
    ComponentTypes::Register<GraphDemo>();
}

void TutorialPorts::SetContent(const std::string& name, const std::string& text)
{
    GraphContent::SetContent(name, text);
}

void TutorialPorts::InitWeakGuide(bool enable)
{
    // Init runs even when the hints are to be disabled; the switch is set after it.
    WeakGuideManager::Instance()->Init();
    WeakGuideManager::Instance()->SetEnable(enable);
}

void TutorialPorts::ClearWeakGuide()
{
    WeakGuideManager::Instance()->Clear();
}

void TutorialPorts::StartTutorial()
{
    TutorialManager::Instance()->StartTutorial();
}

void TutorialPorts::ClearTutorial()
{
    TutorialManager::Instance()->Clear();
}

bool TutorialPorts::ShowPlayerArrow()
{
    return TutorialManager::Instance()->ShowPlayerArrow;
}

} // namespace brigade
