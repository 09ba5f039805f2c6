/*
 * Renders blueprints with the game's own components, either once into a PNG or in a window that
 * rebuilds everything when a file changes. The command line becomes a ShowOptions, which Show()
 * carries through the program: it sets up the game parts, the screen and the assets, then lets
 * BuildScene() instantiate the blueprints. Unless one of them brings a main camera, BuildStudio()
 * arranges the models and adds floor, sun and camera. Time is driven by hand in frames of 1/30 s,
 * so a picture does not depend on the speed of the machine.
 */
#include "authoring/AuthoringComponent.h"
#include "config/DataManager.h"
#include "core/Clock.h"
#include "devtools/DeveloperPorts.h"
#include "framework/ComponentClasses.h"
#include "frontend/ComponentClasses.h"
#include "platform/FrameLoop.h"
#include "platform/assets/LooseAssets.h"
#include "platform/io/Files.h"
#include "platform/render/Camera.h"
#include "platform/render/Light.h"
#include "platform/render/Renderer.h"
#include "platform/scene/Blueprint.h"
#include "platform/scene/SceneManager.h"
#include "platform/ui/Canvas.h"
#include "screen/Screen.h"
#include "support/battle/SampleTables.h"
#include "tutorial/TutorialPorts.h"
#include "view/ViewComponents.h"

#include "keywords.pb.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <cstdio>
#include <exception>
#include <filesystem>
#include <stdexcept>
#include <string>
#include <thread>
#include <vector>

namespace brigade
{

namespace
{

constexpr const char* Usage = R"(usage: show [OPTION]... BLUEPRINT...
Shows a scene, a panel, or models side by side, each scaled to fill its cell. A blueprint is an asset path or a file.
  --out FILE.png   draws one picture; without it a window shows the files, anew whenever one is saved
  --assets FOLDER  assets on top of the sample game's
  --size WxH       1280x720
  --seconds N      lets so much time pass first
  --pitch DEGREES  from above, 35
  --yaw DEGREES    turns the models, 0: their -Z faces the camera
  --quality LEVEL  from 0, the full look, to 4
)";

struct ShowOptions
{
    Window::Options window;
    std::vector<std::string> folders{BRIGADE_SAMPLE_ASSETS};
    std::vector<std::string> blueprints;
    std::string out;
    float seconds = 0;
    float pitch = 35;
    float yaw = 0;
    // Negative means not given; Show() then leaves the quality level alone.
    int quality = -1;
};

/// What the game's models and panels ask for beside assets: its component classes and its texts.
struct GameParts
{
    // The members below are built before this body runs, so the ports and sample tables are in
    // place when the texts are loaded.
    GameParts()
    {
        RegisterFrameworkComponents();
        RegisterAuthoringComponents();
        RegisterFrontendComponents();
        RegisterViewComponents();
        DataManager::Instance()->InitPB_KeyWord(RES::LANGUAGE_TYPE_ENGLISH);
    }

