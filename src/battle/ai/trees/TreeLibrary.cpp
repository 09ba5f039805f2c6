/*
 * Turns the text form of the trees into flat tables of nodes, expressions, effectors and variables
 * that refer to each other by index. A first pass records the name, parameters and locals of each
 * tree, and a second one reads the nodes, so a tree can run one that stands later. Nodes are
 * stored parent first, each with the index just past its last descendant, while operands are
 * stored before the expression that uses them. Names are resolved to slots, indices and pointers
 * on the way, and types must match exactly. The checks rely on Fail not returning.
 */
#include "battle/ai/trees/TreeLibrary.h"

#include "battle/ai/trees/TreeLine.h"
#include "battle/ai/trees/TreeVocabulary.h"

#include <algorithm>
#include <charconv>
#include <fmt/core.h>
#include <optional>

namespace brigade
{

namespace
{

// The answer points into the vector, so it holds only until another variable is added.
const TreeVariable* FindVariable(const std::vector<TreeVariable>& variables, std::string_view name)
{
    const auto found =
        std::find_if(variables.begin(), variables.end(), [&](const auto& it) { return it.name == name; });
    return found == variables.end() ? nullptr : &*found;
}

/// Fills a library from texts, and checks every name and type on the way.
class TreeParser
{
public:
    TreeParser(const TreeVocabulary& vocabulary, TreeLibrary& library) : mVocabulary(vocabulary), mLibrary(library) {}

    void Parse(std::string_view fields, std::span<const TreeText> texts)
    {
        for (TreeLine& line : TreeLine::Split("fields", fields))
        {
            line.Expect("field");
            Declare(line, mLibrary.fields);
            line.ExpectEnd();
        }

        // All names and parameters come first: trees call each other.
        std::vector<Source> sources;
        for (const TreeText& text : texts)
            sources.push_back(ParseHead(text));

        // ParseHead has added one tree for each text, so both lists share their indices. No tree
        // is added from here on, which keeps mTree valid.
        for (size_t i = 0; i < sources.size(); ++i)
        {
            mTree = &mLibrary.trees[i];
            mLocals = &sources[i].locals;
            mTree->nodes.begin = NodeCount();
            ParseNode(sources[i].root);
            mTree->nodes.end = NodeCount();
        }
    }

private:
    using Kind = TreeNode::Kind;

    // What the first pass leaves for the second: the unread root line, and the parameters and
    // locals that its expressions may name.
    struct Source
    {
        TreeLine root;
        std::vector<TreeVariable> locals;
    };

    // An expression with the type it yields. The type serves the checks of the parser alone and is
    // not stored in the library.
    struct Typed
    {
        TreeExpression expression;
        const TreeType* type;
    };

    // Declarations

    Source ParseHead(const TreeText& text)
    {
        Tree& tree = mLibrary.trees.emplace_back(Tree{std::string(text.name)});
        std::vector<TreeLine> lines = TreeLine::Split(text.name, text.text);
        if (lines.empty())
            throw std::invalid_argument(tree.name + ": no root");

        // The root is the last line at the outer level; those before it must be declarations of
        // locals.
        TreeLine root = std::move(lines.back());
        lines.pop_back();
        if (root.Accept("handler"))
        {
            root.Take(); // the event's name is for the reader
            ParseList(root, [&] { Declare(root, tree.parameters); });
            root.ExpectEnd();
            if (root.children.size() != 1)
                root.Fail("wrong number of children");
            // The child lives inside the line that is being overwritten, so it is first moved out
            // into a temporary.
            root = TreeLine(std::move(root.children.front()));
        }

        // The locals start with the parameters, so that expressions find both in one list and a
        // local cannot take the name of a parameter.
        std::vector<TreeVariable> locals = tree.parameters;
        for (TreeLine& line : lines)
        {
            line.Expect("local");
            Declare(line, locals);
            line.ExpectEnd();
        }
        return {std::move(root), std::move(locals)};
    }

