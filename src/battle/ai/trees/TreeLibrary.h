#pragma once

#include "battle/ai/trees/TreeTexts.h"

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace brigade
{

class TreeVocabulary;
struct TreeOperation;
struct TreeType;

/// A run of neighbours in one of the library's arrays.
struct TreeRange
{
    int begin = 0;
    int end = 0;
};

/// A field or a local. Numbers and objects have their own arrays in an agent; the slot is the index there.
struct TreeVariable
{
    std::string name;
    const TreeType* type;
    int slot;
};

/// Evaluates to an int: a number, a bool or an enumerator, or else the slot of an object or the index of a text.
struct TreeExpression
{
    enum class Kind : uint8_t
    {
        Constant, ///< value
        Variable, ///< the number in slot `value`
        Element,  ///< of the list in slot `value`, at the index that the operand gives
        Call,
        Not,
        Equal,
        NotEqual,
        Less,
        LessOrEqual,
        Greater,
        GreaterOrEqual
    };

    Kind kind = Kind::Constant;
    int value = 0;
    TreeRange operands = {}; ///< expressions
    const TreeOperation* operation = nullptr;
};

/// Nodes lie in preorder: the first child follows its parent, and each next one starts at the `end` of the one before.
struct TreeNode
{
    enum class Kind : uint8_t
    {
        Sequence,
        Selector,
        If,
        Parallel,
        Priority,
        Case,
        AlwaysSuccess,
        AlwaysFailure,
        AlwaysRunning,
        Invert,
        Repeat,
        Try,
        RepeatFor,
        TryFor,
        Wait,
        Succeed,
        Subtree,
        Check,
        Do,
        Set
    };

    Kind kind = Kind::Succeed;
    int end = 0;                  ///< one past its last descendant
    int target = 0;               ///< the slot that Set or a loop over a list writes, or the tree that Subtree runs
    TreeRange expressions = {};   ///< the node's own one, or the arguments of a subtree
    TreeRange preconditions = {}; ///< expressions
    TreeRange effectors = {};
};

/// An operation that runs when its node finishes.
struct TreeEffector
{
    int expression;
    bool onlyOnSuccess;
};

/// One tree: its nodes, and what must be found without walking them.
struct Tree
{
    /// While the node runs, the event makes the target current.
    struct Transfer
    {
        int node;
        std::string event;
        int target;
    };

    std::string name;
    TreeRange nodes = {}; ///< the first is the root
    std::vector<TreeVariable> parameters = {};
    std::vector<Transfer> transfers = {};
    std::vector<int> subtreeNodes = {};
};

/// Behaviour trees as flat arrays, with every name resolved. Built once and only read: what changes is in the agents.
struct TreeLibrary
{
    /// Throws std::invalid_argument, which names the tree and the line, for any slip. The vocabulary must outlive the
    /// library.
    static TreeLibrary Parse(const TreeVocabulary& vocabulary, std::string_view fields,
                             std::span<const TreeText> trees);

    /// The index of a tree, or -1.
    int FindTree(std::string_view name) const;

    /// A field that all trees share, or null.
    const TreeVariable* FindField(std::string_view name) const;

    std::vector<Tree> trees;
    std::vector<TreeNode> nodes;
    std::vector<TreeExpression> expressions;
    std::vector<TreeEffector> effectors;
    std::vector<std::string> texts;
    std::vector<TreeVariable> fields;
    int numberCount = 0;                      ///< slots of numbers
    std::vector<const TreeType*> objectTypes; ///< by slot
};

} // namespace brigade
