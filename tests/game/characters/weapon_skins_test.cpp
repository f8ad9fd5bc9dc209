/*
 * Plays the skin page of a weapon as a player would and checks what is shown, what is stored in
 * the records and what the server is told. The fixture owns the hero's record, Own and Wear put
 * weapons into it, and Open brings up the page and drops earlier messages, so that Sent returns
 * only what a test has caused. A chosen skin shows at once but is reported when the player leaves
 * the page or the game pauses, whereas a painted skin is sent on saving and waits for its answer.
 * The remaining tests cover the painting gestures, the tutorial hand and the round sliders of the
 * colour picker.
 */
#include "engine/input/key.h"
#include "game/characters/weapon_skins/circle_slider.h"
#include "game/characters/weapon_skins/weapon_skin_manager.h"
#include "game/data/inventory_records.h"
#include "game/data/room_records.h"
#include "game/inventory/item_information_panel.h"
#include "game/net/network_manager.h"
#include "game/rewards/receive_gift_panel.h"
#include "game/texts/network_error_code.h"
#include "game/texts/weapon_skin.h"
#include "game/ui/auto_rotation.h"
#include "game/weapons/weapon_skin.h"
#include "tests/game/lobby/lobby_test.h"
#include "tests/world_test.h"

class WeaponSkinsTest : public LobbyTest {
protected:
    static constexpr int stripes = 200001, waves = 200003, lightning = 220003;

    WeaponSkinsTest() {
        // The test and the game share this one record, so a change made through hero is seen by
        // the page at once.
        hero = NetworkManager::PlayerData = Share(CharacterRecord(1));
        hero->CurrentCharacterLevel = 20;
        // One less than the price of 2,000 for a skin, so saving fails until a test gives the hero
        // more.
        hero->G = 1999;
        for (const int pattern : {stripes, waves, lightning})
            hero->ST.push_back(
                Share(SkinTextureRecord{.SSTID = pattern, .GR = FindPattern(pattern)->grade, .QU = 2}));
        EnterLobby();
        // Marks the painting tutorial as done; otherwise its hand would lead the player in every
        // test. The tutorial tests set it back to false before they open a weapon.
        UserSettingManager::Current->IsTutorialWpSkin = true;
    }

    /// A weapon with skins that have these ids; the worn one is below 0.
    Shared<ItemRecord> Own(std::int64_t id, int grade, std::vector<std::int64_t> skins = {}) {
        const auto item = std::make_shared<ItemRecord>(3, std::uint8_t(2), grade, 1, 2, 1, "3");
        item->PIID = id;
        item->IsGetSecondaryInformation = true;
        // The order of the ids is the order of the slots: {1, -2} puts skin 1 into slot 0 and the
        // worn skin 2 into slot 1. Each skin uses the striped pattern, so a hero needs that one to
        // edit it.
        for (const auto skin : skins)
            item->AddWeaponSkin(Share(WeaponSkinRecord{.WSID = std::abs(skin),
                                                       .CO = R"(["1/0/0/1","0/1/0/1","0/0/1/1"])",
                                                       .TI = "2.5/2.5",
                                                       .OF = "0.5/0",
                                                       .RO = "90",
                                                       .SSTID = stripes,
                                                       .IE = skin < 0,
                                                       .PIID = id}));
        // Goes into whichever record hero points to now. A test that loads the hero anew has to
        // replace hero first and call this afterwards, or the weapon ends up in the old record.
        // The list itself is made on first use.
        auto& items = hero->InventoryItemDatas[InventoryTab::Weapons];
        if (!items) items = Share<std::vector<Shared<ItemRecord>>>();
        items->push_back(item);
        return item;
    }
    /// As the server tells it: with skins of its own.
    Shared<ItemRecord> Wear(const ItemRecord& weapon) {
        // The way through JSON makes a deep copy, so the weapon in hand shares no skin records
        // with the one in the inventory. A test can thus tell whether both were updated.
        return hero->WE.emplace_back(Share(FromJson<ItemRecord>(ToJson(weapon))));
    }
    void Open(const Shared<ItemRecord>& weapon) {
        UiManager::Instance->ShowPopup<ItemInformationPanel>({.data = weapon});
        // The preview of the weapon is not there as soon as the popup is, so the frames run until
        // it exists; the tab is tapped only then.
        RunUntil([] {
            const auto panel = UiManager::Instance->GetPopup<ItemInformationPanel>();
            return panel && panel->stage->itemPreview;
        });
        RunFrames(3);
        finger.Tap("ItemInformationPanel/Tabs/Skin");
        RunFrames(2);
        // Forgets what opening the page has sent.
        Asked();
    }
    static WeaponSkinManager& Manager() { return *WeaponSkinManager::Instance; }
    static std::size_t Shown(const std::vector<Ref<SlotWeaponSkin>>& slots) {
        // A slot can be in the list and yet be switched off, so the length of the list would not
        // tell how many the player sees.
        return std::ranges::count_if(slots, [](const auto& slot) { return slot->object->IsSwitchedOn(); });
    }
    std::vector<std::string> Sent(int key) {
        std::vector<std::string> texts;
        // Asked hands the messages over and starts anew, so a second call returns only later ones.
        // Messages with another key are dropped here too, which matters when a test looks for two
        // kinds.
        for (const auto& message : Asked()) {
            if (message.key == key) texts.push_back(message.text);
        }
        return texts;
    }

    Shared<CharacterRecord> hero;
};

