/*
 * Plays the bag screen from the outside: a finger taps controls by their path, the tests hand in
 * the server's answers, and the outcome is read from the player's record, the requests sent and
 * the controls shown. The fixture fills the bag before the lobby opens, and a test that needs
 * other belongings mostly changes them before Open. Requests gather until Asked or AskedForChanges
 * takes them, so a test reads them in the order of its steps. A lost connection is played by
 * SignInAnew followed by Reconnect_Done, after which records have to be looked up again.
 */
#include "game/inventory/inventory_panel.h"

#include "engine/canvas/scroll_view.h"
#include "game/data/inventory_records.h"
#include "game/data/reasons.h"
#include "game/data/remote_config_manager.h"
#include "game/data/reward_records.h"
#include "game/data/room_records.h"
#include "game/inventory/equipment.h"
#include "game/inventory/inventory_tour.h"
#include "game/offline/tutorial_controller.h"
#include "game/rewards/receive_gift_panel.h"
#include "game/texts/network_error_code.h"
#include "game/texts/toast_manager.h"
#include "tests/game/lobby/lobby_test.h"

/// A gunner of level 10 with a full bag. The server only notes what it is asked: the tests answer.
class InventoryPanelTest : public LobbyTest {
protected:
    // The weapons 1 to 4 lie in the cells 1 to 4 with the grades 1, 2, 3 and 2, the ring is 5, and
    // 6 and 7 are two stacks of one kind with 3 and 2 units. Many tests count on these ids, cells
    // and grades, so a change here moves their expected texts.
    InventoryPanelTest() {
        player->CurrentCharacterLevel = 10;
        player->G = 20'000;
        for (auto& [tab, slots] : player->NumberInventorySlotActive) slots = 20;
        own(1, MainItemType::Weapons, 11, 3, 1)->PK = 1;  // machine guns
        own(2, MainItemType::Weapons, 12, 3, 2);
        own(3, MainItemType::Weapons, 13, 3, 3);
        own(4, MainItemType::Weapons, 1, 1, 2);  // a submachine gun, for guardians
        own(5, MainItemType::Rings, 86, 103, 2);
        own(6, MainItemType::Items, 106, 101, 2, 3);
        own(7, MainItemType::Items, 106, 101, 2, 2);
        const auto& worn = player->InventoryItemDatas[InventoryTab::Weapons]->front();
        worn->ISE = true;
        // WE gets a copy, not the bag's own record. A test that wears down the weapon for both the
        // bag and the next match therefore has to set DUR twice, on Item(1) and on WE[0].
        player->WE = {worn->MakeCopy()};
    }
    // Mode is static and outlives the panel, so a test that ends in the middle of selling or
    // repairing would hand its mode to the next one.
    ~InventoryPanelTest() override { InventoryPanel::Mode = InventoryActionMode::None; }

    // Weapon 4 moves to the second cell and weapon 2 to the fourth, as the tour wants a usable
    // weapon behind the first three. The flag is cleared after Open, so that the tour waits for
    // the return to the lobby. Tests set the level themselves before they call this.
    void BeginTour() {
        own(8, MainItemType::Rings, 87, 103, 3);
        Item(4).SEQ = 2;
        Item(2).SEQ = 4;
        Open();
        UserSettingManager::Current->IsTutorialInventoryDone = false;
        Tap("InventoryPanel/Back");
    }

    // Puts a new record at the end of the tab that its type belongs to. The id must be new in the
    // whole bag, since Item looks through the tabs and takes the first match. The pointer returned
    // is the bag's own record, so a test can go on changing it.
    Shared<ItemRecord> own(int id, MainItemType type, int kind, int subType, int grade, int units = 1) {
        const int unitType = type == MainItemType::Items ? 3 : 2;
        const auto item = Share<ItemRecord>(ItemRecord(kind, static_cast<std::uint8_t>(type), grade, units,
                                                       unitType, subType, std::to_string(kind)));
        auto& items = *player->InventoryItemDatas[item->InventoryTab];
        item->PIID = id;
        // SEQ counts from 1, so the second ring gets 2. LastSEQ holds the order that the server
        // knows; with both equal there is nothing to send until something moves.
        item->SEQ = item->LastSEQ = static_cast<int>(items.size()) + 1;
        item->LastUN = units;
        item->DUR = 100;
        item->CE = item->CS = item->IsGetSecondaryInformation = true;
        items.push_back(item);
        return item;
    }
    // Reads through NetworkManager::PlayerData, so after SignInAnew it finds the new record, while
    // a reference taken before still means the old one. An unknown id throws and so ends the test
    // with its number.
    ItemRecord& Item(int id) const {
        for (const auto& [tab, items] : NetworkManager::PlayerData->InventoryItemDatas) {
            for (const auto& item : *items) {
                if (item->PIID == id) return *item;
            }
        }
        throw std::out_of_range("nobody owns " + std::to_string(id));
    }

    void Open() {
        EnterLobby();
        // Drops what entering the lobby has asked for, so that later checks see just what the bag
        // sends.
        Asked();
        Tap("LobbyPanel/Bag");
        WaitForModels();
    }
    /// Cells take no taps before.
    void WaitForModels() {
        RunUntil([] { return !Player::Find("InventoryPanel/Cells/Loading"); });
        RunFrames(4);
    }
    // The four frames let the screen react before the next step. Tests that read a toast call
    // finger.Tap instead, to see it before those frames have passed.
    void Tap(const std::string& control) {
        finger.Tap(control);
        RunFrames(4);
    }
    /// All that he owns comes anew from the server.
    void SignInAnew() {
        NetworkManager::PlayerData = Share(CharacterRecord(*player));
        for (auto& [tab, items] : NetworkManager::PlayerData->InventoryItemDatas) {
            items = Share(*items);
            for (auto& item : *items) item = Share(*item);
        }
    }
    // The id of the look on the hero's body, whether worn or just tried on. The frames before it
    // give the stage time to change him.
    static int LookOfHero() {
        RunFrames(20);
        const auto hero = Player::Find("InventoryPanel/Stage/Hero")->Get<PlayerAvatarController>();
        return static_cast<int>(hero->CurrentAvatarData()->Id);
    }
    static std::int64_t WeaponInHand() {
        RunFrames(30);
        const auto hero = Player::Find("InventoryPanel/Stage/Hero");
        return hero->GetBelow<CharacterWeaponInGameplay>()->Item->PIID;
    }
    static bool IsShown(const char* control) { return bool(Player::Find(control)); }
    /// As a new hero does.
    void CarryTheKit() {
        player->CurrentCharacterLevel = 2;
        player->InventoryItemDatas[InventoryTab::Items]->pop_back();
        auto& kit = Item(6);
        kit.ISE = true;
        kit.PK = 4;
        kit.TU = kit.UN;
        player->WE.push_back(kit.MakeCopy());
    }
    // Ten taps in all: one in the lobby and nine in the bag, each on whatever is highlighted.
    // ASSERT_TRUE leaves just this helper, so the checks of the calling test still run after a
    // missing highlight.
    void FollowTheTour() {
        Tap("Tutorial/Highlight");  // the lobby points at the bag
        WaitForModels();
        for (int step = 0; step < 9; ++step) {
            ASSERT_TRUE(IsShown("Tutorial/Highlight")) << "step " << step;
            Tap("Tutorial/Highlight");
            WaitForModels();
        }
    }

