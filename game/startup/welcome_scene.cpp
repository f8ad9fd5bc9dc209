/*
 * Takes the game from its first frame to the login panel through a chain of coroutines.
 * StartSequence runs its steps in order and stops at the first that returns false, which means a
 * dialog is open. That dialog's buttons call StartSequence or a later entry point again, so steps
 * skip what an earlier pass has loaded. After the version check come the content download, the
 * game manager and the login. Static members keep the download consent, the progress total and the
 * failure count of the game data across a return to this scene.
 */
#include "game/startup/welcome_scene.h"

#include "engine/application.h"
#include "engine/content/content.h"
#include "engine/crypto/crypto.h"
#include "engine/data/format.h"
#include "engine/data/json.h"
#include "engine/data/text.h"
#include "engine/device/content_package.h"
#include "engine/device/device.h"
#include "engine/input/touches.h"
#include "engine/log/log.h"
#include "engine/net/http.h"
#include "engine/net/ping.h"
#include "engine/storage/preferences.h"
#include "engine/time/background.h"
#include "engine/time/time.h"
#include "game/common/cipher_utility.h"
#include "game/common/common_utils.h"
#include "game/core/device_alias.h"
#include "game/core/firebase_manager.h"
#include "game/core/save_load_data.h"
#include "game/data/deployment.h"
#include "game/net/network_manager.h"
#include "game/startup/content_download.h"
#include "game/startup/game_manager.h"
#include "game/startup/login_panel.h"
#include "game/texts/confirm_popup.h"
#include "game/texts/loading_ui_text.h"
#include "game/ui/select_language_popup.h"
#include "game/ui/ui_manager.h"

RECORD(AppVersionData, VersionCode, ForceUpdateMode, iosUpdateLink, androidUpdateLink)
COMPONENT(WelcomeScene, remoteConfigManager, localizeSystem, preloadAssetLabels, pingHost,
          gameManagerReference, welcomePanel, loadingText, clientAppVersionData)

namespace {

// In order: the wait for a connection, for the remote config, and for the version file.
constexpr double internetPatience = 3, servicesPatience = 10, fileTimeout = 10;  // seconds

const std::string& TextOf(TextKey key) { return LocalizeSystem::GetText(key); }

// Decimal megabytes: 2,500,000 bytes give 2.5.
double Megabytes(std::int64_t bytes) { return static_cast<double>(bytes) / 1e6; }

/// Throws when the file is not what it should be.
AppVersionData ReadVersion(const std::string& body) {
    // The body is Base64 around encrypted JSON, so it is decoded, decrypted and parsed in that
    // order, and a failure surfaces as an exception that CheckVersion catches.
    const auto& key = Deployment::Get().Key("appVersionEncryptKey");
    return FromJson<AppVersionData>(CipherUtility::Decrypt(FromBase64(body), key));
}

}  // namespace

void WelcomeScene::OnCreated() {
    // The flag is static, so a return to this scene keeps the record in memory instead of reading
    // it from the device again.
    if (!std::exchange(isRecordLoaded, true)) SaveLoadData::Load();
    // Starts as a copy of this build's own data, so that OpenStorePageAndQuit has a link even when
    // the version file was never read, as after a 403 in LoadConfiguration.
    currentAppVersionData = clientAppVersionData;
    AppState::VersionCode = clientAppVersionData.VersionCode;
}

void WelcomeScene::OnStarted() {
    Touches::allowsSeveral = false;
    // Holds until StartGame lowers it.
    Application::frameRate = 60;  // each step takes a few frames
    ShowStatus(StringKey::Connect_to_server);
    StartSequence();
}

void WelcomeScene::ShowStatus(TextKey key, const std::string& details) {
    loadingText->text = TextOf(key) + details;
}

void WelcomeScene::RetryStartSequence() {
    // The first wait counts from time 0. Without a new start, a retry at second 20 would find the
    // 3 seconds long gone and give up at once.
    internetWaitStartTime = Time::Now();
    StartSequence();
}

