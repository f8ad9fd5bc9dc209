// Writes pictures of every popup, in every language and on three screens:
//     screens out/screens [1920English ...] [ConfirmPopup ...]
// or says what the first frame of each costs the program itself:
//     screens times 1920English [ConfirmPopup ...]

#include <filesystem>
#include <fstream>
#include <iomanip>
#include <iostream>
#include <set>
#include <thread>

#include "bench/processor_time.h"
#include "engine/application.h"
#include "engine/content/scene.h"
#include "engine/data/text.h"
#include "engine/draw/picture_reading.h"
#include "engine/draw/render_quality.h"
#include "engine/draw/render_target.h"
#include "engine/draw/window.h"
#include "engine/object/scene_file.h"
#include "engine/object/world.h"
#include "game/characters/weapon_skins/weapon_skin_manager.h"
#include "game/core/localize_system.h"
#include "game/core/save_load_data.h"
#include "game/data/game_data.h"
#include "game/data/ranking_records.h"
#include "game/events/check_show_inform_lobby_manager.h"
#include "game/events/race_popup.h"
#include "game/events/race_system.h"
#include "game/events/ranking_popup.h"
#include "game/inventory/item_information_panel.h"
#include "game/match/gameplay.h"
#include "game/net/network_manager.h"
#include "game/results/scoreboard_panel.h"
#include "game/rewards/receive_gift_panel.h"
#include "game/rooms/room_list_panel.h"
#include "game/shop/monetization_manager.h"
#include "game/startup/change_scene_manager.h"
#include "game/startup/game_manager.h"
#include "game/startup/reconnect_popup.h"
#include "game/ui/tab_group.h"
#include "game/ui/ui_manager.h"
#include "tools/screens/samples.h"