    TutorialPorts tutorial;
    DeveloperPorts developerTools;
    SampleTables tables{BRIGADE_SAMPLE_FILES};
};

ShowOptions ReadOptions(const std::vector<std::string>& words)
{
    ShowOptions options;
    for (std::size_t i = 0; i < words.size(); ++i)
    {
        const std::string& word = words[i];
        if (!word.starts_with("--"))
        {
            options.blueprints.push_back(word);
            continue;
        }
        // Each option takes the next word, whatever it looks like, so "--yaw -30" works. An option
        // at the very end has no value and gives the usage text.
        const std::string value = ++i < words.size() ? words[i] : throw std::invalid_argument(Usage);
        // The last branch is skipped only by a --size with two numbers: "1280x720" fills both and
        // passes, while "1280" or an unknown option ends in the usage text. Words that are no
        // numbers make stof() and stoi() throw, which main() reports too.
        if (word == "--out")
            options.out = value;
        else if (word == "--assets")
            options.folders.push_back(value);
        else if (word == "--seconds")
            options.seconds = std::stof(value);
        else if (word == "--pitch")
            options.pitch = std::stof(value);
        else if (word == "--yaw")
            options.yaw = std::stof(value);
        else if (word == "--quality")
            options.quality = std::stoi(value);
        else if (word != "--size" ||
                 std::sscanf(value.c_str(), "%dx%d", &options.window.width, &options.window.height) != 2)
            throw std::invalid_argument(Usage);
    }
    if (options.blueprints.empty())
        throw std::invalid_argument(Usage);
    options.window.isOffscreen = !options.out.empty();
    return options;
}

/// Scales an object so that its meshes fill a unit cube that stands on its origin.
void FitIntoCell(SceneObject& object)
{
    // The box starts inside out, so the first vertex sets both corners. Without any vertex the
    // size stays negative, and the object is left as it is.
    Vector3 low{1e9f, 1e9f, 1e9f};
    Vector3 high = low * -1;
    for (Renderer* const renderer : object.GetComponentsInChildren<Renderer>())
    {
        const Mesh* const mesh = renderer->PrepareMesh();
        for (std::size_t i = 0; mesh && i < mesh->Vertices().size(); ++i)
        {
            // Measured in world space, so the turn already given to the cell counts. The object
            // must still be unscaled and at the origin, because the scale and position set below
            // replace its own.
            const Vector3 at = renderer->GetTransform().LocalToWorld().Point(mesh->Vertices()[i].position);
            low = {std::min(low.x, at.x), std::min(low.y, at.y), std::min(low.z, at.z)};
            high = {std::max(high.x, at.x), std::max(high.y, at.y), std::max(high.z, at.z)};
        }
    }
    const float size = std::max({high.x - low.x, high.y - low.y, high.z - low.z});
    if (size <= 0)
        return;
    object.GetTransform().SetLocalScale(Vector3{1, 1, 1} * (1 / size));
    // Scaling happens about the origin, so the middle of the base has to be scaled before it is
    // taken back. With x from 1 to 3, y from 0 to 4 and z from -1 to 1, the size is 4, the scale
    // 0.25 and the shift -0.5 in x, which leaves x from -0.25 to 0.25.
    object.GetTransform().SetLocalPosition(Vector3{(low.x + high.x) / 2, low.y, (low.z + high.z) / 2} * (-1 / size));
}

/// Lays the models out in rows on a floor, with a sun and a camera.
void BuildStudio(const std::vector<SceneObject*>& models, const ShowOptions& options)
{
    constexpr float Cell = 1.5f;
    const float aspect = static_cast<float>(options.window.width) / options.window.height;
    const int count = static_cast<int>(models.size());
    // Makes the grid about as wide as the picture: 5 models at 16:9 give ceil(2.98) = 3 columns
    // and then 2 rows. The clamp keeps one column when there are no models, so the division for
    // the rows is valid.
    const int columns = std::clamp<int>(std::ceil(std::sqrt(count * aspect)), 1, std::max(count, 1));
    const int rows = std::max((count + columns - 1) / columns, 1);
    const Quaternion look = FromEuler({options.pitch, 0, 0});
    // A camera looking down at an angle sees the depth of the floor shortened, so rows move apart
    // to look one cell high. At 35 degrees that is 1.5 / 0.574, about 2.6. The limit of 0.2 stops
    // the distance at 7.5 for flat views.
    const float rowStep = Cell / std::max(-(look * Vector3{0, 0, 1}).y, 0.2f);

    for (int i = 0; i < count; ++i)
    {
        FitIntoCell(*models[i]);
        Transform& placed = models[i]->GetTransform();
        const int column = i % columns, row = i / columns;
        // Adds to the shift that FitIntoCell() has set, since overwriting it would put the model
        // off centre. Three columns stand at -1.5, 0 and 1.5; the first row lies farthest from the
        // camera and so appears at the top.
        placed.SetLocalPosition(placed.LocalPosition() + Vector3{(column - (columns - 1) / 2.0f) * Cell, 0,
                                                                 ((rows - 1) / 2.0f - row) * rowStep});
    }

    Blueprint::Parse(
        R"({"shapes": [{"box": [400, 0.1, 400], "round": 0, "position": [0, -0.06, 0], "color": "#B9C9CF", "gloss": 0}],
                         "castShadows": false})")
        ->Instantiate();
    if (!Light::Sun())
    {
        Light& sun = SceneObject::Create("Sun").AddComponent<Light>();
        sun.GetTransform().SetRotation(LookRotation(Daylight::DefaultDirection));
        // The diagonal of the whole grid plus a margin, so the shadow area is wide enough from
        // whichever side the light comes.
        const float extent = std::hypot(columns * Cell, rows * rowStep) + 4;
        sun.shadowSize = {extent, extent, 2 * extent};
    }

