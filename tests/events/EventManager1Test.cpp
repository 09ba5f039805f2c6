/*
 * Checks the manager that finds listeners by name. A trigger calls the listeners registered when
 * it began, even those removed meanwhile, and the first listener of a name settles the arguments
 * for later ones.
 */
#include "events/EventManager1.h"
#include "events/BaseEventType.h"

#include <functional>
#include <gmock/gmock.h>
#include <stdexcept>

namespace brigade
{
namespace
{

struct Reader
{
    void OnNews()
    {
        ++heard;
        if (answer)
            answer();
    }
    void OnProgress(uint64_t player, int percent) { sum += static_cast<int>(player) + percent; }

    int heard = 0;
    int sum = 0;
    std::function<void()> answer;
};

TEST(EventManager1, CallsTheListenersThatANameHasAtThatMoment)
{
    EventManager1 news;
    Reader first, second;
    first.answer = [&] { news.RemoveEvent("news", Listen<&Reader::OnNews>(&second)); };
    news.AddEvent("news", Listen<&Reader::OnNews>(&first));
    news.AddEvent("news", Listen<&Reader::OnNews>(&second));
    news.AddEvent("news", Listen<&Reader::OnNews>(&second));
    news.TriggerEvent("news");
    news.TriggerEvent("other");
    news.TriggerEvent("");
    EXPECT_EQ(first.heard, 1);
    // Both registrations of the second reader are called although the first reader removes one.
    // The next trigger starts with one left, which is called before its removal counts, giving 3.
    EXPECT_EQ(second.heard, 2) << "also the registration that was just removed";
    news.TriggerEvent("news");
    EXPECT_EQ(second.heard, 3);
}

TEST(EventManager1, AllListenersOfANameTakeTheSameArguments)
{
    EventManager1 news;
    Reader reader;
    news.AddEvent(BaseEventType::NotifyLoadingProgress, Listen<&Reader::OnProgress>(&reader));
    EXPECT_THROW(news.AddEvent(BaseEventType::NotifyLoadingProgress, Listen<&Reader::OnNews>(&reader)),
                 std::invalid_argument);
    news.TriggerEvent(BaseEventType::NotifyLoadingProgress, uint64_t{10000}, 50);
    // Without the expected arguments the listener is not called, so the sum stays at 10000 + 50.
    news.TriggerEvent(BaseEventType::NotifyLoadingProgress);
    EXPECT_EQ(reader.sum, 10050);

    news.RemoveEvent(BaseEventType::NotifyLoadingProgress, Listen<&Reader::OnProgress>(&reader));
    // With its last listener gone the name is free for other arguments; an exception here would
    // fail the test.
    news.AddEvent(BaseEventType::NotifyLoadingProgress, Listen<&Reader::OnNews>(&reader));
}

} // namespace
} // namespace brigade
