#pragma once

#include "support/app/RunningApp.h"
#include "support/battle/SampleTables.h"

#include <gtest/gtest.h>

#include <optional>

namespace brigade
{

/// A test of the whole application, which every unexpected error line fails.
class AppTest : public testing::Test
{
protected:
    /// Closes the application that runs, if one does, and starts another.
    RunningApp& Start(AppOptions options = {})
    {
        options.onError = [](const std::string& line) { ADD_FAILURE() << line; };
        Close();
        return app.emplace(std::move(options));
    }

    /// Starts in the lobby. All then goes by the numbers that tests count on; before its login, the client reads its
    /// own again.
    SampleTables& StartWithTestTables(AppOptions options = {})
    {
        Start(std::move(options)).EnterLobby();
        tables.emplace(BRIGADE_SAMPLE_FILES).UseTestTables();
        return *tables;
    }

    void Close()
    {
        tables.reset();
        app.reset();
    }

    std::optional<RunningApp> app;
    std::optional<SampleTables> tables;
};

} // namespace brigade