TEST_F(WeaponSkinsTest, TheWeaponDecidesOnPlacesAndPatterns) {
    Open(Own(7, 3, {1, -2}));
    EXPECT_EQ(Shown(Manager().skinSlots), 6u);
    EXPECT_TRUE(Manager().skinSlots[1]->isHighlighted);
    EXPECT_TRUE(Player::Find("Skins/TakeOff"));
    // The weapon has two skins, so slot 2 is the first empty one, and an empty slot offers a new
    // skin where a filled one offers to edit it.
    Manager().skinSlots[2]->Click_Select();
    finger.Tap("Skins/New");
    EXPECT_EQ(Shown(Manager().textureSlots), 2u) << "the third one is too good for it";
    finger.Tap("Skins/Cancel");
    Manager().skinSlots[0]->Click_Select();
    finger.Tap("Skins/SelectButtons/Edit");
    // Editing keeps the pattern of the skin, so one slot remains of the two that a new skin could
    // choose from.
    EXPECT_EQ(Shown(Manager().textureSlots), 1u);
    RunFrames(3);
    // The ruler needs a few frames to take its place for the stored skin. The expected offset is
    // -0.75 * 802 = -601.5.
    EXPECT_EQ(Player::Find("OnWeapon/Ruler/Scale")->Get<RectTransform>()->anchoredPosition.x, -0.75f * 802);
}

TEST_F(WeaponSkinsTest, PaintingNeedsGoldAndUsesAPatternUp) {
    const auto weapon = Own(7, 3);
    Open(weapon);
    finger.Tap("Skins/New");
    finger.Tap("Skins/Save");
    // Short frames, so that the toast is still up when its text is read. No pattern has been
    // chosen yet, and that is what it complains about.
    RunFrames(2, 0.02f);
    EXPECT_EQ(TextOf("Toast/Message"), LocalizeSystem::GetText(StringKey::Error_Code_57));
    Manager().textureSlots[0]->Click_Select();
    RunFrames(3);
    EXPECT_EQ(TextOf("Save/Price/Amount"), "2,000");
    // 1999 against a price of 2,000: nothing may be sent. With exactly 2000 the same tap works.
    finger.Tap("Skins/Save");
    EXPECT_TRUE(Sent(NetworkKey::CreateWeaponSkin).empty());
    hero->G = 2000;
    finger.Tap("Skins/Save");
    EXPECT_EQ(Sent(NetworkKey::CreateWeaponSkin).size(), 1u);
    EXPECT_TRUE(IsWaiting()) << "else the skin could end up in another place";
    // The gold is taken over from the answer and not reckoned here, and so is the id of the new
    // skin. One of the two patterns is used up, which leaves 1.
    Receive(NetworkKey::CreateWeaponSkin, R"({"EC":0,"G":0,"WSID":12})");
    EXPECT_EQ(hero->G, 0);
    EXPECT_EQ(hero->ST[0]->QU, 1);
    ASSERT_EQ(weapon->WS->size(), 1u);
    EXPECT_EQ(weapon->WS->at(0)->WSID, 12);
    EXPECT_TRUE(Player::Find("Skins/Use"));
}

TEST_F(WeaponSkinsTest, TheServerHearsWhatIsTakenOffAndWhatIsWornInTheEnd) {
    const auto weapon = Own(7, 3, {-1, 2, 3}), inHand = Wear(*weapon);
    Open(weapon);
    Manager().skinSlots[1]->Click_Select();
    // Taking off the worn skin 1 is reported at once, while skin 2 is only noted. Until the answer
    // is there a further choice is ignored, so the tap for skin 3 changes nothing.
    finger.Tap("Skins/Use");
    Manager().skinSlots[2]->Click_Select();
    finger.Tap("Skins/Use");  // not before the reply
    EXPECT_EQ(Sent(NetworkKey::WearWeaponSkin), std::vector<std::string>{R"({"WSID":1})"});
    Receive(NetworkKey::WearWeaponSkin, R"({"EC":0})");
    EXPECT_TRUE(weapon->WS->at(1)->IE);
    EXPECT_TRUE(inHand->WS->at(1)->IE) << "its picture shows it";
    // Leaving the tab is what reports the new skin. Putting on and taking off use the same message
    // with just the id, so each id has to be sent exactly as often as its state changes.
    finger.Tap("ItemInformationPanel/Tabs/Detail");
    EXPECT_EQ(Sent(NetworkKey::WearWeaponSkin), std::vector<std::string>{R"({"WSID":2})"});
    ASSERT_EQ(hero->WST.size(), 1u);
    EXPECT_EQ(hero->WST[0]->WSID, 2);
}

TEST_F(WeaponSkinsTest, ACallFindsTheServerKnowingWhatIsWorn) {
    Open(Own(7, 3, {1, 2}));
    Manager().skinSlots[1]->Click_Select();
    finger.Tap("Skins/Use");
    // A phone call pauses the game, and it may not come back, so the pending choice is reported
    // now and not when the page is left.
    World::ChangePause(true);
    const std::vector<std::string> second = {R"({"WSID":2})"};
    EXPECT_EQ(Sent(NetworkKey::WearWeaponSkin), second);
    Receive(NetworkKey::WearWeaponSkin, R"({"EC":0})");
    // The server already knows of skin 2, so taking it off needs one message, which reads just
    // like the one that put it on. A second one from leaving the tab would put it on again.
    finger.Tap("Skins/TakeOff");
    finger.Tap("ItemInformationPanel/Tabs/Detail");
    EXPECT_EQ(Sent(NetworkKey::WearWeaponSkin), second) << "it is taken off once";
}

