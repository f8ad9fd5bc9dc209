#pragma once

#include "engine/canvas/text.h"
#include "engine/time/task.h"
#include "game/core/localize_system.h"
#include "game/data/remote_config_manager.h"
#include "game/ui/confirm_popup.h"

ENUM(ForceUpdateType, Skip, Show_Popup, Force_Update)  // what an older build has to do

/// A build of the game; the newest one is a file of the content host.
struct AppVersionData {
    int VersionCode = 0;
    ForceUpdateType ForceUpdateMode = ForceUpdateType::Skip;
    std::string iosUpdateLink;
    std::string androidUpdateLink;
};

/// Leads from the first frame to the login screen. Each step goes on to the next one or ends with a dialog,
/// whose buttons are the way back into it.
class WelcomeScene : public Component {
private:
    void OnCreated() override;
    void OnStarted() override;

    Task<> StartSequence();
    void RetryStartSequence();
    void AskToBeginAnew();

    // The steps; false: a dialog has taken over.
    Task<bool> ReadyServices();
    Task<bool> LoadConfiguration();
    Task<bool> LoadTexts();
    Task<bool> CheckVersion();

    Task<> StartDownload();
    void AskForDownload();
    Task<bool> FetchContent();
    void ShowProgress(double loadedMegabytes, double speed);
    Task<> CheckDownloadFailureAsync();
    Task<> StartGame();
    Task<> InstantiateGameManagerAsync();
    void FailGameData();
    void ShowLogin(bool isShowLoading);
    void OnLanguagePopupClosed() { ShowLogin(true); }
    void HideWelcomePanel();

    void ShowStatus(TextKey key, const std::string& details = "");
    void ShowNotice(ConfirmPopupData data);
    void ShowFailure(TextKey key);
    void ShowQuitConfirmPopup(Callback<> onNo);
    void ShowUpdatePopup(Callback<> onUpdate);
    void OpenStorePageAndQuit();

    Ref<RemoteConfigManager> remoteConfigManager;
    Ref<LocalizeSystem> localizeSystem;
    std::vector<std::string> preloadAssetLabels;
    std::string gameManagerReference;
    Ref<Object> welcomePanel;
    Ref<Text> loadingText;
    AppVersionData clientAppVersionData;
    std::string pingHost;  // tells whether the internet or the content host has failed

    double internetWaitStartTime = 0;
    AppVersionData currentAppVersionData;
    int downloadFailCount = 0;

    // They outlive a return to the start.
    static inline bool isRecordLoaded = false;
    static inline double totalDownloadSize = -1;  // megabytes
    static inline bool isDownloadAccepted = false;
    static inline int gameManagerTryInitTimes = 0;
};
