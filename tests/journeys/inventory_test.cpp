/*
 * Plays the bag screen by tapping its controls against a local server, and compares what the
 * client believes with what the server says after a restart. The fixture rewrites the stored
 * account, then the tests look things up by kind in NetworkManager::PlayerData and tap the cell at
 * their present place. Changes are handed over on the way out of the bag, so a test leaves it
 * before it asks whether the server agrees. The later tests hold back replies, kill the server or
 * let a second device in, to show which side's knowledge counts then.
 */
#include "engine/data/format.h"
#include "game/core/user_setting_manager.h"
#include "game/data/inventory_records.h"
#include "game/data/room_records.h"
#include "game/inventory/confirm_select_item_popup.h"
#include "game/inventory/inventory_panel.h"
#include "game/match/gameplay.h"
#include "game/net/network_manager.h"
#include "game/texts/confirm_popup.h"
#include "game/ui/confirm_popup.h"
#include "tests/client.h"
#include "tests/journeys/journey.h"

class Inventory : public Journey {
protected:
    /// A hero of level 10 with a bag full of things, some of them worn.
    void BeginWithABag() {
        EnterLobby();
        // Kept by name, because the record itself is replaced at each restart. Later steps use it
        // to find the hero in a room and to switch back to him.
        hero = NetworkManager::PlayerData->N;
        // The running client still holds the old bag after this, so it has to start again to read
        // the new one.
        ChangeAccount(FillBag);
        StartAgain();
    }

    static void FillBag(Account& account) {
        auto& hero = account.Characters.at(0);
        hero.Experience = GameData::ExpCharacterDatas.at(9);
        hero.Gold = 50'000;
        // Each thing gets an id of its own from the account. No slot is given here, so what is
        // added lies in the bag unworn.
        const auto add = [&](int kind, int order, int durability = 100) {
            hero.Items.push_back({.Id = account.NextId(),
                                  .Kind = kind,
                                  .Order = order,
                                  .Durability = durability,
                                  .IsNew = true});
        };
        // Runs before anything is added, so it touches only what the hero had from the start.
        for (auto& item : hero.Items) {
            if (item.Slot == 1) item.Durability = 37;
        }
        add(3, 5, 40);  // submachine guns
        add(4, 6);
        add(17, 7);
        // Kinds 86, 87 and 88 at places 1, 2 and 3, each with a durability of 80, which leaves
        // something to mend when kind 3 has been repaired alone.
        for (int i = 0; i < 3; ++i) add(86 + i, i + 1, 80);  // rings
        add(63, 1);                                          // wings

        // Copied when experience and gold are set, so both heroes have the same of these.
        auto other = hero;  // the player's second hero has empty pockets
        other.Id += 1000;
        other.Name = "BenWolf";
        other.Items.clear();
        // The copy brought the first hero's avatar ids along. New ones keep each id unique within
        // the account.
        for (auto& avatar : other.Avatars) avatar.Id = account.NextId();
        // Must stay the last step: it can move the characters in memory, and the reference to the
        // first hero would then point nowhere.
        account.Characters.push_back(other);
    }

    // The name has to be saved before the restart, because Restart empties SaveLoadData::Data and
    // loads it again from storage. The parameter hides the member of the same name, which goes on
    // naming the first hero.
    void PlayAs(const std::string& hero) {
        SaveLoadData::Data.LastCharacterNicknamePlay = hero;
        SaveLoadData::Save();
        StartAgain();
        EXPECT_EQ(NetworkManager::PlayerData->N, hero);
    }

    void Open() {
        Tap("LobbyPanel/Bag");
        WaitFor("InventoryPanel/Cell1");
    }
    // The panel waits for the server's answer when it is left, so being back in the lobby means
    // that the changes have been handed over.
    void Leave() {
        Tap("InventoryPanel/Back");
        WaitFor("LobbyPanel/Bag");
    }

    /// All that the game believes of the player's things, to the last unit.
    static std::string Belongings() {
        const auto& hero = *NetworkManager::PlayerData;
        // Sorted by id, so the order of things within a tab's list makes no difference. Tab,
        // place, durability and wear do, as they are part of the line.
        std::map<std::int64_t, std::string> lines;
        for (const auto& [tab, items] : hero.InventoryItemDatas) {
            for (const auto& item : *items) {
                if (tab == InventoryTab::Avatar) continue;
                lines[item->PIID] = Format("{0}: kind {1}, {2} units, ", item->PIID, item->SIID, item->UN) +
                                    Format("{0} whole, in {1} at {2}", item->DUR, NameOf(tab), item->SEQ) +
                                    Format(", worn at {0}\n", item->PK);
            }
        }
        std::string text = Format("{0}: {1} gold, {2} gems\n", hero.N, hero.G, GameManager::GemBalance);
        for (const auto& [id, line] : lines) text += line;
        // Taken in the order of the list itself, so two equal texts also mean the same order of
        // worn things.
        for (const auto& worn : hero.WE) text += Format("wears {0} at {1}\n", worn->PIID, worn->PK);
        return text;
    }

