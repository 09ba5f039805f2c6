#pragma once

#include "support/app/RunningApp.h"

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
        return app.emplace(std::move(options));
    }

    std::optional<RunningApp> app;
};

} // namespace brigade
