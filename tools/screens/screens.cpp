// Writes pictures of every popup, in every language and on two screens:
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
#include "engine/data/content_file.h"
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
#include "game/core/user_setting_manager.h"
#include "game/data/game_data.h"
#include "game/data/game_tables.h"
#include "game/data/remote_config_manager.h"
#include "game/events/race_popup.h"
#include "game/events/race_system.h"
#include "game/events/ranking_popup.h"
#include "game/inventory/confirm_equip_gem_popup.h"
#include "game/inventory/item_information_panel.h"
#include "game/match/gameplay_controller.h"
#include "game/match/reconnect_popup.h"
#include "game/match/scoreboard_panel.h"
#include "game/net/network_manager.h"
#include "game/rewards/gacha_box_panel.h"
#include "game/rewards/receive_gift_panel.h"
#include "game/rooms/setting_room_panel.h"
#include "game/shop/monetization_manager.h"
#include "game/shop/monetization_popup.h"
#include "game/startup/change_scene_manager.h"
#include "game/startup/game_manager.h"
#include "game/ui/confirm_delete_popup.h"
#include "game/ui/confirm_monetization_popup.h"
#include "game/ui/confirm_popup.h"
#include "game/ui/confirm_upgrade_skill_popup.h"
#include "game/ui/input_popup.h"
#include "game/ui/tab_group.h"
#include "game/ui/ui_manager.h"
#include "rules/rewards.h"

