/*
 * Plays through the item panel with its pages for details, combining and enhancing, and through
 * the popup that shows the result. The fixture gives the hero gold and experience tables and
 * enters the lobby; Own() puts items into his inventory, Open() shows one of them, and CellOf()
 * finds the cell of a material to tap. A test then taps buttons, feeds in the server's reply with
 * Receive(), and checks the texts together with the hero's gold and item lists. An enhancing page
 * needs the EnhanceNeeds reply before materials are chosen, so the tests send it right after they
 * tap the tab.
 */
#include "game/inventory/item_information_panel.h"

#include <set>

#include "engine/canvas/scroll_view.h"
#include "engine/text/rich_text.h"
#include "game/core/localize_system.h"
#include "game/core/save_load_data.h"
#include "game/data/inventory_records.h"
#include "game/data/item_look.h"
#include "game/data/remote_config_manager.h"
#include "game/inventory/upgrade_item_result_panel.h"
#include "game/net/network_manager.h"
#include "game/texts/toast_manager.h"
#include "game/ui/ui_manager.h"
#include "rules/catalogue.h"
#include "tests/game/lobby/lobby_test.h"

class ItemInformationPanelTest : public LobbyTest {
protected:
    ItemInformationPanelTest() {
        hero = NetworkManager::PlayerData = Share(CharacterRecord(1));
        hero->CurrentCharacterLevel = 20;
        hero->G = 50'000;
        GameData::IsInitialized = DataLoadState::Success;
        // Experience totals at which the levels are reached. The grade 3 weapons below go by the
        // second list: they need 200 for the next level, and 600 is the highest one.
        GameData::ExpUpgradeItemDatas = {Share(ExpUpgradeItemData{{0, 100, 300}}),
                                         Share(ExpUpgradeItemData{{0, 200, 600}})};
        EnterLobby();
    }
    // The tables are static and would otherwise stay for the tests that run afterwards.
    ~ItemInformationPanelTest() override { GameData::ExpUpgradeItemDatas.clear(); }

    // Adds an item to the list of its tab, which is made when the first one comes. The PIIDs count
    // up from 1 in the order of the calls, and a test that reads a request relies on that. The
    // list holds the returned pointer itself, so tests can compare items by identity.
    Shared<ItemRecord> Own(int kind, MainItemType type, int subType, int grade) {
        const auto item = std::make_shared<ItemRecord>(kind, static_cast<std::uint8_t>(type), grade, 1, 2,
                                                       subType, std::to_string(kind));
        item->PIID = ++lastId;
        item->IsGetSecondaryInformation = true;  // there is nobody to ask
        auto& items = hero->InventoryItemDatas[item->InventoryTab];
        if (!items) items = Share<std::vector<Shared<ItemRecord>>>();
        items->push_back(item);
        return item;
    }
    Shared<ItemRecord> OwnGem(int kind, int grade) { return Own(kind, MainItemType::Gems, 101, grade); }
    void Open(const Shared<ItemRecord>& item) {
        UiManager::Instance->ShowPopup<ItemInformationPanel>({.data = item});
        RunFrames(6);
    }
    // Compares pointers, not PIIDs: once the inventory holds copies, the old pointer finds no cell
    // and gives nullptr. Callers use the result at once, so they need an item that is on the page.
    static Ref<InventorySlotItem> CellOf(const Shared<ItemRecord>& item) {
        for (const auto& cell : Player::Find("Materials")->GetAllBelow<InventorySlotItem>()) {
            if (cell->Item == item) return cell;
        }
        return nullptr;
    }
    static std::string Toast() { return TextOf("Toast/Message"); }

    Shared<CharacterRecord> hero;
    std::int64_t lastId = 0;
};

