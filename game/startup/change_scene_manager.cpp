/*
 * Changes scenes behind a cover that hides the loading and, for a match, shows its map, mode and a
 * tip. ChangeScene lets one change run at a time and keeps a further one waiting. Begin sets the
 * shared state and the cover, then starts Change, which frees the old assets, runs FillLoadingBar
 * and LoadScenes side by side, uncovers the new scene and begins the waiting change.
 * IsChangingScene is true all the while. If a scene cannot be loaded, BackToStart gives up the
 * change, the room and the connection and loads the start scene.
 */
#include "game/startup/change_scene_manager.h"

#include "engine/content/scene.h"
#include "engine/data/format.h"
#include "engine/data/random.h"
#include "engine/data/text.h"
#include "engine/device/device.h"
#include "engine/draw/texture.h"
#include "engine/input/touches.h"
#include "engine/object/scene_file.h"
#include "engine/sound/audio_mixer.h"
#include "engine/time/time.h"
#include "engine/time/tween.h"
#include "game/common/common_utils.h"
#include "game/core/addressable_manager.h"
#include "game/core/firebase_manager.h"
#include "game/core/game_event_hub.h"
#include "game/core/localize_system.h"
#include "game/core/save_load_data.h"
#include "game/core/sound_manager.h"
#include "game/data/game_data.h"
#include "game/data/remote_config_manager.h"
#include "game/net/network_manager.h"
#include "game/startup/content_download.h"
#include "game/startup/game_manager.h"
#include "game/texts/loading_ui_text.h"
#include "game/ui/face_picture.h"
#include "game/ui/map_look.h"
#include "game/ui/ui_manager.h"
#include "rules/game_modes.h"

COMPONENT(ChangeSceneManager, canvasGroupBlackScreen, fadeTime, loadingScene, loadingGameplay, mapPicture,
          modeIcon, modeTips, mapNameText, modeDescriptionText, loadingBarAndTip, loadingBar, face,
          gameplayTip, gameplayTipText, downloadText)

namespace {

constexpr auto startScene = "scenes/Start.scene";
constexpr auto emptyScene = "scenes/Empty.scene";
constexpr int triesForScene = 5;

bool IsLoadingGameplayData() {
    return GameData::LoadGameplayDataState == GameData::LoadGameplayDataState_Loading;
}

/// It goes and comes with the picture.
void PauseSound(bool isPaused, float seconds = 0.01f) {
    // Each push needs one pop. The callers keep hasPausedSound so that a change which is cut short
    // can still make up for its push.
    if (!SoundManager::Instance) return;
    isPaused ? SoundManager::Instance->PushPause() : SoundManager::Instance->PopPause();
    AudioMixer::TransitionTo(AudioMixer::Snapshot(), seconds);
}

/// All come in the same frame, as the match begins.
void LoadHeroes() {
    for (const auto& [name, player] : NetworkManager::Instance->PlayersInRoom) {
        // A player without AV gets look 0. A look that is not in the table is left out, and his
        // assets are not loaded ahead.
        const auto look = GameData::AvatarDatas.find(player->AV ? player->AV->SAI : 0);
        if (look == GameData::AvatarDatas.end()) continue;
        for (const auto& part : look->second->AvatarPartReferences) AddressableManager::LoadAssetAsync(part);
    }
}

}  // namespace

void ChangeSceneManager::OnCreated() {
    if (Instance) return;
    Instance = this;
    object->KeepAcrossScenes();
    CurrentSceneType = SceneType::Loading;
    IsChangingScene = false;  // the one before may have ended amid a change
    canvasGroupBlackScreen->object->SetActive(false);
}

void ChangeSceneManager::GoToMainMenu() {
    ChangeScene({.target = SceneType::Main_Menu, .sceneNames = {SceneNames::MainMenu}});
}

void ChangeSceneManager::ChangeScene(SceneChange change) {
    if (IsChangingScene) {
        // Replaces whatever was waiting: if B and then C are asked for while A runs, only C
        // follows A.
        waiting = {std::move(change)};
    } else {
        Begin(change);
    }
}

void ChangeSceneManager::Begin(const SceneChange& change) {
    const bool isMatch = change.target == SceneType::Gameplay;
    if (CurrentSceneType == SceneType::Gameplay && !isMatch) GameManager::MapIndex = -1;  // it is over
    // Worked out before CurrentSceneType takes its new value further down; afterwards the old
    // scene would be forgotten.
    const bool wasInMatch =
        CurrentSceneType == SceneType::Gameplay || CurrentSceneType == SceneType::Scoreboard;
    if (wasInMatch && change.target == SceneType::Main_Menu)
        NetworkManager::Instance->ResetRoomState();  // or nobody could invite him
    IsChangingScene = true;
    Touches::allowsSeveral = isMatch;
    CurrentSceneType = change.target;
    if (GameManager::Instance) GameManager::Instance->ShowLoading(false, 0, true);
    NetworkManager::Instance->ResetSessionData();
    GameEventHub::ClearAll();

    loadingScene->SetActive(!isMatch);
    loadingGameplay->SetActive(isMatch);  // only a match is announced by a sound
    canvasGroupBlackScreen->object->SetActive(true);
    gameplayTip->SetActive(isMatch);
    loadingBar->SetValue(0);
    const auto& player = NetworkManager::PlayerData;
    const auto picture = player ? FacePicture(*player) : nullptr;
    // The parent is the frame around the face, which would be empty without a picture.
    face->object->Parent()->SetActive(bool(picture));
    face->sprite = picture;
    isMatch ? ShowMatch() : BuildFromFile("ui/Courtyard.prefab", *loadingScene);
    // The last value is the least time in seconds that the loading bar takes. Stop can end the
    // task through running.
    Change(running, change, isMatch ? RemoteConfigManager::Config->LGT : 1);
}