namespace {

const std::string question = "Your heroes are safe: everything is saved with this account.";
std::map<std::string, Any> records = {
    {"ConfirmPopup", ConfirmPopupData{.content = question, .showCancelButton = true}},
    {"ConfirmDeletePopup",
     ConfirmDeletePopupData{.title = "Delete the hero?", .content = question, .confirmName = "Fox"}},
    {"ConfirmMonetizationPopup", ConfirmMonetizationPopupData{.content = question}},
    {"ConfirmUpgradeSkillPopup", ConfirmUpgradeSkillPopupData("Upgrade?", question, true, {}, true, {})},
    {"InputPopup", InputPopupData{.title = "Password", .content = "This room has a password."}},
};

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

// Whose lobby it is.
Shared<Data2> MakePlayer() {
    const auto player = Share<Data2>();
    player->N = "RiverFox";
    player->CID = 2;
    player->CurrentCharacterLevel = 12;
    player->CurrentExp = 6;
    player->TargetExpNextLevel = 10;
    player->G = 128450;
    player->IndexVarnokStarPassed = 2;
    player->VarnokStarRewardReceived = {20};
    player->AV->SAI = 100003;
    player->WE = {std::make_shared<Data3>(1, std::uint8_t(0), 1, 1, 2, 0, "")};
    player->WE[0]->IsWeapon = true;
    player->WE[0]->PK = 1;
    player->HP = 1460;
    player->GS = 24;
    player->TotalSkillPointRemain = 28;
    for (const int skill : {1, 4, 7, 10, 12})
        player->SE.push_back(Share(Data5{.SID = skill, .LV = skill == 1 ? 3 : 2, .PSID = skill}));
    return player;
}

const Catalogue& Goods() {
    static const Catalogue catalogue;
    return catalogue;
}

/// All heroes of his account; one of them is leaving.
void FillRoster() {
    auto& saved = SaveLoadData::Data;
    saved.CharacterData = {NetworkManager::PlayerData};
    for (const auto& [name, heroClass, look] :
         {std::tuple("PineTower", 1, 100001), {"LunaWolf", 3, 100006}}) {
        const auto hero = Share(Data2(static_cast<std::uint8_t>(heroClass)));
        hero->Id = heroClass;
        hero->N = name;
        hero->CurrentCharacterLevel = 9;
        hero->AV->SAI = look;
        saved.CharacterData.push_back(hero);
    }
    const auto leaving = Share(UserSettingData());
    leaving->TimeStartDeleteCharacter =
        (NetworkManager::GetServerTime() - TimeSpan::FromSeconds(1500)).ToString("yyyy-MM-dd HH:mm:ss");
    saved.SettingOfCharacter[saved.CharacterData.back()->Id] = leaving;
    RemoteConfigManager::Config->CDC = 86400;
}

/// From the catalogue, as its owner sees it.
Shared<Data3> MakeItem(int kind, int level = 0, int units = 1) {
    static std::int64_t id = 0;
    const auto item = Goods().items.at(kind)->MakeCopy();
    item->PIID = ++id;
    item->UN = units;
    item->DUR = 88;
    item->IsGetSecondaryInformation = item->CE = true;
    item->Initialize();
    if (level > 0) item->REXP = GameData::ExpUpgradeItemDatas.at(item->G - 2)->TotalExpPerLevel.at(level);
    item->RP = EnhanceBonuses(*item, level);
    item->CalculateItemEnhanceLevel();
    item->UpdateData();
    return item;
}

void Own(InventoryTab tab, std::vector<Shared<Data3>> items) {
    for (int place = 0; const auto& item : items) item->SEQ = ++place;
    NetworkManager::PlayerData->NumberInventorySlotActive[tab] = 60;
    NetworkManager::PlayerData->InventoryItemDatas[tab] = Share(std::move(items));
}

// Patterns of all kinds, and what was painted with some of them.
void FillSkins(Data3& weapon) {
    auto& hero = *NetworkManager::PlayerData;
    for (const auto& [id, pattern] : GameData::WeaponSkinDatas)
        hero.ST.push_back(
            Share(Data17{.SSTID = id, .GR = pattern->grade, .QU = 1 + static_cast<int>(id % 7)}));
    const std::string look = R"(["0.42/0.25/0.88/1","1/0.79/0.2/1","0.31/0.89/1/1"])";
    for (const int id : {220003, 210001, 200003, 200001})
        weapon.AddWeaponSkin(Share(Data16{.WSID = id,
                                          .CO = look,
                                          .TI = "1/1",
                                          .OF = "0/0",
                                          .RO = "0",
                                          .SSTID = id,
                                          .IE = id == 220003,
                                          .PIID = weapon.PIID}));
    UserSettingManager::Current->IsTutorialWpSkin = true;
}

// What screens of items show.
void FillRecords() {
    const auto gun = MakeItem(14, 7), gem = MakeItem(232);
    const auto offer =
        Share(Data7{.ID = 1, .SID = 114, .G = 2, .CU = 1, .PR = "4800", .UT = 3, .UN = 10, .AC = 5});
    offer->ResourceAssetId = offer->SID;
    offer->Information = MakeItem(offer->SID);
    records["ItemInformationPanel"] = gun;
    records["ConfirmEquipGemPopup"] = ConfirmEquipGemPopupData{.gem = gem};
    records["ConfirmBuyItemPopup"] = offer;
    records["SkillLevelUpPopup"] = Data5{.SID = 4, .LV = 3};
    const auto& session = NetworkManager::Instance;
    session->EnhanceRespondData = Share(Respond10{.GE = gun, .RE = gun->REXP});
    gun->LastEnhanceLevel = 6;
    gun->LastEnhancePluses = gun->EnhancePluses;
    gun->LastEnhancePluses["DN"] = 6;
    std::vector<Shared<Data3>> weapons = {MakeItem(3, 2), gun, MakeItem(12, 4), MakeItem(37, 1)};
    for (const int kind : {1, 6, 11, 16, 21, 26, 31, 36, 8, 13, 20, 24}) weapons.push_back(MakeItem(kind));
    for (const int place : {2, 3}) {
        weapons[place - 1]->ISE = true;
        weapons[place - 1]->PK = place - 1;
    }
    Own(InventoryTab::Weapons, weapons);
    Own(InventoryTab::Rings, {MakeItem(87, 3), MakeItem(88)});
    Own(InventoryTab::Wings, {MakeItem(63)});
    Own(InventoryTab::Gems, {gem, MakeItem(242), MakeItem(247), MakeItem(231)});
    Own(InventoryTab::Items, {MakeItem(114, 0, 5), MakeItem(109, 0, 40)});
    std::vector<Shared<Data3>> looks;
    for (const int look : {100003, 100004, 100009})
        looks.push_back(std::make_shared<Data3>(Share(Data1{.AID = look,
                                                            .IT = 5,
                                                            .SU = 1,
                                                            .SAI = look,
                                                            .IDE = looks.empty(),
                                                            .IE = looks.empty(),
                                                            .UT = 1,
                                                            .U = 1})));
    Own(InventoryTab::Avatar, looks);
    NetworkManager::PlayerData->AV = looks[0]->AV;
    FillSkins(*gun);
}

// All that is for sale, without the pictures of the content host.
void FillShop() {
    NetworkManager::Instance->DispatchMessage(NetworkKey::ShopList, ToJson(Respond68{.Items = Goods().shop}));
    records["MonetizationPopup"] = MonetizationPopupData::For(ShopTab::Gold_Pack);
    const auto& offer = MonetizationManager::OffersOf(ShopTab::Recommended).at(0);
    offer->lobbyBackground = Texture::Load("pictures/banners/all_lobby.jpg");
    offer->ItemsInBox = {MakeItem(20), MakeItem(87), MakeItem(114, 0, 5)};
    records["MonetiLobbyPopup"] = offer;
}

// What brings gifts, some of them taken.
void FillRewards() {
    const auto gold = std::make_shared<Data3>(1000000, std::uint8_t(7), 2, 2500, 3, 1, "");
    const auto gems = std::make_shared<Data3>(1000001, std::uint8_t(7), 4, 40, 3, 2, "");
    const auto outfit = std::make_shared<Data3>(100007, std::uint8_t(5), 4, 1, 2, 0, "");
    records["ReceiveGiftPanel"] = ReceiveGiftData{
        .itemDatas = {gold, gems, MakeItem(20), outfit, MakeItem(87), MakeItem(114, 0, 5), MakeItem(63)},
        .showSummaryOnly = true,
        .summaryGrade = 5};
    records["GachaBoxPanel"] = GachaBoxPanelData{std::vector(3, GachaBoxEntry{.boxItem = MakeItem(10003)})};

    const auto& session = NetworkManager::Instance;
    session->DispatchMessage(NetworkKey::DailyLogin, ReadContent("gallery/daily_login.json"));
    session->DailyLoginRespondData->StartTime = NetworkManager::GetServerTime() - TimeSpan::FromDays(2);
    session->DailyLoginRespondData->EndTime = NetworkManager::GetServerTime() + TimeSpan::FromDays(11.2);
    session->NextDayStartTime = NetworkManager::GetServerTime().Date() + TimeSpan::FromDays(1);
    session->DailyLoginDay = 3;
    session->DailyLoginReceivedDays = {1, 2};
    session->DispatchMessage(NetworkKey::DailyQuests, ReadContent("gallery/quests.json"));
    session->DispatchMessage(NetworkKey::MailList, ReadContent("gallery/mails.json"));
}

// A room that waits for its last players.
void FillRoom() {
    records["SettingRoomPanel"] = SettingRoomPanel::OpenModeEdit;
    Respond29 room{.TId = 4821, .H = "RiverFox", .MId = 0, .M = "TEAM_DEATH_PRACTICE"};
    const char* names[] = {"RiverFox", "Ploy77", "Minh2009", "Sanjaya", "Kestrel", "Tuan88", "OakDoor"};
    for (int i = 0; i < std::ssize(names); ++i) {
        room.P.push_back(Share(Respond27{.N = names[i],
                                         .CID = static_cast<std::uint8_t>(i % 3 + 1),
                                         .TI = i % 2 + 1,
                                         .SR = i != 3,
                                         .AVI = 100001 + i,
                                         .EP = std::to_string(i * 700),
                                         .VarnokStarPoint = i * 150}));
    }
    const auto& session = NetworkManager::Instance;
    session->DispatchMessage(NetworkKey::Room, ToJson(room, JsonForm::Full));
    session->RoomInfoRespondData->Password = "2718";
}

/// A match that was won, with three cards to turn.
void FillResult() {
    const auto result = Share<Respond53>();
    result->W = MatchWinner::Team_Win_1;
    result->GameOverResult = GameOverResult::Win_MVP;
    result->MW = "RiverFox";
    result->ML = "Copperhead";
    const char* names[] = {"RiverFox", "Ploy77",     "Minh2009", "OakDoor",  "Kestrel",
                           "Tuan88",   "Copperhead", "Sanjaya",  "Marigold", "Jackdaw"};
    for (int i = 0; i < std::ssize(names); ++i)
        result->LP.push_back(Share(Data11{.N = names[i],
                                          .IsScoreLocalPlayer = i == 0,
                                          .CID = i % 3 + 1,
                                          .TI = i / 5 + 1,
                                          .K = static_cast<std::int16_t>(14 - i % 5 * 2),
                                          .D = static_cast<std::int16_t>(3 + i),
                                          .A = static_cast<std::int16_t>(i % 4),
                                          .MP = 1860 - i % 5 * 240,
                                          .VarnokStarPoint = 100 + i * 120}));
    result->LocalPlayerScore = result->LP[0];
    for (const auto& score : result->LP) GameplayController::PlayerScores[score->N] = score;
    GameplayController::TeamScore1 = 40;
    GameplayController::TeamScore2 = 31;
    result->LP[0]->G = 860;
    result->LP[0]->EXP = 420;
    result->LP[0]->LG = 1400;
    result->LP[0]->RW = "1000000,7,250,1,0/20,2,1,2,0/114,3,5,3,0";
    NetworkManager::Instance->MatchResultRespondData = result;
}

void WriteResultPages(ScoreboardPanel& result, const std::string& file) {
    for (const char* page : {" everybody", " cards", " a card"}) {
        result.Click_Next();
        RunFrames(70);
        WritePicture(Join(file, page, ".png"));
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
}

const std::vector<std::tuple<std::string, int, int, int>> racers = {
    {"Marigold", 1, 100002, 20000},   {"Jackdaw", 3, 100005, 17900},   {"RiverFox", 2, 100003, 17200},
    {"Copperhead", 2, 100004, 13600}, {"Sparkplug", 2, 100009, 10100}, {"OakDoor", 1, 100001, 7400},
    {"Ploy77", 3, 100006, 3900},      {"Minh2009", 2, 100003, 900},    {"Kettle", 1, 100007, 40}};

std::vector<Shared<Data25>> Gold(int amount) {
    return {Share(Data25{.itemType = 7, .subType = 1, .unit = amount})};
}

/// With the player in place of the racer at this place.
std::vector<Shared<Data22>> Places(int own) {
    std::vector<Shared<Data22>> places;
    for (int rank = 1; rank <= 23; ++rank) {
        const auto& [name, classId, look, score] = racers[rank % racers.size()];
        places.push_back(Share(Data22{.rank = rank,
                                      .characterID = classId,
                                      .characterName = rank == own          ? "RiverFox"
                                                       : name == "RiverFox" ? "Ember"
                                                                            : name,
                                      .score = 65 - rank * 2}));
    }
    return places;
}

// A race that runs, its last result, and rankings; the player is third everywhere.
void FillEvents() {
    auto& race = *Object::Create("Race")->Add<RaceSystem>();
    const auto session = NetworkManager::Instance;
    const auto now = NetworkManager::GetServerTime();
    session->RaceConfigRespondData =
        Share(Respond91{.lstConfig = {Share<Data29>()},
                        .dateStartRace = now - TimeSpan::FromDays(1),
                        .dateEndRace = now + TimeSpan::FromSeconds(5 * 3600 + 12 * 60 + 30),
                        .targetPoint = 20000});
    race.currentRaceType = RaceType::SCORE;
    race.targetPoint = 20000;
    race.feeJoinRace = 500;
    race.timeStart = "07:00";
    race.timeEnd = "06:59";
    race.rewardTiers = {{1, Gold(15000)}, {2, Gold(10000)}, {3, Gold(7000)}, {4, Gold(3000)}};
    race.UpdateCountdown();
    for (const auto& [name, classId, look, score] : racers) {
        race.standings.push_back(Share(Data28{.rank = static_cast<int>(race.standings.size()) + 1,
                                              .characterID = classId,
                                              .characterName = name,
                                              .score = score,
                                              .sysAvatarId = look}));
    }
    session->GetResultRaceRespondData = Share(Respond92{.rank = 3});
    session->GetResultRaceRespondData->data->playerRaces = race.standings;

    const Data24 ranking{.lstPlayer = Places(3), .rank = 3};
    session->RankingConfigRespondData = Share(Respond90{.timeStartDaily = "07:00", .timeEndDaily = "06:59"});
    session->RankingConfigRespondData->lstConfig = {Share<Data26>()};
    session->RankingConfigRespondData->rewardsConfig[RankingPeriod::DAILY][RankCategory::WINNER] = {
        {1, Gold(1000)}, {2, Gold(700)}, {3, Gold(500)}, {4, Gold(200)}};
    session->RankingResultRespondData = Share(Respond88{.lstData = {Share(ranking)}});
}

// What the server would answer to a screen that has just been opened.
void Answer(const Ref<GamePopup>& popup) {
    const auto session = NetworkManager::Instance;
    if (popup.As<RacePopup>()) {
        session->RaceStandingsRespondData = Share(Respond93{.lstData = RaceSystem::Instance->standings});
        RaceSystem::Instance->OnRaceReply(NetworkKey::RaceStandings, 0, "");
    } else if (const auto ranking = popup.As<RankingPopup>()) {
        while (GamePopup::GetTop() == popup) RunFrames(1);
        GamePopup::GetTop()->Hide(nullptr);  // it tells that there is no server
        session->DispatchMessage(NetworkKey::RankingList,
                                 ToJson(Respond89{.lstData = Places(23), .sysAvatarId = 100005}));
        ranking->OnRankingReply({}, NetworkKey::RankingList, 0);
    }
}

/// Its hero, music and first notice have made ready what every screen needs.
void PassTheLobby() {
    BuildFromFile("lobby/Hero.prefab", World::Scene());
    const auto popups = UiManager::Instance->object->Find("Popups");
    BuildFromFile("Popups/ConfirmPopup.prefab", *popups);
    const auto notice = popups->Find("ConfirmPopup")->Get<GamePopup>();
    notice->Show(true, records["ConfirmPopup"], {}, true);
    RunFrames(40);
    notice->GamePopup::Hide(nullptr);
    notice->object->Destroy();
    RunFrames(1);
}

void WriteAll(const std::filesystem::path& folder, const std::set<std::string>& wanted) {
    Scene::Load("ui/Interface.prefab");
    RunFrames(1);
    BuildFromFile("startup/Session.prefab", World::Scene());
    Object::Create("Offers")->Add<MonetizationManager>();
    BuildFromFile("lobby/Portraits.prefab", World::Scene());
    RunFrames(5);
    ChangeSceneManager::CurrentSceneType = SceneType::Main_Menu;
    if (isMeasuring) {
        PassTheLobby();
        Gpu::Stub();
    }
    FillRecords();
    FillShop();
    FillRewards();
    FillRoom();
    FillRoster();
    FillEvents();
    FillResult();
    UserSettingManager::Current->IsTutorialVarnokRoadDone = true;
    UserSettingManager::Current->IsTutorialInventoryDone = true;
    NetworkManager::PlayerData->VarnokStarPoint = 100;   // the result of the match has changed it
    GameplayController::State = GameplayState::Playing;  // or the popups of a match close at once
    for (const auto& file : std::filesystem::directory_iterator("content/Popups")) {
        const auto name = file.path().stem().string();
        if (!wanted.empty() && !wanted.contains(name)) continue;
        const auto parent = UiManager::Instance->object->Find("Popups");
        double start = ProcessorMilliseconds(CLOCK_THREAD_CPUTIME_ID);
        BuildFromFile("Popups/" + name + ".prefab", *parent);
        const double built = ProcessorMilliseconds(CLOCK_THREAD_CPUTIME_ID) - start;
        while (!PictureReading::AreAllDone()) std::this_thread::yield();
        start = ProcessorMilliseconds(CLOCK_THREAD_CPUTIME_ID);
        const auto popup = parent->Find(name)->Get<GamePopup>();
        const auto record = records.find(name);
        popup->Show(true, record == records.end() ? nullptr : record->second, {}, true);
        if (isMeasuring) {
            RunFrames(1);
            const double end = ProcessorMilliseconds(CLOCK_THREAD_CPUTIME_ID);
            std::cout << std::setw(4) << std::lround(built) << " ms to build, " << std::setw(4)
                      << std::lround(end - start) << " to show: " << name << std::endl;
            popup->GamePopup::Hide(nullptr);
            popup->object->Destroy();
            RunFrames(1);
            continue;
        }
        Answer(popup);
        RunFrames(80);
        WritePicture(folder / (name + ".png"));
        if (popup.As<ItemInformationPanel>()) WriteSkinPages(*popup, folder / name);
        if (const auto result = popup.As<ScoreboardPanel>()) WriteResultPages(*result, folder / name);
        const auto tabs = popup->object->Find("Tabs");
        for (int i = 1; tabs && i < tabs->ChildCount(); ++i) {
            tabs->Get<TabGroup>()->SelectTab(i, true);
            RunFrames(20);
            WritePicture(folder / Join(name, " ", tabs->Child(i)->name, ".png"));
        }
        popup->GamePopup::Hide(nullptr);
        ReconnectPopup::IsReconnecting = true;  // it may have been this one
        popup->object->Destroy();
        RunFrames(1);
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
    for (const auto& [width, height] : {std::pair(1920, 1080), {1024, 768}}) {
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
