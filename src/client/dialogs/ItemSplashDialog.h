#pragma once

#include "frontend/ui/BaseItem.h"

namespace brigade
{

/// The dialog that needs no scripts. Its title is plain text; the buttons' texts are keys. Enter presses the only or
/// the right button, Escape the only or the left one.
class ItemSplashDialog : public BaseItem
{
public:
    using Callback = std::function<void()>;

    static constexpr int ResourceId = 10000502;

    // Null when the model is missing. Callbacks may be empty.
    static ItemSplashDialog* Open(const std::string& title, const std::string& no, const std::string& yes,
                                  Callback noCB, Callback yesCB);
    static ItemSplashDialog* Open(const std::string& title, const std::string& yes, Callback yesCB);

    /// The dialog of a failure after which the client can only quit.
    static ItemSplashDialog* OpenFatal(const std::string& titleKey);

    /// Whether a click closes the dialog before its callback runs.
    void SetAutoClose(bool close) { mAutoClose = close; }

protected:
    void StartEx() override {}
    void OnDestroyEx() override {}
    void Update() override;

private:
    static ItemSplashDialog* OpenWithoutButtons(const std::string& title);
    Button* ShowButton(const std::string& suffix, const std::string& key, Callback callback);

    bool mAutoClose = false;
    Handle<Button> mEnterButton;
    Handle<Button> mEscapeButton;
};

} // namespace brigade