    // Reads a type and a name, and gives the variable a slot of its own in the whole library. Two
    // trees may use the same name, but no local may hide a field.
    void Declare(TreeLine& line, std::vector<TreeVariable>& variables)
    {
        std::string typeName(line.Take());
        if (line.Accept("<"))
        {
            typeName = fmt::format("{}<{}>", typeName, line.Take());
            line.Expect(">");
        }
        const TreeType* const type = mVocabulary.FindType(typeName);
        if (!type)
            line.Fail(fmt::format("unknown type '{}'", typeName));

        const std::string_view name = line.Take();
        if (FindVariable(variables, name) || mLibrary.FindField(name))
            line.Fail(fmt::format("'{}' is declared twice", name));

        // Numbers and objects are counted apart. An int, an object and another int, declared in
        // this order in an empty library, get number slot 0, object slot 0 and number slot 1.
        const int slot = type->IsObject() ? static_cast<int>(mLibrary.objectTypes.size()) : mLibrary.numberCount++;
        if (type->IsObject())
            mLibrary.objectTypes.push_back(type);
        variables.push_back({std::string(name), type, slot});
    }

    /// Reads "(item, item ...)".
    template <class Function>
    static void ParseList(TreeLine& line, const Function& parseItem)
    {
        line.Expect("(");
        if (line.Accept(")"))
            return;
        do
            parseItem();
        while (line.Accept(","));
        line.Expect(")");
    }

    // Nodes

    void ParseNode(TreeLine& line)
    {
        TreeNode node = ParseOwnLine(line);
        line.ExpectEnd();
        // Neither the own line nor the attachments add nodes, so this is the index that the node
        // gets when it is stored below.
        const int index = NodeCount();
        const std::span<TreeLine> children = ParseAttachments(line.children, index, node);
        if (!TakesChildren(node.kind, children.size()))
            line.Fail("wrong number of children");

        mLibrary.nodes.push_back(node);
        if (node.kind == Kind::Subtree)
            mTree->subtreeNodes.push_back(index);
        if (node.kind == Kind::If)
            ParseBranches(line, node.expressions, children);
        else
        {
            for (TreeLine& child : children)
            {
                // The agent reads the condition of a priority's child straight from its
                // expressions, so each such child has to be a case.
                if ((child.Peek() == "case") != (node.kind == Kind::Priority))
                    child.Fail("cases, and only cases, stand under a priority");
                ParseNode(child);
            }
        }
        // Known only now that all descendants are stored. The node is looked up again by index,
        // because the vector may have moved while it grew.
        mLibrary.nodes[index].end = NodeCount();
    }

    TreeNode ParseOwnLine(TreeLine& line)
    {
        // One way to write a node: one or two words, then an optional expression of the given
        // type, then an optional closing word, as in "wait 5 frames".
        struct Form
        {
            std::string_view first, second;
            Kind kind;
            const TreeType* expression = nullptr;
            std::string_view last = {};
        };
        const Form forms[] = {{"sequence", "", Kind::Sequence},
                              {"all", "of", Kind::Sequence},
                              {"selector", "", Kind::Selector},
                              {"any", "of", Kind::Selector},
                              {"parallel", "", Kind::Parallel},
                              {"priority", "", Kind::Priority},
                              {"case", "", Kind::Case, Type<bool>()},
                              {"always", "success", Kind::AlwaysSuccess},
                              {"always", "failure", Kind::AlwaysFailure},
                              {"always", "running", Kind::AlwaysRunning},
                              {"invert", "", Kind::Invert},
                              {"repeat", "", Kind::Repeat, Type<int>(), "times"},
                              {"try", "", Kind::Try, Type<int>(), "times"},
                              {"wait", "", Kind::Wait, Type<int>(), "frames"},
                              {"succeed", "", Kind::Succeed},
                              {"check", "", Kind::Check, Type<bool>()},
                              {"do", "", Kind::Do, Type<TreeStatus>()}};

        const std::string_view word = line.Take();
        if (word == "set")
            return ParseAssignment(line);
        if (word == "run")
            return ParseSubtree(line);
        // Has to come before the table, whose "repeat" and "try" would read the "for" as the start
        // of a count.
        if ((word == "repeat" || word == "try") && line.Accept("for"))
            return ParseLoopOverList(line, word == "try" ? Kind::TryFor : Kind::RepeatFor);
        // An "if" with nothing behind it takes its first child as the condition; the empty range
        // tells ParseBranches so.
        if (word == "if")
            return {.kind = Kind::If, .expressions = line.Peek().empty() ? TreeRange() : ParseOne(line, Type<bool>())};

        for (const Form& form : forms)
        {
            // The second word decides between forms that share the first: "always failure" passes
            // over the entry for "always success".
            if (word != form.first || !(form.second.empty() || line.Accept(form.second)))
                continue;
            const TreeRange expression = form.expression ? ParseOne(line, form.expression) : TreeRange();
            if (!form.last.empty())
                line.Expect(form.last);
            return {.kind = form.kind, .expressions = expression};
        }
        line.Fail(fmt::format("unknown node '{}'", word));
    }

