/*
 * Plays what can be done with single items: using some to improve another, combining gems, buying,
 * and paying for the wearing of a gem. The fixture opens the item's screen and chooses materials
 * by clicking their cells. Most outcomes are checked by writing down what the player owns,
 * starting again and comparing it with what the server then sends.
 */
#include <set>

#include "engine/data/format.h"
#include "game/data/inventory_records.h"
#include "game/data/shop_records.h"
#include "game/inventory/confirm_buy_item_popup.h"
#include "game/inventory/confirm_equip_gem_popup.h"
#include "tests/journeys/item_journey.h"

/// What a player does with single items. After each thing the server must think of them as the client does.
class Items : public ItemJourney {
protected:
    /// All that can be won or lost.
    static std::set<std::string> Belongings() {
        const auto& hero = *NetworkManager::PlayerData;
        // A set, so the order of tabs and things does not matter. The id in front keeps equal
        // things apart, so stacks of 3 and 5 of the same kind stay two entries. Place and wear are
        // left out, since nothing is won or lost by them.
        std::set<std::string> all = {Join("gold ", std::to_string(hero.G)),
                                     Join("gems ", std::to_string(GameManager::GemBalance))};
        for (const auto& [tab, items] : hero.InventoryItemDatas) {
            for (const auto& item : *items) {
                all.insert(Format("{0}: {1} of {2}, {3} points, {4}", item->PIID, item->UN, item->SIID,
                                  item->REXP, item->RP));
            }
        }
        return all;
    }
    void ExpectTheServerAgrees() {
        const auto before = Belongings();
        StartAgain();
        EXPECT_EQ(Belongings(), before);
    }

    // Clicks the first cells that show this kind, counting down to zero. Asked for 2 with three
    // such cells, it clicks two and passes over the third; with only one, count ends at 1 and the
    // test fails. The tab with the materials must be open already.
    void ChooseMaterials(int kind, std::size_t count) {
        for (const auto& cell :
             Player::Find("ItemInformationPanel/Materials")->GetAllBelow<InventorySlotItem>()) {
            // Cells can be hidden or empty, so the item is tested before its kind is read.
            if (count == 0 || !cell->object->IsActive() || !cell->Item || cell->Item->SIID != kind) continue;
            cell->Click_Select();
            --count;
        }
        EXPECT_EQ(count, 0u);
    }
};

TEST_F(Items, BecomeBetterFromOthers) {
    OpenAsARichPlayer();
    // The shared record is kept, so the points are later read from the very gun that was improved.
    const auto gun = Owned(hornet).at(0);
    const auto gold = NetworkManager::PlayerData->G;
    Open(gun);
    Tap("ItemInformationPanel/Tabs/Enhance");
    WaitFor("ItemInformationPanel/Bar/Enhance");
    ChooseMaterials(hornet, 2);
    WaitFor("ItemInformationPanel/Bar/Enhance");
    Tap("ItemInformationPanel/Bar/Enhance");
    WaitFor("UpgradeItemResultPanel");
    // Of three guns two were used up.
    EXPECT_EQ(Owned(hornet).size(), 1u);
    EXPECT_GT(gun->REXP, 0);
    EXPECT_LT(NetworkManager::PlayerData->G, gold);
    ExpectTheServerAgrees();
}

TEST_F(Items, AreNotLostWhenAReplyComesLate) {
    OpenAsARichPlayer();
    Open(Owned(hornet).at(0));
    Tap("ItemInformationPanel/Tabs/Enhance");
    WaitFor("ItemInformationPanel/Bar/Enhance");
    ChooseMaterials(hornet, 1);
    // Paused only when the materials are chosen, so just the answer to the improvement is late.
    server.Pause(true);
    player.Tap("ItemInformationPanel/Bar/Enhance");
    ASSERT_TRUE(WaitUntil([] { return bool(Player::Find("ConfirmPopup/Confirm")); }));
    WaitFor("ConfirmPopup/Confirm");
    server.Pause(false);
    // The reply has to arrive while the question is still open. Confirming it afterwards must lead
    // to the result as if nothing had been late.
    ASSERT_TRUE(WaitUntil([] { return bool(NetworkManager::Instance->EnhanceRespondData); }));
    Tap("ConfirmPopup/Confirm");
    WaitFor("UpgradeItemResultPanel");
    // One of three was used up, and only once.
    EXPECT_EQ(Owned(hornet).size(), 2u);
    ExpectTheServerAgrees();
}

