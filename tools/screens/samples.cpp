/*
 * Fills the game with made-up state, so that its screens have something to show without a server.
 * FillSession puts replies into the session, goods into the bag and scores into the match, and it
 * adds to the records, which give a popup its data by name. Some replies are assigned directly;
 * others go through DispatchMessage as JSON, the way news from a server would. The player's data,
 * the session and the current match must exist before FillSession runs. Prepare then sets the few
 * values that depend on the popup about to be shown.
 */
#include "tools/screens/samples.h"

#include "engine/data/content_file.h"
#include "engine/time/time.h"
#include "game/core/app_state.h"
#include "game/core/save_load_data.h"
#include "game/core/user_setting_manager.h"
#include "game/data/game_data.h"
#include "game/data/inventory_records.h"
#include "game/data/match_records.h"
#include "game/data/match_result_records.h"
#include "game/data/remote_config_manager.h"
#include "game/data/reward_records.h"
#include "game/data/room_records.h"
#include "game/data/shop_records.h"
#include "game/events/race_system.h"
#include "game/inventory/confirm_equip_gem_popup.h"
#include "game/inventory/inventory_panel.h"
#include "game/match/gameplay.h"
#include "game/net/network_manager.h"
#include "game/rewards/gacha_box_panel.h"
#include "game/rewards/receive_gift_panel.h"
#include "game/rooms/setting_room_panel.h"
#include "game/shop/monetization_manager.h"
#include "game/shop/monetization_popup.h"
#include "game/startup/reconnect_popup.h"
#include "game/ui/confirm_delete_popup.h"
#include "game/ui/confirm_monetization_popup.h"
#include "game/ui/confirm_popup.h"
#include "game/ui/confirm_upgrade_skill_popup.h"
#include "game/ui/input_popup.h"
#include "rules/rewards.h"

namespace {

// Stands above the records because they copy it while the program starts, and globals of one file
// are built from top to bottom.
const std::string question = "Your heroes are safe: everything is saved with this account.";

// Name, class, look and score, the best first: FillEvents takes the rank from the place in this
// list. RiverFox, the player, must stay third to agree with the rank of 3 given there.
const std::vector<std::tuple<std::string, int, int, int>> racers = {
    {"Marigold", 1, 100002, 20000},   {"Jackdaw", 3, 100005, 17900},   {"RiverFox", 2, 100003, 17200},
    {"Copperhead", 2, 100004, 13600}, {"Sparkplug", 2, 100009, 10100}, {"OakDoor", 1, 100001, 7400},
    {"Ploy77", 3, 100006, 3900},      {"Minh2009", 2, 100003, 900},    {"Kettle", 1, 100007, 40}};

// Prizes in the form the rewards use: Gold(15000, 30) gives two entries, subtype 1 with 15000 and
// subtype 2 with 30, while Gold(7000) gives only the first.
std::vector<Shared<PrizeRecord>> Gold(int amount, int gems = 0) {
    std::vector<Shared<PrizeRecord>> money{Share(PrizeRecord{.itemType = 7, .subType = 1, .unit = amount})};
    if (gems > 0) money.push_back(Share(PrizeRecord{.itemType = 7, .subType = 2, .unit = gems}));
    return money;
}

}  // namespace

// What a popup is opened with, by its name. These few need neither session nor catalogue and can
// be built at the start of the program; FillSession adds the rest.
std::map<std::string, Any> records = {
    {"ConfirmPopup", ConfirmPopupData{.content = question, .showCancelButton = true}},
    {"ConfirmDeletePopup",
     ConfirmDeletePopupData{.title = "Delete the hero?", .content = question, .confirmName = "Fox"}},
    {"ConfirmMonetizationPopup", ConfirmMonetizationPopupData{.content = question}},
    {"ConfirmUpgradeSkillPopup", ConfirmUpgradeSkillPopupData("Upgrade?", question, true, {}, true, {})},
    {"InputPopup", InputPopupData{.title = "Password", .content = "This room has a password."}},
};

