#pragma once

#include "frontend/ui/LuaUtils.h"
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
    void Init(const std::string& words)
    {
        const Transform* const node = GetTransform().Find("Image/_txt_content");
        mLabel = node ? node->GetComponent<RichLabel>() : nullptr;
        IsReadOver = false;
        LuaUtils::SetText(mLabel.Get(), words, true);
    }

    /// Empties it for its next use.
    void OnDespawned() { LuaUtils::SetText(mLabel.Get(), {}, false); }

private:
    Handle<RichLabel> mLabel;
};

} // namespace brigade