    /// What was asked, without what the lobby asks by itself: "16 {...}".
    std::string AskedForChanges() {
        std::string text;
        for (const auto& each : Asked()) {
            if (each.key != NetworkKey::MailList && each.key < 100)
                text += Join(std::to_string(each.key), " ", each.text, "\n");
        }
        return text;
    }
};

// The Wings tab is empty and shows the hint; the tabs for weapons and things hold something and do
// not.
TEST_F(InventoryPanelTest, EmptyTabsSayWhereTheirThingsComeFrom) {
    Open();
    EXPECT_FALSE(IsShown("Things/Crates"));
    Tap("InventoryPanel/Tabs/Wings");
    WaitForModels();
    EXPECT_TRUE(IsShown("Things/Crates"));
    Tap("InventoryPanel/Tabs/Items");
    WaitForModels();
    EXPECT_FALSE(IsShown("Things/Crates"));
}

// Putting on changes the records at once, but the request waits for the way out. It maps ids to
// places and names one record for a pile: stack 7 gets place 3 as well, yet just 6 is sent, and
// the answer counts 3 + 2 = 5 units for it.
TEST_F(InventoryPanelTest, TellsTheServerWhatIsWornWhenThePlayerLeaves) {
    Open();
    Tap("InventoryPanel/Cell2");
    Tap("InventoryPanel/Place2/Suggest");
    Tap("InventoryPanel/Tabs/Items");
    WaitForModels();
    Tap("InventoryPanel/Place3/Suggest");  // for the first thing of the tab
    EXPECT_EQ(AskedForChanges(), "");
    EXPECT_EQ(Item(7).PK, 3) << "all of a kind lie together";

    Tap("InventoryPanel/Back");
    EXPECT_EQ(AskedForChanges(), "16 {\"Items\":{\"1\":1,\"2\":2,\"6\":3}}\n");
    EXPECT_TRUE(IsWaiting());
    EXPECT_TRUE(IsShown("InventoryPanel")) << "until the server has answered";
    Receive(NetworkKey::Equipment,
            R"({"EC":0,"WE":[{"PIID":1,"IT":2,"SIID":11,"PK":1},{"PIID":2,"IT":2,"SIID":12,"PK":2},
        {"PIID":6,"IT":3,"IST":101,"SIID":106,"PK":3,"TU":5}]})");
    RunFrames(4);
    EXPECT_FALSE(IsWaiting());
    EXPECT_TRUE(IsShown("LobbyPanel/Bag"));
    EXPECT_EQ(player->WE.size(), 3u);

    Tap("LobbyPanel/Bag");
    Tap("InventoryPanel/Back");
    EXPECT_TRUE(IsShown("LobbyPanel/Bag"));
    EXPECT_EQ(AskedForChanges(), "") << "nothing has changed";
}

// Two requests for the bag are on their way here, one from the lobby and one from the panel. The
// panel has to wait for its own answer, since the first one does not settle what the list will be.
TEST_F(InventoryPanelTest, WhatIsPutOnRightAfterAMatchStaysOn) {
    player->IsNeedCheckInventoryDataFromServer = true;
    InventoryReply owned;
    // The reply holds just the weapons, which is enough: Cell2 is still weapon 2 afterwards.
    owned.Items = *player->InventoryItemDatas[InventoryTab::Weapons];
    const auto text = ToJson(owned);
    EnterLobby();
    Tap("LobbyPanel/Bag");
    Receive(NetworkKey::Inventory, text);  // for the lobby, which has asked before
    RunFrames(4);
    EXPECT_FALSE(IsShown("InventoryPanel")) << "the next one replaces what he would put on";
    Receive(NetworkKey::Inventory, text);
    WaitForModels();
    Tap("InventoryPanel/Cell2");
    Tap("InventoryPanel/Place2/Suggest");
    EXPECT_EQ(Item(2).PK, 2);
}

// Accepting an invitation leaves the bag by another door, so what is worn must be sent on this way
// too. The room is looked for after the answer to key 16 has come.
TEST_F(InventoryPanelTest, FriendsMeetAHeroWithWhatHeHasJustPutOn) {
    Open();
    Tap("InventoryPanel/Cell2");
    Tap("InventoryPanel/Place2/Suggest");
    Receive(NetworkKey::RoomInvitation, R"({"N":"Minh","RID":5})");
    RunFrames(10);
    Tap("ConfirmPopup/Confirm");
    EXPECT_EQ(AskedForChanges(), "16 {\"Items\":{\"1\":1,\"2\":2}}\n");
    Receive(NetworkKey::Equipment, ToJson(EquipmentReply{.WE = {Share(Item(1)), Share(Item(2))}}));
    EXPECT_TRUE(HasAsked(NetworkKey::JoinRoom));
}

// Nothing was put on or taken off, so no answer about equipment is needed before the room is
// joined. WE[0] was copied before the gain and would lack it, which is why leaving has to bring
// the copies up to date.
TEST_F(InventoryPanelTest, FriendsMeetAHeroWithTheWeaponThatHeHasJustEnhanced) {
    Open();
    Tap("InventoryPanel/Buttons/Details");
    Item(1).RP = "DN=7";  // as the page for it does
    Receive(NetworkKey::RoomInvitation, R"({"N":"Minh","RID":5})");
    RunFrames(10);
    Tap("ConfirmPopup/Confirm");
    EXPECT_TRUE(HasAsked(NetworkKey::JoinRoom));
    EXPECT_EQ(player->WE[0]->EnhancePluses["DN"], 7);
}

// Weapon 2 disappears from the list, and 3 slides from the third cell to the second. The choice
// must follow the record and not the number of the cell, both on the way back and when the answer
// about the new order arrives.
TEST_F(InventoryPanelTest, AWeaponStaysChosenWhileItsPageUsesUpOthers) {
    Open();
    Tap("InventoryPanel/Cell3");
    Tap("InventoryPanel/Buttons/Details");
    auto& weapons = *player->InventoryItemDatas[InventoryTab::Weapons];
    weapons.erase(weapons.begin() + 1);
    Tap("ItemInformationPanel/Back");
    EXPECT_EQ(WeaponInHand(), 3) << "it lies in the second cell now";
    EXPECT_TRUE(IsShown("InventoryPanel/Buttons/Details"));
    Receive(NetworkKey::InventoryOrder, R"({"EC":0})");
    EXPECT_EQ(WeaponInHand(), 3);
    EXPECT_TRUE(IsShown("InventoryPanel/Buttons/Details"));
}