    Camera& camera = SceneObject::Create("Camera").AddComponent<Camera>();
    camera.isMain = camera.isOrthographic = true;
    // Half the picture's height, taken from the tighter direction. Three columns and two rows at
    // 16:9 compare 2 with 1.69, which gives 1.5: exactly two cells from top to bottom.
    camera.orthographicSize = std::max<float>(rows, columns / aspect) * Cell / 2;
    camera.depth = -100;
    camera.GetTransform().SetRotation(look);
    // Steps back 80 along the line of sight. The projection is orthographic, so this distance does
    // not change the size of the models.
    camera.GetTransform().SetPosition(Vector3{0, 0.45f, 0} - look * Vector3{0, 0, 80});
}

void BuildScene(LooseAssets& assets, const ShowOptions& options)
{
    // Runs again after every change in window mode, so the old scene has to go first, and the
    // folders are added anew to bring in what was saved.
    SceneManager::Clear();
    for (const std::string& folder : options.folders)
        assets.AddFolder(folder);

    std::vector<SceneObject*> models;
    for (const std::string& path : options.blueprints)
    {
        // A file on disk is added under the very path it was given by, so the load below finds it
        // like any other asset.
        if (Files::Exists(path))
            assets.Add(path, Files::Read(path).value_or(""));
        // Null means nothing to show. For a single picture that is an error; in the window the
        // blueprint is left out, and a later save gives it another chance.
        const auto blueprint = AssetSource::Load<Blueprint>(path);
        if (blueprint && path.ends_with(".scene"))
            blueprint->InstantiateScene();
        else if (blueprint)
        {
            SceneObject& cell = SceneObject::Create("Cell");
            if (SceneObject& top = blueprint->Instantiate(&cell.GetTransform()); top.GetComponent<RectTransform>())
            {
                // A panel needs a canvas above it unless it brings its own. It is not added to the
                // models, so it is neither scaled nor placed in the grid.
                if (!top.GetComponent<Canvas>())
                    cell.AddComponent<Canvas>();
                continue;
            }
            cell.GetTransform().SetLocalEulerAngles({0, options.yaw, 0});
            models.push_back(&cell);
        }
        else if (!options.out.empty())
            throw std::runtime_error("Nothing was drawn.\n");
    }
    if (!Camera::Main())
        BuildStudio(models, options);
}

std::filesystem::file_time_type LastSaved(const ShowOptions& options)
{
    auto last = std::filesystem::file_time_type::min();
    // With an error code the query does not throw, and a path that is no file yields the earliest
    // time. Blueprints given as asset paths therefore never decide the result.
    std::error_code missing;
    for (const std::string& folder : options.folders)
        for (const auto& file : std::filesystem::recursive_directory_iterator(folder))
            last = std::max(last, file.last_write_time(missing));
    for (const std::string& path : options.blueprints)
        last = std::max(last, std::filesystem::last_write_time(path, missing));
    return last;
}

int Show(const ShowOptions& options)
{
    // Comes before the screen and the scene, so the component classes are registered before the
    // first blueprint is instantiated.
    const GameParts game;
    const auto screen = Screen::Open(options.window);
    if (!screen)
        return Screen::NoGraphicsExitCode;
    if (options.quality >= 0)
        screen->FixQualityLevel(options.quality);

    constexpr int FrameRate = 30;
    LooseAssets assets;
    BuildScene(assets, options);
    Clock::DriveByHand();
    // Runs at least one frame, even for 0 seconds, so there is something to capture; 2 seconds
    // make 61 frames.
    for (int frame = 0; frame <= options.seconds * FrameRate; ++frame)
        FrameLoop::Run(1.0 / FrameRate);
    if (!options.out.empty())
        return Files::Write(std::filesystem::absolute(options.out), screen->Capture().EncodeToPng()) ? 0 : 1;

    auto shown = LastSaved(options);
    for (int frame = 0; screen->PollEvents(); ++frame)
    {
        // Fixed before the frame's work, so that the work counts towards the 33 ms and does not
        // lengthen them.
        const auto next = std::chrono::steady_clock::now() + std::chrono::microseconds(1'000'000 / FrameRate);
        // Looks only once in 30 frames, as it walks through every asset folder.
        if (frame % FrameRate == 0 && LastSaved(options) != shown)
        {
            // Read before the rebuild, so a file saved while the scene is being built differs from
            // it at the next look and brings another rebuild.
            shown = LastSaved(options);
            BuildScene(assets, options);
        }
        FrameLoop::Run(1.0 / FrameRate);
        screen->Draw();
        std::this_thread::sleep_until(next);
    }
    return 0;
}

} // namespace

} // namespace brigade

int main(int count, char** words)
{
    try
    {
        return brigade::Show(brigade::ReadOptions({words + 1, words + count}));
    }
    catch (const std::exception& error)
    {
        std::fputs(error.what(), stderr);
        return 2;
    }
}
