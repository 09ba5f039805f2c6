/*
 * Small actions and conditions that log, echo a boolean and keep a running count for a chart to
 * branch on. The count is static, so all charts share it and it outlasts a run until StartCount
 * sets it anew.
 */
#pragma once

#include "core/Debugger.h"
#include "tutorial/chart/ChartArguments.h"

namespace brigade
{

/// Functions for trying charts out without a battle.
struct DemoFunctions
{
    static constexpr std::string_view Name = "DemoFunction";
    static inline int count = 0;

    static void Start() { Debugger::Log("Start"); }
    static bool IsTrue(const ChartArguments& args) { return args.Bool(0); }
    static void Print(const ChartArguments& args) { Debugger::Log(args.Text(0)); }
    static void StartCount(const ChartArguments& args) { count = args.Int(0); }
    static void AddCount(const ChartArguments& args) { count += args.Int(0); }
    static void PrintCount() { Debugger::Log(count); }
    // Strictly greater: a count of 3 is not big against 3.
    static bool IsCountBig(const ChartArguments& args) { return count > args.Int(0); }
};

} // namespace brigade