// The refused set must not reach WE, which keeps its single weapon from before. The waiting sign
// has to go as well, or the message could not be answered.
TEST_F(InventoryPanelTest, ARefusalIsSaidOnceAndLeadsBackToTheStart) {
    Open();
    Tap("InventoryPanel/Cell2");
    Tap("InventoryPanel/Place2/Suggest");
    Tap("InventoryPanel/Back");
    ReceiveRefusal(NetworkKey::Equipment, R"({"EC":20})");  // sold on another device meanwhile
    RunFrames(4);
    EXPECT_FALSE(IsWaiting());
    EXPECT_EQ(TextOf("ConfirmPopup/Message"), LocalizeSystem::GetText(StringKey::Error_Code_20));
    EXPECT_TRUE(IsShown("InventoryPanel"));
    EXPECT_EQ(player->WE.size(), 1u);
}

// The connection breaks between the request and its answer. The panel must stay usable, bring back
// what was put on before, and send it with what is added later: weapon 2 is not tapped again, yet
// the last request holds 1, 2 and 3.
TEST_F(InventoryPanelTest, GoesOnWhenTheConnectionIsBack) {
    Open();
    Tap("InventoryPanel/Cell2");
    Tap("InventoryPanel/Place2/Suggest");
    Tap("InventoryPanel/Back");
    EXPECT_TRUE(IsWaiting());
    GameManager::Instance->ShowLoading(false, 0, true);  // the answer never comes
    // With its handler gone, the first request can no longer be answered, as after a real break.
    session->ClearResponseHandlers(NetworkKey::Equipment);
    SignInAnew();
    // Item now finds the new record, so this is the server's view. The panel has to put weapon 2
    // back to place 2 by itself.
    Item(2).ISE = false;  // the server has not heard of it
    Item(2).PK = 0;
    GameEventHub::Trigger(GameEvent::Reconnect_Done);
    // Requests caused by the reconnection are dropped, so that the next check starts with an empty
    // list.
    Asked();

    Tap("InventoryPanel/Cell3");
    Tap("InventoryPanel/Place3/Suggest");
    Tap("InventoryPanel/Back");
    EXPECT_EQ(AskedForChanges(), "16 {\"Items\":{\"1\":1,\"2\":2,\"3\":3}}\n");
    Receive(NetworkKey::Equipment,
            R"({"EC":0,"WE":[{"PIID":1,"IT":2,"SIID":11,"PK":1},{"PIID":2,"IT":2,"SIID":12,"PK":2},
        {"PIID":3,"IT":2,"SIID":13,"PK":3}]})");
    RunFrames(4);
    EXPECT_TRUE(IsShown("LobbyPanel/Bag"));
    EXPECT_EQ(NetworkManager::PlayerData->WE.size(), 3u) << "what the next match begins with";
}

// Weapon 1 goes from place 1 to 2, so weapon 2 has to take place 1. Were it just pushed out, ISE
// would be false and the hero would lose a weapon.
TEST_F(InventoryPanelTest, TwoThingsThatAreWornChangePlaces) {
    Item(2).ISE = true;
    Item(2).PK = 2;
    Open();
    Tap("InventoryPanel/Place2/Swap");  // for the weapon that is chosen as it opens
    EXPECT_EQ(Item(1).PK, 2);
    EXPECT_EQ(Item(2).PK, 1);
    EXPECT_TRUE(Item(2).ISE);
}

// After signing in again the same weapon is another object, so the choice has to be found by
// something that lasts, such as its id.
TEST_F(InventoryPanelTest, WhatIsLookedAtAsTheConnectionBreaksStaysChosen) {
    Open();
    Tap("InventoryPanel/Cell3");
    SignInAnew();
    GameEventHub::Trigger(GameEvent::Reconnect_Done);
    EXPECT_EQ(WeaponInHand(), 3);
}

// On the Rings tab no weapon is chosen, so the hero holds what he wears. That is weapon 2, put on
// before the break and not yet told to the server.
TEST_F(InventoryPanelTest, AWeaponThatWasPutOnAsTheConnectionBrokeStaysInHand) {
    Open();
    Tap("InventoryPanel/Cell2");
    Tap("InventoryPanel/Place1/Swap");
    Tap("InventoryPanel/Tabs/Rings");
    SignInAnew();
    GameEventHub::Trigger(GameEvent::Reconnect_Done);
    EXPECT_EQ(WeaponInHand(), 2);
}

// As with weapons, the look that was put on wins over the older one in the new data, and it is
// still owed to the server: 48 goes out with record 9 on leaving.
TEST_F(InventoryPanelTest, ALookThatWasPutOnAsTheConnectionBrokeStaysOn) {
    own(8, MainItemType::Avatar, 100003, 1, 3)->ISE = true;
    own(9, MainItemType::Avatar, 100004, 1, 3);
    player->AV->AID = 8;
    player->AV->SAI = 100003;
    Open();
    Tap("InventoryPanel/Tabs/Outfits");
    Tap("InventoryPanel/Cell2");
    Tap("InventoryPanel/Buttons/Equip");
    Tap("InventoryPanel/Tabs/Rings");
    SignInAnew();
    // The server still believes in the first look, so the copied flags are turned back.
    Item(8).ISE = true;
    Item(9).ISE = false;
    GameEventHub::Trigger(GameEvent::Reconnect_Done);
    EXPECT_EQ(LookOfHero(), 100004);
    Tap("InventoryPanel/Back");
    EXPECT_EQ(AskedForChanges(), "48 {\"AID\":9}\n");
}

// Stack 8 arrives while the bag is open, so a pile gathered on opening would miss it. Taking off
// has to go through what is owned now; one record left with ISE would be enough to bring the kind
// back.
TEST_F(InventoryPanelTest, WhatWasBoughtMeanwhileIsTakenOffWithTheOthersOfItsKind) {
    for (const int id : {6, 7}) {
        Item(id).ISE = true;
        Item(id).PK = 3;
    }
    Open();
    const auto bought = own(8, MainItemType::Items, 106, 101, 2, 5);
    bought->ISE = true;
    bought->PK = 3;
    Tap("InventoryPanel/Place3");
    Tap("InventoryPanel/Buttons/TakeOff");
    for (const int id : {6, 7, 8}) EXPECT_FALSE(Item(id).ISE) << id << " would be put on again";
}

// Three reasons to refuse, each with its own words: a weapon on the place for wings, a weapon with
// no durability, and a weapon of another class. Place 4 is free, so it is the weapon that is
// refused there.
TEST_F(InventoryPanelTest, ThingsOnlyGoWhereTheyFit) {
    Open();
    const auto tapWith = [&](const char* cell, const char* place) {
        finger.Tap(cell);
        RunFrames(4);
        finger.Tap(place);
        return TextOf("Toast/Message");
    };
    EXPECT_EQ(tapWith("InventoryPanel/Cell2", "InventoryPanel/Wing"),
              LocalizeSystem::GetText(StringKey::Toast_item_equip_wrong_pack));
    Item(3).DUR = 0;
    EXPECT_EQ(tapWith("InventoryPanel/Cell3", "InventoryPanel/Place4"),
              LocalizeSystem::GetText(StringKey::Toast_item_zero_durability));
    EXPECT_EQ(tapWith("InventoryPanel/Cell4", "InventoryPanel/Place4"),
              LocalizeSystem::GetText(StringKey::Toast_cannot_equip_item));
    // The three began with place 0, so a sum of 0 shows that none of the refusals has put anything
    // on.
    EXPECT_EQ(Item(2).PK + Item(3).PK + Item(4).PK, 0);
}