TEST_F(WeaponSkinsTest, WhatIsTakenOffAfterAnotherScreenStaysOff) {
    Open(Own(7, 3, {1, 2}));
    Manager().skinSlots[1]->Click_Select();
    finger.Tap("Skins/Use");
    const auto panel = UiManager::Instance->GetPopup<ItemInformationPanel>();
    // Switching the panel off counts as leaving the page, so the choice goes out here as well.
    // What was reported must still be remembered when the panel comes back.
    panel->object->SetActive(false);  // what he has bought for it is shown
    const std::vector<std::string> second = {R"({"WSID":2})"};
    EXPECT_EQ(Sent(NetworkKey::WearWeaponSkin), second);
    Receive(NetworkKey::WearWeaponSkin, R"({"EC":0})");
    panel->object->SetActive(true);
    RunFrames(2);
    finger.Tap("Skins/TakeOff");
    finger.Tap("ItemInformationPanel/Tabs/Detail");
    EXPECT_EQ(Sent(NetworkKey::WearWeaponSkin), second) << "it is taken off once";
}

TEST_F(WeaponSkinsTest, AnAnswerThatComesLateTakesNothingOffAgain) {
    Open(Own(7, 3, {1, 2}));
    Manager().skinSlots[1]->Click_Select();
    finger.Tap("Skins/Use");
    // The player leaves and returns before the server has answered. The choice was sent on
    // leaving, and the answer must mark it as reported, or the next leaving would send the id
    // again and take the skin off.
    finger.Tap("ItemInformationPanel/Tabs/Detail");
    finger.Tap("ItemInformationPanel/Tabs/Skin");
    RunFrames(2);
    EXPECT_EQ(Sent(NetworkKey::WearWeaponSkin), std::vector<std::string>{R"({"WSID":2})"});
    Receive(NetworkKey::WearWeaponSkin, R"({"EC":0})");
    finger.Tap("ItemInformationPanel/Tabs/Detail");
    EXPECT_TRUE(Sent(NetworkKey::WearWeaponSkin).empty());
}

TEST_F(WeaponSkinsTest, ASkinThatWasChosenAsTheConnectionBrokeIsSeen) {
    Open(Own(7, 3, {1, 2}));
    Manager().skinSlots[1]->Click_Select();
    finger.Tap("Skins/Use");
    // The fresh records know nothing of the choice, as it was never sent. The weapon and its skins
    // keep their ids 7, 1 and 2, by which the page can find them again among the new records.
    hero = NetworkManager::PlayerData = Share(CharacterRecord(1));  // he is loaded anew
    const auto weapon = Own(7, 3, {1, 2});
    GameEventHub::Trigger(GameEvent::Reconnect_Done);
    EXPECT_EQ(Sent(NetworkKey::WearWeaponSkin), std::vector<std::string>{R"({"WSID":2})"});
    Receive(NetworkKey::WearWeaponSkin, R"({"EC":0})");
    EXPECT_TRUE(weapon->WS->at(1)->IE);
    EXPECT_EQ(hero->WST.size(), 1u);
    EXPECT_TRUE(Manager().skinSlots[1]->isEquipped);
}

TEST_F(WeaponSkinsTest, ASkinThatWasChosenAsACallCutTheConnectionIsWorn) {
    Open(Own(7, 3, {1, 2}));
    Manager().skinSlots[1]->Click_Select();
    finger.Tap("Skins/Use");
    // The pause reports the choice, but the connection ends before an answer comes, so the page
    // cannot count it as worn on the server.
    World::ChangePause(true);
    session->Disconnect();
    RunFrames(2);
    World::ChangePause(false);
    Connect();
    hero = NetworkManager::PlayerData = Share(CharacterRecord(1));  // he is loaded anew
    Own(7, 3, {1, 2});
    // Drops the messages from before the reconnect, so that the last check sees only the report
    // that is made again for the reloaded hero.
    Asked();
    GameEventHub::Trigger(GameEvent::Reconnect_Done);
    RunFrames(3);
    EXPECT_TRUE(Manager().skinSlots[1]->isEquipped);
    World::ChangePause(true);
    EXPECT_EQ(Sent(NetworkKey::WearWeaponSkin), std::vector<std::string>{R"({"WSID":2})"});
}

TEST_F(WeaponSkinsTest, AWeaponThatIsOpenedAgainAtOnceKeepsItsSkin) {
    const auto weapon = Own(7, 3, {1, 2});
    Open(weapon);
    // No slot is tapped first: with no skin worn, the first one is already selected.
    finger.Tap("Skins/Use");
    finger.Tap("ItemInformationPanel/Back");
    RunFrames(20, 0.05f);
    EXPECT_EQ(Sent(NetworkKey::WearWeaponSkin).size(), 1u);
    // The report has gone out but is not answered, so the record may still show the skin as not
    // worn. Opening the weapon again must not take that for a new choice.
    UiManager::Instance->ShowPopup<ItemInformationPanel>({.data = weapon});
    RunFrames(3);
    EXPECT_TRUE(Sent(NetworkKey::WearWeaponSkin).empty()) << "it would take it off";
}

TEST_F(WeaponSkinsTest, WhatIsTakenOffAgainBeforeLeavingIsWornNowhere) {
    const auto weapon = Own(7, 3, {-1, 2}), inHand = Wear(*weapon);
    Open(weapon);
    Manager().skinSlots[1]->Click_Select();
    finger.Tap("Skins/Use");
    Receive(NetworkKey::WearWeaponSkin, R"({"EC":0})");
    // Skin 2 was never reported, so taking it off needs no message. All that the server hears in
    // this test is that skin 1 came off.
    finger.Tap("Skins/TakeOff");
    finger.Tap("ItemInformationPanel/Tabs/Detail");
    EXPECT_EQ(Sent(NetworkKey::WearWeaponSkin), std::vector<std::string>{R"({"WSID":1})"});
    EXPECT_TRUE(hero->WST.empty()) << "the server thinks so too";
    for (const auto& skin : *inHand->WS) EXPECT_FALSE(skin->IE);
}

