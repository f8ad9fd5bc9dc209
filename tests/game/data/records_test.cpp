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

struct Record {
    const Type& type;
    std::shared_ptr<void> (*make)();
};

template <class... Records>
std::vector<Record> Each() {
    return {
        {TypeOf<Records>(), [] { return std::static_pointer_cast<void>(std::make_shared<Records>()); }}...};
}

const auto records =
    Each<Data1, Data2, Data3, Data4, Data5, Data6, Data7, Data8, Data9, Data10, Data11, Data12, Data13,
         Data14, Data15, Data16, Data17, Data18, Data19, Data20, Data21, Data22, Data23, Data24, Data25,
         Data26, Data27, Data28, Data29, Data30, Data31, Request0, Request1, Request2, Request3, Request4,
         Request5, Request6, Request7, Request8, Request9, Request10, Request11, Request12, Request13,
         Request14, Request15, Request16, Request17, Request18, Request19, Request20, Request21, Request22,
         Request23, Request24, Request25, Request26, Request27, Request28, Request29, Request30, Request31,
         Request32, Request33, Request34, Request35, Request36, Request37, Request38, Request39, Request40,
         Request41, Request42, Request43, Request44, Request45, Request46, Request47, Request48, Request49,
         Request50, Request51, Request52, Request53, Request54, Request55, Request56, Request57, Request58,
         Request59, Request60, Request61, Request62, Request63, Request64, Request65, Request66, Request67,
         Request68, Respond1, Respond3, Respond4, Respond5, Respond6, Respond7, Respond8, Respond9, Respond10,
         Respond11, Respond12, Respond13, Respond14, Respond15, Respond16, Respond17, Respond18, Respond19,
         Respond20, Respond21, Respond22, Respond23, Respond24, Respond25, Respond26, Respond27, Respond28,
         Respond29, Respond30, Respond31, Respond32, Respond33, Respond34, Respond35, Respond36, Respond37,
         Respond38, Respond39, Respond40, Respond41, Respond42, Respond43, Respond44, Respond45, Respond46,
         Respond47, Respond48, Respond49, Respond50, Respond51, Respond52, Respond53, Respond54, Respond55,
         Respond56, Respond57, Respond58, Respond59, Respond60, Respond61, Respond62, Respond63, Respond64,
         Respond65, Respond66, Respond67, Respond68, Respond69, Respond70, Respond71, Respond72, Respond73,
         Respond74, Respond75, Respond76, Respond77, Respond78, Respond79, Respond80, Respond81, Respond82,
         Respond83, Respond84, Respond85, Respond86, Respond87, Respond88, Respond89, Respond90, Respond91,
         Respond92, Respond93, Respond94, Respond, DailyQuestInfo, PlayerInfo>();

/// Gives every field a value of its own.
void Fill(const Type& type, void* value, int& next) {
    switch (type.kind) {
        case Type::Kind::Bool:
            *static_cast<bool*>(value) ^= true;
            break;
        case Type::Kind::Integer:
            type.set(value, ++next % 120);
            break;
        case Type::Kind::Enumeration:
            *static_cast<int*>(value) = ++next;
            break;
        case Type::Kind::Real:
            FromJson(std::to_string(++next) + ".1", type, value);
            break;
        case Type::Kind::Text:
            *static_cast<std::string*>(value) = "\"ế\" " + std::to_string(++next);
            break;
        case Type::Kind::Record:
            for (const auto& field : type.members().Fields()) Fill(*field.type, field.In(value), next);
            break;
        case Type::Kind::Shared:
            type.resize(value, 1);
            Fill(*type.item, type.items(value).first, next);
            break;
        case Type::Kind::List:
            type.resize(value, 2);
            for (int i = 0; i < 2; ++i) {
                Fill(*type.item, static_cast<std::byte*>(type.items(value).first) + i * type.item->size,
                     next);
            }
            break;
        default:
            break;
    }
}

std::string JsonText(const Record& record, const std::shared_ptr<void>& value) {
    return ToJson(record.type, value.get(), JsonForm::Plain);
}

}  // namespace

TEST(Records, AreReadBackAsTheyWereWritten) {
    int next = 0;
    for (const auto& record : records) {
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
            nulls += "\"" + std::string(field.name) + "\":null,";
        }
        FromJson("{" + nulls + "\"Unknown\":[{}]}", record.type, untouched.get());
        EXPECT_EQ(JsonText(record, untouched), JsonText(record, record.make()));

        for (const auto& field : record.type.members().Fields()) {
            if (field.type->kind == Type::Kind::Local) continue;
            const bool isBool = field.type->kind == Type::Kind::Bool;
            const auto text = "{\"" + std::string(field.name) + (isBool ? "\":7}" : "\":true}");
            EXPECT_THROW(FromJson(text, record.type, record.make().get()), std::runtime_error) << text;
        }
    }
}

TEST(Records, TravelUnderTheirShortKeys) {
    Data18 room;
    room.RID = 5;
    room.ST = RoomState::Playing;
    const struct {
        std::string written;
        const char* expected;
    } cases[] = {
        {ToJson(Respond()), R"({"EC":0,"EM":""})"},
        {ToJson(room), R"({"RID":5,"H":"","GID":"","GameMode":0,"MID":0,"NP":0,"RP":false,"ST":2})"},
        {ToJson(Request30{.L = Request30::LeaveRoomType_PlayerLeave}), R"({"L":2})"},
        {ToJson(Request20{.Items = {{1001, 1}, {1002, 2}}}, JsonForm::Full),
         R"({"Items":{"1001":1,"1002":2}})"},
        {ToJson(Request31{.N = "a", .TI = 2}), R"({"SP":"","R":"","V":"","N":"a","TI":2,"P":[]})"},
        {ToJson(Respond68()), R"({"EC":0,"EM":"","Items":[],"NumberItemFreeInShop":0})"},
        {ToJson(Respond35()), R"({"EC":0,"EM":"","P":"","N":"","HP":0,"Position":{"x":0,"y":0,"z":0},)"
                              R"("Rotation":{"x":0,"y":0,"z":0}})"},
        {ToJson(Data6()), R"({"ID":0,"SD":"","SJ":"","ST":"","IO":false,"IT":false,"IR":false})"},
    };
    for (const auto& [written, expected] : cases) EXPECT_EQ(written, expected);
}

TEST(Records, TellWhatAReplyLeavesOut) {
    const auto reply = FromJson<Respond25>(R"({"Refit":{"CON":3}})");
    EXPECT_FALSE(reply.Ide);
    EXPECT_EQ(reply.Refit->CON, 3);
    EXPECT_EQ(FromJson<Respond55>("{}").MId, -1);
    EXPECT_EQ(FromJson<Respond6>("{}").P.size(), 0u);
    EXPECT_EQ(FromJson<Data2>("{}").ScoreLastBattle->HighestLastRank->rank, 0);
}

TEST(Records, HaveKeysWithNumbersOfTheirOwn) {
    const std::regex key(R"(MessageKey<.*> (\w+)\{(\d+)\};)");
    std::map<std::string, std::string> names;
    for (const auto& file : std::filesystem::directory_iterator("game/data")) {
        if (file.path().extension() != ".h") continue;
        const auto text = ReadFile(file.path());
        for (std::sregex_iterator it(text.begin(), text.end(), key), end; it != end; ++it) {
            const auto [known, isNew] = names.emplace((*it)[2], (*it)[1]);
            EXPECT_TRUE(isNew) << (*it)[1] << " and " << known->second << " are both " << known->first;
        }
    }
    EXPECT_TRUE(names.contains("22"));
}