TEST_F(InventoryPanelTest, AThumbOpensAndClosesWhatIsWorn) {
    Open();
    // The way is cut into four moves, -160 into steps of -40, so that it reads as a drag and not
    // as a tap.
    const auto swipe = [&](float up) {
        finger.Press("InventoryPanel/Room");
        for (int i = 0; i < 4; ++i) finger.Move({0, up / 4});
        finger.Lift();
        RunFrames(4);
    };
    swipe(-160);
    EXPECT_FALSE(IsShown("InventoryPanel/Place4"));
    EXPECT_TRUE(IsShown("InventoryPanel/Place1"));
    Tap("InventoryPanel/Cell2");
    Tap("InventoryPanel/Buttons/Equip");  // opens it, too
    EXPECT_TRUE(IsShown("InventoryPanel/Place2/Suggest"));
    swipe(-160);
    swipe(160);
    EXPECT_TRUE(IsShown("InventoryPanel/Place4"));
}

// Sorting works on the records alone, and leaving the tab sends the result once. The new tab then
// waits for the answer, without the waiting sign over the screen.
TEST_F(InventoryPanelTest, TheOrderOfATabIsSentWhenItIsLeft) {
    Open();
    Tap("InventoryPanel/Buttons/Sort");
    EXPECT_EQ(Item(3).SEQ, 1) << "the best first";
    EXPECT_TRUE(IsShown("InventoryPanel/Cell4/Chosen")) << "the thing whose card is open";
    Tap("InventoryPanel/Tabs/Rings");
    // S lists the new positions in the old order of the list. Sorted by grade the cells hold 3, 2,
    // 4, 1, so weapon 1 is now fourth, 2 second, 3 first and 4 third: "4,2,1,3".
    EXPECT_EQ(AskedForChanges(), "13 {\"IT\":2,\"S\":\"4,2,1,3\"}\n");
    EXPECT_EQ(IdsIn(InventoryTab::Weapons), (std::vector<std::int64_t>{3, 2, 4, 1})) << "as they are seen";
    EXPECT_FALSE(IsWaiting());
    // There is one ring, so a fourth cell can just be one of the weapons.
    EXPECT_TRUE(IsShown("InventoryPanel/Cell4")) << "the other tab waits for the answer";
    World::ChangePause(true);  // which loses nothing
    Receive(NetworkKey::InventoryOrder, R"({"EC":0})");
    // LastSEQ takes over the new position once the server has agreed.
    EXPECT_EQ(Item(3).LastSEQ, 1);
    EXPECT_EQ(TextOf("InventoryPanel/Things/Title"), "Rings (1/20)");

    Tap("InventoryPanel/Place1");
    // A single ring stays first however often it is sorted, so no request is due. The weapon
    // chosen by its place must also survive the sorting of a tab it does not lie in.
    for (int i = 0; i < 4; ++i) Tap("InventoryPanel/Buttons/Sort");
    EXPECT_TRUE(IsShown("InventoryPanel/Place2/Swap")) << "what is worn can still be moved";
    Tap("InventoryPanel/Back");
    EXPECT_EQ(AskedForChanges(), "") << "nothing has moved";
}

// A card follows the choice through tabs and worn places: with nothing chosen the hero's summary
// takes its space, and a look has no button for details while a ring has one. A choice whose
// record has gone must fall back to the summary.
TEST_F(InventoryPanelTest, TheOpenCardIsOfWhatIsChosen) {
    own(8, MainItemType::Avatar, 100003, 1, 3);
    player->AV->AID = 8;
    Item(5).ISE = true;
    Item(5).PK = 11;
    Open();
    Tap("InventoryPanel/Cell4");
    Tap("InventoryPanel/Cell4");  // not chosen any more
    EXPECT_TRUE(IsShown("InventoryPanel/Summary"));
    Tap("InventoryPanel/Tabs/Outfits");
    EXPECT_TRUE(IsShown("InventoryPanel/Side/Item"));
    EXPECT_FALSE(IsShown("InventoryPanel/Summary"));
    Tap("InventoryPanel/Ring1");
    EXPECT_TRUE(IsShown("InventoryPanel/Buttons/Details"));
    Tap("InventoryPanel/Cell1");  // the look that was chosen before
    EXPECT_FALSE(IsShown("InventoryPanel/Buttons/Details"));

    player->InventoryItemDatas[InventoryTab::Weapons]->pop_back();  // the one that was chosen
    Tap("InventoryPanel/Tabs/Weapons");
    EXPECT_TRUE(IsShown("InventoryPanel/Summary"));
    EXPECT_FALSE(IsShown("InventoryPanel/Side/Item"));
}

// The way leads from the bag to a gem's page, to the hero's page and to the bag again, so one
// screen is open twice. Three steps back have to unwind this in turn and leave the first bag in
// working order.
TEST_F(InventoryPanelTest, TheHeroCanBeVisitedAfterWaysInACircle) {
    own(8, MainItemType::Gems, 231, 101, 2);
    Open();
    Tap("InventoryPanel/Tabs/Gems");
    Tap("InventoryPanel/Buttons/Details");
    Tap("ItemInformationPanel/Details/Equip");
    Tap("CharacterInformationPanel/Tabs/Detail");
    Tap("CharacterInformationPanel/Gear");
    for (const char* screen : {"InventoryPanel", "CharacterInformationPanel", "ItemInformationPanel"})
        Tap(Join(screen, "/Back"));
    Tap("InventoryPanel/Cell1");  // not chosen any more
    Tap("InventoryPanel/Buttons/Character");
    EXPECT_TRUE(IsShown("CharacterInformationPanel"));
}

// Putting in and taking out both lead to the hero's page, with the right gem already chosen. Gem 9
// goes to the first socket, hence PK 1 in the request; gem 8 lies in place 2, so taking it off has
// to open the second socket.
TEST_F(InventoryPanelTest, AGemThatIsPutInOrTakenOutIsChosenBesideTheSockets) {
    const auto worn = own(8, MainItemType::Gems, 231, 101, 2);
    worn->ISE = true;
    worn->PK = 2;
    // This time the bag's record itself is put into WE, not a copy of it.
    player->WE.push_back(worn);
    own(9, MainItemType::Gems, 231, 101, 2);
    player->CurrentCharacterLevel = 30;
    player->GS = 6;
    Open();
    Tap("InventoryPanel/Tabs/Gems");
    Tap("InventoryPanel/Cell2");
    Tap("InventoryPanel/Buttons/Equip");
    Tap("CharacterInformationPanel/Sockets/First");
    Tap("ConfirmEquipGemPopup/Confirm");
    EXPECT_EQ(AskedForChanges(), "25 {\"Id\":9,\"PK\":1}\n");
    Receive(NetworkKey::GemSocket, R"({"EC":0})");
    Tap("CharacterInformationPanel/Back");
    Tap("InventoryPanel/Cell1");
    Tap("InventoryPanel/Buttons/TakeOff");
    EXPECT_TRUE(IsShown("CharacterInformationPanel/Sockets/Second/Remove"));
}

