#pragma once

#include "platform/assets/LooseAssets.h"
#include "platform/scene/Blueprint.h"
#include "screen/Gl.h"
#include "screen/Screen.h"
#include "support/GraphicsDriver.h"
#include "support/Scene.h"

#include <SDL_events.h>
#include <gmock/gmock.h>

#include <cmath>
#include <memory>
#include <ostream>
#include <string_view>

namespace brigade
{

inline void PrintTo(const Color& color, std::ostream* out)
{
    *out << '(' << color.r << ", " << color.g << ", " << color.b << ", " << color.a << ')';
}

/// Matches a colour whose channels are all within the tolerance.
inline auto IsColor(Color expected, float tolerance = 0.02f)
{
    using testing::Field, testing::FloatNear;
    return testing::AllOf(Field("r", &Color::r, FloatNear(expected.r, tolerance)),
                          Field("g", &Color::g, FloatNear(expected.g, tolerance)),
                          Field("b", &Color::b, FloatNear(expected.b, tolerance)),
                          Field("a", &Color::a, FloatNear(expected.a, tolerance)));
}

/// An empty scene on an offscreen window at full quality, with assets that the test adds.
class ScreenTest : public SceneTest
{
protected:
    explicit ScreenTest(int width = 320, int height = 180) : mOptions{"Test", width, height, true} {}

    void SetUp() override
    {
        ASSERT_TRUE(KeepGraphicsDriverLoaded());
        screen = Screen::Open(mOptions);
        ASSERT_TRUE(screen);
        screen->FixQualityLevel(0);
        // Newer versions of SDL tell that the focus has come from the test before: nobody fetched it by a click.
        SDL_FlushEvent(SDL_WINDOWEVENT);
    }

    void TearDown() override { EXPECT_EQ(glGetError(), GLenum{GL_NO_ERROR}); }

    static SceneObject& Make(std::string_view blueprint) { return Blueprint::Parse(blueprint)->Instantiate(); }

    LooseAssets assets;
    std::unique_ptr<Screen> screen;

private:
    Window::Options mOptions;
};

} // namespace brigade
