/*
 * Carries a message over to the main thread, where XQSDKCallback receives it.
 */
#include "sdk/native/SdkInbox.h"

#include "platform/scene/MainThread.h"
#include "sdk/XQSDKCallback.h"

namespace brigade
{

void SdkInbox::Post(std::string_view method, std::string text)
{
    // The method name is copied because the viewed text may be gone when the task runs.
    MainThread::Post([method = std::string(method), text = std::move(text)] { XQSDKCallback::Receive(method, text); });
}

} // namespace brigade
