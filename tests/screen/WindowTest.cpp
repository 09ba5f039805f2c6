#include <gtest/gtest.h>

#include <dlfcn.h>
#include <latch>
#include <pthread.h>
#include <thread>

namespace brigade
{
namespace
{

TEST(Window, MakesTheGraphicsDriverWaitForAMutexThatItDestroys)
{
    // What a library finds that is loaded late.
    const auto destroy = reinterpret_cast<int (*)(pthread_mutex_t*)>(dlsym(RTLD_DEFAULT, "pthread_mutex_destroy"));

    pthread_mutex_t mutex = PTHREAD_MUTEX_INITIALIZER;
    std::latch isHeld(1);
    const std::jthread holder(
        [&]
        {
            pthread_mutex_lock(&mutex);
            isHeld.count_down();
            std::this_thread::sleep_for(std::chrono::milliseconds(20));
            pthread_mutex_unlock(&mutex);
        });
    isHeld.wait();
    EXPECT_EQ(destroy(&mutex), 0);
}

} // namespace
} // namespace brigade
