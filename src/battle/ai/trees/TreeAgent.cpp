/*
 * Interprets the flat node and expression tables of a library, with one running flag and one
 * progress record for each node. A tick goes down from the root of the current tree through Run,
 * which enters a node, updates it and finishes it; a node that answers Running is resumed on the
 * next tick. Children directly follow their parent, and a node's end is the index of its next
 * sibling, if it has one. Expressions yield plain ints, in which an object travels as its slot. A
 * change of tree goes through Transfer, which aborts the old tree and clears mTicking.
 */
#include "battle/ai/trees/TreeAgent.h"

#include "battle/ai/trees/TreeVocabulary.h"

#include <algorithm>

namespace brigade
{

TreeAgent::TreeAgent(const TreeLibrary& library)
    : mLibrary(library), mNumbers(library.numberCount), mRunning(library.nodes.size()), mProgress(library.nodes.size())
{
    mObjects.reserve(library.objectTypes.size());
    for (const TreeType* type : library.objectTypes)
        mObjects.push_back(type->makeObject());
}

bool TreeAgent::SetCurrentTree(std::string_view name)
{
    const int tree = mLibrary.FindTree(name);
    if (tree < 0)
        return false;
    Transfer(tree);
    return true;
}

std::string_view TreeAgent::CurrentTree() const
{
    return mCurrentTree < 0 ? std::string_view() : mLibrary.trees[mCurrentTree].name;
}

TreeStatus TreeAgent::Tick()
{
    if (mCurrentTree < 0)
        return TreeStatus::Invalid;

    mTicking = true;
    const TreeStatus status = Run(mLibrary.trees[mCurrentTree].nodes.begin);
    mTicking = false;
    return status;
}

bool TreeAgent::FireEvent(const TreeEvent& event)
{
    const Tree::Transfer* const transfer = mCurrentTree < 0 ? nullptr : FindTransfer(mCurrentTree, event.name);
    if (!transfer)
        return false;

    // The old tree is aborted before the arguments go in: it may have the target running as a
    // subtree, whose effectors read the same slots.
    Transfer(transfer->target);
    const std::vector<TreeVariable>& parameters = mLibrary.trees[transfer->target].parameters;
    for (size_t i = 0; i < std::min(parameters.size(), event.arguments.size()); ++i)
    {
        const TreeVariable& parameter = parameters[i];
        const int* const number = std::get_if<int>(&event.arguments[i]);
        const FPVector* const point = std::get_if<FPVector>(&event.arguments[i]);
        // An argument whose type does not fit its parameter is dropped, and so is one beyond the
        // last parameter.
        if (number && !parameter.type->IsObject())
            Number(parameter.slot) = *number;
        else if (point && parameter.type->id == typeid(FPVector))
            Object<FPVector>(parameter.slot) = *point;
    }
    // When the event is fired from within a tick, this nested tick leaves mTicking false, so the
    // nodes of the outer one give up.
    Tick();
    return true;
}

void TreeAgent::Transfer(int tree)
{
    if (tree == mCurrentTree)
        return;

    // The effectors of the old tree may make yet another one current; this transfer has the last word.
    if (mCurrentTree >= 0)
        Abort(mLibrary.trees[mCurrentTree].nodes.begin);
    mCurrentTree = tree;
    mTicking = false;
}

const Tree::Transfer* TreeAgent::FindTransfer(int tree, std::string_view event) const
{
    // No event has two targets, so any running node that waits for it will do.
    for (const Tree::Transfer& transfer : mLibrary.trees[tree].transfers)
    {
        if (mRunning[transfer.node] && transfer.event == event)
            return &transfer;
    }
    for (const int node : mLibrary.trees[tree].subtreeNodes)
    {
        if (!mRunning[node])
            continue;
        if (const Tree::Transfer* const transfer = FindTransfer(mLibrary.nodes[node].target, event))
            return transfer;
    }
    return nullptr;
}

TreeStatus TreeAgent::Run(int index)
{
    // After a transfer everything answers Running, which makes each parent return without touching its state.
    if (!mTicking)
        return TreeStatus::Running;
    // A refused node never ran, so it fails without its effectors. One that is already running
    // skips Enter, and with it the preconditions.
    if (!mRunning[index] && !Enter(index))
        return TreeStatus::Failure;

    mRunning[index] = true;
    const TreeStatus status = Update(index);
    if (mTicking && status != TreeStatus::Running)
        Finish(index, status);
    // The effectors run by Finish may have changed the tree, so mTicking is asked again.
    return mTicking ? status : TreeStatus::Running;
}

bool TreeAgent::Enter(int index)
{
    using enum TreeNode::Kind;
    const TreeNode& node = mLibrary.nodes[index];

    // Some preconditions have effects, so none is skipped.
    bool allowed = true;
    for (int i = node.preconditions.begin; i < node.preconditions.end; ++i)
        allowed &= Evaluate(i) != 0;
    if (!allowed)
        return false;

    Progress& progress = mProgress[index];
    switch (node.kind)
    {
    case Repeat:
    case Try:
        // Only zero is refused. UpdateLoop counts a negative number down, away from zero, so it
        // sets no practical limit.
        progress.count = Evaluate(node.expressions.begin);
        return progress.count != 0;
    case RepeatFor:
    case TryFor:
        // The expression yields the slot of the list. The number of passes is fixed here, and an
        // empty list fails the node.
        progress = {0, static_cast<int>(Object<std::vector<int>>(Evaluate(node.expressions.begin)).size())};
        return progress.count != 0;
    case Wait:
        progress = {sFrameCounter, Evaluate(node.expressions.begin)};
        return progress.count >= 0;
    case Subtree:
        EnterSubtree(node);
        return true;
    default:
        progress.position = index + 1;
        return true;
    }
}

void TreeAgent::EnterSubtree(const TreeNode& node)
{
    const Tree& tree = mLibrary.trees[node.target];
    // Flags may be left from an earlier run, for example below an "always success" that finished
    // before its child. They are dropped without running effectors.
    std::fill(mRunning.begin() + tree.nodes.begin, mRunning.begin() + tree.nodes.end, uint8_t{0});
    for (int i = node.expressions.begin; i < node.expressions.end; ++i)
        Number(tree.parameters[i - node.expressions.begin].slot) = Evaluate(i);
}

TreeStatus TreeAgent::Update(int index)
{
    using enum TreeNode::Kind;
    using enum TreeStatus;
    const TreeNode& node = mLibrary.nodes[index];

    switch (node.kind)
    {
    case Sequence:
        return UpdateInOrder(index, Success);
    case Selector:
        return UpdateInOrder(index, Failure);
    case If:
        return UpdateIf(index);
    case Parallel:
        return UpdateParallel(index);
    case Priority:
        return UpdatePriority(index);
    case Case:
        return Run(index + 1);
    case AlwaysSuccess:
        Run(index + 1);
        return Success;
    case AlwaysFailure:
        Run(index + 1);
        return Failure;
    case AlwaysRunning:
        Run(index + 1);
        return Running;
    case Invert:
    {
        const TreeStatus status = Run(index + 1);
        return status == Running ? Running : SuccessIf(status != Success);
    }
    case Repeat:
    case Try:
        return UpdateLoop(index, Run(index + 1));
    case RepeatFor:
    case TryFor:
        return UpdateLoop(index, TakeElement(index) ? Run(index + 1) : Failure);
    case Wait:
        // The frame of entry counts as the first: a wait of 3 begun at frame 10 ends at frame 12,
        // as 12 + 1 - 10 = 3. Waits of 0 and 1 end in the tick that enters them.
        return sFrameCounter + 1 - mProgress[index].position >= mProgress[index].count ? Success : Running;
    case Succeed:
        return Success;
    case Subtree:
        return Run(mLibrary.trees[node.target].nodes.begin);
    case Check:
        return SuccessIf(Evaluate(node.expressions.begin) != 0);
    case Do:
    {
        const auto status = static_cast<TreeStatus>(Evaluate(node.expressions.begin));
        return status == Invalid ? Failure : status;
    }
    case Set:
        Number(node.target) = Evaluate(node.expressions.begin);
        return Success;
    }
    return Failure;
}

// Moves to the next sibling as long as the children answer goOn. The loop variable refers to the
// stored position, so a running child is resumed on the next tick and the finished ones before it
// are not run again.
TreeStatus TreeAgent::UpdateInOrder(int index, TreeStatus goOn)
{
    const int end = mLibrary.nodes[index].end;
    for (int& child = mProgress[index].position; child < end; child = mLibrary.nodes[child].end)
    {
        const TreeStatus status = Run(child);
        if (status != goOn)
            return status;
    }
    return goOn;
}

// The position still at the first child means that the condition is undecided. Afterwards it holds
// the chosen branch, so the condition is not asked again while that runs. For an if at 4 with its
// condition at 5 and "then" at 6 to 8, a failed condition leads to nodes[6].end = 9, the "else".
TreeStatus TreeAgent::UpdateIf(int index)
{
    int& child = mProgress[index].position;
    if (child == index + 1)
    {
        const TreeStatus condition = Run(child);
        if (condition == TreeStatus::Running)
            return condition;
        const int then = mLibrary.nodes[child].end;
        child = condition == TreeStatus::Success ? then : mLibrary.nodes[then].end;
    }
    return Run(child);
}

// Runs all children on each tick, so one that has finished is entered again while another still
// runs. One failure fails the whole, but only after the remaining children had their turn;
// whatever still runs is then aborted.
TreeStatus TreeAgent::UpdateParallel(int index)
{
    bool anyFailed = false;
    bool anyRunning = false;
    for (int child = index + 1; child < mLibrary.nodes[index].end; child = mLibrary.nodes[child].end)
    {
        const TreeStatus status = Run(child);
        anyFailed |= status == TreeStatus::Failure;
        anyRunning |= status == TreeStatus::Running;
    }
    if (!mTicking || (anyRunning && !anyFailed))
        return TreeStatus::Running;

    AbortChildren(index);
    return SuccessIf(!anyFailed);
}

// Asks the conditions from the top on each tick, so an earlier case whose condition has become
// true interrupts a later one that is running. The later one is aborted even if the earlier then
// fails; when its turn comes in the same tick, it is entered afresh.
TreeStatus TreeAgent::UpdatePriority(int index)
{
    int& chosen = mProgress[index].position;
    for (int child = index + 1; child < mLibrary.nodes[index].end; child = mLibrary.nodes[child].end)
    {
        if (!Evaluate(mLibrary.nodes[child].expressions.begin))
            continue;
        if (child != chosen)
            Abort(chosen);
        chosen = child;

        const TreeStatus status = Run(child);
        if (status != TreeStatus::Failure)
            return status;
    }
    Abort(chosen);
    return TreeStatus::Failure;
}

bool TreeAgent::TakeElement(int index)
{
    // A pass that runs on keeps its element.
    if (mRunning[index + 1])
        return true;

    const TreeNode& node = mLibrary.nodes[index];
    const auto& list = Object<std::vector<int>>(Evaluate(node.expressions.begin));
    const auto position = static_cast<size_t>(mProgress[index].position++);
    // The list may have become shorter since Enter took its size. The pass then counts as failed,
    // and UpdateLoop uses up the remaining count.
    if (position >= list.size())
        return false;
    Number(node.target) = list[position];
    return true;
}

// A finished pass uses up one count and the next waits for the following tick. The last one ends
// the loop with Success whatever the pass answered, and a try also ends at its first success. A
// repeat of 3 with passes of one tick answers Running, Running, Success.
TreeStatus TreeAgent::UpdateLoop(int index, TreeStatus pass)
{
    if (pass == TreeStatus::Running)
        return pass;

    using enum TreeNode::Kind;
    const TreeNode::Kind kind = mLibrary.nodes[index].kind;
    const bool done = pass == TreeStatus::Success && (kind == Try || kind == TryFor);
    return done || --mProgress[index].count == 0 ? TreeStatus::Success : TreeStatus::Running;
}

void TreeAgent::Finish(int index, TreeStatus status)
{
    // First, so that an effector which aborts the tree does not find the node again.
    mRunning[index] = false;

    const TreeRange effectors = mLibrary.nodes[index].effectors;
    for (int i = effectors.begin; i < effectors.end; ++i)
    {
        const TreeEffector& effector = mLibrary.effectors[i];
        if (status == TreeStatus::Success || !effector.onlyOnSuccess)
            Evaluate(effector.expression);
    }
}

// Works from the bottom up, so the effectors of the children run before those of their parent. An
// aborted node finishes with Failure, which leaves out the effectors that are only for success.
void TreeAgent::Abort(int index)
{
    const TreeNode& node = mLibrary.nodes[index];
    if (node.kind == TreeNode::Kind::Subtree && mRunning[index])
        Abort(mLibrary.trees[node.target].nodes.begin);

    // Also below a node that has finished: the child of an "always success" may still be running.
    AbortChildren(index);
    if (mRunning[index])
        Finish(index, TreeStatus::Failure);
}

void TreeAgent::AbortChildren(int index)
{
    for (int child = index + 1; child < mLibrary.nodes[index].end; child = mLibrary.nodes[child].end)
        Abort(child);
}

int TreeAgent::Evaluate(int expression)
{
    using enum TreeExpression::Kind;
    const TreeExpression& it = mLibrary.expressions[expression];

    switch (it.kind)
    {
    case Constant:
        return it.value;
    case Variable:
        return Number(it.value);
    case Element:
    {
        // A negative position becomes a huge one in the cast, so it yields 0 like any other
        // outside the list.
        const auto position = static_cast<size_t>(Evaluate(it.operands.begin));
        const auto& list = Object<std::vector<int>>(it.value);
        return position < list.size() ? list[position] : 0;
    }
    case Call:
        return Invoke(it);
    case Not:
        return !Evaluate(it.operands.begin);
    default:
        return Compare(it);
    }
}

int TreeAgent::Invoke(const TreeExpression& call)
{
    TreeOperation::Arguments arguments;
    for (int i = call.operands.begin; i < call.operands.end; ++i)
        arguments[i - call.operands.begin] = Evaluate(i);
    return call.operation->invoke(call.operation->function, *this, arguments);
}

int TreeAgent::Compare(const TreeExpression& comparison)
{
    using enum TreeExpression::Kind;
    const int left = Evaluate(comparison.operands.begin);
    const int right = Evaluate(comparison.operands.begin + 1);

    switch (comparison.kind)
    {
    case Equal:
        return left == right;
    case NotEqual:
        return left != right;
    case Less:
        return left < right;
    case LessOrEqual:
        return left <= right;
    case Greater:
        return left > right;
    default:
        return left >= right;
    }
}

} // namespace brigade