    static bool TakesChildren(Kind kind, size_t count)
    {
        switch (kind)
        {
        case Kind::Sequence:
        case Kind::Selector:
        case Kind::If:
        case Kind::Parallel:
        case Kind::Priority:
            return count > 0;
        case Kind::Case:
        case Kind::AlwaysSuccess:
        case Kind::AlwaysFailure:
        case Kind::AlwaysRunning:
        case Kind::Invert:
        case Kind::Repeat:
        case Kind::Try:
        case Kind::RepeatFor:
        case Kind::TryFor:
            return count == 1;
        default:
            return count == 0;
        }
    }

    TreeNode ParseAssignment(TreeLine& line)
    {
        // The slot goes into the node, and the value must have exactly the type of the variable.
        const TreeVariable& variable = Variable(line, line.Take());
        if (variable.type->IsObject())
            line.Fail("only numbers can be set");
        line.Expect("=");
        return {.kind = Kind::Set, .target = variable.slot, .expressions = ParseOne(line, variable.type)};
    }

    TreeNode ParseLoopOverList(TreeLine& line, Kind kind)
    {
        const TreeVariable& element = Variable(line, line.Take());
        if (element.type != Type<int>())
            line.Fail("only an int can go through a list");
        line.Expect("in");
        return {.kind = kind, .target = element.slot, .expressions = ParseOne(line, Type<std::vector<int>>())};
    }

    TreeNode ParseSubtree(TreeLine& line)
    {
        TreeNode node{.kind = Kind::Subtree, .target = ParseTreeName(line)};
        // Without a list of arguments the parameters of the subtree keep their values. With one,
        // all of them must be given, and "()" fits only a tree that has none.
        if (line.Peek().empty())
            return node;

        std::vector<const TreeType*> types;
        for (const TreeVariable& parameter : mLibrary.trees[node.target].parameters)
        {
            if (parameter.type->IsObject())
                line.Fail("only numbers can be passed to a subtree");
            types.push_back(parameter.type);
        }
        node.expressions = ParseArguments(line, types, {});
        return node;
    }

    int ParseTreeName(TreeLine& line) const
    {
        const std::string_view name = line.Take();
        const int tree = mLibrary.FindTree(name);
        if (tree < 0)
            line.Fail(fmt::format("unknown tree '{}'", name));
        return tree;
    }

    /// Gives an if its three children, whatever the text leaves out.
    void ParseBranches(const TreeLine& line, TreeRange condition, std::span<TreeLine> lines)
    {
        auto next = lines.begin();
        if (condition.begin == condition.end)
            ParseNode(*next++);
        else
            mLibrary.nodes.push_back({.kind = Kind::Check, .end = NodeCount() + 1, .expressions = condition});

        if (next == lines.end() || !next->Accept("then"))
            line.Fail("expected 'then' below");
        ParseNode(*next++);

        if (next != lines.end() && next->Accept("else"))
            ParseNode(*next++);
        else
            mLibrary.nodes.push_back({.kind = Kind::Succeed, .end = NodeCount() + 1});
        if (next != lines.end())
            next->Fail("expected 'else' or the end of the if");
    }

    /// Answers the lines that follow them: the children.
    std::span<TreeLine> ParseAttachments(std::span<TreeLine> lines, int index, TreeNode& node)
    {
        // Collected first and stored together, since parsing a comparison stores its operands at
        // once. Two comparisons may put their operands at 10 to 13; they themselves then lie side
        // by side at 14 and 15, as the node's range needs.
        std::vector<TreeExpression> preconditions;
        node.effectors.begin = static_cast<int>(mLibrary.effectors.size());
        for (; !lines.empty(); lines = lines.subspan(1))
        {
            TreeLine& line = lines.front();
            if (line.Accept("requires"))
                preconditions.push_back(ParseExpression(line, Type<bool>()));
            else if (line.Accept("on"))
                ParseReaction(line, index);
            else
                break;
            line.ExpectEnd();
            if (!line.children.empty())
                line.Fail("wrong number of children");
        }
        node.effectors.end = static_cast<int>(mLibrary.effectors.size());
        node.preconditions = Store(preconditions);
        return lines;
    }

