#pragma once

#include "view/base/MonoContainer.h"

#include <string_view>

namespace brigade
{

enum class NpcState : int;

/// The view of a character that is no chef, such as the marmot or the ninja cat.
class MonoNpc final : public MonoContainer
{
public:
    MonoNpc();

    void Update() override;

    void ChangeNpcState(NpcState state);
    /// The kind is 1 for a bool and 2 for a trigger; others are ignored.
    void PlayAnimator(std::string_view name, int kind, bool value);

private:
    void DispatchForContent(int key);

    NpcState mNpcState;
};

} // namespace brigade
