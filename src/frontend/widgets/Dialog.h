#pragma once

#include "frontend/settings/LocalizationManager.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Label.h"

namespace brigade
{

/// A speech bubble, whose label is "Image/_txt_content".
class Dialog : public Component
{
public:
    bool IsReadOver = false;

    /// Shows the text of a key.
    void Init(std::string_view words)
    {
        const Transform* const node = GetTransform().Find("Image/_txt_content");
        mLabel = node ? node->GetComponent<RichLabel>() : nullptr;
        IsReadOver = false;
        if (mLabel)
            mLabel->text = LocalizationManager::GetString(words);
    }

    /// Empties it for its next use.
    void OnDespawned()
    {
        if (mLabel)
            mLabel->text.clear();
    }

private:
    Handle<RichLabel> mLabel;
};

} // namespace brigade