TEST_F(WeaponSkinsTest, SkinsAreThereWheneverThePlayerComesBack) {
    const auto weapon = Own(7, 3, {1, -2}), other = Own(8, 3);
    const auto filled = [] {
        return std::ranges::count_if(Manager().skinSlots, [](const auto& slot) { return !slot->isEmpty; });
    };
    // Goes from a weapon with skins to one without, back again, and then opens the same weapon
    // twice in a row, since slots filled for one weapon must neither stay for the next nor be
    // missing on a return.
    for (const auto& [item, count] : {std::pair(weapon, 2), {other, 0}, {weapon, 2}, {weapon, 2}}) {
        Open(item);
        EXPECT_EQ(filled(), count);
        finger.Tap("ItemInformationPanel/Back");
        RunFrames(20, 0.05f);
    }
}

TEST_F(WeaponSkinsTest, ASmallerWeaponTakesNothingOffABiggerOne) {
    // The worn skin of the big weapon lies in its fourth slot, and the small one has a single
    // skin. Filling the slots for the small weapon must not write into the skins that the slots
    // showed before.
    const auto big = Own(7, 3, {1, 2, 3, -4}), small = Own(8, 2, {-5});
    Open(big);
    finger.Tap("ItemInformationPanel/Back");
    RunFrames(20, 0.05f);
    Open(small);
    EXPECT_TRUE(big->WS->at(3)->IE);
    EXPECT_TRUE(small->WS->at(0)->IE);
}

TEST_F(WeaponSkinsTest, WhoBuysGoldWhilePaintingGoesOnPainting) {
    const auto buyGold = [] {
        const auto gold = std::make_shared<ItemRecord>(1000000, std::uint8_t(7), 2, 2500, 3, 1, "");
        UiManager::Instance->ShowPopup<ReceiveGiftPanel>({.data = ReceiveGiftData{.itemDatas = {gold}}});
        RunFrames(10);
        // The gift panel takes the place of the weapon's panel, which is hidden meanwhile and has
        // to find its painting again when it returns.
        EXPECT_FALSE(Player::Find("ItemInformationPanel"));
        UiManager::Instance->GetPopup<ReceiveGiftPanel>()->Hide(nullptr);
        RunFrames(10);
    };
    Open(Own(7, 3));
    finger.Tap("Skins/New");
    // First without a pattern, where coming back must not open the colours; the second time a
    // pattern and a colour are chosen, and both have to survive.
    buyGold();
    EXPECT_FALSE(Player::Find("Skins/Colors/WeaponSkinColor")) << "no pattern is chosen yet";

    Manager().textureSlots[0]->Click_Select();
    const Color own{0.1f, 0.2f, 0.3f, 1};
    Manager().skinColorEditor->SetPickerColor(own);
    buyGold();
    EXPECT_TRUE(Player::Find("Skins/Save"));
    EXPECT_TRUE(Player::Find("Skins/Colors/WeaponSkinColor"));
    EXPECT_EQ(Manager().skinColorEditor->colorSlotR->GetColor(), own);
    const auto& preview = Manager().skinColorEditor->itemPreview;
    EXPECT_FALSE(preview->object->GetBelow<AutoRotation>()->IsEnabled()) << "the weapon turns away";
}

TEST_F(WeaponSkinsTest, WhoLeavesWhatHeHasPaintedIsAsked) {
    const auto wait = [] { RunFrames(20, 0.05f); };
    const auto goBack = [&] {
        UiManager::Instance->GetPopup<ItemInformationPanel>()->Click_DefaultClosePopup();
        wait();
    };
    const auto tap = [&](const char* button) {
        finger.Tap(button);
        wait();
    };
    const auto weapon = Own(7, 3, {1});
    Open(weapon);
    Manager().skinSlots[0]->Click_Select();
    tap("Skins/SelectButtons/Edit");
    // Opening a skin for editing is no change in itself, so the panel closes without a question.
    // Below, choosing a pattern for a new skin is enough to be asked.
    goBack();
    EXPECT_FALSE(Player::Find("ConfirmPopup")) << "he has changed nothing";
    EXPECT_FALSE(Player::Find("ItemInformationPanel"));

    Open(weapon);
    Manager().skinSlots[1]->Click_Select();
    tap("Skins/New");
    Manager().textureSlots[0]->Click_Select();
    // Three ways out lead to the same question: closing the panel, the back key and another tab.
    // Cancel keeps the painting each time, and only Confirm lets the last way go through.
    goBack();
    tap("ConfirmPopup/Cancel");
    EXPECT_TRUE(Player::Find("Skins/Save"));
    finger.PressKey(Key::Back);
    wait();
    tap("ConfirmPopup/Cancel");
    EXPECT_TRUE(Player::Find("Skins/Save"));
    tap("ItemInformationPanel/Tabs/Detail");
    tap("ConfirmPopup/Confirm");
    EXPECT_FALSE(Player::Find("Skins"));
    EXPECT_TRUE(Player::Find("ItemInformationPanel/Details"));
}

