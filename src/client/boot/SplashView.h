#pragma once

#include "client/update/HotResourceManager.h"
#include "frontend/ui/BaseView.h"

namespace brigade
{

/// The start-up from the boot to the login: server configuration, version check, hot update, and the start of the
/// scripts and the network. It shows the version and the download's progress.
class SplashView : public BaseView
{
public:
    static constexpr int ResourceId = 10000500;

    /// The seconds for which a dialog stays away that offers another attempt. Without a network that fails at once, and
    /// the click would seem to do nothing.
    static constexpr double RetryDelay = 0.7;

    /// Must come before its start. The update ends with the view.
    void SetUpdate(std::unique_ptr<HotResourceManager> update) { mUpdate = std::move(update); }

protected:
    void StartEx() override;
    void OnDestroyEx() override;
    void Update() override;

private:
    /// Says what the player waits for and, after so many seconds, asks the content servers.
    Routine<> GetServerConfig(double delay);
    void OnServerConfig(bool isFetched);

    /// Runs a part of the start-up, which an exception ends in the failure dialog.
    Routine<> Guarded(Routine<> steps);
    Routine<> CheckVersions();
    static bool IsMatchVersion();
    Routine<> CheckBundles(bool checkAll);
    Routine<> StartUpdateResource();
    void GotoLogin(bool hasUpdate);
    void HotUpdateCheckFail();

    void ShowVersion();
    void ShowDownloadSize();
    void ShowProgress(float progress);

    std::unique_ptr<HotResourceManager> mUpdate;
    std::string mDownloadTitle;
    int64_t mShownSize = 0;
};

} // namespace brigade
