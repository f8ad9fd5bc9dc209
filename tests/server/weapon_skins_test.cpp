/*
 * Sends weapon skin requests to a server as one player and checks the reply codes together with
 * what the character's record holds afterwards. The fixture grants gold, two weapons of one kind
 * and twenty of each pattern, so a refusal comes from what a test takes away or asks wrongly.
 * Paint comes first in most paths, because wearing, editing and removing need the WSID from its
 * reply.
 */
#include "engine/data/text.h"
#include "game/data/inventory_records.h"
#include "game/data/room_records.h"
#include "tests/server/test_player.h"

class WeaponSkins : public ServerTest {
protected:
    static constexpr int gold = 1000000, hornet = 3, stripes = 200001, waves = 200003, lightning = 220003;

    WeaponSkins() {
        Own(gold, 50'000);
        Own(hornet);
        Own(hornet);
        for (const int pattern : {stripes, waves, lightning}) Own(pattern, 20);
        weapon = ItemId(hornet);
    }
    // Reads the weapon field at each call, so a test that sets it to another item paints that one
    // from then on.
    WeaponSkinReply Paint(int pattern, const std::string& colors = R"(["1/0/0/1","0/1/0/1","0/0/1/1"])") {
        return Ask<WeaponSkinReply>(
            NetworkKey::CreateWeaponSkin,
            CreateWeaponSkinRequest{
                .SSTID = pattern, .PIID = weapon, .CO = colors, .TI = "1/1", .OF = "0/0", .RO = "12.5"});
    }
    int CodeOf(int key, const auto& request) { return Ask(key, request).EC; }
    // Gives all worn skins and not the first one, so that two worn at once would show up in the
    // comparison.
    std::vector<std::int64_t> Worn() {
        std::vector<std::int64_t> ids;
        for (const auto& skin : Hero().Skins) {
            if (skin.IE) ids.push_back(skin.WSID);
        }
        return ids;
    }
    // The pattern must have a record with the hero, since the result of the search is used without
    // a look at it.
    int Left(int pattern) {
        return std::ranges::find(Hero().SkinTextures, pattern, &SkinTextureRecord::SSTID)->QU;
    }

    std::int64_t weapon = 0;
};

TEST_F(WeaponSkins, CostGoldAndAPatternEachTime) {
    const auto before = Hero().Gold;
    const auto painted = Paint(waves);
    EXPECT_EQ(painted.EC, 0);
    EXPECT_EQ(painted.G, before - 6000);
    const auto changed = Ask<WeaponSkinReply>(
        NetworkKey::EditWeaponSkin, EditWeaponSkinRequest{.WSID = painted.WSID,
                                                          .CO = R"(["0/0/0/1","0/0/0/1","0/0/0/1"])",
                                                          .TI = "2/2",
                                                          .OF = "0.5/0",
                                                          .RO = "0"});
    // Editing costs as much as painting: twice 6000 gold, and two of the twenty patterns, which
    // leaves 18.
    EXPECT_EQ(changed.G, before - 12'000);
    EXPECT_EQ(Left(waves), 18);
    ASSERT_EQ(Hero().Skins.size(), 1u);
    EXPECT_EQ(Hero().Skins[0].TI, "2/2");
}

TEST_F(WeaponSkins, AreRefusedWithoutWhatTheyNeed) {
    constexpr int cannotPay = 42, usedUp = 55, unknown = 56, unfit = 58;
    const auto before = Hero().Gold;
    EXPECT_EQ(Paint(lightning).EC, unfit) << "too good for this weapon";
    EXPECT_EQ(Paint(7).EC, unfit);
    // The last colour is 0.111... with 9000 digits, which is a number between 0 and 1, so it is
    // the length that has to be refused.
    const auto ofManyDigits = Join(R"(["1/0/0/1","0/1/0/1","0.)", std::string(9000, '1'), R"(/0/0/1"])");
    for (const std::string colors :
         {"", "[]", R"(["1/0/0/1"])", R"(["1/0/0/1","0/1/0/1","a/b/c/d"])", ofManyDigits.c_str()})
        EXPECT_NE(Paint(stripes, colors).EC, 0) << colors;
    EXPECT_EQ(CodeOf(NetworkKey::WearWeaponSkin, WearWeaponSkinRequest{99}), unknown);
    // A refusal must cost nothing, neither gold nor a pattern.
    EXPECT_EQ(Hero().Gold, before);
    EXPECT_EQ(Left(stripes), 20);

    for (int i = 0; i < 6; ++i) EXPECT_EQ(Paint(stripes).EC, 0);
    EXPECT_NE(Paint(stripes).EC, 0) << "a weapon of grade 3 has six places";
    // The first weapon is full now. The loop keeps the last hornet it finds, so that the next
    // refusals come from gold and patterns and not from missing places.
    for (const auto& item : Hero().Items) {
        if (item.Kind == hornet) weapon = item.Id;
    }
    // One gold short of the price of 2000. With exactly 2000 below, the payment is no longer the
    // obstacle and the missing pattern is what gets reported.
    server.Change(session, [](Visit& visit) { visit.PlayedCharacter().Gold = 1999; });
    EXPECT_EQ(Paint(stripes).EC, cannotPay);
    server.Change(session, [](Visit& visit) {
        visit.PlayedCharacter().Gold = 2000;
        for (auto& pattern : visit.PlayedCharacter().SkinTextures) pattern.QU = 0;
    });
    EXPECT_EQ(Paint(stripes).EC, usedUp);
}

TEST_F(WeaponSkins, AreWornOneAtATimeAndRemovedWhenTheyAreNot) {
    constexpr int inUse = 59;
    const auto first = Paint(stripes).WSID, second = Paint(waves).WSID;
    const std::vector<std::int64_t> none;
    // The third step wears the second skin again, which takes it off and leaves none worn.
    for (const auto& [id, worn] :
         {std::pair(first, std::vector{first}), {second, {second}}, {second, none}}) {
        EXPECT_EQ(CodeOf(NetworkKey::WearWeaponSkin, WearWeaponSkinRequest{id}), 0);
        EXPECT_EQ(Worn(), worn);
    }
    CodeOf(NetworkKey::WearWeaponSkin, WearWeaponSkinRequest{first});
    // One worn skin in the list refuses the whole request, so the second skin stays as well.
    EXPECT_EQ(CodeOf(NetworkKey::TakeOffWeaponSkins, TakeOffWeaponSkinsRequest{{first, second}}), inUse);
    EXPECT_EQ(Hero().Skins.size(), 2u);
    for (int i = 0; i < 2; ++i)  // the client has not heard the first reply
        EXPECT_EQ(CodeOf(NetworkKey::TakeOffWeaponSkins, TakeOffWeaponSkinsRequest{{second}}), 0);
    EXPECT_EQ(Hero().Skins.size(), 1u);
}

// Whoever knows the id of a character may write its settings.
TEST_F(WeaponSkins, AreShownToOthersWithoutTheIdOfTheirOwner) {
    // The skin has to be worn to appear in the room's LWS; without it the search below would have
    // little to prove.
    CodeOf(NetworkKey::WearWeaponSkin, WearWeaponSkinRequest{Paint(stripes).WSID});
    CodeOf(NetworkKey::CreateRoom, CreateRoomRequest{"TEAM_DEATH_PRACTICE"});
    EXPECT_EQ(Heard<RoomRecord>(NetworkKey::Room).P.at(0)->LWS.size(), 1u);
    for (const auto& message : heard)
        EXPECT_EQ(message.text.find(std::to_string(Hero().Id)), std::string::npos) << message.text;
}