TEST_F(WeaponSkinsTest, WhoFollowsAFriendWhilePaintingIsAskedFirst) {
    hero->WE = {Own(7, 3)};
    hero->WE[0]->DUR = 100;
    Open(hero->WE[0]);
    finger.Tap("Skins/New");
    Manager().textureSlots[0]->Click_Select();
    // Each round meets two popups. The first Confirm accepts the invitation, and the given answer
    // then goes to the question about the unsaved painting. That no join is found in the second
    // round also shows that Cancel in the first one sent none.
    for (const auto* answer : {"ConfirmPopup/Cancel", "ConfirmPopup/Confirm"}) {
        Receive(NetworkKey::RoomInvitation, R"({"N":"Minh","RID":5})");
        RunFrames(10);
        finger.Tap("ConfirmPopup/Confirm");
        RunFrames(10);
        EXPECT_FALSE(HasAsked(NetworkKey::JoinRoom));
        EXPECT_TRUE(Player::Find("Skins/Save"));
        finger.Tap(answer);
        RunFrames(10);
    }
    EXPECT_TRUE(HasAsked(NetworkKey::JoinRoom));
}

TEST_F(WeaponSkinsTest, WhoLosesTheConnectionWhilePaintingGoesOnPainting) {
    Open(Own(7, 3));
    finger.Tap("Skins/New");
    Manager().textureSlots[0]->Click_Select();
    const Color own{0.2f, 0.4f, 0.6f, 1};
    Manager().skinColorEditor->SetPickerColor(own);
    // The patterns are carried over to the new record, as the one chosen in the editor must still
    // be owned when the player saves.
    const auto patterns = hero->ST;
    hero = NetworkManager::PlayerData = Share(CharacterRecord(1));  // he is loaded anew
    hero->ST = patterns;
    hero->G = 2000;
    // Only this new record may receive the skin. The page was opened with the old one of the same
    // id, which no longer belongs to the hero.
    const auto weapon = Own(7, 3);
    GameEventHub::Trigger(GameEvent::Reconnect_Done);
    RunFrames(4);
    finger.Tap("Skins/Save");
    EXPECT_EQ(Sent(NetworkKey::CreateWeaponSkin).size(), 1u);
    Receive(NetworkKey::CreateWeaponSkin, R"({"EC":0,"G":0,"WSID":12})");
    ASSERT_EQ(weapon->WS->size(), 1u);
    EXPECT_EQ(ReadSkinColors(weapon->WS->at(0)->CO)[0], own);
}

TEST_F(WeaponSkinsTest, ASkinWhoseAnswerWasLostIsNotPaidTwice) {
    const auto weapon = Own(7, 3);
    // Enough for several skins at 2,000 each, so a lack of gold is not what keeps the player from
    // paying again.
    hero->G = 9000;
    Open(weapon);
    finger.Tap("Skins/New");
    Manager().textureSlots[0]->Click_Select();
    finger.Tap("Skins/Save");
    // What the client has sent is turned into the skin that the server has stored, with the id it
    // would have given. The page can recognise its own painting by that and closes the editor.
    auto saved = FromJson<WeaponSkinRecord>(Sent(NetworkKey::CreateWeaponSkin).at(0));
    saved.WSID = 12;
    session->Disconnect();
    RunFrames(4);
    weapon->AddWeaponSkin(Share(saved));  // as the server tells it now
    GameEventHub::Trigger(GameEvent::Reconnect_Done);
    RunFrames(4);
    EXPECT_FALSE(Player::Find("Skins/Save"));
}

TEST_F(WeaponSkinsTest, WhatTheServerDoesNotRemoveComesBack) {
    const auto weapon = Own(7, 3, {1, 2});
    Open(weapon);
    const auto remove = [&] {
        finger.Tap("Skins/Remove");
        RunFrames(20);
        finger.Tap("ConfirmPopup/Confirm");
        RunFrames(20);
    };
    remove();
    EXPECT_TRUE(Manager().skinSlots[0]->isEmpty);
    Asked();
    // 110 frames of 0.05 seconds are 5.5 seconds without an answer. The page then no longer knows
    // whether the skin is gone and asks for the weapon's details.
    RunFrames(110, 0.05f);  // too long
    ASSERT_EQ(Sent(NetworkKey::ItemDetail).size(), 1u);
    Receive(NetworkKey::TakeOffWeaponSkins, R"({"EC":0})");
    ItemDetailReply known{.Ide = Share(FromJson<ItemRecord>(ToJson(*weapon)))};
    // The weapon's record lists skin 1 again by now, so it is taken out here to make the reply of
    // a server that did remove it. Skin 2 then moves up into the first slot.
    known.Ide->WS->erase(known.Ide->WS->begin());
    Receive(NetworkKey::ItemDetail, ToJson(known));
    ASSERT_EQ(weapon->WS->size(), 1u);
    EXPECT_EQ(Manager().skinSlots[0]->skin->WSID, 2);

    remove();
    EXPECT_EQ(Sent(NetworkKey::TakeOffWeaponSkins), std::vector<std::string>{R"({"Items":[2]})"})
        << "the other number may be that of a skin of another account by now";
    // A refusal brings the skin back into its slot, which had been emptied before the server
    // answered.
    Receive(NetworkKey::TakeOffWeaponSkins, R"({"EC":62})");
    EXPECT_NE(TakeLoggedErrors(), "");
    EXPECT_FALSE(Manager().skinSlots[0]->isEmpty);
}

TEST_F(WeaponSkinsTest, WithoutAPatternThePlayerHearsWhereToGetOne) {
    hero->ST.resize(1);
    // A pattern with a quantity of 0 stays in the list but counts as not owned. Editing and
    // painting anew are refused with different texts, as one needs the skin's own pattern and the
    // other any that fits.
    hero->ST[0]->QU = 0;
    Open(Own(7, 3, {1}));
    finger.Tap("Skins/SelectButtons/Edit");
    RunFrames(2, 0.02f);
    EXPECT_EQ(TextOf("Toast/Message"), LocalizeSystem::GetText(StringKey::Error_Code_55));
    Manager().skinSlots[1]->Click_Select();
    finger.Tap("Skins/New");
    RunFrames(2, 0.02f);
    EXPECT_EQ(TextOf("Toast/Message"), LocalizeSystem::GetText(StringKey::Error_Code_58));
    EXPECT_TRUE(Player::Find("Skins/New"));
}

