#pragma once

#include "frontend/ui/BaseView.h"

namespace brigade
{

/// The start-up before the boot scene: network, platform SDK, permissions and the store's expansion file. Each stage
/// runs the next at once, or waits on a dialog. No table is loaded yet, so its texts are built in.
class OBBView : public BaseView
{
protected:
    void StartEx() override;
    void OnDestroyEx() override {}
    void ChangeStageCallBack(int stage) override;
    void Update() override;

private:
    enum Stage
    {
        CheckingNetwork = 1,
        NoNetwork,
        StartingSdk,
        CheckingPermission,
        NoPermission,
        CheckingExpansion,
        Booting
    };

    enum class CheckOBBType
    {
        NONE,
        NO_PERMISSION,
        MISSING,
        NORMAL
    };

    void InitUI();

    /// Has a dialog's button hide it and, after a moment, change to a stage.
    void SetRetryButton(const std::string& dialog, Stage stage);
    Routine<> Retry(Stage stage);

    void CheckNetwork();
    static void StartSdk();
    static void InitSDK();
    static void SetTelemetryHeads();

    /// Whether the storage may be read; if not, asks for it.
    bool CheckPermission();
    static CheckOBBType CheckOBB();
    void PrepareDownload();
    void StartDownload();
    void OpenDownLoadOBBDialog(bool open);

    CheckOBBType mExpansion = CheckOBBType::NONE;
    bool mIsPaused = false; ///< also from the opening of the store's download screen
    bool mIsDownloadDialogOpen = false;
};

} // namespace brigade