// Reads the mode and the map from GameManager, so both must be set before a change to a match is
// asked for.
void ChangeSceneManager::ShowMatch() {
    const auto mode = GameManager::CurrentGameMode;
    if (const auto data = GameData::GameModeDatas.find(mode); data != GameData::GameModeDatas.end())
        modeIcon->sprite = Texture::Load(data->second->icon);
    for (const auto& tips : modeTips) tips->SetActive(false);  // some goals share them
    // The goal's number is the index into modeTips, so the list in the scene has to keep the order
    // of the goals.
    modeTips.at(static_cast<int>(GoalOf(mode)))->SetActive(true);
    mapNameText->text = MapName(mode, GameManager::MapIndex);
    mapPicture->sprite = MapPicture(mode, GameManager::MapIndex);
    // The tween of the match before has left the picture enlarged, and this one should grow from
    // its plain size again.
    mapPicture->object->SetLocalScale({1, 1, 1});
    Tween::Scale(mapPicture->object, {1.05f, 1.05f, 1}, {.seconds = 8});
    modeDescriptionText->text = LocalizeSystem::GetGameModeDescriptions(mode).full;
    const int tip = Random::Between(1, RemoteConfigManager::Config->GTM + 1);
    gameplayTipText->text = LocalizeSystem::GetTextByName("Gameplay_tip_" + std::to_string(tip));
}

Task<> ChangeSceneManager::Change(CancelSource& cancel, SceneChange change, float minimumSeconds) {
    GameEventHub::Trigger(GameEvent::Start_Change_Scene);
    // Without a fade the cover is opaque from the first frame.
    canvasGroupBlackScreen->alpha = change.fadeIn ? 0 : 1;
    PauseSound(hasPausedSound = true, change.fadeIn ? fadeTime : 0.01f);
    if (change.fadeIn) {
        Tween::To(canvasGroupBlackScreen, &CanvasGroup::alpha, 1, {.seconds = fadeTime});
        co_await Until([this] { return canvasGroupBlackScreen->alpha >= 1; });
    }

    SaveLoadData::Save();  // the program may end unasked, and here nobody sees a long frame
    GamePopup::CloseAll(false);
    GameData::ReleaseItemAssets();  // not before: heroes may still take things in hand
    AddressableManager::ReleaseAllAssets();
    isSceneLoadDone = false;
    // Both tasks are started before either is awaited, so the bar moves while the scenes load.
    // isSceneLoadDone has to be false by then, or the bar could fill up too early.
    const auto filling = FillLoadingBar(cancel, minimumSeconds);
    const auto loading = LoadScenes(cancel, change.sceneNames);
    const bool isComplete = co_await loading;
    isSceneLoadDone = true;
    // Keeps the cover up for the least time, however quickly the scenes were there.
    co_await filling;
    co_await Until([] { return !IsLoadingGameplayData(); });
    loadingBar->SetValue(1);
    if (!isComplete) {
        // BackToStart clears the state that the rest of this task would have cleared, and cancels
        // it as well, so nothing may follow but the return.
        BackToStart();
        co_return;
    }
    co_await Until([] { return UiManager::isReady; });

    Device::GiveBackMemory();  // loading has left gaps
    // Runs while the cover is still up, so the scene can be set up unseen; onChangeSceneDone
    // follows when the cover is gone.
    change.onSceneLoaded();
    PauseSound(hasPausedSound = false, change.fadeOut ? fadeTime : 0.01f);
    if (change.fadeOut) {
        Tween::To(canvasGroupBlackScreen, &CanvasGroup::alpha, 0, {.seconds = fadeTime});
        co_await Until([this] { return canvasGroupBlackScreen->alpha <= 0; });
    }
    HideCover();
    change.onChangeSceneDone();
    GameEventHub::Trigger(GameEvent::Change_Scene_Done);
    // Not earlier: a change asked for by onChangeSceneDone or by a listener still goes to waiting,
    // and is begun by the next line.
    IsChangingScene = false;
    // The list is emptied before Begin runs, so a request that comes during it is kept for the
    // next turn.
    for (const auto& next : std::exchange(waiting, {})) Begin(next);
}