TEST_F(WeaponSkinsTest, FingersAndTheWheelMoveTurnAndSizeThePattern) {
    Open(Own(7, 3));
    finger.Tap("Skins/New");
    Manager().textureSlots[0]->Click_Select();
    RunFrames(3, 0.02f);
    const auto value = [](const char* property) {
        return Manager().skinColorEditor->itemPreview->GetMaterial()->GetVec4(property);
    };
    finger.Press("OnWeapon/Touch");
    // The finger goes 150 to the right and the offset falls: a texture moves right when its offset
    // gets smaller. A purely sideways way must leave y alone.
    for (int i = 0; i < 5; ++i) finger.Move({30, 0});
    EXPECT_LT(value("_Offset_Skin").x, -0.1f) << "it follows the finger";
    EXPECT_EQ(value("_Offset_Skin").y, 0);
    finger.Press("OnWeapon/Touch", 1);
    // The first finger is 150 to the right of where the second one lands. Another 160 to the left
    // make the distance 310, about twice as much, so the pattern grows and the tiling, which
    // counts its repeats, falls.
    for (int i = 0; i < 8; ++i) finger.Move({-20, 0}, 1);  // apart
    EXPECT_LT(value("_Tiling_Skin").x, 0.9f);
    // The line between the fingers is now 310 wide and gets 160 lower at one end, which turns it
    // by about 27 degrees, well above the 10 asked for.
    for (int i = 0; i < 8; ++i) finger.Move({0, -20}, 1);  // against the clock
    EXPECT_GT(value("_Rotation").x, 10);
    finger.Lift(1);
    finger.Lift();
    const float before = value("_Tiling_Skin").x;
    // The wheel works on what lies under the mouse, so the pointer has to be put on the weapon
    // first. For a wheel event the position holds the way it was turned.
    Touches::mouse = Player::Find("OnWeapon/Touch")->Get<RectTransform>()->ScreenRect().Center();
    rawEvents.push_back({.kind = RawEvent::Kind::MouseWheel, .position = {0, 3}});
    RunFrames(2, 0.02f);
    EXPECT_GT(value("_Tiling_Skin").x, before);
    finger.Tap("Skins/Cancel");
    // Several fingers are allowed only while painting; left on, the setting would reach every
    // other screen.
    EXPECT_FALSE(Touches::allowsSeveral);
}

TEST_F(WeaponSkinsTest, ATapOnTheRulerTakesTheSizeThatLiesThere) {
    Open(Own(7, 3));
    finger.Tap("Skins/New");
    Manager().textureSlots[0]->Click_Select();
    RunFrames(3);
    const auto size = [] {
        return Manager().skinColorEditor->itemPreview->GetMaterial()->GetVec4("_Tiling_Skin").x;
    };
    const float before = size();
    const auto ruler = Player::Find("OnWeapon/Ruler")->Get<RectTransform>()->ScreenRect();
    const auto tap = [&](float way) {
        const Vec2 place{ruler.Center().x + way, ruler.Center().y};
        for (const auto kind : {RawEvent::Kind::FingerDown, RawEvent::Kind::FingerUp}) {
            rawEvents.push_back({.kind = kind, .position = place});
            RunFrames(2);
        }
    };
    // The ruler slides to bring the tapped place to its centre, so a second tap equally far on the
    // other side leads back to the first size.
    tap(ruler.width / 4);
    EXPECT_GT(size(), before + 0.5f);
    tap(-ruler.width / 4);
    EXPECT_NEAR(size(), before, 0.01f);
}

TEST_F(WeaponSkinsTest, ATapOnTheWheelTakesTheColourThatLiesThere) {
    Open(Own(7, 3));
    finger.Tap("Skins/New");
    Manager().textureSlots[0]->Click_Select();
    RunFrames(3);
    const auto picker = Player::Find("WeaponSkinColor")->Get<ColorPicker>();
    const auto wheel = Player::Find("WeaponSkinColor/Hue")->Get<RectTransform>()->ScreenRect();
    // 0.4 of the width from the centre lies in the outer part of the wheel, whose edge is at 0.5.
    const Vec2 green{wheel.Center().x + wheel.width * 0.4f, wheel.Center().y};
    for (const Color before : {Color{1, 0, 0}, {1, 1, 1}, {0.5f, 0.5f, 0.5f}, {0, 0, 0}}) {
        // White, grey and black have no hue of their own, so red is set first to give each case
        // the same start. The tap must yield a strong green even where saturation or brightness
        // was 0.
        picker->SetCurrentColor({1, 0, 0});
        picker->SetCurrentColor(before);
        for (const auto kind : {RawEvent::Kind::FingerDown, RawEvent::Kind::FingerUp}) {
            rawEvents.push_back({.kind = kind, .position = green});
            RunFrames(1);
        }
        const auto painted = Manager().skinColorEditor->itemPreview->GetMaterial()->GetColor("_R_Color_Skin");
        EXPECT_GT(painted.g, painted.b + 0.5f) << "on " << before.r << ' ' << before.g;
    }
}