Task<> WelcomeScene::StartSequence() {
    // The steps below report trouble through popups, so nothing may fail before the UI can show
    // one.
    co_await Until([] { return UiManager::isReady; });  // a step that fails wants to say so
    if (Preferences::AreDamaged()) {
        // Nothing further is started until the player has chosen; only a yes leads back into the
        // sequence.
        AskToBeginAnew();
        co_return;
    }
    try {
        // Called for its exception alone. A failure is reported here, before later code such as
        // ReadVersion needs the deployment's keys.
        Deployment::Get();
    } catch (...) {
        LogException("finding the servers");
        ShowFailure(StringKey::Servers_unknown);
        co_return;
    }
    co_await Until([this] {
        return Deployment::IsReachable() || Time::Now() - internetWaitStartTime >= internetPatience;
    });
    if (!Deployment::IsReachable()) {
        ShowNotice({.content = TextOf(StringKey::Internet_not_reachable),
                    .confirmText = TextOf(StringKey::Button_retry),
                    .onConfirm = {this, &WelcomeScene::RetryStartSequence},
                    .showCancelButton = true,
                    .onCancel = {this, [this] {
                                     // Answering no to quitting starts a new wait for the internet
                                     // instead of showing the first question again.
                                     ShowQuitConfirmPopup({this, &WelcomeScene::RetryStartSequence});
                                 }}});
        co_return;
    }
    constexpr auto steps = std::to_array({&WelcomeScene::ReadyServices, &WelcomeScene::LoadConfiguration,
                                          &WelcomeScene::LoadTexts, &WelcomeScene::CheckVersion});
    // A step runs only after the one before returned true. On false its dialog already owns the
    // way back, so going on would run two sequences side by side.
    for (std::size_t i = 0; i < steps.size(); ++i) {
        const auto step = (this->*steps[i])();
        const bool isDone = co_await step;
        if (!isDone) co_return;
    }
    StartDownload();
}

/// Whoever says no may still repair the files.
void WelcomeScene::AskToBeginAnew() {
    ShowNotice({.content = TextOf(StringKey::Device_lost_player),
                .confirmText = TextOf(StringKey::Button_yes),
                .onConfirm = {this,
                              [this] {
                                  // Has to come before the restart, or StartSequence would find
                                  // the damage again and repeat the question.
                                  Preferences::BeginAnew();
                                  StartSequence();
                              }},
                .showCancelButton = true,
                .cancelText = TextOf(StringKey::Button_quit_game),
                .onCancel = &Application::Quit});
}

Task<bool> WelcomeScene::ReadyServices() {
    // Already true when a later step failed and the sequence restarted; then neither the
    // initialization nor the wait is repeated.
    if (!FirebaseManager::IsServerConfigReady) {
        FirebaseManager::Instance->Initialize();
        const double end = Time::Now() + servicesPatience;
        co_await Until([end] { return FirebaseManager::IsRemoteConfigFetched || Time::Now() > end; });
    }
    // The wait can end by time alone, so this flag decides and not the way it ended: a config that
    // is ready after a timeout still lets the game go on.
    if (!FirebaseManager::IsServerConfigReady) {
        ShowFailure(StringKey::Initialize_game_data_failed_1);
        co_return false;
    }
    if (FirebaseManager::Config.TrackingUserAction)
        FirebaseManager::LogError("TrackingUserAction", DeviceAlias() + " - Loading");
    co_return true;
}

Task<bool> WelcomeScene::LoadConfiguration() {
    if (RemoteConfigManager::LoadState == DataLoadState::Success) co_return true;
    ShowStatus(StringKey::Download_resources);
    remoteConfigManager->Initialize();
    co_await Until([] { return RemoteConfigManager::LoadState != DataLoadState::InProgress; });
    // Whatever is no longer in progress and not an error counts as loaded.
    if (RemoteConfigManager::LoadState != DataLoadState::Error) co_return true;

    // A build whose files are gone is too old.
    const auto status = RemoteConfigManager::LastErrorResponseCode;
    if (status == 403 || status == 404) {
        // Trying again cannot bring missing files back, so the only way on is the store. Other
        // errors may pass and get a retry.
        ShowUpdatePopup({this, &WelcomeScene::OpenStorePageAndQuit});
    } else {
        ShowFailure(StringKey::Initialize_game_data_failed_2);
    }
    co_return false;
}

