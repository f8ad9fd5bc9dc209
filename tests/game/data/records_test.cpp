/*
 * Checks that the records exchanged with the server survive the way to JSON and back. A list of
 * record types is walked through their run-time descriptions, so the first two tests need no code
 * for a single type: they make a record, fill it or read a text into it, and compare the JSON. The
 * tests after them pin down exact texts, default values and the numbers of the message keys.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <regex>

#include "engine/data/json.h"
#include "engine/storage/file.h"
#include "game/data/account_records.h"
#include "game/data/character_records.h"
#include "game/data/friend_records.h"
#include "game/data/inventory_records.h"
#include "game/data/match_records.h"
#include "game/data/match_result_records.h"
#include "game/data/ranking_records.h"
#include "game/data/reward_records.h"
#include "game/data/room_records.h"
#include "game/data/shop_records.h"
#include "game/data/sign_in_records.h"
#include "game/data/skill_records.h"

namespace {

// A record type without its C++ name: the description that reads and writes it, and a function
// that makes a new one with default values.
struct Record {
    const Type& type;
    std::shared_ptr<void> (*make)();
};

template <class... Records>
std::vector<Record> Each() {
    // The pack expands to one entry for each type. The lambda captures nothing and can therefore
    // become a plain function pointer, and the shared_ptr<void> still destroys the object as its
    // real type.
    return {
        {TypeOf<Records>(), [] { return std::static_pointer_cast<void>(std::make_shared<Records>()); }}...};
}

// The two tests that loop over all types see only what is named here, so a new record has to be
// added to be covered by them.
const auto records =
    Each<AvatarRecord, CharacterRecord, ItemRecord, EnhanceNeedsRecord, SkillRecord, MailRecord, OfferRecord,
         PurchaseLineRecord, BoxContentRecord, Data10, ScoreRecord, TakenStackRecord, RemainingStackRecord,
         OfflineScoreRecord, Data15, WeaponSkinRecord, SkinTextureRecord, ListedRoomRecord, FriendRecord,
         QuestRewardRecord, QuestRecord, RankingPlaceRecord, AchievementRecord, RankingResultRecord,
         PrizeRecord, RankingPrizesRecord, RankingTimesRecord, RacerRecord, RacePrizesRecord, RaceRecord,
         RaceResultRecord, DeviceSessionRequest, SignInRequest, LinkAccountRequest, ReadMailRequest,
         MailRequest, GemSocketRequest, CombineGemsRequest, EnhanceRequest, GiftCodeRequest,
         FriendServiceRequest, FriendListRequest, AnswerFriendRequest, FriendSearchRequest,
         BoxContentsRequest, CreateCharacterRequest, SelectCharacterRequest, DeleteCharacterRequest,
         StarRewardRequest, InventoryOrderRequest, Request19, EquipmentRequest, RepairItemsRequest,
         DeleteItemsRequest, ItemDetailRequest, WearAvatarRequest, AutoMatchRequest, EnterRoomRequest,
         ChangeTeamRequest, PlayerInfoRequest, StartMatchRequest, LeaveRoomRequest, MoveSamplesRequest,
         HitPlayerRequest, BulletHitObstacleRequest, HitMachineHealRequest, Request35, SwitchWeaponRequest,
         ReloadWeaponRequest, UseSkillRequest, PlaceMachineHealRequest, PlaceSnareRequest,
         AskMachineHealRequest, FallRequest, UseItemRequest, AssistOrRevengeRequest, ResultRewardRequest,
         RemoveSnareRequest, Request47, PurchaseRequest, OfflineResultRequest, LoginRequest,
         ShareItemsRequest, TakeBackItemsRequest, CreateWeaponSkinRequest, EditWeaponSkinRequest,
         WearWeaponSkinRequest, TakeOffWeaponSkinsRequest, CreateRoomRequest, InviteFriendRequest,
         JoinRoomRequest, RoomSettingsRequest, KickPlayerRequest, ChangeHostRequest, FriendsByIdRequest,
         DailyLoginRewardRequest, QuestRequest, CloseMatchRequest, RankingListRequest, RaceStandingsRequest,
         HandshakeReply, DeviceSessionReply, ServerTimeReply, SignInReply, LoginReply, MailListReply,
         ReadMailReply, MailAttachmentsReply, EnhanceReply, PenanceReply, GiftCodeReply, FriendListReply,
         FriendSearchReply, PurchaseReply, BoxContentsReply, AvatarListReply, CreateCharacterReply, Respond19,
         StarPointsReply, StarRewardReply, InventoryReply, EquipmentReply, DeleteItemsReply, ItemDetailReply,
         ItemKindsReply, RoomPlayerRecord, MatchTimeNews, RoomRecord, PlayerInfoReply, ChangeTeamReply,
         TeamChangedNews, ReadyChangedNews, MatchCountdownNews, PlayerSpawnedNews, OtherPlayerMovedNews,
         PlayerHitNews, OtherBulletHitObstacleNews, MachineHealHitNews, Respond40, SwitchWeaponReply,
         ReloadWeaponReply, HealSkillNews, ShockWaveNews, BuffNews, MachineHealPlacedNews, SnarePlacedNews,
         MachineHealedNews, PlayerFellNews, UseItemReply, ItemHealedNews, PlayerLeftNews, MatchResultNews,
         ResultRewardReply, SpawnInfoReply, UseSkillReply, ShieldBuffNews, GallopBuffNews, TenacityBuffNews,
         PoisonDebuffNews, SnareRemovedNews, ContentionScoreNews, ContentionCaptureNews, OccupyScoreNews,
         OccupyFlagsNews, OccupyScorersNews, MatchCancelledNews, ShopListReply, SelectCharacterReply,
         OfflineResultReply, SharedItemsReply, ShareItemsReply, TakeBackItemsReply, Respond74, Respond75,
         WeaponSkinReply, RoomInvitationNews, RoomListReply, RoomSettingsChangedNews, HostChangedNews,
         DailyLoginReply, DailyLoginRewardReply, DailyQuestsReply, QuestRewardReply, NewQuestReply, Respond86,
         PreviousRanksReply, RankingResultReply, RankingListReply, RankingConfigReply, RaceConfigReply,
         RaceResultReply, RaceStandingsReply, JoinRaceReply, Respond, DailyQuestInfo, PlayerInfo>();

/// Gives every field a value of its own.
void Fill(const Type& type, void* value, int& next) {
    // The function calls itself for nested types and counts on with the same number, so
    // neighbouring fields differ and a mix-up between them shows in the text. A record that held a
    // shared record of its own type would never come to an end here.
    switch (type.kind) {
        case Type::Kind::Bool:
            *static_cast<bool*>(value) ^= true;
            break;
        case Type::Kind::Integer:
            // The remainder lies between 0 and 119, which fits even a signed integer of one byte;
            // 119 is followed by 0.
            type.set(value, ++next % 120);
            break;
        case Type::Kind::Enumeration:
            *static_cast<int*>(value) = ++next;
            break;
        case Type::Kind::Real:
            // Going through the reader lets the type decide how wide the number is. The 41st
            // value, for example, is read from 41.1 and so has a fraction to lose.
            FromJson(std::to_string(++next) + ".1", type, value);
            break;
        case Type::Kind::Text:
            *static_cast<std::string*>(value) = "\"ế\" " + std::to_string(++next);
            break;
        case Type::Kind::Record:
            for (const auto& field : type.members().Fields()) Fill(*field.type, field.In(value), next);
            break;
        case Type::Kind::Shared:
            // Resizing to 1 creates the object that the pointer is to hold; before that there may
            // be nothing to fill.
            type.resize(value, 1);
            Fill(*type.item, type.items(value).first, next);
            break;
        case Type::Kind::List:
            // Two elements, so that their order counts as well. The element type is known only at
            // run time, so the second is found by stepping its size in bytes.
            type.resize(value, 2);
            for (int i = 0; i < 2; ++i) {
                Fill(*type.item, static_cast<std::byte*>(type.items(value).first) + i * type.item->size,
                     next);
            }
            break;
        // Fields of other kinds keep the value that they were made with.
        default:
            break;
    }
}

// The text stands in for the record when two of them are compared, so the records need no
// comparison of their own.
std::string JsonText(const Record& record, const std::shared_ptr<void>& value) {
    return ToJson(record.type, value.get(), JsonForm::Plain);
}

}  // namespace

TEST(Records, AreReadBackAsTheyWereWritten) {
    // The number runs on through all records instead of starting again for each.
    int next = 0;
    for (const auto& record : records) {
        // The received record starts from the defaults, so a field that is written but not read
        // back makes the second text differ.
        const auto sent = record.make(), received = record.make();
        Fill(record.type, sent.get(), next);
        const auto text = JsonText(record, sent);
        FromJson(text, record.type, received.get());
        EXPECT_EQ(JsonText(record, received), text);
    }
}

TEST(Records, KeepWhatATextDoesNotHoldAndRefuseWhatDoesNotFit) {
    for (const auto& record : records) {
        const auto untouched = record.make();
        std::string nulls, wrong;
        for (const auto& field : record.type.members().Fields()) {
            // Each entry ends with a comma, and the unknown key put behind them closes the list,
            // so the text is valid even for a record without fields.
            nulls += "\"" + std::string(field.name) + "\":null,";
        }
        FromJson("{" + nulls + "\"Unknown\":[{}]}", record.type, untouched.get());
        // Neither a null nor an unknown key may change anything: the record must still read like a
        // new one.
        EXPECT_EQ(JsonText(record, untouched), JsonText(record, record.make()));

        for (const auto& field : record.type.members().Fields()) {
            // Fields of this kind are left out, as a value under their name is not expected to be
            // refused.
            if (field.type->kind == Type::Kind::Local) continue;
            const bool isBool = field.type->kind == Type::Kind::Bool;
            // One wrong value does for all kinds: true fits nothing but a bool, and a bool gets
            // the number 7.
            const auto text = "{\"" + std::string(field.name) + (isBool ? "\":7}" : "\":true}");
            // A new record for each field, so that a read that broke off cannot affect the next.
            // It lives until the whole expression is done.
            EXPECT_THROW(FromJson(text, record.type, record.make().get()), std::runtime_error) << text;
        }
    }
}

TEST(Records, TravelUnderTheirShortKeys) {
    ListedRoomRecord room;
    room.RID = 5;
    room.ST = RoomState::Playing;
    const struct {
        std::string written;
        const char* expected;
    } cases[] = {
        {ToJson(Respond()), R"({"EC":0,"EM":""})"},
        {ToJson(room), R"({"RID":5,"H":"","GID":"","GameMode":0,"MID":0,"NP":0,"RP":false,"ST":2})"},
        {ToJson(LeaveRoomRequest{.L = LeaveRoomRequest::LeaveRoomType_PlayerLeave}), R"({"L":2})"},
        {ToJson(EquipmentRequest{.Items = {{1001, 1}, {1002, 2}}}, JsonForm::Full),
         R"({"Items":{"1001":1,"1002":2}})"},
        {ToJson(MoveSamplesRequest{.N = "a", .TI = 2}), R"({"SP":"","R":"","V":"","N":"a","TI":2,"P":[]})"},
        {ToJson(ShopListReply()), R"({"EC":0,"EM":"","Items":[],"NumberItemFreeInShop":0})"},
        {ToJson(PlayerSpawnedNews()),
         R"({"EC":0,"EM":"","P":"","N":"","HP":0,"Position":{"x":0,"y":0,"z":0},)"
         R"("Rotation":{"x":0,"y":0,"z":0}})"},
        {ToJson(MailRecord()), R"({"ID":0,"SD":"","SJ":"","ST":"","IO":false,"IT":false,"IR":false})"},
    };
    for (const auto& [written, expected] : cases) EXPECT_EQ(written, expected);
}

TEST(Records, TellWhatAReplyLeavesOut) {
    const auto reply = FromJson<ItemDetailReply>(R"({"Refit":{"CON":3}})");
    // A shared record that the text does not mention stays null, while one that is mentioned is
    // created and filled.
    EXPECT_FALSE(reply.Ide);
    EXPECT_EQ(reply.Refit->CON, 3);
    // The default is -1 and not 0, so an absent MId can be told from a 0 that was sent.
    EXPECT_EQ(FromJson<SpawnInfoReply>("{}").MId, -1);
    EXPECT_EQ(FromJson<LoginReply>("{}").P.size(), 0u);
    // These two nested objects exist from the start, so they can be followed even when the text
    // was empty.
    EXPECT_EQ(FromJson<CharacterRecord>("{}").ScoreLastBattle->HighestLastRank->rank, 0);
}

TEST(Records, HaveKeysWithNumbersOfTheirOwn) {
    // The first group is the name and the second the number. The dot does not match a line end, so
    // a declaration has to stand on one line to be found.
    const std::regex key(R"(MessageKey<.*> (\w+)\{(\d+)\};)");
    std::map<std::string, std::string> names;
    // The path is relative, so the test has to run in the folder that holds game; otherwise the
    // iterator throws.
    for (const auto& file : std::filesystem::directory_iterator("game/data")) {
        if (file.path().extension() != ".h") continue;
        // The matches point into this text, so it needs a name that outlives the loop.
        const auto text = ReadFile(file.path());
        for (std::sregex_iterator it(text.begin(), text.end(), key), end; it != end; ++it) {
            // The number is the key. If it is taken, emplace leaves the earlier entry and returns
            // it, which lets the message show both names.
            const auto [known, isNew] = names.emplace((*it)[2], (*it)[1]);
            EXPECT_TRUE(isNew) << (*it)[1] << " and " << known->second << " are both " << known->first;
        }
    }
    // Proves that the pattern found something; without it a changed way of declaring keys would
    // let the test pass on nothing.
    EXPECT_TRUE(names.contains("22"));
}
