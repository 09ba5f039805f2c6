#pragma once

#include "tutorial/chart/GEdge.h"
#include "tutorial/chart/GNode.h"
#include "tutorial/chart/InvokeEntity.h"

#include <memory>
#include <optional>
#include <span>
#include <vector>

namespace brigade
{

/// A step of a chart. This one, a rectangle or an ellipse, calls its action and is finished.
class GraphStepBase
{
public:
    /// The ids of the steps that follow.
    using Successors = std::span<const std::string>;

    /// The step for a node's shape; null, with an error line, for an unknown one.
    static std::unique_ptr<GraphStepBase> CreateFromGNode(const GNode& node);

    /// Throws a ChartError when the label cannot be read.
    explicit GraphStepBase(const GNode& node);
    virtual ~GraphStepBase() = default;

    std::string Id;
    int LogId = -1;                ///< reported when the step finishes; -1 for none
    std::vector<std::string> Next; ///< in the order of the edges
    std::string File;              ///< the name of its chart
    std::string Group;
    std::optional<InvokeEntity> Function;

    virtual void AddNext(const GEdge& edge) { Next.push_back(edge.Target); }

    /// Runs the step for one update. Nothing while it goes on.
    virtual std::optional<Successors> Update(FP dt) const;

    std::string NextToString() const;
    std::string ToString() const;

protected:
    bool Ask(FP dt) const { return Function && Function->Try(Id, dt); }
};

/// A hexagon: polls its condition, and is finished when that holds.
class GraphStepWait final : public GraphStepBase
{
public:
    using GraphStepBase::GraphStepBase;

    std::optional<Successors> Update(FP dt) const override;
};

/// A diamond: asks its condition once, and leaves by the edge labelled "Y" or by the other one.
class GraphStepBranch final : public GraphStepBase
{
public:
    explicit GraphStepBranch(const GNode& node) : GraphStepBase(node) { Next.resize(2); }

    void AddNext(const GEdge& edge) override { Next[edge.Text == "Y" ? 0 : 1] = edge.Target; }
    std::optional<Successors> Update(FP dt) const override { return Successors(Next).subspan(Ask(dt) ? 0 : 1, 1); }
};

} // namespace brigade