// A tap just tries a look on, and it comes off with the change of tabs. Equip makes it last, but
// as with weapons the server hears of it when the bag is left.
TEST_F(InventoryPanelTest, ALookStaysOnWhileThePlayerSeesToOtherThings) {
    own(8, MainItemType::Avatar, 100003, 1, 3)->ISE = true;
    own(9, MainItemType::Avatar, 100004, 1, 3);
    player->AV->AID = 8;
    Open();
    Tap("InventoryPanel/Tabs/Outfits");
    Tap("InventoryPanel/Cell2");
    EXPECT_EQ(LookOfHero(), 100004) << "he tries it on";
    Tap("InventoryPanel/Tabs/Rings");
    EXPECT_EQ(LookOfHero(), 100003);
    Tap("InventoryPanel/Tabs/Outfits");
    Tap("InventoryPanel/Cell2");
    Tap("InventoryPanel/Buttons/Equip");
    Tap("InventoryPanel/Tabs/Rings");
    EXPECT_EQ(LookOfHero(), 100004);
    Tap("InventoryPanel/Tabs/Outfits");
    EXPECT_TRUE(IsShown("InventoryPanel/Cell2/Worn"));
    Tap("InventoryPanel/Back");
    EXPECT_EQ(AskedForChanges(), "48 {\"AID\":9}\n");
}

// The mark goes by looking, cell by cell: weapon 3 keeps its own after 2 was seen. A tap that
// picks something for deletion counts as looking too.
TEST_F(InventoryPanelTest, WhatWasLookedAtIsNotNewAnyMore) {
    Item(2).ISN = Item(3).ISN = true;
    Open();
    EXPECT_TRUE(IsShown("InventoryPanel/Cell2/New"));
    Tap("InventoryPanel/Cell2");
    Tap("InventoryPanel/Tabs/Rings");
    Tap("InventoryPanel/Tabs/Weapons");
    EXPECT_FALSE(IsShown("InventoryPanel/Cell2/New"));
    EXPECT_TRUE(IsShown("InventoryPanel/Cell3/New"));
    for (const char* button : {"Buttons/Delete", "Cell3", "Mode/Back"}) Tap(Join("InventoryPanel/", button));
    EXPECT_FALSE(IsShown("InventoryPanel/Cell3/New"));
}

// The ring comes while the bag is open on another tab, so it was not seen. The second visit starts
// from the hero's page and returns there, and the lobby still has to learn that the dot can go.
TEST_F(InventoryPanelTest, TheDotInTheLobbyGoesOnceAllThatIsNewWasSeen) {
    Open();
    Receive(NetworkKey::TakeBackItems,
            R"({"EC":0,"Items":[{"PIID":8,"IT":9,"IST":103,"SIID":86,"SEQ":2,"UN":1}]})");
    Tap("InventoryPanel/Back");
    EXPECT_TRUE(IsShown("LobbyPanel/Bag/New"));
    Tap("LobbyPanel/Hero");
    Tap("CharacterInformationPanel/Gear");
    Tap("InventoryPanel/Tabs/Rings");
    Tap("InventoryPanel/Back");
    Tap("CharacterInformationPanel/Back");
    EXPECT_TRUE(IsShown("LobbyPanel/Bag"));
    EXPECT_FALSE(IsShown("LobbyPanel/Bag/New"));
}

// WE holds a copy from before the ring was enhanced. Leaving and opening the bag must carry the
// gain to the copy, or at least not write the older copy over the bag's record.
TEST_F(InventoryPanelTest, AWornRingKeepsWhatItHasGained) {
    auto& ring = Item(5);
    ring.ISE = true;
    ring.PK = 11;
    player->WE.push_back(ring.MakeCopy());
    Open();
    ring.RP = "HP=7";  // from the page where it is enhanced
    ring.UpdateData();
    Tap("InventoryPanel/Back");
    Tap("LobbyPanel/Bag");
    EXPECT_EQ(ring.EnhancePluses["HP"], 7);
}

// The gem gives 14 health, and the summary has to show it on the return from the hero's page,
// although the bag was not closed and opened in between.
TEST_F(InventoryPanelTest, AGemCountsAsSoonAsItLiesInItsSocket) {
    player->GS = 6;
    own(8, MainItemType::Gems, 231, 101, 1)->ItemPluses = {{"HP", 14}};
    Open();
    Tap("InventoryPanel/Tabs/Wings");  // where no card covers the hero's
    const auto health = [] { return std::stoi(TextOf("InventoryPanel/Summary/Stats/Health/Value")); };
    const int before = health();
    Tap("InventoryPanel/Buttons/Character");
    for (const char* control : {"Tabs/Gem", "Gem1", "Sockets/First"})
        Tap(Join("CharacterInformationPanel/", control));
    Tap("ConfirmEquipGemPopup/Confirm");
    Receive(NetworkKey::GemSocket, R"({"EC":0})");
    Tap("CharacterInformationPanel/Back");
    EXPECT_EQ(health(), before + 14);
}

// Weapon 1 is worn and in full repair, so none of the three actions takes it. Weapon 2 has ISD and
// a DUR of 40, which makes it the one to repair but keeps it from being deleted or shared.
TEST_F(InventoryPanelTest, EachActionTakesWhatItCan) {
    Item(2).DUR = 40;
    Item(2).ISD = true;
    struct Case {
        const char* button;
        std::string available;
    };
    Open();
    for (const auto& [button, available] : {Case{"Delete", "3 4 "}, {"Repair", "2 "}, {"Share", "3 4 "}}) {
        Tap(Join("InventoryPanel/Buttons/", button));
        std::string marked;
        for (int i = 1; i <= 4; ++i) {
            const auto cell =
                Player::Find("InventoryPanel/Cell" + std::to_string(i))->Get<InventorySlotItem>();
            if (cell->IsAvailableToSelect()) marked += std::to_string(i) + " ";
        }
        EXPECT_EQ(marked, available) << button;
        Tap("InventoryPanel/Mode/Back");
        EXPECT_FALSE(IsShown("InventoryPanel/Mode"));
    }
    Tap("InventoryPanel/Tabs/Shared");
    Tap("InventoryPanel/Buttons/Take");
    EXPECT_TRUE(IsShown("InventoryPanel/Cell1/Available"));
    Tap("InventoryPanel/Mode/Back");
    EXPECT_FALSE(IsShown("InventoryPanel/Cell1/Available"));
}