TEST_F(Items, GemsBecomeOneOrComeBack) {
    OpenAsARichPlayer();
    Open(Owned(roughRuby).at(0));
    Tap("ItemInformationPanel/Tabs/Combine");
    WaitFor("ItemInformationPanel/Combine/Combine");
    // Three besides the one that is opened, so all four take part.
    ChooseMaterials(roughRuby, 3);
    WaitFor("ItemInformationPanel/Combine/Combine");
    Tap("ItemInformationPanel/Combine/Combine");
    WaitFor("UpgradeItemResultPanel/Tap");
    // The gems may become one or come back, so no number is expected here, only that both sides
    // know of the same outcome.
    ExpectTheServerAgrees();
}

TEST_F(Items, AreBoughtForGold) {
    OpenAsARichPlayer();
    constexpr int medicine = 93;
    const auto& offers = NetworkManager::Instance->ShopRespondData->Items;
    const auto offer =
        std::ranges::find_if(offers, [](const auto& each) { return each->SID == medicine && each->CU == 1; });
    ASSERT_NE(offer, offers.end());
    // Stacks are counted, not units: the purchase has to arrive as a stack of its own.
    const auto stacks = Owned(medicine).size();
    UiManager::Instance->ShowPopup<ConfirmBuyItemPopup>({.data = *offer});
    Tap("ConfirmBuyItemPopup/Buy");
    ASSERT_TRUE(WaitUntil([&] { return Owned(medicine).size() == stacks + 1; }));
    ExpectTheServerAgrees();
}

TEST_F(Items, GemsAreWornForAPrice) {
    OpenAsARichPlayer();
    const auto gem = Owned(roughRuby).at(0);
    const auto gold = NetworkManager::PlayerData->G;
    const auto gems = GameManager::GemBalance;
    // First puts the gem in, then takes it out again. Each round has its own isDone, so the first
    // success cannot pass for the second.
    for (const bool isEquip : {true, false}) {
        bool isDone = false;
        // The popup only asks for confirmation, so the test sends the request itself when it is
        // confirmed. A refusal leaves isDone false, and the wait below fails.
        const auto ask = [&] {
            NetworkManager::Instance->SendDataToServer(
                NetworkKey::GemSocket, GemSocketRequest{.Id = gem->PIID, .PK = isEquip},
                {NetworkManager::Instance, [&](int, int result) { isDone = result == 0; }}, 5, 1);
        };
        UiManager::Instance->ShowPopup<ConfirmEquipGemPopup>(
            {.data = ConfirmEquipGemPopupData{
                 .isEquip = isEquip, .gem = gem, .onConfirm = {NetworkManager::Instance, ask}}});
        Tap("ConfirmEquipGemPopup/Confirm");
        ASSERT_TRUE(WaitUntil([&] { return isDone; }));
        // The popup must be gone before the next round shows another.
        WaitFor("LobbyPanel/Battle");
    }
    // The balances are read after a restart, so that they are the server's own.
    StartAgain();
    const auto& prices = *RemoteConfigManager::Config;
    // Both rounds together cost one price in gold and one in gems, each looked up by the gem's G.
    // The gem is still the record from before the restart, kept alive by the shared pointer.
    EXPECT_EQ(NetworkManager::PlayerData->G, gold - prices.GEC.at(gem->G));
    EXPECT_EQ(GameManager::GemBalance, gems - prices.RGEC.at(gem->G));
}