Shared<CharacterRecord> MakePlayer() {
    const auto player = Share<CharacterRecord>();
    player->N = "RiverFox";
    player->CID = 2;
    player->CurrentCharacterLevel = 12;
    // With 6 of 10 the bar of experience is a little more than half full.
    player->CurrentExp = 6;
    player->TargetExpNextLevel = 10;
    player->G = 128450;
    player->IndexVarnokStarPassed = 2;
    player->VarnokStarRewardReceived = {20};
    // The same look as RiverFox has among the racers and as the first outfit in FillRecords.
    player->AV->SAI = 100003;
    player->WE = {std::make_shared<ItemRecord>(1, std::uint8_t(0), 1, 1, 2, 0, "")};
    player->WE[0]->IsWeapon = true;
    player->WE[0]->PK = 1;
    player->HP = 1460;
    player->GS = 24;
    player->TotalSkillPointRemain = 28;
    for (const int skill : {1, 4, 7, 10, 12})
        player->SE.push_back(Share(SkillRecord{.SID = skill, .LV = skill == 1 ? 3 : 2, .PSID = skill}));
    return player;
}

// Twenty-three places, with the player at the rank given. With a rank outside 1 to 23 he is not in
// the list at all.
std::vector<Shared<RankingPlaceRecord>> Places(int own) {
    std::vector<Shared<RankingPlaceRecord>> places;
    for (int rank = 1; rank <= 23; ++rank) {
        // The nine racers come round again and again: rank 1 takes the second of them, rank 9 the
        // first. RiverFox would turn up at ranks 2, 11 and 20, so he is called Ember there and the
        // player's name stands only at his own rank.
        const auto& [name, classId, look, score] = racers[rank % racers.size()];
        // The score falls by two with each rank, from 63 at the first to 19 at the last, so the
        // order holds and no score is negative.
        places.push_back(Share(RankingPlaceRecord{.rank = rank,
                                                  .characterID = classId,
                                                  .characterName = rank == own          ? "RiverFox"
                                                                   : name == "RiverFox" ? "Ember"
                                                                                        : name,
                                                  .score = 65 - rank * 2}));
    }
    return places;
}