TEST_F(ItemInformationPanelTest, GemsThatDoNotFitTogetherComeBack) {
    // Reads the names, without which the title at the end could not be compared with an English
    // text.
    LocalizeSystem::ReadContentSheets();
    const auto first = OwnGem(231, 2), second = OwnGem(231, 2), third = OwnGem(231, 2),
               other = OwnGem(232, 3);
    Open(second);
    finger.Tap("ItemInformationPanel/Tabs/Combine");
    RunFrames(4);
    // The tap on other has no effect, as its kind and grade differ from those of the gem tapped
    // before. The three that count are first, second and third, and the reply lists its results in
    // that order.
    for (const auto& gem : {first, other, second, third}) CellOf(gem)->Click_Select();
    EXPECT_EQ(TextOf("Price/Amount"), "20,000");
    finger.Tap("ItemInformationPanel/Combine/Combine");
    EXPECT_TRUE(IsWaiting());
    // The three gems come back, the middle one as kind 230 with grade 1. Nothing is taken from the
    // list, so four gems remain, but the 20,000 are paid. The middle one is second, the gem that
    // was opened, which is why the panel's title changes too.
    Receive(NetworkKey::CombineGems, R"({"EC":0,"IT":["231|231,2","230|230,1","231|231,2"]})");
    RunFrames(20);
    EXPECT_EQ(hero->G, 30'000);
    EXPECT_EQ(second->SIID, 230);
    EXPECT_EQ(second->G, 1);
    EXPECT_EQ(hero->InventoryItemDatas[InventoryTab::Gems]->size(), 4u);
    EXPECT_TRUE(Player::Find("UpgradeItemResultPanel/Returned/Gems/Third"));
    EXPECT_TRUE(Player::Find("UpgradeItemResultPanel/Tap"));
    finger.Tap("UpgradeItemResultPanel/Returned");
    RunFrames(20);
    EXPECT_FALSE(Player::Find("UpgradeItemResultPanel/Returned"));
    EXPECT_EQ(TextOf("ItemInformationPanel/Title/Label"), "Chipped Ruby");
}

TEST_F(ItemInformationPanelTest, ANewGemLiesAtAPlaceOfItsOwn) {
    std::vector<Shared<ItemRecord>> gems;
    for (int place = 1; place <= 5; ++place) {
        gems.push_back(OwnGem(231, 2));
        gems.back()->SEQ = place;
    }
    Open(gems[0]);
    finger.Tap("ItemInformationPanel/Tabs/Combine");
    RunFrames(4);
    // Uses up the gems at places 1, 2 and 4 and leaves those at 3 and 5. The reply puts the new
    // gem at 3, which is still taken, so the others have to close up to 1 and 2. A set keeps equal
    // numbers once, so two gems at one place would leave it with fewer than three.
    for (const int gem : {0, 1, 3}) CellOf(gems[gem])->Click_Select();
    finger.Tap("ItemInformationPanel/Combine/Combine");
    Receive(NetworkKey::CombineGems, R"({"EC":0,"GE":{"PIID":9,"SIID":232,"IT":10,"G":3,"UN":1,"SEQ":3}})");
    std::set<int> places;
    for (const auto& gem : *hero->InventoryItemDatas[InventoryTab::Gems]) places.insert(gem->SEQ);
    EXPECT_EQ(places, (std::set{1, 2, 3}));
}

TEST_F(ItemInformationPanelTest, APriceIsRedOnlyWhileGoldIsMissing) {
    const std::vector gems{OwnGem(231, 2), OwnGem(231, 2), OwnGem(231, 2)};
    hero->G = 100;
    Open(gems[0]);
    finger.Tap("ItemInformationPanel/Tabs/Combine");
    RunFrames(4);
    const auto price = Player::Find("Price/Amount")->Get<Text>();
    // Taken before a gem is chosen, while there is no price that 100 gold could fall short of.
    const auto usual = price->color;
    for (const auto& gem : gems) CellOf(gem)->Click_Select();
    EXPECT_NE(price->color, usual);
    hero->AddGold(50'000);  // bought in the shop that lay above
    // The open page learns of the new amount through this event; the hero now has 50,100 against a
    // price of 20,000.
    GameEventHub::Trigger(GameEvent::Gold_Gem_Currency_Changed);
    EXPECT_EQ(price->color, usual);
}

TEST_F(ItemInformationPanelTest, ANewLevelShowsWhatHasChanged) {
    const auto knife = Own(27, MainItemType::Weapons, 6, 2);
    knife->DM = 100;
    knife->FS = 0.5f;
    knife->CR = 10;
    // The popup writes the left side from the Last values and the right side from the current
    // ones. DN goes from 10 to 20 and CR from nothing to 5% of 10, so both lines are coloured; FS
    // stays at -10% of 0.5 and is not.
    knife->LastEnhancePluses = {{"DN", 10}, {"FS", -10}};
    knife->EnhancePluses = {{"DN", 20}, {"FS", -10}, {"CR", 5}};
    knife->LastEnhanceLevel = 1;
    knife->CurrentEnhanceLevel = 2;
    // The popup is opened without data of its own and takes the reply from the session, so this
    // has to come first.
    session->EnhanceRespondData = Share(EnhanceReply{.GE = knife, .RE = 300});
    UiManager::Instance->ShowPopup<UpgradeItemResultPanel>();
    RunFrames(30);
    EXPECT_EQ(TextOf("Stats/Before"), "100 (+10)\n0.5 (-0.05)\n10<sup>%</sup>");
    EXPECT_EQ(TextOf("Stats/After"),
              "<color=#0B7A30>100 (+20)</color>\n0.5 (-0.05)\n"
              "<color=#0B7A30>10 (+0.5)<sup>%</sup></color>");
}

TEST_F(ItemInformationPanelTest, ANameEndsBeforeTheHintThatATapCloses) {
    SaveLoadData::Data.CurrentLanguageType = LanguageType::Indonesia;  // which needs most words for that
    LocalizeSystem::ReadContentSheets();
    LocalizeSystem::ApplyLanguage();
    const auto ring = Own(114, MainItemType::Rings, 103, 4);
    ring->CurrentEnhanceLevel = 1;
    session->EnhanceRespondData = Share(EnhanceReply{.GE = ring, .RE = 300});
    UiManager::Instance->ShowPopup<UpgradeItemResultPanel>();
    RunFrames(40);
    // Compares places on the screen, because the name and the hint lie below different parents.
    const auto placeOf = [](const char* part) {
        return Player::Find(part)->Get<RectTransform>()->ScreenRect();
    };
    EXPECT_LT(placeOf("Better/Content/Name").XMax(), placeOf("UpgradeItemResultPanel/Tap").xMin);
    // The language is global, so it is set back for the tests that follow.
    SaveLoadData::Data.CurrentLanguageType = LanguageType::English;
    LocalizeSystem::ApplyLanguage();
}

TEST_F(ItemInformationPanelTest, EnhancingTellsWhatItCostsAndBrings) {
    const auto gun = Own(3, MainItemType::Weapons, 1, 3), worn = Own(3, MainItemType::Weapons, 1, 3);
    const auto common = Own(2, MainItemType::Weapons, 1, 2), good = Own(3, MainItemType::Weapons, 1, 3);
    worn->ISE = true;
    good->REXP = 50;
    for (const int supply : {113, 440}) Own(supply, MainItemType::Items, 1, 2);
    Open(gun);
    finger.Tap("ItemInformationPanel/Tabs/Enhance");
    Receive(NetworkKey::EnhanceNeeds, R"({"EC":0,"Refit":{"CON":1,"STN":2,"LUN":1,"TLN":1}})");
    RunFrames(4);
    // The worn gun cannot be used up, so the tap on it changes nothing. Two materials count, and
    // at an STN of 2 for each they need 4 pieces of steel; with worn it would be 6.
    for (const auto& material : {common, worn, good}) CellOf(material)->Click_Select();
    EXPECT_EQ(TextOf("Experience/Text"), "EXP: 0 (+105 ~ 440)/200");
    Player::Find("Supplies/Stabilizer")->Get<EnhanceMaterialItem>()->Click_Select();
    Player::Find("Supplies/Transfuser")->Get<EnhanceMaterialItem>()->Click_Select();
    EXPECT_EQ(TextOf("Experience/Text"), "EXP: 0 (+195 ~ 650)/200");
    // The number needed stands before the number owned. The hero has no steel, so the cell shows
    // an item that is not in his inventory, yet its SubItemType must be right.
    EXPECT_EQ(TextOf("Supplies/Steel/Count"), "4/0");
    EXPECT_EQ(Player::Find("Supplies/Steel")->Get<EnhanceMaterialItem>()->Item->SubItemType,
              SubItemType::Upgrade);
    // Empties the list of requests, so that the next call counts just what is sent from the tap
    // onwards.
    Asked();
    finger.Tap("ItemInformationPanel/Bar/Enhance");
    EXPECT_TRUE(Asked().size() == 1) << "nothing is used up without supplies";
    RunFrames(4);
    const RichText question(TextOf("ConfirmMonetizationPopup/Message"));
    EXPECT_EQ(question.stretches.at(1).style.picture, ItemLook(109)->ItemIcon) << "what the page calls for";

    Own(109, MainItemType::Items, 301, 2)->UN = 4;  // bought in the shop that lay above
    // Being revealed has to count the supplies anew without dropping what the player had chosen.
    UiManager::Instance->GetPopup<ItemInformationPanel>()->OnRevealed({});
    EXPECT_EQ(TextOf("Supplies/Steel/Count"), "4/4");
    EXPECT_TRUE(Player::Find("Supplies/Stabilizer")->Get<EnhanceMaterialItem>()->IsSelected);
}

TEST_F(ItemInformationPanelTest, ASupplyThatOneLacksLooksAsInTheShop) {
    const Catalogue catalogue;
    Open(Own(3, MainItemType::Weapons, 1, 3));
    finger.Tap("ItemInformationPanel/Tabs/Enhance");
    Receive(NetworkKey::EnhanceNeeds, R"({"EC":0,"Refit":{"STN":1}})");
    RunFrames(4);
    // The hero owns none of the four supplies, so these items are made by the page itself and have
    // to agree with the catalogue in grade and UT.
    const auto supplies = Player::Find("Supplies")->GetAllBelow<EnhanceMaterialItem>();
    EXPECT_EQ(supplies.size(), 4u);
    for (const auto& supply : supplies) {
        const auto& kind = *catalogue.items.at(supply->Item->SIID);
        EXPECT_EQ(supply->Item->G, kind.G) << kind.ItemName;
        EXPECT_EQ(supply->Item->UT, kind.UT) << kind.ItemName << ": else it has a durability";
    }
}

TEST_F(ItemInformationPanelTest, NewPlayersAreLedToEnhancingOnceTheyHaveAllThatItTakes) {
    UserSettingManager::Current->IsTutorialEnhanceDone = false;
    const auto gun = Own(2, MainItemType::Weapons, 1, 2);
    // Closes the panel after each look, so that the next call decides again from the inventory as
    // it is then.
    const auto isLedThere = [&] {
        Open(gun);
        const bool isLed = bool(Player::Find("ItemInformationPanel/Tabs/Enhance/New"));
        UiManager::Instance->GetPopup<ItemInformationPanel>()->CloseImmediately();
        return isLed;
    };
    const auto supply = Own(109, MainItemType::Items, 301, 2);
    Own(16, MainItemType::Weapons, 4, 1);
    EXPECT_FALSE(isLedThere()) << "nothing can be used up for it";
    Own(17, MainItemType::Weapons, 4, 2);
    EXPECT_FALSE(isLedThere()) << "he would lose the best of its kind";
    // Now there are weapons of the same kind to spare, and the grade 3 weapon means that they are
    // not the best ones either. The experience in used tells the two apart later on.
    const auto used = Own(2, MainItemType::Weapons, 1, 2), spare = Own(2, MainItemType::Weapons, 1, 2);
    used->REXP = 90;
    Own(3, MainItemType::Weapons, 1, 3);  // better than all of them
    EXPECT_TRUE(isLedThere());
    std::erase(*hero->InventoryItemDatas[InventoryTab::Items], supply);
    EXPECT_FALSE(isLedThere()) << "the guide would end in the shop";

    Own(109, MainItemType::Items, 301, 2);
    Open(gun);
    finger.Tap("ItemInformationPanel/Tabs/Enhance");
    Receive(NetworkKey::EnhanceNeeds, R"({"EC":0,"Refit":{"STN":1}})");
    RunFrames(20, 0.05f);
    finger.Tap("Tutorial/Highlight");
    const auto page =
        UiManager::Instance->GetPopup<ItemInformationPanel>()->object->GetBelow<ItemEnhancement>();
    ASSERT_EQ(page->Chosen().size(), 1u);
    // The guide must choose the copy without experience; used would take its 90 with it.
    EXPECT_EQ(page->Chosen()[0]->Item, spare);
}

TEST_F(ItemInformationPanelTest, WhoHasNothingToUseUpReadsWhereToGetIt) {
    Open(Own(2, MainItemType::Weapons, 1, 2));
    finger.Tap("ItemInformationPanel/Tabs/Enhance");
    Receive(NetworkKey::EnhanceNeeds, R"({"EC":0,"Refit":{"STN":1}})");
    RunFrames(4);
    finger.Tap("ItemInformationPanel/Bar/Enhance");
    RunFrames(4);
    EXPECT_EQ(Toast(), LocalizeSystem::GetText(StringKey::Toast_not_enough_material_enhance));
}

TEST_F(ItemInformationPanelTest, MaterialsBeginWithTheFirstForEachThing) {
    // Sixty weapons make the list longer than its view, so there is something to scroll.
    for (int i = 0; i < 60; ++i) Own(3, MainItemType::Weapons, 1, 3);
    const auto& weapons = *hero->InventoryItemDatas[InventoryTab::Weapons];
    for (const auto& weapon : {weapons[0], weapons[1]}) {
        Open(weapon);
        finger.Tap("ItemInformationPanel/Tabs/Enhance");
        Receive(NetworkKey::EnhanceNeeds, R"({"EC":0,"Refit":{"STN":2}})");
        RunFrames(4);
        const auto list = Player::Find("Materials/View")->Get<ScrollView>();
        EXPECT_NEAR(list->Position().y, 1, 0.01);
        // Leaves the list at its end, where 0 is the bottom and 1 the top. If the position were
        // kept, the second weapon would open there.
        list->SetPosition({0, 0});
        UiManager::Instance->GetPopup<ItemInformationPanel>()->CloseImmediately();
    }
}

TEST_F(ItemInformationPanelTest, TheDotOfEnhancingGoesOnceThePlayerKnowsHow) {
    const auto hasDot = [] { return bool(Player::Find("ItemInformationPanel/Tabs/Enhance/New")); };
    // A reference into the current settings, so that the assignments below are seen by the panel.
    auto& knowsHow = UserSettingManager::Current->IsTutorialEnhanceDone;
    knowsHow = false;
    Own(109, MainItemType::Items, 301, 2);
    Own(3, MainItemType::Weapons, 1, 3);
    Open(Own(3, MainItemType::Weapons, 1, 3));
    EXPECT_TRUE(hasDot());
    finger.Tap("ItemInformationPanel/Tabs/Enhance");
    Receive(NetworkKey::EnhanceNeeds, R"({"EC":0,"Refit":{"STN":2}})");
    RunFrames(1, 0.02f);
    EXPECT_FALSE(hasDot()) << "he is there";
    knowsHow = true;
    finger.Tap("ItemInformationPanel/Tabs/Detail");
    EXPECT_FALSE(hasDot());
}

TEST_F(ItemInformationPanelTest, WhatTheHighestLevelDoesNotNeedStays) {
    const auto gun = Own(3, MainItemType::Weapons, 1, 3), used = Own(3, MainItemType::Weapons, 1, 3),
               kept = Own(3, MainItemType::Weapons, 1, 3), steel = Own(109, MainItemType::Items, 301, 2);
    steel->UN = 10;
    Open(gun);
    finger.Tap("ItemInformationPanel/Tabs/Enhance");
    EXPECT_FALSE(Player::Find("ItemInformationPanel/Price")) << "of nothing yet";
    Receive(NetworkKey::EnhanceNeeds, R"({"EC":0,"Refit":{"STN":2}})");
    RunFrames(4);
    for (const auto& material : {used, kept}) CellOf(material)->Click_Select();
    EXPECT_TRUE(Player::Find("ItemInformationPanel/Price"));
    const auto price = RemoteConfigManager::Config->EIC.at(3);
    finger.Tap("ItemInformationPanel/Bar/Enhance");
    // The first reply already brings 600, the last total in the table. The second material is
    // therefore not sent: kept stays, 2 of the 10 steel are gone, and the price is paid once.
    Receive(NetworkKey::EnhanceWeapon, R"({"EC":0,"RE":600,"PLU":"DN=10"})");
    // Looks before each step, as the details page could appear for a single frame between the
    // reply and the result.
    for (int frame = 0; frame < 4; ++frame, RunFrames(1))
        EXPECT_FALSE(Player::Find("ItemInformationPanel/Details")) << "the result tells of it first";
    EXPECT_FALSE(IsWaiting());
    EXPECT_TRUE(Player::Find("UpgradeItemResultPanel"));
    EXPECT_EQ(*hero->InventoryItemDatas[InventoryTab::Weapons], (std::vector{gun, kept}));
    EXPECT_EQ(steel->UN, 8);
    EXPECT_EQ(hero->G, 50'000 - price);
}

TEST_F(ItemInformationPanelTest, AResultIsShownThoughTheReplyComesLate) {
    // Lets 6.5 seconds pass without an answer, long enough for errors to be logged and a
    // ConfirmPopup to appear, and takes those errors away. The reply that comes afterwards still
    // has to count.
    const auto comeLate = [&](int key, const char* reply) {
        RunFrames(130, 0.05f);
        TakeLoggedErrors();
        EXPECT_FALSE(Player::Find("UpgradeItemResultPanel"));
        Receive(key, reply);
        finger.Tap("ConfirmPopup/Confirm");
        RunFrames(20);
    };
    const std::vector gems{OwnGem(231, 2), OwnGem(231, 2), OwnGem(231, 2)};
    Open(gems[0]);
    finger.Tap("ItemInformationPanel/Tabs/Combine");
    RunFrames(4);
    for (const auto& gem : gems) CellOf(gem)->Click_Select();
    finger.Tap("ItemInformationPanel/Combine/Combine");
    comeLate(NetworkKey::CombineGems, R"({"EC":0,"IT":["231|231,2","230|230,1","231|231,2"]})");
    EXPECT_TRUE(Player::Find("UpgradeItemResultPanel"));
    EXPECT_EQ(hero->G, 30'000);
    EXPECT_EQ(gems[1]->SIID, 230);
    UiManager::Instance->GetPopup<UpgradeItemResultPanel>()->Hide(nullptr);
    UiManager::Instance->GetPopup<ItemInformationPanel>()->Hide(nullptr);

    const auto gun = Own(3, MainItemType::Weapons, 1, 3);
    const std::vector materials{Own(3, MainItemType::Weapons, 1, 3), Own(3, MainItemType::Weapons, 1, 3)};
    Own(109, MainItemType::Items, 301, 2)->UN = 10;
    Open(gun);
    finger.Tap("ItemInformationPanel/Tabs/Enhance");
    Receive(NetworkKey::EnhanceNeeds, R"({"EC":0,"Refit":{"STN":2}})");
    RunFrames(4);
    for (const auto& material : materials) CellOf(material)->Click_Select();
    finger.Tap("ItemInformationPanel/Bar/Enhance");
    // Materials are sent one after the other. An RE of 50 is far from 600, so the second follows
    // and the page goes on waiting; the result appears after its reply, and the price is paid
    // twice.
    comeLate(NetworkKey::EnhanceWeapon, R"({"EC":0,"RE":50})");
    EXPECT_TRUE(IsWaiting()) << "for the second one";
    Receive(NetworkKey::EnhanceWeapon, R"({"EC":0,"RE":250,"PLU":"DN=10"})");
    RunFrames(4);
    EXPECT_FALSE(IsWaiting());
    EXPECT_TRUE(Player::Find("UpgradeItemResultPanel"));
    EXPECT_EQ(*hero->InventoryItemDatas[InventoryTab::Weapons], std::vector{gun});
    EXPECT_EQ(hero->G, 30'000 - 2 * RemoteConfigManager::Config->EIC.at(3));
}

TEST_F(ItemInformationPanelTest, MaterialsStayChosenWhenTheConnectionBreaksIfTheyAreStillThere) {
    // Acts as a reload does: each item becomes a new object with the same content, so what the
    // page had chosen must be found again by something other than its pointer.
    const auto loseConnection = [this] {
        for (auto& [tab, items] : hero->InventoryItemDatas)
            for (auto& item : *items) item = item->MakeCopy();
        GameEventHub::Trigger(GameEvent::Reconnect_Done);
        RunFrames(4);
    };
    OwnGem(231, 2), OwnGem(231, 2);
    Open(OwnGem(231, 2));
    finger.Tap("ItemInformationPanel/Tabs/Combine");
    RunFrames(4);
    const auto list = Player::Find("Materials/View")->Get<ScrollView>();
    list->content->anchoredPosition.y = 30;
    loseConnection();
    EXPECT_EQ(list->content->anchoredPosition.y, 30) << "he looks on where he was";
    // Goes through the hero's list, since the gems made above were replaced by copies and have no
    // cells any more.
    for (const auto& gem : *hero->InventoryItemDatas[InventoryTab::Gems]) CellOf(gem)->Click_Select();
    loseConnection();
    EXPECT_EQ(TextOf("Price/Amount"), "20,000");
    UiManager::Instance->GetPopup<ItemInformationPanel>()->Hide(nullptr);

    const auto gun = Own(3, MainItemType::Weapons, 1, 3);
    const std::vector materials{Own(3, MainItemType::Weapons, 1, 3), Own(3, MainItemType::Weapons, 1, 3)};
    Own(109, MainItemType::Items, 301, 2)->UN = 10;
    Own(113, MainItemType::Items, 301, 2)->UN = 10;
    Open(gun);
    finger.Tap("ItemInformationPanel/Tabs/Enhance");
    Receive(NetworkKey::EnhanceNeeds, R"({"EC":0,"Refit":{"STN":2}})");
    RunFrames(4);
    finger.Tap("ItemInformationPanel/Supplies/Stabilizer");
    for (const auto& material : materials) CellOf(material)->Click_Select();
    // One chosen material disappears during the break. The page must drop it and keep the other
    // one.
    std::erase(*hero->InventoryItemDatas[InventoryTab::Weapons], materials[0]);
    loseConnection();
    // The page asks for its needs anew after the break, so the reply has to be given a second
    // time.
    Receive(NetworkKey::EnhanceNeeds, R"({"EC":0,"Refit":{"STN":2}})");
    RunFrames(4);
    finger.Tap("ItemInformationPanel/Bar/Enhance");
    // The gems took the PIIDs 1 to 3, so gun is 4 and the materials are 5 and 6. With 5 gone, 6
    // has to be the one that is sent.
    EXPECT_NE(AskedFor(NetworkKey::EnhanceWeapon).find(R"("Id":4,"MId":6,"FT":0,"FL":1)"), std::string::npos);
}

TEST_F(ItemInformationPanelTest, GoesOnWithTheItemThatWasLoadedAnew) {
    const auto gun = Own(3, MainItemType::Weapons, 1, 3);
    Open(gun);
    auto& items = *hero->InventoryItemDatas[InventoryTab::Weapons];
    // Replaces the item in the list while the panel still holds the old pointer.
    const auto again = items[0] = gun->MakeCopy();
    hero->G = 1234;  // he had paid for something as the connection broke
    GameEventHub::Trigger(GameEvent::Reconnect_Done);
    const auto panel = UiManager::Instance->GetPopup<ItemInformationPanel>();
    EXPECT_EQ(panel->currentItem, again);
    EXPECT_EQ(TextOf("ItemInformationPanel/Gold/Amount"), "1,234");
    // Swaps the item once more, this time without the event, so that OnRevealed() alone has to
    // notice it.
    items[0] = gun;
    panel->OnRevealed({});  // the connection was lost while another screen lay above
    EXPECT_EQ(panel->currentItem, gun);
    items.clear();  // it was sold on another device
    GameEventHub::Trigger(GameEvent::Reconnect_Done);
    EXPECT_FALSE(Player::Find("ItemInformationPanel"));
}