    // Reads what follows "on": "success" or "exit" with an expression to evaluate when the node
    // finishes, or an event with the tree it leads to. The two words are therefore not available
    // as names of events.
    void ParseReaction(TreeLine& line, int index)
    {
        const std::string_view occasion = line.Take();
        if (occasion == "success" || occasion == "exit")
        {
            mLibrary.effectors.push_back({ParseOne(line, Type<TreeStatus>()).begin, occasion == "success"});
            return;
        }
        line.Expect("->");
        mTree->transfers.push_back({index, std::string(occasion), ParseTreeName(line)});
    }

    // Expressions

    TreeRange ParseOne(TreeLine& line, const TreeType* wanted) { return Store({ParseExpression(line, wanted)}); }

    // Reads one operand, or two with one comparison between them; comparisons cannot be chained.
    // Objects cannot be compared, so a sign behind one is left unread for the caller to stumble
    // on.
    TreeExpression ParseExpression(TreeLine& line, const TreeType* wanted)
    {
        using enum TreeExpression::Kind;
        static constexpr std::pair<std::string_view, TreeExpression::Kind> comparisons[] = {
            {"==", Equal}, {"!=", NotEqual}, {"<", Less}, {"<=", LessOrEqual}, {">", Greater}, {">=", GreaterOrEqual}};

        const Typed left = ParseOperand(line, wanted);
        for (const auto& [sign, kind] : comparisons)
        {
            if (left.type->IsObject() || !line.Accept(sign))
                continue;
            // The type of the left side tells which constants the right side may name. A constant
            // on the left would be looked up in the type wanted of the whole expression instead.
            const TreeExpression right = Require(line, ParseOperand(line, left.type), left.type);
            return Require(line, {{.kind = kind, .operands = Store({left.expression, right})}, Type<bool>()}, wanted);
        }
        return Require(line, left, wanted);
    }

    /// The wanted type only tells which enumeration a bare name belongs to.
    Typed ParseOperand(TreeLine& line, const TreeType* wanted)
    {
        const std::string_view token = line.Take();
        if (token == "!")
        {
            // Takes a single operand, so "!" binds more tightly than a comparison: "! a == b"
            // compares the opposite of a with b.
            const TreeExpression operand = Require(line, ParseOperand(line, Type<bool>()), Type<bool>());
            return {{.kind = TreeExpression::Kind::Not, .operands = Store({operand})}, Type<bool>()};
        }
        // The bracket alone marks a call, so an operation without arguments still needs its "()".
        if (line.Peek() == "(")
            return ParseCall(line, token);
        // Constants are tried before variables, so where an enumeration is wanted, its constants
        // hide variables of the same name.
        if (const std::optional<Typed> constant = Literal(token, wanted))
            return *constant;

        const TreeVariable& variable = Variable(line, token);
        // Only a list of ints can be indexed. Without the bracket its name stands for the whole
        // list.
        if (variable.type != Type<std::vector<int>>() || !line.Accept("["))
            return {Read(variable), variable.type};
        const TreeRange position = ParseOne(line, Type<int>());
        line.Expect("]");
        return {{TreeExpression::Kind::Element, variable.slot, position}, Type<int>()};
    }

    std::optional<Typed> Literal(std::string_view token, const TreeType* wanted)
    {
        int number = 0;
        const char* const end = token.data() + token.size();
        // The whole token must be a number that fits an int. Otherwise it is tried as a text or a
        // constant, and in the end as a variable.
        if (const auto read = std::from_chars(token.data(), end, number); read.ptr == end && read.ec == std::errc())
            return Typed{{.value = number}, Type<int>()};

        if (token.size() > 1 && token.front() == '"' && token.back() == '"')
        {
            // The expression carries the index of the text in the library: the third one stored
            // gets the value 2.
            mLibrary.texts.emplace_back(token.substr(1, token.size() - 2));
            return Typed{{.value = static_cast<int>(mLibrary.texts.size()) - 1}, Type<std::string_view>()};
        }
        for (const TreeType::Constant& constant : wanted->constants)
        {
            if (constant.name == token)
                return Typed{{.value = constant.value}, wanted};
        }
        return std::nullopt;
    }

