#pragma once

#include "battle/ai/trees/TreeEvent.h"
#include "battle/ai/trees/TreeLibrary.h"
#include "battle/ai/trees/TreeStatus.h"

#include <any>

namespace brigade
{

/// Runs the trees of a library for one character: it has its own instance of every tree and of every variable, for all
/// its life. README.md tells how each kind of node behaves. Ticking allocates nothing.
class TreeAgent
{
public:
    /// The library must outlive the agent.
    explicit TreeAgent(const TreeLibrary& library);
    virtual ~TreeAgent() = default;

    /// The counter that the waits of all agents measure; -1 outside a battle.
    static int FrameCounter() { return sFrameCounter; }
    static void SetFrameCounter(int frame) { sFrameCounter = frame; }

    /// Makes a tree current as it is, and aborts another that was; false when there is no such tree.
    bool SetCurrentTree(std::string_view name);

    /// The name of the current tree; empty for none.
    std::string_view CurrentTree() const;

    /// Runs the current tree once; one that has finished starts again. A transfer during the tick ends it at once, with
    /// the answer Running.
    TreeStatus Tick();

    /// When a running node waits for the event: transfers to its tree, ticks that, and answers true.
    bool FireEvent(const TreeEvent& event);

    /// The variable in a slot.
    int& Number(int slot) { return mNumbers[slot]; }
    template <class T>
    T& Object(int slot)
    {
        return *std::any_cast<T>(&mObjects[slot]);
    }

    const TreeLibrary& Library() const { return mLibrary; }

private:
    /// What a running node remembers.
    struct Progress
    {
        int position = 0; ///< the current child, the next element of a list, or the frame in which a wait began
        int count = 0;    ///< passes left, or frames to wait
    };

    void Transfer(int tree);
    const Tree::Transfer* FindTransfer(int tree, std::string_view event) const;
    TreeStatus Run(int index);
    bool Enter(int index);
    void EnterSubtree(const TreeNode& node);
    TreeStatus Update(int index);
    TreeStatus UpdateInOrder(int index, TreeStatus goOn);
    TreeStatus UpdateIf(int index);
    TreeStatus UpdateParallel(int index);
    TreeStatus UpdatePriority(int index);
    bool TakeElement(int index);
    TreeStatus UpdateLoop(int index, TreeStatus pass);
    void Finish(int index, TreeStatus status);
    void Abort(int index);
    void AbortChildren(int index);
    int Evaluate(int expression);
    int Invoke(const TreeExpression& call);
    int Compare(const TreeExpression& comparison);

    static inline int sFrameCounter = -1;

    const TreeLibrary& mLibrary;
    std::vector<int> mNumbers;
    std::vector<std::any> mObjects;
    std::vector<uint8_t> mRunning;   ///< by node
    std::vector<Progress> mProgress; ///< by node
    int mCurrentTree = -1;
    bool mTicking = false; ///< a transfer clears it, so that the nodes on the call stack give up
};

} // namespace brigade
