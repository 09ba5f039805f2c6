#pragma once

#include <memory>
#include <string_view>
#include <vector>

namespace brigade
{

class AbstractMoveable;
class CommonCharacterAgent;
class PlayerAiComponent;

/// The computer's seat in a battle object: the agent that decides for it, and the switches that let it act. Its object
/// owns it and may destroy it at any time outside the component's own update.
class AiComponent
{
public:
    explicit AiComponent(AbstractMoveable* owner) : mOwner(owner) {}
    virtual ~AiComponent();
    AiComponent(const AiComponent&) = delete;
    AiComponent& operator=(const AiComponent&) = delete;

    /// The battle object that it decides for.
    AbstractMoveable* Owner() const { return mOwner; }

    /// The agent that runs the trees; null while the component is dormant.
    CommonCharacterAgent* Agent() const { return mAgent.get(); }

    /// The name of the tree that the agent starts with and returns to.
    std::string_view RootTree() const { return mRootTree; }

    /// Itself as a chef's component, or null.
    virtual PlayerAiComponent* AsPlayerAi() { return nullptr; }

    /// Whether the computer plays this chef.
    virtual bool IsRobot() const { return false; }

    /// The work areas of the cell where the chef stood when the battle began.
    int BornWorkArea() const { return mBornWorkArea; }
    void SetBornWorkArea(int mask) { mBornWorkArea = mask; }

    /// The work areas that the chef is restricted to; 0 for no restriction.
    int CurrentWorkArea() const { return mCurrentWorkArea; }
    void SetCurrentWorkArea(int mask) { mCurrentWorkArea = mask; }

    /// The work areas of the cell under the chef.
    virtual int CurrentStandInWorkArea() const { return 0; }

    /// Whether the battle lets it act.
    bool AiEnable() const { return mAiEnable; }
    virtual void SetAiEnable(bool enable) { mAiEnable = enable; }

    /// Whether the tutorial lets it act.
    bool TutorialAiEnable() const { return mTutorialAiEnable; }
    virtual void SetTutorialAiEnable(bool enable) { mTutorialAiEnable = enable; }

    /// Whether it plays for a human whose connection is down.
    bool AiTrusteeship() const { return mAiTrusteeship; }

    /// Takes over from a human who has gone offline.
    void BeginAiTrusteeship();

    /// Hands back to the human: nothing that the computer has begun goes on.
    void StopAiTrusteeship();

    /// Creates the agent and registers with the AI manager, switched off; false when no tree runs.
    virtual bool Init() { return false; }

    /// One turn of thinking.
    virtual void Update() {}

    /// Makes the root tree current again.
    void Reset();

    /// A new round begins.
    virtual void OnRoundReset() {}

    /// Tells the trees what the owner is walking to; 0 for nothing.
    virtual void SetGotoTargetId(int /*target*/) {}

    /// Unregisters and drops the agent.
    virtual void CleanupPlayer();
    void Clear() { CleanupPlayer(); }

    /// Notes that the computer acted in this step.
    void RecordAiAction();

    /// The steps that were noted, each once.
    const std::vector<int>& GetAiActionCount() const { return mAiActionCount; }

protected:
    /// Ends what the tree, which is dropped as it is, has set going.
    virtual void EndTrustedActions() {}

    /// Gives the owner an agent that starts with that tree; false when there is no such tree.
    bool StartAgent(std::string_view rootTree);

    /// Shared with whoever is running it: what a leaf does may end in this component being cleared.
    std::shared_ptr<CommonCharacterAgent> mAgent;

private:
    AbstractMoveable* mOwner;
    std::string_view mRootTree;
    int mBornWorkArea = 0;
    int mCurrentWorkArea = 0;
    bool mAiEnable = true;
    bool mAiTrusteeship = false;
    bool mTutorialAiEnable = true;
    bool mReseting = false;
    std::vector<int> mAiActionCount;
};

} // namespace brigade
