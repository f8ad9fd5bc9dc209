/*
 * Checks the card that lists an item's values, from the numbers in its rows to the request for
 * details it lacks. The fixture enters the lobby first, because the card is built below an object
 * named Popups that it looks up there. Tests change a record, call ShowItem() again and read the
 * texts through Rows() and TextOf(). Server answers are fed in by hand, so a test decides when
 * they arrive.
 */
#include "game/data/inventory_records.h"
#include "game/data/item_look.h"
#include "game/inventory/item_information_sub_popup.h"
#include "game/inventory/item_texts.h"
#include "game/net/network_manager.h"
#include "game/texts/item_information_sub_popup.h"
#include "tests/game/lobby/lobby_test.h"

class ItemCardTest : public LobbyTest {
protected:
    ItemCardTest() {
        NetworkManager::PlayerData = Share(CharacterRecord(1));
        EnterLobby();
        BuildFromFile("inventory/ItemInformationSubPopup.prefab", *Player::Find("Popups"));
        card = Player::Find("ItemInformationSubPopup")->Get<ItemInformationSubPopup>();
    }

    static Shared<ItemRecord> Gun() {
        auto gun = std::make_shared<ItemRecord>(3, 2, 3, 1, 2, 1, "3");
        gun->PIID = 7;
        gun->LV = 4;
        gun->DM = 33;
        gun->FS = 0.5f;
        gun->CD = 2;
        gun->CR = 8;
        gun->OC = 30;
        gun->SS = 0.25f;
        gun->DUR = 0;
        // Marks the details as known; otherwise ShowItem() would ask the server for them.
        gun->IsGetSecondaryInformation = true;
        return gun;
    }
    /// The values of the rows that are shown, from top to bottom.
    std::string Rows() const {
        // A bar follows each value, so a row with an empty value still counts: it is the bar with
        // which the expected texts begin.
        std::string all;
        for (const auto& row : card->object->GetAllBelow<ItemStatInformation>()) {
            const bool isDescription = row->object->name == "Description";
            if (row->object->IsActive() && !isDescription)
                all += row->object->Find("Value")->Get<Text>()->text + "|";
        }
        return all;
    }

    Ref<ItemInformationSubPopup> card;
};

TEST_F(ItemCardTest, FetchesTheModelOnWhichPaintIsSeen) {
    const auto look = ItemLook(3);
    // The look belongs to the kind of item and may be loaded already; releasing it makes the flag
    // tell of this card alone.
    look->Release();
    const auto gun = Gun();
    card->ShowItem(gun);
    RunFrames(5);
    EXPECT_FALSE(look->IsLoadPrefabDone) << "without paint the icon tells all";
    gun->WS->push_back(Share(WeaponSkinRecord{.IE = true}));
    card->ShowItem(gun);
    RunUntil([&] { return look->IsLoadPrefabDone; });
}

TEST_F(ItemCardTest, TellsWhatEnhancementAddsToAWeapon) {
    const auto gun = Gun();
    card->ShowItem(gun);
    EXPECT_EQ(TextOf("Main/Value"), "33");
    EXPECT_EQ(Rows(), "|4|8<sup>%</sup>|0.5|88<sup>%</sup>|30|2s|0/100|");
    // DN, CR, FS and CD are percentages of the plain value: 15% of 33 is 4.95, written as +5, and
    // 10% of 8 is +0.8. OC is not, as 2 brings +4 to the 30. The text in RP takes effect through
    // UpdateData().
    gun->RP = "DN=15;CR=10;FS=-10;SS=-10;CD=-5;OC=2";
    gun->UpdateData();
    card->ShowItem(gun);
    EXPECT_EQ(TextOf("Main/Value"), "33 <color=#0B7A30>(+5)</color>");
    EXPECT_EQ(Rows(),
              "|4|8 <color=#0B7A30>(+0.8)</color><sup>%</sup>|0.5 <color=#0B7A30>(-0.05)</color>|"
              "88 <color=#0B7A30>(+2)</color><sup>%</sup>|30 <color=#0B7A30>(+4)</color>|"
              "2 <color=#0B7A30>(-0.1)</color>s|0/100|");
    // 33 times 8 is 264, and the plus grows with it: 4.95 times 8 is 39.6, written as 40.
    gun->SBC = 8;
    card->ShowItem(gun);
    EXPECT_EQ(TextOf("Main/Value"), "264 <color=#0B7A30>(+40)</color>") << "all pellets of a shot";
    gun->FS = 0.1f;
    gun->RP = "FS=-3";
    gun->UpdateData();
    // A knife also loses the rows that read 88% and 30 before, and an Rpg the 0.1 as well.
    gun->SubItemType = SubItemType::Knife;
    card->ShowItem(gun);
    EXPECT_EQ(Rows(), "|4|8<sup>%</sup>|0.1|2s|0/100|") << "three thousandths of a second";
    gun->SubItemType = SubItemType::Rpg;
    card->ShowItem(gun);
    EXPECT_EQ(Rows(), "|4|8<sup>%</sup>|2s|0/100|") << "it has neither a magazine nor an interval";
}