TEST_F(WeaponSkinsTest, APatternOfAnySizeStaysUnderTheFinger) {
    Open(Own(7, 3));
    finger.Tap("Skins/New");
    Manager().textureSlots[0]->Click_Select();
    RunFrames(3, 0.02f);
    auto& editor = *Manager().skinColorEditor;
    const auto tilesPassed = [&] {
        const auto offset = [&] { return editor.itemPreview->GetMaterial()->GetVec4("_Offset_Skin").x; };
        const float before = offset();
        editor.PanSkin(40, 0);
        return offset() - before;
    };
    const float large = tilesPassed();
    // Offsets are counted in tiles. At half the size the same way of 40 covers twice as many of
    // them, so the offset must change twice as much for the pattern to stay under the finger.
    editor.ScaleSkin(0.5f);  // twice as many tiles now lie on the same way
    EXPECT_NEAR(tilesPassed(), 2 * large, 0.001f);
}

TEST_F(WeaponSkinsTest, TheRulerGoesOnFromWhereFingersHaveTurnedThePattern) {
    Open(Own(7, 3));
    finger.Tap("Skins/New");
    Manager().textureSlots[0]->Click_Select();
    RunFrames(3);
    Manager().Click_ChangeActionEdit(static_cast<int>(SkinEditType::Rotate));
    RunFrames(3);
    auto& editor = *Manager().skinColorEditor;
    editor.RotateSkin(270);
    RunFrames(3);
    finger.Press("OnWeapon/Ruler");
    // The moves of 20 to and fro cancel out, so the turn has to stay near 270. A ruler that went
    // on from its own old place would fall back to about 0, which is 90 away.
    for (int i = 0; i < 4; ++i) finger.Move({i % 2 ? -20.f : 20.f, 0});
    finger.Lift();
    const float turn = editor.itemPreview->GetMaterial()->GetFloat("_Rotation");
    // The remainder treats turns that differ by whole circles as equal: -90 counts as 270.
    EXPECT_NEAR(std::remainder(turn - 270, 360.f), 0, 20);
}

TEST_F(WeaponSkinsTest, NewPaintersAreLedByTheHand) {
    UserSettingManager::Current->IsTutorialWpSkin = false;
    Open(Own(7, 3));
    finger.Tap("Tutorial/Highlight");
    EXPECT_TRUE(Player::Find("Skins/Cancel"));
    finger.Tap("Tutorial/Highlight");
    RunFrames(10, 0.02f);
    EXPECT_TRUE(Manager().textureSlots[0]->isHighlighted);
    finger.Tap("Tutorial/Highlight");
    RunFrames(10, 0.02f);
    EXPECT_EQ(TextOf("OnWeapon/Action"), LocalizeSystem::GetText(StringKey::text_rotate_finger));
    const auto slide = [&](int framesAfter) {
        finger.Press("OnWeapon/Ruler");
        for (int i = 0; i < 4; ++i) finger.Move({15, 0});
        finger.Lift();
        RunFrames(framesAfter, 0.1f);
    };
    // Each slide is followed by 0.6 seconds. The hint may come only after a longer rest, counted
    // from the last slide, so it is still absent after both and there after another 0.6.
    slide(6);
    slide(6);
    EXPECT_FALSE(Player::Find("Tutorial/Highlight")) << "he may still turn it";
    RunFrames(6, 0.1f);
    finger.Tap("Tutorial/Highlight");
    RunFrames(10, 0.02f);
    EXPECT_EQ(TextOf("OnWeapon/Action"), LocalizeSystem::GetText(StringKey::text_zoom_finger));
    slide(12);
    // Sliding alone does not finish the tutorial; it is stored as done with the tap on the last
    // hint.
    EXPECT_FALSE(UserSettingManager::Current->IsTutorialWpSkin);
    finger.Tap("Tutorial/Highlight");
    EXPECT_TRUE(UserSettingManager::Current->IsTutorialWpSkin);
}

TEST_F(WeaponSkinsTest, TheHandGoesOnceTwoFingersDoWhatItAsksFor) {
    UserSettingManager::Current->IsTutorialWpSkin = false;
    Open(Own(7, 3));
    for (int step = 0; step < 3; ++step) {
        finger.Tap("Tutorial/Highlight");
        RunFrames(10, 0.02f);
    }
    EXPECT_TRUE(Player::Find("OnWeapon/Actions/Hand"));
    const auto pinch = [&](Vec2 way) {
        finger.Press("OnWeapon/Touch");
        // The first finger moves away before the second lands, so that there is a line between
        // them to turn or stretch. Moving the second one down turns the pattern, moving it left
        // sizes it.
        for (int i = 0; i < 5; ++i) finger.Move({30, 0});
        finger.Press("OnWeapon/Touch", 1);
        for (int i = 0; i < 8; ++i) finger.Move(way, 1);
        // 1.2 seconds are enough for the next hint to appear once the fingers are up, but while
        // they rest on the weapon it has to hold back.
        RunFrames(12, 0.1f);
        EXPECT_FALSE(Player::Find("OnWeapon/Actions/Hand"));
        EXPECT_FALSE(Player::Find("Tutorial/Highlight")) << "it would lie below his fingers";
        finger.Lift(1);
        finger.Lift();
        RunFrames(12, 0.1f);
        finger.Tap("Tutorial/Highlight");
        RunFrames(10, 0.02f);
    };
    pinch({0, -20});
    EXPECT_EQ(TextOf("OnWeapon/Action"), LocalizeSystem::GetText(StringKey::text_zoom_finger));
    pinch({-20, 0});
    EXPECT_TRUE(UserSettingManager::Current->IsTutorialWpSkin);
}

TEST_F(WeaponSkinsTest, NobodyIsLedToPaintOverHisFirstSkin) {
    UserSettingManager::Current->IsTutorialWpSkin = false;  // he saved it before the last hint
    Open(Own(7, 3, {1}));
    EXPECT_FALSE(Player::Find("Tutorial/Highlight"));
    // A weapon that already has a skin proves that the player knows how to paint, so opening it
    // stores the tutorial as done.
    EXPECT_TRUE(UserSettingManager::Current->IsTutorialWpSkin) << "or the dot on the page stays";
}

