/*
 * Builds a dialog with one or two buttons from a single model. Both forms of Open start with all
 * buttons hidden, let ShowButton reveal and wire the ones they need, and remember these for the
 * keyboard. Update turns a key press into the button's own click event, so keys and clicks run the
 * same callback.
 */
#include "client/dialogs/ItemSplashDialog.h"

#include "framework/io/GFUtils.h"
#include "frontend/settings/LocalizationManager.h"
#include "platform/input/Input.h"
#include "platform/ui/controls/Button.h"

namespace brigade
{

ItemSplashDialog* ItemSplashDialog::Open(const std::string& title, const std::string& no, const std::string& yes,
                                         Callback noCB, Callback yesCB)
{
    ItemSplashDialog* const dialog = OpenWithoutButtons(title);
    if (!dialog)
        return nullptr;
    dialog->mEscapeButton = dialog->ShowButton("no", no, std::move(noCB));
    dialog->mEnterButton = dialog->ShowButton("yes", yes, std::move(yesCB));
    return dialog;
}

ItemSplashDialog* ItemSplashDialog::Open(const std::string& title, const std::string& yes, Callback yesCB)
{
    ItemSplashDialog* const dialog = OpenWithoutButtons(title);
    // Both keys lead to the single button.
    if (dialog)
        dialog->mEnterButton = dialog->mEscapeButton = dialog->ShowButton("yes1", yes, std::move(yesCB));
    return dialog;
}

ItemSplashDialog* ItemSplashDialog::OpenFatal(const std::string& titleKey)
{
    return Open(LocalizationManager::GetString(titleKey), "Button_Quit", &GFUtils::Quit);
}

void ItemSplashDialog::Update()
{
    Handle<Button> pressed;
    // Enter goes before Escape, so at most one button is pressed in an update.
    if (Input::GetKeyDown(Key::Return) || Input::GetKeyDown(Key::KeypadEnter))
        pressed = mEnterButton;
    else if (Input::GetKeyDown(Key::Escape))
        pressed = mEscapeButton;
    if (pressed)
        pressed->onClick.Invoke();
}

ItemSplashDialog* ItemSplashDialog::OpenWithoutButtons(const std::string& title)
{
    ItemSplashDialog* const dialog = Create<ItemSplashDialog>(ResourceId, nullptr);
    if (!dialog)
        return nullptr;
    dialog->SetSystemText("_txt_title", title, false);
    // The model holds the buttons of both forms, so each form shows only its own.
    for (const char* const button : {"_btn_no", "_btn_yes", "_btn_yes1"})
        dialog->SetActive(button, false);
    return dialog;
}

Button* ItemSplashDialog::ShowButton(const std::string& suffix, const std::string& key, Callback callback)
{
    // The suffix names both the button and its label: "yes1" leads to "_btn_yes1/_txt_yes1".
    const std::string name = "_btn_" + suffix;
    SetActive(name, true);
    SetSystemText(name + "/_txt_" + suffix, key, true);
    Button* const button = GetUIComponent<Button>(name);
    SetButton(button,
              [this, callback = std::move(callback)]
              {
                  // Read at the click, so SetAutoClose also works on a dialog that is already
                  // open. By default the dialog stays.
                  if (mAutoClose)
                      DoClose();
                  if (callback)
                      callback();
              });
    return button;
}

} // namespace brigade
