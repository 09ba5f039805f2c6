#include "platform/animation/Tweens.h"

#include "core/Clock.h"

namespace brigade
{

std::vector<std::shared_ptr<Tween>>& Tweens::All()
{
    // Never freed, like the scene itself.
    static auto& all = *new std::vector<std::shared_ptr<Tween>>;
    return all;
}

void Tweens::Reserve(std::size_t count)
{
    All().reserve(count);
}

void Tweens::Update()
{
    // By index, since callbacks may create tweens; those begin in the next frame.
    auto& all = All();
    const std::size_t count = all.size();
    for (std::size_t i = 0; i < count; ++i)
    {
        const auto tween = all[i];
        if (tween->HasLostItsOwner())
            tween->Kill();
        if (tween->mIsActive && !tween->mIsNested && tween->mFirstFrame <= Clock::FrameCount())
            tween->Advance(tween->mIsRealTime ? Clock::UnscaledDeltaTime() : Clock::DeltaTime());
    }

    // What a tween holds may lead back to itself: it lets go of that when it is over.
    std::vector<std::shared_ptr<Tween>> ended;
    std::erase_if(all,
                  [&](const auto& tween)
                  {
                      if (!tween->mIsActive)
                          ended.push_back(tween);
                      return !tween->mIsActive || tween->mIsNested;
                  });
    for (const auto& tween : ended)
        tween->Release();
}

void Tweens::KillAll(bool complete, const std::function<bool(const Tween&)>& isSpared)
{
    const std::size_t count = All().size();
    for (std::size_t i = 0; i < count; ++i)
    {
        const auto tween = All()[i];
        if (!tween->mIsActive || tween->mIsNested || (isSpared && isSpared(*tween)))
            continue;
        if (complete)
            tween->Complete();
        tween->Kill();
    }
}

} // namespace brigade