    Typed ParseCall(TreeLine& line, std::string_view name)
    {
        const TreeOperation* const operation = mVocabulary.FindOperation(name);
        if (!operation)
            line.Fail(fmt::format("unknown operation '{}'", name));

        // An operation for the owner gets the variable "owner" as its first argument without the
        // text naming it. It counts among the parameters, so an operation with two of them is
        // written with one argument.
        std::vector<TreeExpression> implied;
        if (operation->forOwner)
            implied.push_back(Read(Variable(line, "owner")));
        const TreeRange arguments = ParseArguments(line, operation->parameters, std::move(implied));
        return {{TreeExpression::Kind::Call, 0, arguments, operation}, operation->result};
    }

    TreeRange ParseArguments(TreeLine& line, const std::vector<const TreeType*>& types,
                             std::vector<TreeExpression> arguments)
    {
        ParseList(line,
                  [&]
                  {
                      // Checked before the item is read, because the next parameter's type is
                      // looked up by the number of arguments so far.
                      if (arguments.size() == types.size())
                          line.Fail("too many arguments");
                      arguments.push_back(ParseExpression(line, types[arguments.size()]));
                  });
        if (arguments.size() < types.size())
            line.Fail("too few arguments");
        // Stored only after the last argument is read: nested calls and comparisons store their
        // own operands meanwhile, and these must not fall between the arguments.
        return Store(arguments);
    }

    const TreeVariable& Variable(const TreeLine& line, std::string_view name) const
    {
        const TreeVariable* const local = FindVariable(*mLocals, name);
        const TreeVariable* const variable = local ? local : mLibrary.FindField(name);
        if (!variable)
            line.Fail(fmt::format("unknown name '{}'", name));
        return *variable;
    }

    static TreeExpression Read(const TreeVariable& variable)
    {
        // An object travels as its slot.
        using Expression = TreeExpression::Kind;
        // The agent thus gets the slot itself for an object, to look the object up with, but the
        // current value for a number.
        return {variable.type->IsObject() ? Expression::Constant : Expression::Variable, variable.slot};
    }

    static TreeExpression Require(const TreeLine& line, const Typed& found, const TreeType* wanted)
    {
        // Types are compared by address and nothing is converted, so an int does not pass for a
        // bool. This needs the vocabulary to hand out a single instance of each type.
        if (found.type != wanted)
            line.Fail(fmt::format("expected {}, found {}", wanted->name, found.type->name));
        return found.expression;
    }

    // Appends the expressions side by side and answers their range, which is empty, with begin
    // equal to end, when there are none.
    TreeRange Store(const std::vector<TreeExpression>& expressions)
    {
        const int begin = static_cast<int>(mLibrary.expressions.size());
        mLibrary.expressions.insert(mLibrary.expressions.end(), expressions.begin(), expressions.end());
        return {begin, static_cast<int>(mLibrary.expressions.size())};
    }

    template <class T>
    const TreeType* Type() const
    {
        return &mVocabulary.TypeOf(typeid(T));
    }

    int NodeCount() const { return static_cast<int>(mLibrary.nodes.size()); }

    const TreeVocabulary& mVocabulary;
    TreeLibrary& mLibrary;
    Tree* mTree = nullptr;
    const std::vector<TreeVariable>* mLocals = nullptr;
};

} // namespace

// The library keeps pointers to the types and operations of the vocabulary, which must therefore
// outlive it.
TreeLibrary TreeLibrary::Parse(const TreeVocabulary& vocabulary, std::string_view fields,
                               std::span<const TreeText> trees)
{
    TreeLibrary library;
    TreeParser(vocabulary, library).Parse(fields, trees);
    return library;
}

// The answer is the position of the tree's text in the list given to Parse, or -1. Of two trees
// with the same name, the first is found.
int TreeLibrary::FindTree(std::string_view name) const
{
    const auto found = std::find_if(trees.begin(), trees.end(), [&](const Tree& tree) { return tree.name == name; });
    return found == trees.end() ? -1 : static_cast<int>(found - trees.begin());
}

const TreeVariable* TreeLibrary::FindField(std::string_view name) const
{
    return FindVariable(fields, name);
}

} // namespace brigade