Task<bool> WelcomeScene::LoadTexts() {
    // Texts loaded in an earlier pass are kept; after an error the loading starts anew.
    if (LocalizeSystem::LoadState != DataLoadState::Success) localizeSystem->StartLoading();
    while (LocalizeSystem::LoadState == DataLoadState::InProgress) {
        ShowStatus(StringKey::Download_resources, LocalizeSystem::LoadProgressText);
        co_await NextFrame();
    }
    if (LocalizeSystem::LoadState == DataLoadState::Error) {
        ShowFailure(StringKey::Initialize_game_data_failed_3);
        co_return false;
    }
    // The loop ends before it can draw the last progress, so the final text is set once more.
    ShowStatus(StringKey::Download_resources, LocalizeSystem::LoadProgressText);
    co_return true;
}

Task<bool> WelcomeScene::CheckVersion() {
    const auto asking = Http::Get(NetworkManager::AssetBaseUrl + "/app_version_android.txt", fileTimeout);
    const auto reply = co_await asking;
    // A file that did not arrive may come on the next try, so the player can reconnect. One that
    // arrived but cannot be read leads to the update dialog below.
    if (!reply.Succeeded()) {
        ShowNotice({.content = TextOf(StringKey::Connect_to_server_failed_1),
                    .confirmText = TextOf(StringKey::Button_reconnect),
                    .onConfirm = {this, &WelcomeScene::StartSequence}});
        co_return false;
    }
    try {
        currentAppVersionData = ReadVersion(reply.body);
    } catch (...) {
        LogException("reading the version file");
        ShowUpdatePopup({this, &WelcomeScene::OpenStorePageAndQuit});
        co_return false;
    }
    // A build newer than the published one passes too: 120 against 118 goes on. The failure count
    // is cleared so the download starts with its full number of silent tries.
    if (clientAppVersionData.VersionCode >= currentAppVersionData.VersionCode) {
        downloadFailCount = 0;
        co_return true;
    }
    switch (currentAppVersionData.ForceUpdateMode) {
        case ForceUpdateType::Show_Popup:
            ShowUpdatePopup({this, &WelcomeScene::StartDownload});
            // False although the update is not forced: the dialog's button calls StartDownload
            // itself, and true would let StartSequence start it as well.
            co_return false;
        case ForceUpdateType::Force_Update:
            ShowUpdatePopup({this, &WelcomeScene::OpenStorePageAndQuit});
            co_return false;
        default:
            // An older build with the mode Skip goes on without a word.
            co_return true;
    }
}

Task<> WelcomeScene::StartDownload() {
    ShowStatus(StringKey::Download_resources);
    // Unpacking runs in the background so that the frames go on meanwhile.
    const auto unpacking = InBackground(*this, [] { return ContentPackage::Unpack(); });
    bool isComplete = co_await unpacking;
    // Success is handed from stage to stage: a failed unpacking skips measuring and fetching, and
    // a failure in any of them ends in CheckDownloadFailureAsync.
    if (isComplete) {
        const auto measuring = ContentDownload::Measure(*this, preloadAssetLabels);
        isComplete = co_await measuring;
    }
    // With nothing missing, neither the question nor the fetch happens and the game starts
    // directly.
    if (isComplete && ContentDownload::missingBytes > 0) {
        const auto fetching = FetchContent();
        isComplete = co_await fetching;
    }
    isComplete ? StartGame() : CheckDownloadFailureAsync();
}