    /// The server says the same, now and to somebody who has just come.
    void ExpectTheServerAgrees() {
        // Must be written down before the restart, after which PlayerData holds what the server
        // has sent anew.
        const auto believed = Belongings();
        StartAgain();
        EXPECT_EQ(Belongings(), believed);
    }

    // Gives the first match over all tabs but the avatars, as a reference to the live record. Ask
    // again after each step instead of keeping it, since a restart brings new records. It throws
    // when there is none, which ends the test with the kind in the message.
    static const ItemRecord& Thing(int kind) {
        for (const auto& [tab, items] : NetworkManager::PlayerData->InventoryItemDatas) {
            for (const auto& item : *items) {
                if (item->SIID == kind && tab != InventoryTab::Avatar) return *item;
            }
        }
        throw std::out_of_range("the hero has no thing of kind " + std::to_string(kind));
    }
    static bool Has(int kind) {
        try {
            return Thing(kind).PIID > 0;
        } catch (const std::out_of_range&) {
            return false;
        }
    }
    std::string hero;

    // Asks for the place at the moment of the tap, so it stays right when things move: once
    // sorting has brought kind 4 to place 1, this gives Cell1. The name does not tell the tab, so
    // the tab with the thing must be open.
    static std::string CellOf(int kind) { return "InventoryPanel/Cell" + std::to_string(Thing(kind).SEQ); }
};

TEST_F(Inventory, WhatIsPutOnIsThereInTheNextMatch) {
    BeginWithABag();
    Open();
    Tap(CellOf(4));
    Tap("InventoryPanel/Place1/Swap");
    // Cells are numbered by place alone. Without the change of tab, the cell of kind 87 would be
    // looked for among the weapons.
    Tap("InventoryPanel/Tabs/Rings");
    Tap(CellOf(87));
    Tap("InventoryPanel/Ring1/Suggest");
    // Still in the bag, so this is the client's own view before the server has confirmed it.
    EXPECT_TRUE(Thing(4).ISE);
    Leave();
    ExpectTheServerAgrees();
    // After the restart these places come from the server.
    EXPECT_EQ(Thing(4).PK, 1);
    EXPECT_EQ(Thing(87).PK, 11);

    Tap("LobbyPanel/Battle");
    ASSERT_TRUE(WaitUntil([] { return bool(NetworkManager::Instance->RoomInfoRespondData); }));
    const auto& room = NetworkManager::Instance->RoomInfoRespondData->P;
    const auto self = std::ranges::find(room, hero, [](const auto& each) { return each->N; });
    ASSERT_NE(self, room.end());
    // The comma in front lets the first entry match like the others, and keeps longer numbers out:
    // "4|" at the start is found as ",4|", while "14|" is not.
    EXPECT_NE(("," + (*self)->WE).find(",4|"), std::string::npos) << (*self)->WE;
    EXPECT_TRUE(WaitUntil([] { return Gameplay::Current->State == GameplayState::Playing; }));
}

TEST_F(Inventory, ThingsAreRepairedSortedAndSold) {
    BeginWithABag();
    Open();
    Tap("InventoryPanel/Buttons/Repair");
    Tap(CellOf(3));
    EXPECT_TRUE(Player::Find("InventoryPanel/Mode/Repair"));
    Tap("InventoryPanel/Mode/Repair");
    Tap("ConfirmSelectItemPopup/Repair/Confirm");
    // The normal buttons come back when the repair is over, so the durability is not read too
    // early.
    WaitFor("InventoryPanel/Buttons/Repair");
    EXPECT_EQ(Thing(3).DUR, 100);

    Tap("InventoryPanel/Buttons/Repair");
    Tap("InventoryPanel/Mode/RepairAll");
    Tap("ConfirmSelectItemPopup/Repair/Confirm");
    WaitFor("InventoryPanel/Buttons/Repair");
    Tap("InventoryPanel/Buttons/Sort");
    // It was put into the bag at place 6.
    EXPECT_EQ(Thing(4).SEQ, 1);

    Tap("InventoryPanel/Buttons/Delete");
    Tap(CellOf(17));
    Tap("InventoryPanel/Mode/Delete");
    Tap("ConfirmSelectItemPopup/Delete/Confirm");
    WaitFor("InventoryPanel/Buttons/Delete");
    EXPECT_FALSE(Has(17));
    Leave();
    ExpectTheServerAgrees();
}

