#pragma once

#include "fixedpoint/EngineVectors.h"
#include "platform/input/Key.h"
#include "platform/ui/UiRect.h"

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

namespace brigade
{

class RectTransform;
class SceneObject;

struct AppOptions
{
    using Keys = std::map<std::string, std::string>;

    /// Added to the sample's configurations, or in place of their keys. With a "cdn_path" of its own, a test serves the
    /// server's itself: see RunningApp::ServerConfigText.
    Keys localConfig{};
    Keys serverConfig{};

    std::string dataFolder{};    ///< the device's writable folder; without one, a new one that is deleted at the end
    std::string packageFolder{}; ///< without one, the sample's
    int width = 1280; ///< beyond twice the height there is a notch, which this process then keeps for all later tests
    int height = 720;
    bool isRealTime = false; ///< frames take the time that they stand for; otherwise they run as fast as they can
    bool printsLog = false;
    bool offersTutorial = false;   ///< as for a real player; otherwise the server's configuration skips it
    bool offersEveryStage = false; ///< the lobby also has those of Stages::All that the sample's list leaves out

    /// Told of every error line that was not expected, between frames. Without it, they are thrown.
    std::function<void(const std::string&)> onError{};
};

/// The real application with the sample game, in this process, without a display and on a clock that is driven by hand,
/// with a player's hands and eyes. One runs at a time. What cannot be done throws std::runtime_error.
class RunningApp
{
public:
    static constexpr double FrameSeconds = 1.0 / 30;

    /// Loads the first scene; no frame has run yet.
    explicit RunningApp(AppOptions options = {});

    /// Closes the application. An error at that goes to `onError`, or else to the standard error.
    ~RunningApp();

    // Time, in seconds.

    void Frame(double seconds = FrameSeconds);
    void Run(double seconds);

    /// Runs frames until the condition holds; false when it does not within the time. Before the login, where the
    /// client waits for files and servers, frames are so short that they do not outrun the real time.
    bool RunUntil(const std::function<bool()>& isDone, double seconds = 30);

    /// Runs until the state of that name, such as "GameMain", has begun and its loading has ended.
    void WaitForState(const std::string& name, double seconds = 30);

    /// The name of the current state; empty during the start-up.
    static std::string State();

    // Short cuts past the sample's panels, from wherever the application is.

    /// Logs in as a guest, unless that is done.
    void EnterLobby();

    /// Starts a local battle against computer chefs, and runs until it is shown.
    void EnterBattle(int stage);

    // Hands. A control is named by its object, perhaps after some of its ancestors: "Play", "Settings/Close".

    /// The newest active object of that name; null when there is none.
    static SceneObject* Find(const std::string& name);

    /// Whether a control is there and nothing covers its middle.
    static bool CanClick(const std::string& name);

    /// Turns the wheel over the list that hides a control, if one does. It takes effect in the next frame.
    static void ScrollTo(const std::string& name);

    /// Waits up to five seconds until it can be clicked, and clicks there. It scrolls to what a list hides.
    void Click(const std::string& name);

    /// In pixels from the lower left corner.
    void Click(Vector2 position);
    void Drag(Vector2 from, Vector2 to);
    static Vector2 MiddleOf(const std::string& name);
    static UiRect AreaOf(const RectTransform& rect);

    /// Each runs one frame, and Press two.
    void Press(Key key);
    void Hold(Key key);
    void Release(Key key);

    /// Runs a chunk in the game's Lua state, and gives its results as text, with tabs between.
    static std::string Lua(const std::string& chunk);

    // Eyes.

    /// The text of the first label on or below a control.
    static std::string TextOf(const std::string& name);

    /// The game's own text of a key in the current language, with the values in place of {0}, {1} and so on.
    static std::string Text(const std::string& key, const std::vector<std::string>& values = {});

    /// The active UI elements with their texts, one a line.
    static std::string DescribeUi();

    /// Writes what the screen shows.
    void Draw(const std::string& pngFile);

    /// From now on, error lines that hold the text are no failure.
    void ExpectError(std::string text);

    /// How many lines of the log hold the text.
    int CountInLog(const std::string& text) const;

    const std::string& DataFolder() const;

    /// The sample's server configuration with other keys. Unless they say otherwise, it skips the tutorial's offer.
    static std::string ServerConfigText(const AppOptions::Keys& keys);

private:
    void ReportErrors();

    struct Session;
    std::unique_ptr<Session> mSession;
};

} // namespace brigade