/// Asks once in a run whether so much may be loaded.
void WelcomeScene::AskForDownload() {
    const double size = Megabytes(ContentDownload::missingBytes);
    // Exactly 1000 MB stays in megabytes; 1500 MB becomes 1.5 GB.
    const auto text = size > 1000 ? CommonUtils::FormatDouble(size / 1000) + " GB"
                                  : CommonUtils::FormatDouble(size) + " MB";
    ShowNotice({.content = Format(TextOf(StringKey::Not_connect_to_wifi), text),
                .onConfirm = {this, [] { isDownloadAccepted = true; }},
                .showCancelButton = true,
                .onCancel = {this, [this] {
                                 ShowQuitConfirmPopup({this, &WelcomeScene::AskForDownload});
                             }}});
}

Task<bool> WelcomeScene::FetchContent() {
    const double missing = Megabytes(ContentDownload::missingBytes);
    // Keeps the largest total so that a retry does not start the bar at zero. If 200 MB were
    // missing and a retry finds 150, the total stays 200 and progress begins at 50 MB, or 25%.
    totalDownloadSize = std::max(totalDownloadSize, missing);
    if (!isDownloadAccepted) AskForDownload();
    co_await Until([] { return isDownloadAccepted; });

    constexpr double step = 0.2, second = 1;
    const auto fetching = ContentDownload::Fetch();
    double speed = 0, lastLoaded = 0, nextMeasure = Time::Now() + second;
    while (fetching.IsRunning()) {
        const double loaded = Megabytes(ContentDownload::LoadedBytes());
        ShowProgress(totalDownloadSize - missing + loaded, speed);
        // Speed is what arrived since the last measurement, about a second ago: 12 MB then and 15
        // MB now give 3 MB/s. The text itself is refreshed five times a second.
        if (Time::Now() >= nextMeasure) {
            speed = loaded - std::exchange(lastLoaded, loaded);
            // Adding to the planned time instead of the current one keeps late frames from
            // stretching the interval.
            nextMeasure += second;
        }
        co_await Seconds(step);
    }
    ShowStatus(StringKey::Download_resources);
    // A fetch that ended without a result counts as failed.
    co_return fetching.Result().value_or(false);
}

void WelcomeScene::ShowProgress(double loaded, double speed) {
    const auto number = CommonUtils::FormatDouble;
    loadingText->text =
        Format("{0}: {1}% - {2} MB/s ({3} MB / {4} MB)", TextOf(StringKey::Download_resources),
               static_cast<int>(loaded / totalDownloadSize * 100), number(speed), number(loaded),
               number(totalDownloadSize));
}

/// Tries again by itself as long as the internet works and it has not failed too often.
Task<> WelcomeScene::CheckDownloadFailureAsync() {
    const auto tell = [this](TextKey failure) {
        ShowNotice({.content = TextOf(failure),
                    .confirmText = TextOf(StringKey::Button_retry),
                    .onConfirm = {this, &WelcomeScene::StartDownload}});
    };
    // Checked first, since neither pings nor silent tries can make room. This failure is not
    // counted.
    if (!ContentDownload::HasRoom()) {
        tell(StringKey::Device_lacks_room);
        co_return;
    }
    constexpr int silentTries = 3, pings = 5;
    // The first three failures are silent and the fourth is the last. A silent one pings up to
    // five times, a second apart, and restarts at the first answer. The last one pings once, only
    // to learn whether to log that the internet worked.
    const bool isLast = ++downloadFailCount > silentTries;
    for (int i = 0; i < (isLast ? 1 : pings); ++i) {
        const Ping ping(pingHost);
        co_await Seconds(1);
        // A negative time means that no answer has come.
        if (ping.Milliseconds() < 0) continue;
        if (!isLast) {
            StartDownload();
            co_return;
        }
        FirebaseManager::LogError("Loading Ui", "the download fails although the internet works");
    }
    // Cleared before the dialog, so its retry button brings three silent tries again.
    downloadFailCount = 0;
    tell(StringKey::Download_resources_failed);
}