TEST_F(Inventory, ThingsGoToAnotherHeroAndBack) {
    BeginWithABag();
    Open();
    Tap("InventoryPanel/Buttons/Share");
    Tap(CellOf(4));
    Tap("InventoryPanel/Mode/Share");
    Tap("ConfirmSelectItemPopup/Share/Confirm");
    WaitFor("InventoryPanel/Buttons/Share");
    // The thing is still found under the first hero, but in the tab that both heroes can open.
    EXPECT_EQ(Thing(4).InventoryTab, InventoryTab::Share);
    EXPECT_EQ(UserSettingManager::Current->NSPD, 1);
    Leave();
    ExpectTheServerAgrees();

    PlayAs("BenWolf");
    Open();
    Tap("InventoryPanel/Tabs/Shared");
    Tap("InventoryPanel/Buttons/Take");
    Tap(CellOf(4));
    Tap("InventoryPanel/Mode/Take");
    Tap("ConfirmSelectItemPopup/Take/Confirm");
    WaitFor("InventoryPanel/Buttons/Take");
    EXPECT_EQ(Thing(4).InventoryTab, InventoryTab::Weapons);
    Leave();
    ExpectTheServerAgrees();
    PlayAs(hero);
    // Has looks through the shared tab too, so this shows that the thing is neither in the first
    // hero's bag nor shared any longer.
    EXPECT_FALSE(Has(4));
}

TEST_F(Inventory, ALostReplyLosesNothingAndDoublesNothing) {
    BeginWithABag();
    const auto gold = NetworkManager::PlayerData->G;
    Open();
    Tap("InventoryPanel/Buttons/Delete");
    Tap(CellOf(17));
    Tap("InventoryPanel/Mode/Delete");
    // Waited for before the pause, so that only the answer to the deletion is held back.
    WaitFor("ConfirmSelectItemPopup/Delete/Confirm");
    server.Pause(true);
    player.Tap("ConfirmSelectItemPopup/Delete/Confirm");
    const auto popup = Player::Find("ConfirmSelectItemPopup")->Get<ConfirmSelectItemPopup>();
    popup->Click_Confirm();  // a second finger was as fast
    // No answer comes, so after a while the client asks the player what to do. This has to happen
    // within the 15 seconds of WaitUntil.
    ASSERT_TRUE(WaitUntil([] { return bool(Player::Find("ConfirmPopup/Confirm")); }));
    EXPECT_TRUE(Has(17)) << "nobody knows yet";
    server.Pause(false);
    Tap("ConfirmPopup/Confirm");
    WaitFor("LobbyPanel/Bag");
    EXPECT_FALSE(Has(17)) << "the server had done it";
    // The price of exactly one sale, although it was confirmed twice.
    EXPECT_EQ(NetworkManager::PlayerData->G, gold + 1000);
}

TEST_F(Inventory, GoesOnWhenTheServerIsBack) {
    BeginWithABag();
    Open();
    UiManager::Instance->ShowPopup<ConfirmPopup>({.data = ConfirmPopupData()});
    Tap("ConfirmPopup/Confirm");  // from now on it opens at once, before others have loaded
    Tap(CellOf(4));
    Tap("InventoryPanel/Place1/Swap");
    // The pause comes before the tap and the kill after it, so the request is under way but is
    // lost together with the server.
    server.Pause(true);
    player.Tap("InventoryPanel/Back");  // it waits for an answer that never comes
    server.Kill();
    WaitFor("ReconnectPopup/Seconds");
    server.Start();
    ASSERT_TRUE(WaitUntil([] { return !Player::Find("ReconnectPopup"); }));
    EXPECT_EQ(Thing(4).PK, 1) << "though the server never heard of it";
    // This time the server answers. The last check follows a restart and so reads the swap from
    // the server's side.
    Leave();
    ExpectTheServerAgrees();
    EXPECT_EQ(Thing(4).PK, 1);
}

TEST_F(Inventory, TheNewerOfTwoDevicesCounts) {
    BeginWithABag();
    const auto gold = NetworkManager::PlayerData->G;
    // The id is noted now, since the second device has to name the thing by it.
    const auto sold = Thing(17).PIID;
    Open();
    Tap(CellOf(4));
    Tap("InventoryPanel/Place1/Swap");  // nobody else knows of it yet

    // Signs in with the name and password that the game has saved, so the server sees one account
    // on two devices.
    Client other(server.Address(), "tablet");
    other.credentials.Un = SaveLoadData::Data.LastUsername;
    other.credentials.Pw = SaveLoadData::Data.LastPassword;
    ASSERT_EQ(other.SignInAgain().EC, 0);
    EXPECT_EQ(other.Ask<DeleteItemsReply>(NetworkKey::DeleteItems, DeleteItemsRequest{{sold}}).G,
              gold + 1000);
    WaitFor("ConfirmPopup/Message");
    EXPECT_EQ(Player::Find("ConfirmPopup/Message")->Get<Text>()->text,
              LocalizeSystem::GetText(StringKey::Confirm_login_in_other_device));

    // Started anew without leaving the bag, so the swap made here is never handed over. Only the
    // tablet's sale remains.
    StartAgain();
    EXPECT_FALSE(Has(17));
    EXPECT_FALSE(Thing(4).ISE);
    EXPECT_EQ(NetworkManager::PlayerData->G, gold + 1000);
    ExpectTheServerAgrees();
}
