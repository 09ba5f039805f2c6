/*
 * Stands in for the Android side and the monitoring client of the SDK, and turns the calls that
 * reach them into lines of text for a test to compare. The fixture plugs itself into both ports,
 * hands out recording objects when the SDK asks for Android ones, and notes monitoring calls in a
 * list of its own. A test sets answers first, then calls Start, and reads the lines that its own
 * actions cause.
 */
#pragma once

#include "platform/device/AndroidHost.h"
#include "sdk/XQManager.h"
#include "sdk/ports/MonitoringService.h"
#include "support/CapturedLog.h"
#include "support/Plugged.h"
#include "support/Scene.h"
#include "support/TemporaryFolder.h"

#include <fmt/format.h>
#include <gmock/gmock.h>
#include <map>

namespace brigade
{

/// An Android object that notes each call as `method(argument, ...)`, texts in single quotes.
class RecordingObject : public AndroidObject
{
public:
    Value Invoke(std::string_view method, const std::vector<Value>& arguments) override
    {
        std::vector<std::string> texts;
        for (const Value& argument : arguments)
            texts.push_back(std::visit([](const auto& value) { return TextOf(value); }, argument));
        calls.push_back(fmt::format("{}({})", method, fmt::join(texts, ", ")));
        // The call is noted before the hook runs and the answer is read after it, so a hook can
        // still change what this very call returns. A method without an answer gets a default
        // Value.
        if (onCall)
            onCall(method);
        return answers[std::string(method)];
    }

    /// The calls since the last time, without those that only ask.
    std::vector<std::string> TakeRequests()
    {
        // Goes by the name alone: `getConfigAttrs()` is dropped for good, while `login('a')` would
        // stay.
        std::erase_if(calls, [](const std::string& call) { return call.starts_with("get"); });
        return std::exchange(calls, {});
    }

    std::vector<std::string> calls;
    std::map<std::string, Value> answers;
    std::function<void(std::string_view method)> onCall;

private:
    static std::string TextOf(std::monostate) { return "null"; }
    static std::string TextOf(bool flag) { return flag ? "true" : "false"; }
    static std::string TextOf(int number) { return std::to_string(number); }
    // The suffix tells a 64-bit argument from an int: 5 becomes `5L`, so a call with the wrong
    // width doesn't match.
    static std::string TextOf(int64_t number) { return std::to_string(number) + "L"; }
    static std::string TextOf(const std::string& text) { return "'" + text + "'"; }
    static std::string TextOf(const Bytes& bytes) { return fmt::format("bytes[{}]", bytes.size()); }
    static std::string TextOf(const Pointer&) { return "activity"; }
};

/// The SDK on an Android half and a monitoring client that record what they get.
class RecordingSdkTest : public SceneTest, protected Plugged<AndroidHost, MonitoringService>
{
protected:
    using Lines = std::vector<std::string>;

    RecordingSdkTest()
    {
        Configure(R"({"Talvek":{"gameId":7},"RUM":{"appId_debug":"9","token_debug":"t","url":"u"}})");
    }
    // Runs while the members and plugs still exist, so that calls made during the shutdown find
    // their receivers.
    ~RecordingSdkTest() override { XQManager::Shutdown(); }

    void Configure(const std::string& document) { bridge->answers["getConfigAttrs"] = document; }

    /// Starts the SDK, and forgets the calls of that.
    void Start()
    {
        XQManager::Init("1.2", "34");
        bridge->calls.clear();
        monitoring.clear();
    }

    // Looks at two levels only; a text logged at another one doesn't count.
    bool Logged(std::string_view text) const { return log.Has(LogLevel::Info, text) || log.Has(LogLevel::Error, text); }

    AndroidObject::Pointer NewObject(std::string_view className) override
    {
        // Every other class shares one object, so their calls end up mixed in the order they came.
        return className == "com.Talvek.sdk.game.GameBridge" ? bridge : tools;
    }

    std::string Version() override { return "r1"; }
    void Create(const Settings& settings) override
    {
        // The remaining settings leave no trace in the line.
        monitoring.push_back(fmt::format("create {} {}", settings.projectId, settings.token));
    }
    void Connect(const std::string& endpoint) override { monitoring.push_back("connect " + endpoint); }
    void Destroy() override { monitoring.push_back("destroy"); }
    void SetUserId(const std::string& userId) override { monitoring.push_back("user " + userId); }
    void CustomEvent(const std::string& name, const SdkMap& attributes) override
    {
        monitoring.push_back(name + " " + SdkValue(attributes).ToJson());
    }
    void RawEvent(const std::string& name, const SdkMap& attributes) override
    {
        // The prefix tells this from a CustomEvent of the same name and attributes.
        monitoring.push_back("raw " + name + " " + SdkValue(attributes).ToJson());
    }

    TemporaryFolder folder;
    CapturedLog log;
    std::shared_ptr<RecordingObject> bridge = std::make_shared<RecordingObject>();
    std::shared_ptr<RecordingObject> tools = std::make_shared<RecordingObject>();
    // One list for all kinds of monitoring calls, so that a test can check their order too.
    Lines monitoring;
};

} // namespace brigade