Task<> WelcomeScene::StartGame() {
    const auto creating = InstantiateGameManagerAsync();
    // Returns in failure as well, so the load state below decides what comes next.
    co_await creating;
    Application::frameRate = 30;  // the lobby and the match choose their own
    if (GameManager::GameDataLoadState != DataLoadState::Success) {
        FailGameData();
    } else if (SaveLoadData::Data.CurrentLanguageType == LanguageType::None) {
        UiManager::Instance->ShowPopup<SelectLanguagePopup>(
            {.closeCallback = {this, &WelcomeScene::OnLanguagePopupClosed}, .isShowLoading = false});
    } else {
        ShowLogin(false);
    }
}

Task<> WelcomeScene::InstantiateGameManagerAsync() {
    ShowStatus(StringKey::Initialize_data);
    if (!GameManager::Instance) {
        const auto loading = Content::Load(gameManagerReference);
        const auto original = co_await loading;
        // Leaves without a game manager; StartGame then goes by the load state of the game data.
        if (!original) co_return;
        // The copy has to set GameManager::Instance, which is used right below. The loaded
        // original is released once it has been copied.
        Clone(original);
        Content::Release(gameManagerReference);
    }
    if (GameManager::GameDataLoadState != DataLoadState::Success) GameManager::Instance->LoadGameData();
    co_await Until([] { return GameManager::GameDataLoadState != DataLoadState::InProgress; });
}

void WelcomeScene::FailGameData() {
    constexpr int triesBeforeQuit = 3;
    const auto message = Join(TextOf(StringKey::Initialize_game_data_failed_4), ".",
                              std::to_string(GameManager::GameDataErrorCode));
    // Static, so it counts failures over the whole run. The button for quitting appears with the
    // fourth, as 4 > 3.
    ++gameManagerTryInitTimes;
    FirebaseManager::LogError("Loading Ui",
                              Join("GameManagerTryInitTimes: ", std::to_string(gameManagerTryInitTimes),
                                   " - errorMessage: ", message));
    ShowNotice({.content = message,
                .confirmText = TextOf(StringKey::Button_retry),
                .onConfirm = {this, &WelcomeScene::StartSequence},
                .showCancelButton = gameManagerTryInitTimes > triesBeforeQuit,
                .cancelText = TextOf(StringKey::Button_quit_game),
                .onCancel = {this, [this] {
                                 ShowQuitConfirmPopup({this, &WelcomeScene::StartSequence});
                             }}});
}

void WelcomeScene::ShowLogin(bool isShowLoading) {
    // The welcome panel stays visible until the login popup has loaded, so there is no empty
    // screen in between.
    UiManager::Instance->ShowPopup<LoginPanel>(
        {.loadPopupDone = {this, &WelcomeScene::HideWelcomePanel}, .isShowLoading = isShowLoading});
}

void WelcomeScene::HideWelcomePanel() { welcomePanel->SetActive(false); }

void WelcomeScene::ShowNotice(ConfirmPopupData data) {
    UiManager::Instance->ShowPopup<ConfirmPopup>({.data = std::move(data), .isShowLoading = false});
}

void WelcomeScene::ShowFailure(TextKey key) {
    ShowNotice({.content = TextOf(key),
                .confirmText = TextOf(StringKey::Button_retry),
                .onConfirm = {this, &WelcomeScene::StartSequence}});
}

// The caller passes what a no leads to, so one dialog can return to different places in the
// sequence.
void WelcomeScene::ShowQuitConfirmPopup(Callback<> onNo) {
    ShowNotice({.content = TextOf(StringKey::Confirm_quit_game_content),
                .confirmText = TextOf(StringKey::Button_yes),
                .onConfirm = &Application::Quit,
                .showCancelButton = true,
                .cancelText = TextOf(StringKey::Button_no),
                .onCancel = std::move(onNo)});
}

void WelcomeScene::ShowUpdatePopup(Callback<> onUpdate) {
    ShowNotice({.content = TextOf(StringKey::Update_to_new_version),
                .confirmText = TextOf(StringKey::Button_update),
                .onConfirm = std::move(onUpdate)});
}

void WelcomeScene::OpenStorePageAndQuit() {
    Device::OpenPage(currentAppVersionData.androidUpdateLink);
    Application::Quit();
}
