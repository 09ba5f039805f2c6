#pragma once

#include "platform/scene/SceneManager.h"

namespace brigade
{

/// Loads scenes by name.
class SceneManagerNG
{
public:
    /// Loads a scene before this returns.
    static void LoadScene(std::string_view name, LoadSceneMode mode) { SceneManager::LoadScene(name, mode); }

    /// Loads a scene in the background; null when there is none of that name.
    static std::shared_ptr<const SceneLoading> LoadSceneAsync(std::string_view name, LoadSceneMode mode)
    {
        return SceneManager::LoadSceneAsync(name, mode);
    }
};

} // namespace brigade