Task<> ChangeSceneManager::FillLoadingBar(CancelSource&, float seconds) {
    for (float elapsed = 0; elapsed < seconds; elapsed += Time::Delta()) {
        const float most = isSceneLoadDone && !IsLoadingGameplayData() ? 1 : 0.95f;
        loadingBar->SetValue(std::min(elapsed / seconds, most));
        co_await NextFrame();
    }
}

/// Says how much is to come, when something is missing.
Task<> ChangeSceneManager::FetchMaps(CancelSource&) {
    const auto megabytes = [](std::int64_t bytes) {
        return CommonUtils::FormatDouble(static_cast<double>(bytes) / 1e6);
    };
    const auto fetching = ContentDownload::Complete(*this, {"maps"});
    // Looks in each frame instead of awaiting the task, because the numbers shown have to keep up
    // with the download.
    while (fetching.IsRunning()) {
        const bool isShort = ContentDownload::missingBytes > 0;
        // The bar and the tip make room for the download text only while something has to be
        // fetched.
        loadingBarAndTip->SetActive(!isShort);
        if (isShort) {
            downloadText->text =
                Format("{0}: {1}MB / {2}MB", LocalizeSystem::GetText(StringKey::Download_resources),
                       megabytes(ContentDownload::LoadedBytes()), megabytes(ContentDownload::missingBytes));
        }
        co_await NextFrame();
    }
    loadingBarAndTip->SetActive(true);
    downloadText->text.clear();
}

// Between two scenes nothing is there, so that the old one's memory is free before the new one needs it.
Task<bool> ChangeSceneManager::LoadScenes(CancelSource& cancel, std::vector<std::string> names) {
    const auto emptying = Scene::Load(emptyScene);
    co_await emptying;
    // Noted when the old scene has already gone. A frame passes before FreeUnused is given this
    // moment.
    const double emptied = Time::RealNow();
    co_await NextFrame();
    Texture::FreeUnused(emptied);
    Device::GiveBackMemory();
    if (GameManager::Instance) GameManager::Instance->ApplyQuality();  // the driver gets ready unseen
    if (CurrentSceneType == SceneType::Gameplay) {
        const auto fetching = FetchMaps(cancel);
        // The maps must be complete before the scenes that need them are loaded. The heroes are
        // only started and load alongside.
        co_await fetching;
        LoadHeroes();
    }
    bool areAllThere = true;
    for (std::size_t i = 0; i < names.size(); ++i) {
        // The first scene takes the place of the empty one and the others are added to it. Loading
        // all of them as first would leave only the last.
        const auto loading = LoadScene(cancel, names[i], i == 0);
        const bool isThere = co_await loading;
        // After a failure the remaining scenes are still tried, but the result stays false.
        areAllThere = areAllThere && isThere;
    }
    co_return areAllThere;
}

// Gives true at the first try that succeeds. Failed tries are logged with their numbers, 0 to 4,
// and after the fifth the answer is false.
Task<bool> ChangeSceneManager::LoadScene(CancelSource&, std::string name, bool isFirst) {
    const auto reference = GameData::SceneReferences.find(name);
    for (int tries = 0; tries < triesForScene; ++tries) {
        std::string error = "there is no scene of this name";
        if (reference != GameData::SceneReferences.end()) {
            const auto loading = isFirst ? Scene::Load(reference->second) : Scene::Add(reference->second);
            const bool isThere = co_await loading;
            if (isThere) co_return true;
            error = "";
        }
        FirebaseManager::LogError("Load scene",
                                  Join(name, " try: ", std::to_string(tries), " - error: ", error));
    }
    co_return false;
}

// Cuts a change short. The cancelled task no longer reaches its own clean-up, so the sound and the
// cover are put right here.
void ChangeSceneManager::Stop() {
    waiting.clear();
    running.Cancel();
    // Pops only if a push is still open; a pop too many would upset the pauses of others.
    if (std::exchange(hasPausedSound, false)) PauseSound(false);
    HideCover();
}

/// Its pictures are as large as the screen, so they go with it.
void ChangeSceneManager::HideCover() {
    canvasGroupBlackScreen->object->SetActive(false);
    mapPicture->sprite = nullptr;
    // Begin builds this picture anew for each change that does not lead to a match. After a match
    // there is none to find.
    if (const auto picture = loadingScene->Find("Courtyard")) picture->Destroy();
}

void ChangeSceneManager::BackToStart() {
    CurrentSceneType = SceneType::Loading;
    GameManager::MapIndex = -1;  // no match begins any more
    // Otherwise each later ChangeScene would wait for a change that has been cancelled and never
    // ends.
    IsChangingScene = false;
    // Also drops the waiting change, which would lead away from the start scene again.
    if (Instance) Instance->Stop();
    if (GameManager::Instance) GameManager::Instance->ShowLoading(false, 0, true);
    SaveLoadData::Save(0);
    if (NetworkManager::Instance) {
        NetworkManager::Instance->ResetRoomState();
        NetworkManager::Instance->DisconnectAndReset();
    }
    GameEventHub::ClearAll();
    GamePopup::CloseAll(false);
    Scene::Load(startScene);
}