namespace {

bool isMeasuring = false;

void RunFrames(int count) {
    while (count--) {
        Window::ReadEvents();
        Application::RunFrame(1 / 60.f);
    }
}

void WritePicture(const std::filesystem::path& file) {
    std::filesystem::create_directories(file.parent_path());
    std::ofstream(file, std::ios::binary) << RenderTarget::ReadWindow().ToPng();
}

void Speak(LanguageType language) {
    LocalizeSystem::ReadContentSheets();
    SaveLoadData::Data.CurrentLanguageType = language;
    LocalizeSystem::ApplyLanguage();
}

void WriteResultPages(ScoreboardPanel& result, const std::string& file) {
    for (const char* page : {" everybody", " cards", " a card"}) {
        result.Click_Next();
        RunFrames(70);
        WritePicture(Join(file, page, ".png"));
    }
}

void WriteGifts(ReceiveGiftPanel& reveal, int count, const std::string& file) {
    for (int i = 1; i <= count; ++i) {
        RunFrames(200);
        reveal.Click_BackgroundPopup();
        RunFrames(80);
        WritePicture(Join(file, " ", std::to_string(i), ".png"));
    }
}

/// The pages of the skin editor, which stands among the tabs of an item.
void WriteSkinPages(const GamePopup& popup, const std::string& file) {
    const auto page = [&](int frames, const char* name) {
        RunFrames(frames);
        WritePicture(Join(file, name, ".png"));
    };
    popup.object->Find("Tabs")->Get<TabGroup>()->SelectTab(static_cast<int>(ItemInfoTab::Weapon_Skin), true);
    page(20, " skins");
    const auto skins = WeaponSkinManager::Instance;
    for (const auto& slot : skins->skinSlots) slot->Click_Select();
    page(20, " free skin");
    skins->Click_Create_WeaponSkin();
    page(40, " patterns");
    skins->textureSlots.front()->Click_Select();
    page(40, " colours");
    skins->Click_Canncel();  // or the next page asks whether to leave it
}

// What the server would answer to a screen that has just been opened.
void Answer(const Ref<GamePopup>& popup) {
    const auto session = NetworkManager::Instance;
    if (popup.As<RacePopup>()) {
        session->RaceStandingsRespondData =
            Share(RaceStandingsReply{.lstData = RaceSystem::Instance->standings});
        RaceSystem::Instance->OnRaceReply(NetworkKey::RaceStandings, 0, "");
    } else if (const auto ranking = popup.As<RankingPopup>()) {
        session->DispatchMessage(NetworkKey::RankingList,
                                 ToJson(RankingListReply{.lstData = Places(23), .sysAvatarId = 100005}));
        ranking->OnRankingReply({}, NetworkKey::RankingList, 0);
    } else if (const auto rooms = popup.As<RoomListPanel>()) {
        session->DispatchMessage(NetworkKey::RoomList, ToJson(RoomListReply{.LR = ListedRooms()}));
        rooms->OnRoomListReply(NetworkKey::RoomList, 0);
    }
}

Ref<GamePopup> Build(const std::string& name) {
    const auto popups = UiManager::Instance->object->Find("Popups");
    BuildFromFile("Popups/" + name + ".prefab", *popups);
    return popups->Find(name)->Get<GamePopup>();
}

void Show(GamePopup& popup) {
    const auto record = records.find(popup.object->name);
    popup.Show(true, record == records.end() ? nullptr : record->second, {}, true);
}

void Destroy(GamePopup& popup) {
    popup.GamePopup::Hide(nullptr);
    popup.object->Destroy();
    RunFrames(1);
}

void Measure(const std::string& name) {
    const auto now = [] { return ProcessorMilliseconds(CLOCK_THREAD_CPUTIME_ID); };
    double start = now();
    const auto popup = Build(name);
    const double built = now() - start;
    while (!PictureReading::AreAllDone()) std::this_thread::yield();
    start = now();
    Show(*popup);
    RunFrames(1);
    std::cout << std::setw(4) << std::lround(built) << " ms to build, " << std::setw(4)
              << std::lround(now() - start) << " to show: " << name << std::endl;
    Destroy(*popup);
}

/// The screen and all pages that it can turn to.
void Write(const std::string& name, const std::filesystem::path& folder) {
    const auto popup = Build(name);
    while (!PictureReading::AreAllDone()) std::this_thread::yield();
    Prepare(name);
    Show(*popup);
    Answer(popup);
    RunFrames(80);
    WritePicture(folder / (name + ".png"));
    if (popup.As<ItemInformationPanel>()) WriteSkinPages(*popup, folder / name);
    if (const auto result = popup.As<ScoreboardPanel>()) WriteResultPages(*result, folder / name);
    if (const auto reveal = popup.As<ReceiveGiftPanel>()) WriteGifts(*reveal, 7, folder / name);
    const auto tabs = popup->object->Find("Tabs");
    for (int i = 1; tabs && i < tabs->ChildCount(); ++i) {
        tabs->Get<TabGroup>()->SelectTab(i, true);
        RunFrames(tabs->Child(i)->name == "Outfits" ? 160 : 50);  // portraits are taken one by one
        WritePicture(folder / Join(name, " ", tabs->Child(i)->name, ".png"));
    }
    Destroy(*popup);
}

/// Its hero, music and first notice have made ready what every screen needs.
void PassTheLobby() {
    BuildFromFile("lobby/Hero.prefab", World::Scene());
    const auto notice = Build("ConfirmPopup");
    Show(*notice);
    RunFrames(40);
    Destroy(*notice);
}

void WriteAll(const std::filesystem::path& folder, const std::set<std::string>& wanted) {
    Scene::Load("ui/Interface.prefab");
    RunFrames(1);
    BuildFromFile("startup/Session.prefab", World::Scene());
    Object::Create("Offers")->Add<MonetizationManager>();
    Object::Create("Notices")->Add<CheckShowInformLobbyManager>();
    BuildFromFile("lobby/Portraits.prefab", World::Scene());
    RunFrames(5);
    ChangeSceneManager::CurrentSceneType = SceneType::Main_Menu;
    if (isMeasuring) {
        PassTheLobby();
        Gpu::Stub();
    }
    FillSession();
    Prepare("");
    for (const auto& file : std::filesystem::directory_iterator("content/Popups")) {
        const auto name = file.path().stem().string();
        const bool hasLooks = name != "DownloadResourcePopup";
        if (!hasLooks || (!wanted.empty() && !wanted.contains(name))) continue;
        isMeasuring ? Measure(name) : Write(name, folder);
    }
}

}  // namespace

int main(int count, char** arguments) try {
    const std::filesystem::path folder = count > 1 ? arguments[1] : "out/screens";
    std::set<std::string> wanted, looks;
    for (int i = 2; i < count; ++i) (std::isdigit(arguments[i][0]) ? looks : wanted).insert(arguments[i]);
    GameData::LoadAssets();
    for (const auto& table : GameData::DownloadedTables) table.parse(PublishedTable(table.file));
    GameData::IsInitialized = DataLoadState::Success;
    RenderQuality::current = RenderQuality::levels[3];
    NetworkManager::PlayerData = MakePlayer();
    GameManager::GemBalance = 1260;
    ReconnectPopup::IsReconnecting = true;  // there is no server to miss
    isMeasuring = folder == "times";
    for (const auto& [width, height] : {std::pair(1920, 1080), {2400, 1080}, {1024, 768}}) {
        const auto isOfWindow = [&](const auto& look) { return look.starts_with(std::to_string(width)); };
        if (!looks.empty() && std::ranges::none_of(looks, isOfWindow)) continue;
        Window::Open("Screens", width, height);
        for (const auto language : {LanguageType::English, LanguageType::Vietnamese, LanguageType::Thailand,
                                    LanguageType::Indonesia}) {
            const auto look = std::to_string(width) + std::string(NameOf(language));
            if (!looks.empty() && !looks.contains(look)) continue;
            Speak(language);
            WriteAll(folder / look, wanted);
        }
        Window::Close();
    }
} catch (const std::exception& error) {
    std::cerr << error.what() << '\n';
    return 1;
}