// The server's answer carries the new total of gold, 20,000 + 1,000, and not the gain. The rest
// closes up: the weapons 1, 3 and 4 had the positions 1, 3 and 4, and the gap is sent as "1,2,3".
TEST_F(InventoryPanelTest, WhatIsSoldIsGoneAndTheGapCloses) {
    Open();
    Tap("InventoryPanel/Buttons/Delete");
    Tap("InventoryPanel/Cell2");
    Tap("InventoryPanel/Mode/Delete");
    EXPECT_EQ(TextOf("ConfirmSelectItemPopup/Delete/Amount"), R"(<sprite="sprite_assets" name="gold">1,000)");
    finger.Tap("ConfirmSelectItemPopup/Delete/Confirm");
    EXPECT_EQ(AskedForChanges(), "14 {\"Items\":[2]}\n");
    Receive(NetworkKey::DeleteItems, R"({"EC":0,"G":21000})");
    EXPECT_EQ(player->G, 21'000);
    EXPECT_EQ(IdsIn(InventoryTab::Weapons), (std::vector<std::int64_t>{1, 3, 4}));
    EXPECT_EQ(AskedForChanges(), "13 {\"IT\":2,\"S\":\"1,2,3\"}\n");
    Receive(NetworkKey::InventoryOrder, R"({"EC":0})");
    EXPECT_EQ(InventoryPanel::Mode, InventoryActionMode::Normal);
    EXPECT_EQ(TextOf("InventoryPanel/Things/Title"), "Weapons (3/20)");
}

// Ten more weapons make fourteen, and nine are picked, so that the list in the question is long
// enough to scroll. It is moved to its far end and must be back at the start when the question
// comes a second time.
TEST_F(InventoryPanelTest, AQuestionBeginsWithTheFirstOfManyThings) {
    for (int id = 8; id < 18; ++id) own(id, MainItemType::Weapons, 12, 3, 2);
    Open();
    Tap("InventoryPanel/Buttons/Delete");
    for (int i = 2; i <= 10; ++i)
        Player::Find("InventoryPanel/Cell" + std::to_string(i))->Get<InventorySlotItem>()->Click_Select();
    for (int time = 0; time < 2; ++time) {
        Tap("InventoryPanel/Mode/Delete");
        const auto list = Player::Find("ConfirmSelectItemPopup/Delete/List")->Get<ScrollView>();
        EXPECT_NEAR(list->Position().x, 0, 0.01);
        list->SetPosition({1, 0});
        Tap("ConfirmSelectItemPopup/Delete/Cancel");
        RunFrames(20);
    }
}

// The question is called up while the popup about the connection is showing. It must not turn up
// after the reconnection, when its records are old ones, but the pick itself stays: a second tap
// on Delete asks about it without choosing anew.
TEST_F(InventoryPanelTest, AQuestionGoesWithTheConnectionThatBreaksAsItComes) {
    Open();
    Tap("InventoryPanel/Buttons/Delete");
    Tap("InventoryPanel/Cell2");
    GamePopup::isConnectionPopupShowing = true;
    Tap("InventoryPanel/Mode/Delete");
    GamePopup::isConnectionPopupShowing = false;
    SignInAnew();
    GameEventHub::Trigger(GameEvent::Reconnect_Done);
    RunFrames(4);
    EXPECT_FALSE(IsShown("ConfirmSelectItemPopup"));
    Tap("InventoryPanel/Mode/Delete");
    EXPECT_TRUE(IsShown("ConfirmSelectItemPopup/Delete/Confirm"));
}

// Picks have to be matched against the new list. Weapon 3 is no longer in it, so the request names
// 2 alone; a picked record that is kept blindly would ask to delete what he does not own.
TEST_F(InventoryPanelTest, WhatIsPickedAsTheConnectionBreaksStaysPickedIfItIsStillThere) {
    Open();
    Tap("InventoryPanel/Buttons/Delete");
    Tap("InventoryPanel/Cell2");
    Tap("InventoryPanel/Cell3");
    SignInAnew();
    std::erase_if(ItemsOf(*NetworkManager::PlayerData, InventoryTab::Weapons),
                  [](const auto& item) { return item->PIID == 3; });
    GameEventHub::Trigger(GameEvent::Reconnect_Done);
    Asked();
    Tap("InventoryPanel/Mode/Delete");
    Tap("ConfirmSelectItemPopup/Delete/Confirm");
    EXPECT_EQ(AskedForChanges(), "14 {\"Items\":[2]}\n");
}

// Cell1 is the worn look and takes no pick, Cell2 is picked, and Cell3 is picked and put back by
// its second tap. That leaves record 9, sent with the key 49 for outfits instead of 14. Two of
// three remain, and the card returns to the look he wears.
TEST_F(InventoryPanelTest, OutfitsAreSoldButTheWornOne) {
    own(8, MainItemType::Avatar, 100003, 1, 3)->ISE = true;
    for (const int id : {9, 10}) own(id, MainItemType::Avatar, 100000 + id - 5, 1, 3);
    player->AV->AID = 8;
    Open();
    Tap("InventoryPanel/Tabs/Outfits");
    Tap("InventoryPanel/Buttons/Delete");
    for (const char* cell : {"Cell1", "Cell2", "Cell3", "Cell3"}) Tap(Join("InventoryPanel/", cell));
    EXPECT_TRUE(IsShown("InventoryPanel/Summary")) << "the last one is not chosen any more";
    Tap("InventoryPanel/Mode/Delete");
    Tap("ConfirmSelectItemPopup/Delete/Confirm");
    EXPECT_EQ(AskedForChanges(), "49 {\"Items\":[9]}\n");
    Receive(NetworkKey::DeleteSharedItems, R"({"EC":0,"G":21500})");
    RunFrames(4);
    EXPECT_EQ(TextOf("InventoryPanel/Things/Title"), "Outfits (2/20)");
    EXPECT_TRUE(IsShown("InventoryPanel/Cell1/Chosen")) << "what he wears";
    EXPECT_FALSE(IsShown("InventoryPanel/Cell3"));
}

// The worn weapon costs 446 and the wings 743, together 1,189, which leaves 18,811. With 445 gold
// he is offered more instead of a repair. Afterwards nothing is left to mend, and the button just
// says so.
TEST_F(InventoryPanelTest, RepairingCostsWhatItSays) {
    Item(1).DUR = 40;
    // Both the bag's record and its copy in WE are worn down, and the repair has to reach both.
    player->WE[0]->DUR = 40;
    const auto wings = own(8, MainItemType::Wings, 61, 102, 1);
    wings->ISE = true;
    wings->PK = 10;
    wings->DUR = 0;  // no match begins with them
    Open();
    Tap("InventoryPanel/Buttons/Repair");
    player->G = 445;
    Tap("InventoryPanel/Mode/RepairAll");
    Tap("ConfirmMonetizationPopup/Cancel");
    player->G = 20'000;
    Tap("InventoryPanel/Mode/RepairAll");
    Tap("ConfirmSelectItemPopup/Repair/Confirm");
    Receive(NetworkKey::RepairItems, R"({"EC":0})");
    EXPECT_EQ(Item(1).DUR, 100);
    EXPECT_EQ(player->WE[0]->DUR, 100);
    EXPECT_EQ(wings->DUR, 100);
    EXPECT_EQ(player->G, 20'000 - 446 - 743);
    Tap("InventoryPanel/Buttons/Repair");
    finger.Tap("InventoryPanel/Mode/RepairAll");
    EXPECT_EQ(TextOf("Toast/Message"), LocalizeSystem::GetText(StringKey::Toast_no_item_need_repair));
}

// Two other screens come between the pick and the repair, and the bag is even hidden by one of
// them. Coming back must not clear the mode or the pick, as Repair is tapped without choosing
// weapon 2 again.
TEST_F(InventoryPanelTest, WhatWasPickedStaysSoWhileTheMissingGoldIsBought) {
    Item(2).DUR = 40;
    player->G = 0;
    Open();
    Tap("InventoryPanel/Buttons/Repair");
    Tap("InventoryPanel/Cell2");
    Tap("InventoryPanel/Mode/Repair");
    EXPECT_TRUE(IsShown("ConfirmMonetizationPopup"));
    Tap("ConfirmMonetizationPopup/Cancel");
    UiManager::Instance->ShowPopup<ReceiveGiftPanel>(
        {.data = ReceiveGiftData{.itemDatas = {Item(6).MakeCopy()}}});
    RunFrames(4);
    EXPECT_FALSE(IsShown("InventoryPanel"));
    player->G = 20'000;
    UiManager::Instance->GetPopup<ReceiveGiftPanel>()->Hide(nullptr);
    RunFrames(4);
    Tap("InventoryPanel/Mode/Repair");
    Tap("ConfirmSelectItemPopup/Repair/Confirm");
    EXPECT_EQ(AskedForChanges(), "15 {\"Items\":[2]}\n");
}

// The wish to play ends in the bag, where the hints lead to the repair of what is worn. Going away
// and coming back in the middle must not end them.
TEST_F(InventoryPanelTest, ABrokenWeaponLeadsFromTheMatchToItsRepair) {
    Item(1).DUR = player->WE[0]->DUR = 0;
    EnterLobby();
    Tap("LobbyPanel/Battle");
    Tap("ConfirmPopup/Confirm");
    WaitForModels();
    for (const bool isAway : {true, false}) World::ChangePause(isAway);
    Tap("Tutorial/Highlight");  // the button that repairs
    Tap("Tutorial/Highlight");  // all that is worn
    EXPECT_TRUE(IsShown("ConfirmSelectItemPopup/Repair/Confirm"));
    EXPECT_TRUE(UserSettingManager::Current->IsTutorialWeaponExpireDone);
}

// Taking off what is broken belongs to leaving the bag for good. Were it done by any step aside,
// RepairAll would no longer find the weapon among what is worn, so four such ways are tried before
// it.
TEST_F(InventoryPanelTest, ABrokenWeaponStaysInItsPlaceUntilItsOwnerLeavesHisBag) {
    Open();
    Item(1).DUR = player->WE[0]->DUR = 0;
    SignInAnew();
    GameEventHub::Trigger(GameEvent::Reconnect_Done);
    WaitForModels();
    const std::vector<std::vector<const char*>> ways = {
        {"InventoryPanel/Buttons/Delete", "InventoryPanel/Mode/Back"},
        {"InventoryPanel/Buttons/Share", "InventoryPanel/Mode/Back"},
        {"InventoryPanel/Cell1", "InventoryPanel/Buttons/Details", "ItemInformationPanel/Back"},
        {"InventoryPanel/Cell1", "InventoryPanel/Buttons/Character", "CharacterInformationPanel/Back"}};
    for (const auto& way : ways) {
        for (const char* button : way) Tap(button);
        // The last but one button names the way that failed, such as Share or Details; the last is
        // just the way back.
        EXPECT_TRUE(Item(1).ISE) << way[way.size() - 2];
    }
    Tap("InventoryPanel/Buttons/Repair");
    Tap("InventoryPanel/Mode/RepairAll");
    EXPECT_TRUE(IsShown("ConfirmSelectItemPopup/Repair/Confirm"));
    Tap("ConfirmSelectItemPopup/Repair/Cancel");
    Tap("InventoryPanel/Mode/Back");
    Tap("InventoryPanel/Back");
    EXPECT_FALSE(Item(1).ISE) << "no match begins with it";
}

// The flag alone must not bring the hint: on the first visit it is set, but nothing is broken. The
// second visit finds the copy in WE at 0 and shows it, and once skipped it stays away although the
// weapon is still broken.
TEST_F(InventoryPanelTest, TheHintToRepairComesOnceAndOnlyWhileSomethingIsBroken) {
    UserSettingManager::Current->IsWeaponExpired = true;  // once
    Open();
    EXPECT_FALSE(IsShown("Tutorial/Highlight"));
    Tap("InventoryPanel/Back");
    player->WE[0]->DUR = 0;
    Tap("LobbyPanel/Bag");
    Tap("Tutorial/SkipRepair");
    Tap("InventoryPanel/Back");
    Tap("LobbyPanel/Bag");
    EXPECT_FALSE(IsShown("Tutorial/Highlight"));
}

// Three limits in turn: five a day, the room in the shared tab and the gold. With LTS a day apart
// the count starts anew at 0. The tab then has one slot, which Cell2 takes, so Cell3 is refused,
// and 999 gold is one short.
TEST_F(InventoryPanelTest, SharingHasItsLimits) {
    const auto& settings = UserSettingManager::Current;
    settings->NSPD = 5;
    settings->LTS = Days(0);
    Open();
    finger.Tap("InventoryPanel/Buttons/Share");
    EXPECT_EQ(TextOf("Toast/Message"), "You can share 5 items a day.");
    settings->LTS = Days(1);
    player->NumberInventorySlotActive[InventoryTab::Share] = 1;
    Tap("InventoryPanel/Buttons/Share");
    EXPECT_EQ(settings->NSPD, 0);
    player->G = 999;
    Tap("InventoryPanel/Cell2");
    finger.Tap("InventoryPanel/Cell3");
    EXPECT_EQ(TextOf("Toast/Message"), LocalizeSystem::GetText(StringKey::Toast_share_tab_is_full));
    Tap("InventoryPanel/Mode/Share");
    EXPECT_TRUE(IsShown("ConfirmMonetizationPopup")) << "it costs 1,000";
}

// The count on the device can lag behind the server's. The refusal must then read like the
// device's own limit, as a toast, and not go through the popup for errors.
TEST_F(InventoryPanelTest, WhoHasSharedMoreThanHisDeviceKnowsReadsSo) {
    player->G = 5000;
    Open();
    Tap("InventoryPanel/Buttons/Share");
    Tap("InventoryPanel/Cell2");
    Tap("InventoryPanel/Mode/Share");
    finger.Tap("ConfirmSelectItemPopup/Confirm");
    ReceiveRefusal(NetworkKey::ShareItems, Join(R"({"EC":)", std::to_string(int(Reason::CannotDoNow)), "}"));
    RunFrames(2);
    EXPECT_EQ(TextOf("Toast/Message"), "You can share 5 items a day.");
    EXPECT_FALSE(IsShown("ConfirmPopup")) << "it leads to the start screen";
}

// The tour needs a weapon behind the first three cells. At first the fourth is for another class,
// so nothing is shown in the lobby or the bag. Exchanging the positions of 2 and 4 puts a usable
// one there, and the tour then equips weapon 2, ring 8 and thing 6 in turn.
TEST_F(InventoryPanelTest, NewPlayersAreShownHowToUseTheirThings) {
    player->CurrentCharacterLevel = 2;
    own(8, MainItemType::Rings, 87, 103, 3);
    Open();
    UserSettingManager::Current->IsTutorialInventoryDone = false;
    Tap("InventoryPanel/Back");
    EXPECT_FALSE(IsShown("Tutorial/SkipLobbyInventory")) << "no other weapon lies behind the first three";
    Tap("LobbyPanel/Bag");
    RunFrames(10);
    EXPECT_FALSE(IsShown("Tutorial/SkipInventory"));
    Item(4).SEQ = 2;
    Item(2).SEQ = 4;
    Tap("InventoryPanel/Back");
    FollowTheTour();
    EXPECT_EQ(Item(2).PK, 1);
    EXPECT_EQ(Item(8).PK, 11);
    EXPECT_EQ(Item(6).PK, 4);
    EXPECT_TRUE(UserSettingManager::Current->IsTutorialInventoryDone);
    EXPECT_FALSE(IsShown("Tutorial/Overlay"));
    EXPECT_NE(AskedForChanges(), "") << "he leaves by himself";
}

// Ring 5, the fifty broken ones and ring 8 make 52, so the ring that the tour wants lies far down
// the list. The highlight must end up inside the visible part, or a tap on it would miss. The
// slots are raised to 60 to hold them.
TEST_F(InventoryPanelTest, TheTourScrollsToWhatItPointsAt) {
    player->CurrentCharacterLevel = 2;
    player->NumberInventorySlotActive[InventoryTab::Rings] = 60;
    for (int id = 100; id < 150; ++id) own(id, MainItemType::Rings, 86, 103, 2)->DUR = 0;
    BeginTour();
    for (int step = 0; step < 4; ++step) {
        Tap("Tutorial/Highlight");
        WaitForModels();
    }
    const auto placeOf = [](const char* part) {
        return Player::Find(part)->Get<RectTransform>()->ScreenRect();
    };
    EXPECT_TRUE(placeOf("InventoryPanel/List").Contains(placeOf("Tutorial/Highlight").Center()));
}

// The ten taps are those of the whole tour, the one in the lobby included. The break comes before
// the eighth, and the tour has to find its target among the new records without starting over.
TEST_F(InventoryPanelTest, TheTourGoesOnAfterALostConnection) {
    player->CurrentCharacterLevel = 2;
    BeginTour();
    for (int step = 0; step < 10; ++step) {
        if (step == 7) {  // it points at something that is chosen already
            SignInAnew();
            GameEventHub::Trigger(GameEvent::Reconnect_Done);
            WaitForModels();
        }
        Tap("Tutorial/Highlight");
        WaitForModels();
    }
    EXPECT_EQ(Item(6).PK, 4);
}

// IsDue looks at the record alone, so no screen is opened. The weapon and the ring that the tour
// would use are broken in turn and mended again, and either one alone is enough to call it off.
TEST_F(InventoryPanelTest, NewPlayersAreShownOnlyWhatCanBePutOn) {
    player->CurrentCharacterLevel = 2;
    own(8, MainItemType::Rings, 87, 103, 3);
    Item(4).SEQ = 2;
    Item(2).SEQ = 4;
    EXPECT_TRUE(InventoryTour::IsDue(*player));
    for (const int broken : {2, 8}) {
        Item(broken).DUR = 0;
        EXPECT_FALSE(InventoryTour::IsDue(*player)) << broken;
        Item(broken).DUR = 100;
    }
}

// The kit is worn and the bolts cannot be, so the steps about things fall away: seven taps end the
// tour instead of ten. The flag is checked before each tap, so it may not be set early either.
TEST_F(InventoryPanelTest, NewPlayersAreNotShownHowToCarryWhatTheyCarry) {
    CarryTheKit();
    own(9, MainItemType::Items, 109, 301, 2, 5);  // bolts are for the workshop
    BeginTour();
    for (int step = 0; step < 7; ++step) {
        EXPECT_FALSE(UserSettingManager::Current->IsTutorialInventoryDone);
        Tap("Tutorial/Highlight");
        WaitForModels();
    }
    EXPECT_TRUE(UserSettingManager::Current->IsTutorialInventoryDone);
    EXPECT_EQ(Item(8).PK, 11) << "the ring";
}

// Thing 9 can be carried, so the full tour runs. Place 4 is taken by the kit, and the new thing
// has to go to 5 instead of pushing it out.
TEST_F(InventoryPanelTest, NewPlayersGoOnCarryingTheirKitBesideWhatTheyAreShown) {
    CarryTheKit();
    own(9, MainItemType::Items, 93, 101, 2);
    BeginTour();
    FollowTheTour();
    EXPECT_EQ(Item(6).PK, 4);
    EXPECT_EQ(Item(9).PK, 5);
}

// Place 11 is taken, so ring 8 goes to the second place for rings, 12. With both worn, the tour
// has nothing left to show and is not due again.
TEST_F(InventoryPanelTest, NewPlayersKeepTheRingThatTheyHavePutOnBefore) {
    player->CurrentCharacterLevel = 2;
    own(8, MainItemType::Rings, 87, 103, 3);
    Item(4).SEQ = 2;
    Item(2).SEQ = 4;
    Item(5).ISE = true;
    Item(5).PK = 11;
    player->WE.push_back(Item(5).MakeCopy());
    Open();
    UserSettingManager::Current->IsTutorialInventoryDone = false;
    Tap("InventoryPanel/Back");
    FollowTheTour();
    EXPECT_EQ(Item(5).PK, 11);
    EXPECT_EQ(Item(8).PK, 12);
    EXPECT_FALSE(InventoryTour::IsDue(*player)) << "nobody is shown how to take off what he wears";
}

// On opening, the first cell is chosen, which here is not the worn weapon. The chosen weapon is in
// his hand if his class can use it; otherwise, or with nothing chosen, he falls back to weapon 3,
// which he wears.
TEST_F(InventoryPanelTest, TheHeroHoldsWhatIsChosenEachTimeItOpens) {
    Item(1).ISE = false;
    Item(1).PK = 0;
    Item(3).ISE = true;
    Item(3).PK = 1;
    player->WE = {Item(3).MakeCopy()};
    Open();
    EXPECT_EQ(WeaponInHand(), 1);
    Tap("InventoryPanel/Back");
    Tap("LobbyPanel/Bag");
    EXPECT_EQ(WeaponInHand(), 1);
    // The cell is chosen already, so this tap lets go of it.
    Tap("InventoryPanel/Cell1");
    EXPECT_EQ(WeaponInHand(), 3) << "what he wears";
    Tap("InventoryPanel/Cell2");
    EXPECT_EQ(WeaponInHand(), 2);
    Tap("InventoryPanel/Cell4");
    EXPECT_EQ(WeaponInHand(), 3) << "the one of another class is not for him";
}