// Sliders need only a world to live in, so these tests do without the lobby.
class CircleSliderTest : public WorldTest {};

TEST_F(CircleSliderTest, AngleZeroLiesWhereTheCircleBegins) {
    struct Case {
        CircleOrigin origin;
        bool isClockwise;
        float value;
        Vec2 handle;
    };
    // Places are relative to the centre, with y pointing up and a radius of 100. Half a turn from
    // the bottom ends at the top, {0, 100}; a quarter clockwise from the top ends at the right,
    // {100, 0}, and the other way round at the left.
    const Case cases[] = {
        {CircleOrigin::Bottom, false, 0.5f, {0, 100}}, {CircleOrigin::Right, false, 0.25f, {0, 100}},
        {CircleOrigin::Right, true, 0.75f, {0, 100}},  {CircleOrigin::Top, true, 0.25f, {100, 0}},
        {CircleOrigin::Left, true, 0.25f, {0, 100}},   {CircleOrigin::Top, false, 0.25f, {-100, 0}}};
    for (const auto& [origin, isClockwise, value, place] : cases) {
        const auto slider = Object::Create("Slider")->Add<CircleSlider>();
        const auto handle = Object::Create("Handle", slider->object)->Add<RectTransform>();
        slider->SetHandleRect(handle);
        slider->SetRadius(100);
        slider->SetFillOrigin(origin);
        slider->SetClockWise(isClockwise);
        slider->SetValue(value);
        EXPECT_NEAR(handle->anchoredPosition.x, place.x, 0.01f);
        EXPECT_NEAR(handle->anchoredPosition.y, place.y, 0.01f);
    }
}

TEST_F(CircleSliderTest, HalvesGoToTheEvenNumber) {
    const auto slider = Object::Create("Slider")->Add<CircleSlider>();
    slider->SetMaxValue(10);
    slider->SetWholeNumbers(true);
    int calls = 0;
    slider->onValueChanged = {slider, [&] { ++calls; }};
    for (const auto& [value, stored] : {std::pair(2.5f, 2.f), {3.5f, 4.f}, {3.9f, 4.f}, {99.f, 10.f}}) {
        slider->SetValue(value);
        EXPECT_EQ(slider->Value(), stored);
    }
    // 2.5 becomes 2 and 3.5 becomes 4. 3.9 is rounded to 4 as well, which is no change and calls
    // nobody, and 99 is cut to the maximum of 10: three calls for four values.
    EXPECT_EQ(calls, 3);
    // Minimum and maximum are now both 10, and the share within an empty range has to be 0 instead
    // of a division by zero.
    slider->SetMinValue(10);
    EXPECT_EQ(slider->NormalizedValue(), 0);
}

TEST_F(WeaponSkinsTest, BlackTakesTheShadesThatItsDialShows) {
    Open(Own(7, 3));
    const auto picker = Manager().skinColorEditor->picker;
    picker->SetCurrentColor({1, 0, 0});
    // Black has neither hue nor saturation, so the red from before must be remembered. Setting the
    // saturation has to raise the brightness too, or the colour would stay black whatever the dial
    // shows.
    picker->SetCurrentColor({0, 0, 0});
    picker->AssignColor(ColorChannel::Saturation, 0.5f);
    EXPECT_GT(picker->CurrentColor().r, picker->CurrentColor().g + 0.1f);
}

TEST_F(WeaponSkinsTest, WhoTurnsALightBeyondBlackStaysThere) {
    Open(Own(7, 3));
    finger.Tap("Skins/New");
    Manager().textureSlots[0]->Click_Select();
    RunFrames(3);
    const auto picker = Player::Find("WeaponSkinColor")->Get<ColorPicker>();
    const auto dial = Player::Find("WeaponSkinColor/Light")->Get<RectTransform>()->ScreenRect();
    const auto touch = [&](RawEvent::Kind kind, float share) {
        // A share of 0 lies at the top and grows clockwise, which is why x takes the sine and y
        // the cosine; 0.25 is at the right.
        const float turn = share * 6.2832f, radius = dial.width * 0.4f;
        const Vec2 way{std::sin(turn) * radius, std::cos(turn) * radius};
        rawEvents.push_back({.kind = kind, .position = dial.Center() + way});
        RunFrames(1);
        return picker->CurrentHsv().z;
    };
    picker->SetCurrentColor({0.25f, 0, 0});
    touch(RawEvent::Kind::FingerDown, 0.25f);
    EXPECT_NEAR(touch(RawEvent::Kind::FingerMoved, 0.1f), 0.1f, 0.01f);
    // From 0.1 the short way to 0.95 leads back across 0, so the light stops at black instead of
    // jumping to nearly full. It stays there at 0.85 and follows again once the finger is back at
    // 0.1.
    EXPECT_EQ(touch(RawEvent::Kind::FingerMoved, 0.95f), 0);
    EXPECT_EQ(touch(RawEvent::Kind::FingerMoved, 0.85f), 0);
    EXPECT_NEAR(touch(RawEvent::Kind::FingerMoved, 0.1f), 0.1f, 0.01f);
    touch(RawEvent::Kind::FingerUp, 0.1f);
    // After lifting, the same places count afresh: a drag that begins at 0.95 has crossed nothing,
    // so 0.85 is taken as it is.
    touch(RawEvent::Kind::FingerDown, 0.95f);
    EXPECT_NEAR(touch(RawEvent::Kind::FingerMoved, 0.85f), 0.85f, 0.01f) << "a drag may begin anywhere";
    touch(RawEvent::Kind::FingerUp, 0.85f);
}