namespace {

// Built at the first call rather than at the start of the program, and then shared by all who ask.
// Its items are common property: take a copy before changing one.
const Catalogue& Goods() {
    static const Catalogue catalogue;
    return catalogue;
}

/// All heroes of his account; one of them is leaving.
void FillRoster() {
    auto& saved = SaveLoadData::Data;
    // Replaces the whole list and begins with the player himself, the same object as in the
    // session, so later changes to him show here too.
    saved.CharacterData = {NetworkManager::PlayerData};
    for (const auto& [name, heroClass, look] :
         {std::tuple("PineTower", 1, 100001), {"LunaWolf", 3, 100006}}) {
        const auto hero = Share(CharacterRecord(static_cast<std::uint8_t>(heroClass)));
        // The class serves as the id, which gives 1 and 3. The ids must differ, as the settings
        // below are found by them.
        hero->Id = heroClass;
        hero->N = name;
        hero->CurrentCharacterLevel = 9;
        hero->AV->SAI = look;
        saved.CharacterData.push_back(hero);
    }
    const auto leaving = Share(UserSettingData());
    // Counted back from the server's time, so that the wait has always been running for 25
    // minutes, whenever the screens are shown.
    leaving->TimeStartDeleteCharacter =
        (NetworkManager::GetServerTime() - TimeSpan::FromSeconds(1500)).ToString("yyyy-MM-dd HH:mm:ss");
    // Belongs to the hero added last, LunaWolf with id 3.
    saved.SettingOfCharacter[saved.CharacterData.back()->Id] = leaving;
    RemoteConfigManager::Config->CDC = 86400;
}

/// From the catalogue, as its owner sees it.
Shared<ItemRecord> MakeItem(int kind, int level = 0, int units = 1) {
    // Counts through all calls, so no two items made here have the same PIID, even if they are of
    // one kind.
    static std::int64_t id = 0;
    // An unknown kind throws here. The copy keeps the changes below out of the shared catalogue.
    const auto item = Goods().items.at(kind)->MakeCopy();
    item->WS = nullptr;  // copies share their skins
    item->PIID = ++id;
    item->UN = units;
    item->DUR = 88;
    item->IsGetSecondaryInformation = item->CE = true;
    item->Initialize();
    // The total that the table gives for this level, so that experience and level agree. The
    // tables begin with a G of 2; anything lower, or a level beyond the table, throws. Level 0
    // leaves the experience as it was copied.
    if (level > 0) item->REXP = GameData::ExpUpgradeItemDatas.at(item->G - 2)->TotalExpPerLevel.at(level);
    item->RP = EnhanceBonuses(*item, level);
    item->CalculateItemEnhanceLevel();
    item->UpdateData();
    return item;
}

// Replaces all that lies in the tab and numbers the items from 1 in the order given. The numbers
// are written into the shared items themselves, so one item must not be put into two tabs.
void Own(InventoryTab tab, std::vector<Shared<ItemRecord>> items) {
    for (int place = 0; const auto& item : items) item->SEQ = ++place;
    NetworkManager::PlayerData->NumberInventorySlotActive[tab] = 60;
    NetworkManager::PlayerData->InventoryItemDatas[tab] = Share(std::move(items));
}

// Patterns of all kinds, and what was painted with some of them.
void FillSkins(ItemRecord& weapon) {
    auto& hero = *NetworkManager::PlayerData;
    // The hero gets every pattern there is. QU depends on the id and runs from 1 to 7, never 0:
    // 220003 divides by 7 and gets 1, while 210001 leaves 1 and gets 2.
    for (const auto& [id, pattern] : GameData::WeaponSkinDatas)
        hero.ST.push_back(
            Share(SkinTextureRecord{.SSTID = id, .GR = pattern->grade, .QU = 1 + static_cast<int>(id % 7)}));
    const std::string look = R"(["0.42/0.25/0.88/1","1/0.79/0.2/1","0.31/0.89/1/1"])";
    // Four skins carry the PIID of this weapon, so it must have been given before. Only 220003 has
    // IE set.
    for (const int id : {220003, 210001, 200003, 200001})
        weapon.AddWeaponSkin(Share(WeaponSkinRecord{.WSID = id,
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
    // One gun and one gem serve several screens: what is changed on them below shows in the bag
    // and in the popups alike.
    const auto gun = MakeItem(14, 7), gem = MakeItem(232);
    const auto offer =
        Share(OfferRecord{.ID = 1, .SID = 93, .G = 2, .CU = 1, .PR = "4800", .UT = 3, .UN = 10, .AC = 5});
    offer->ResourceAssetId = offer->SID;
    // The offer knows its goods only by number; the item made here is what the popup can describe.
    offer->Information = MakeItem(offer->SID);
    records["ItemInformationPanel"] = gun;
    records["ConfirmEquipGemPopup"] = ConfirmEquipGemPopupData{.gem = gem};
    records["ConfirmBuyItemPopup"] = offer;
    records["SkillLevelUpPopup"] = SkillRecord{.SID = 4, .LV = 3};
    const auto& session = NetworkManager::Instance;
    session->EnhanceRespondData = Share(EnhanceReply{.GE = gun, .RE = gun->REXP});
    // The gun was made with level 7, so it looks as if it had just risen by one. The pluses are
    // taken over first and one is then overwritten, so that only DN can differ from what it has
    // now.
    gun->LastEnhanceLevel = 6;
    gun->LastEnhancePluses = gun->EnhancePluses;
    gun->LastEnhancePluses["DN"] = 6;
    std::vector<Shared<ItemRecord>> weapons = {MakeItem(3, 2), gun, MakeItem(12, 4), MakeItem(37, 1)};
    for (const int kind : {1, 6, 11, 16, 21, 26, 31, 36, 8, 13, 20, 24}) weapons.push_back(MakeItem(kind));
    // Places count from 1 as in Own: place 2 is the gun, which gets PK 1, and place 3 is the
    // weapon of kind 12, which gets PK 2.
    for (const int place : {2, 3}) {
        weapons[place - 1]->ISE = true;
        weapons[place - 1]->PK = place - 1;
    }
    Own(InventoryTab::Weapons, weapons);
    // The first three of the bag, as the same objects, two of them with ISE set.
    records["ConfirmSelectItemPopup"] = std::vector(weapons.begin(), weapons.begin() + 3);
    Own(InventoryTab::Rings, {MakeItem(87, 3), MakeItem(88)});
    Own(InventoryTab::Wings, {MakeItem(63)});
    Own(InventoryTab::Gems, {gem, MakeItem(242), MakeItem(247), MakeItem(231)});
    Own(InventoryTab::Items, {MakeItem(93, 0, 5), MakeItem(109, 0, 40)});
    std::vector<Shared<ItemRecord>> looks;
    for (const int look : {100003, 100004, 100009})
        looks.push_back(std::make_shared<ItemRecord>(Share(AvatarRecord{.AID = look,
                                                                        .IT = 5,
                                                                        .SU = 1,
                                                                        .SAI = look,
                                                                        .IDE = looks.empty(),
                                                                        .IE = looks.empty(),
                                                                        .UT = 1,
                                                                        .U = 1})));
    Own(InventoryTab::Avatar, looks);
    // The very record from the bag, not one that merely looks the same, so hero and bag cannot
    // disagree.
    NetworkManager::PlayerData->AV = looks[0]->AV;
    FillSkins(*gun);
}

// All that is for sale, without the pictures of the content host.
void FillShop() {
    // Sent as the server's list would be, so that the game itself sorts the goods into its tabs;
    // this must come before the tabs are asked for below.
    NetworkManager::Instance->DispatchMessage(NetworkKey::ShopList,
                                              ToJson(ShopListReply{.Items = Goods().shop}));
    records["MonetizationPopup"] = MonetizationPopupData::For(ShopTab::Gold_Pack);
    // Throws if nothing is recommended.
    const auto& offer = MonetizationManager::OffersOf(ShopTab::Recommended).at(0);
    offer->lobbyBackground = Texture::Load("pictures/banners/all_lobby.jpg");
    // Made here so that the box has contents to show: two single items and five units of kind 93.
    offer->ItemsInBox = {MakeItem(20), MakeItem(87), MakeItem(93, 0, 5)};
    records["MonetiLobbyPopup"] = offer;
}

// What brings gifts, some of them taken.
void FillRewards() {
    const auto gold = std::make_shared<ItemRecord>(1000000, std::uint8_t(7), 2, 2500, 3, 1, "");
    const auto gems = std::make_shared<ItemRecord>(1000001, std::uint8_t(7), 4, 40, 3, 2, "");
    const auto outfit = std::make_shared<ItemRecord>(100007, std::uint8_t(5), 4, 1, 2, 0, "");
    records["ReceiveGiftPanel"] = ReceiveGiftData{
        .itemDatas = {gold, gems, MakeItem(20), outfit, MakeItem(87), MakeItem(93, 0, 5), MakeItem(63)}};
    // MakeItem runs once, so the three entries share one box.
    records["GachaBoxPanel"] = GachaBoxPanelData{std::vector(3, GachaBoxEntry{.boxItem = MakeItem(10002)})};

    const auto& session = NetworkManager::Instance;
    // The message must come first: it creates the reply whose times are then replaced.
    session->DispatchMessage(NetworkKey::DailyLogin, ReadContent("gallery/daily_login.json"));
    // Set around the present, because times written in a file would run out. Begun two days ago,
    // the calendar is at its third day, with the first two already taken.
    session->DailyLoginRespondData->StartTime = NetworkManager::GetServerTime() - TimeSpan::FromDays(2);
    session->DailyLoginRespondData->EndTime = NetworkManager::GetServerTime() + TimeSpan::FromDays(11.2);
    // The coming midnight by the server's clock.
    session->NextDayStartTime = NetworkManager::GetServerTime().Date() + TimeSpan::FromDays(1);
    session->DailyLoginDay = 3;
    session->DailyLoginReceivedDays = {1, 2};
    session->DispatchMessage(NetworkKey::DailyQuests, ReadContent("gallery/quests.json"));
    session->DispatchMessage(NetworkKey::MailList, ReadContent("gallery/mails.json"));
}

// A room that waits for its last players.
void FillRoom() {
    records["SettingRoomPanel"] = SettingRoomPanel::OpenModeEdit;
    RoomRecord room{.TId = 4821, .H = "RiverFox", .MId = 0, .M = "TEAM_DEATH_PRACTICE"};
    const char* names[] = {"RiverFox", "Ploy77", "Minh2009", "Sanjaya", "Kestrel", "Tuan88", "OakDoor"};
    // By their index: TI goes 1, 2, 1 and so on, which gives four players a 1 and three a 2. Only
    // Sanjaya, at index 3, has SR unset, so both states can be seen.
    for (int i = 0; i < std::ssize(names); ++i) {
        room.P.push_back(Share(RoomPlayerRecord{.N = names[i],
                                                .CID = static_cast<std::uint8_t>(i % 3 + 1),
                                                .TI = i % 2 + 1,
                                                .SR = i != 3,
                                                .AVI = 100001 + i,
                                                .EP = std::to_string(i * 700),
                                                .VarnokStarPoint = i * 150}));
    }
    const auto& session = NetworkManager::Instance;
    session->DispatchMessage(NetworkKey::Room, ToJson(room, JsonForm::Full));
    // Set on the record that the message has just created, hence after it.
    session->RoomInfoRespondData->Password = "2718";
}

/// A match that was won, with three cards to turn.
void FillResult() {
    const auto result = Share<MatchResultNews>();
    result->W = MatchWinner::Team_Win_1;
    result->GameOverResult = GameOverResult::Win_MVP;
    result->MW = "RiverFox";
    result->ML = "Copperhead";
    const char* names[] = {"RiverFox", "Ploy77",     "Minh2009", "OakDoor",  "Kestrel",
                           "Tuan88",   "Copperhead", "Sanjaya",  "Marigold", "Jackdaw"};
    // The first five names get TI 1 and the others TI 2, and within each five the numbers fall: K
    // goes 14, 12, 10, 8, 6 and MP goes from 1860 down to 900.
    for (int i = 0; i < std::ssize(names); ++i)
        result->LP.push_back(Share(ScoreRecord{.N = names[i],
                                               .IsScoreLocalPlayer = i == 0,
                                               .CID = i % 3 + 1,
                                               .TI = i / 5 + 1,
                                               .K = static_cast<std::int16_t>(14 - i % 5 * 2),
                                               .D = static_cast<std::int16_t>(3 + i),
                                               .A = static_cast<std::int16_t>(i % 4),
                                               .MP = 1860 - i % 5 * 240,
                                               .VarnokStarPoint = 100 + i * 120}));
    // The same object as the first in the list, so the G, EXP, LG and RW set further down appear
    // in both.
    result->LocalPlayerScore = result->LP[0];
    // Kept by name, so the names above must all differ or one score would replace another.
    for (const auto& score : result->LP) Gameplay::Current->Book.scores[score->N] = score;
    // Agrees with the winner set above, Team_Win_1.
    Gameplay::Current->TeamScore1 = 40;
    Gameplay::Current->TeamScore2 = 31;
    records["ScoreboardPanel"] = Gameplay::Current;
    records["CountdownRespawnPopup"] = PlayerHitNews{.N = "Copperhead", .SI = 3};
    result->LP[0]->G = 860;
    result->LP[0]->EXP = 420;
    result->LP[0]->LG = 1400;
    // Three groups between slashes, for the three cards.
    result->LP[0]->RW = "1000000,7,250,1,0/20,2,1,2,0/93,3,5,3,0";
    NetworkManager::Instance->MatchResultRespondData = result;
}

// A race that runs, its last result, and rankings; the player is third everywhere.
void FillEvents() {
    auto& race = *Object::Create("Race")->Add<RaceSystem>();
    const auto session = NetworkManager::Instance;
    // Taken once, so that the start and the end of the race are measured from the same moment.
    const auto now = NetworkManager::GetServerTime();
    session->RaceConfigRespondData =
        Share(RaceConfigReply{.lstConfig = {Share<RacePrizesRecord>()},
                              .dateStartRace = now - TimeSpan::FromDays(1),
                              .dateEndRace = now + TimeSpan::FromSeconds(5 * 3600 + 12 * 60 + 30),
                              .targetPoint = 20000});
    race.currentRaceType = RaceType::SCORE;
    race.targetPoint = 20000;
    race.feeJoinRace = 500;
    race.timeStart = "07:00";
    race.timeEnd = "06:59";
    // Four tiers, the first two with gems as well, so that both kinds of prize can be seen.
    race.rewardTiers = {{1, Gold(15000, 30)}, {2, Gold(10000, 20)}, {3, Gold(7000)}, {4, Gold(3000)}};
    // Comes after the dates and hours above, so that the countdown is worked out from them.
    race.UpdateCountdown();
    for (const auto& [name, classId, look, score] : racers) {
        // The rank is the number of those already there plus one: Marigold gets 1 and RiverFox,
        // the third, gets 3.
        race.standings.push_back(Share(RacerRecord{.rank = static_cast<int>(race.standings.size()) + 1,
                                                   .characterID = classId,
                                                   .characterName = name,
                                                   .score = score,
                                                   .sysAvatarId = look}));
    }
    session->GetResultRaceRespondData = Share(RaceResultReply{.rank = 3});
    // The last result shows the same racers as the running race, where the player is third as
    // well.
    session->GetResultRaceRespondData->data->playerRaces = race.standings;

    // The rank is given twice, to Places and to the record, and both must be the same.
    const RankingResultRecord ranking{.lstPlayer = Places(3), .rank = 3};
    session->RankingConfigRespondData =
        Share(RankingConfigReply{.timeStartDaily = "07:00", .timeEndDaily = "06:59"});
    session->RankingConfigRespondData->lstConfig = {Share<RankingPrizesRecord>()};
    // Only the daily ranking of winners has prizes; a screen of another period or category finds
    // none here.
    session->RankingConfigRespondData->rewardsConfig[RankingPeriod::DAILY][RankCategory::WINNER] = {
        {1, Gold(1000, 4)}, {2, Gold(700, 3)}, {3, Gold(500, 2)}, {4, Gold(200)}};
    session->RankingResultRespondData = Share(RankingResultReply{.lstData = {Share(ranking)}});
}

}  // namespace

// To be called once the player is in the session and a match exists. FillRoster puts that same
// player into the list of heroes, so it does not matter that his bag is filled before and his
// result after it.
void FillSession() {
    FillRecords();
    FillShop();
    FillRewards();
    FillRoom();
    FillRoster();
    FillEvents();
    FillResult();
    UserSettingManager::Current->IsTutorialVarnokRoadDone = true;
    UserSettingManager::Current->IsTutorialInventoryDone = true;
    NetworkManager::PlayerData->VarnokStarPoint = 100;  // the result of the match has changed it
}

// Sets every value anew at each call, so nothing is left over from the popup before. Call it
// shortly before the popup opens, because the times count from now: 4 seconds to the respawn and 5
// to the start of the match.
void Prepare(const std::string& popup) {
    auto& match = *Gameplay::Current;
    // The countdown to the start belongs to a match that is not yet running; the others are shown
    // over one that is.
    match.State = popup == "CountdownStartPopup" ? GameplayState::None : GameplayState::Playing;
    match.RespawnTime = Time::Now() + 4;
    AppState::MatchStartTime = NetworkManager::GetServerTime() + TimeSpan::FromSeconds(5);
    InventoryPanel::Mode =
        popup == "ConfirmSelectItemPopup" ? InventoryActionMode::Repair_Item : InventoryActionMode::Normal;
    ReconnectPopup::IsReconnecting = popup != "WarningAfkPopup";  // there is no server to miss
}

// Chosen so that the list shows its different cases: a long name, numbers of six and seven digits,
// one to ten players, open and locked rooms, idle and playing ones. Ploy77's room is locked and
// playing at once.
std::vector<Shared<ListedRoomRecord>> ListedRooms() {
    using enum RoomState;
    const auto room = [](int number, const char* host, GameMode mode, int map, int players, bool isLocked,
                         RoomState state) {
        return Share(ListedRoomRecord{.RID = number,
                                      .H = host,
                                      .GID = std::string(NameOf(mode)),
                                      .MID = map,
                                      .NP = players,
                                      .RP = isLocked,
                                      .ST = state});
    };
    return {room(734'512, "Kestrel", GameMode::TEAM_DEATH_PRACTICE, 0, 3, false, Idle),
            room(1'000'731, "Wolfgangamadeus", GameMode::CONTENTION_PRACTICE, 1, 1, false, Idle),
            room(734'498, "Minh2009", GameMode::OCCUPY_PRACTICE, 0, 7, true, Idle),
            room(734'401, "OakDoor", GameMode::TEAM_DEATH_PRACTICE, 1, 10, false, Idle),
            room(998'764, "Ploy77", GameMode::TEAM_DEATH_PRACTICE, 2, 10, true, Playing),
            room(734'377, "Sanjaya", GameMode::OCCUPY_PRACTICE, 1, 4, false, Playing)};
}