TEST_F(ItemCardTest, CountsTheLastMinutesOfALoanWithoutChangingIt) {
    const auto gun = Gun();
    gun->UT = 4;
    gun->ED = (NetworkManager::GetServerTime() + TimeSpan::FromSeconds(62)).ToString();
    const auto row = Player::Find("Rows/Durability");
    const auto text = row->Find("Value")->Get<Text>();
    card->ShowItem(gun);
    EXPECT_EQ(text->text, "0h 1m");
    const auto remaining = gun->ExpiredDayRemain;
    // After 61 of the 62 seconds less than a minute is left, so the text must have changed; three
    // more pass the end. The card counts by itself and leaves the time in the record as it was.
    RunFrames(61, 1);
    EXPECT_NE(text->text, "0h 1m");
    RunFrames(3, 1);
    EXPECT_EQ(text->text, LocalizeSystem::GetText(StringKey::Item_expired));
    EXPECT_EQ(gun->ExpiredDayRemain, remaining);
}

TEST_F(ItemCardTest, FetchesWhatIsMissingOnceAndCanBeAskedAgain) {
    const auto gun = Gun(), other = Gun();
    gun->IsGetSecondaryInformation = false;
    other->PIID = 8;
    card->ShowItem(gun);
    card->ShowItem(gun);
    EXPECT_TRUE(IsWaiting());
    auto asked = Asked();
    EXPECT_EQ(std::ranges::count(asked, int(NetworkKey::ItemDetail), &MessageFrame::key), 1);
    ReceiveRefusal(NetworkKey::ItemDetail, R"({"EC":20})");
    RunFrames(3);
    EXPECT_FALSE(IsWaiting());
    finger.Tap("ItemInformationSubPopup/Failed/Again");
    card->ShowItem(other);  // the answer comes when another one is looked at
    // PIID 7 names gun, so the answer goes into that record, while the card keeps the 33 of the
    // item it shows now.
    Receive(NetworkKey::ItemDetail, R"({"EC":0,"Ide":{"PIID":7,"SIID":3,"DM":50,"LV":2}})");
    RunFrames(3);
    EXPECT_FALSE(IsWaiting());
    EXPECT_EQ(gun->DM, 50);
    EXPECT_EQ(TextOf("Main/Value"), "33");

    other->UpdateNewSIID("4|4,2");  // as a jewel that a failure has made smaller
    // Takes away the requests made so far, so that HasAsked() finds one made by the next
    // ShowItem(). Details known for the old kind no longer hold for the new one.
    Asked();
    card->ShowItem(other);
    EXPECT_TRUE(HasAsked(NetworkKey::ItemDetail));
}

TEST_F(ItemCardTest, WritesWhatConsumablesHeal) {
    using enum SkillStatKey;
    struct Case {
        const char* text;
        OrderedMap<SkillStatKey, float> data;
    };
    // A rate needs the time between two doses, so nothing is written without
    // Delay_Time_Per_Recovery, and a delay of 1 becomes a plain /s. A total of 0.5 is not written
    // either.
    const Case cases[] = {{"40 HP", {{Total_Hp_Recovery, 40}}},
                          {"", {{Total_Hp_Recovery, 0.5f}, {Hp_Recovery_Per_Time, 5}}},
                          {"5 HP/s", {{Hp_Recovery_Per_Time, 5}, {Delay_Time_Per_Recovery, 1}}},
                          {"5 HP/2.5s", {{Hp_Recovery_Per_Time, 5}, {Delay_Time_Per_Recovery, 2.5f}}},
                          {"", {{Hp_Recovery_Per_Time, 5}}}};
    for (const auto& [text, data] : cases) {
        ItemRecord item;
        item.DataSkillAndItem = data;
        EXPECT_EQ(GetRestoreText(item), text);
    }
}
