/*
 * Opens crates in the panel that shows them one by one and checks what follows each of them. Open
 * builds a list of equal crates, each with a different amount of gold, and shows the panel with a
 * callback that counts how often it has closed. A crate can be opened by touch, which plays its
 * opening first, or skipped, which leads straight to the summary. CloseReveal then goes on to the
 * next crate or ends the panel.
 */
#include "game/rewards/gacha_box_panel.h"

#include "game/texts/varnok_road_panel.h"
#include "game/ui/confirm_popup.h"
#include "tests/game/rewards/reward_test.h"

class GachaBoxPanelTest : public RewardTest {
protected:
    // The crates hold 1, 2, 3 and so on gold, so the amount in a reveal tells which crate it came
    // from.
    void Open(int count, bool hideRemainingCount = false, int grade = 3, int box = 10002) {
        GachaBoxPanelData boxes;
        for (int i = 0; i < count; ++i)
            boxes.entries.push_back(
                {hideRemainingCount, Thing(box, MainItemType::Items, grade, 1, 3, 400), {Gold(i + 1)}});
        // Counts the calls, so that a test can tell a panel that closed once from one that closed
        // too early or twice.
        const auto note = [this] { ++closed; };
        UiManager::Instance->ShowPopup<GachaBoxPanel>(
            {.data = boxes, .closeCallback = {UiManager::Instance, note}});
        Wait(0.3f);
    }
    void CloseReveal() {
        Wait();
        finger.Tap("ReceiveGiftPanel");
        Wait(0.3f);
    }

    int closed = 0;
};

TEST_F(GachaBoxPanelTest, OpensOneBoxAfterTheOther) {
    Open(3);
    EXPECT_EQ(TextOf("GachaBoxPanel/Left/Label"), "Crates left: 3");
    EXPECT_EQ(TextOf("GachaBoxPanel/Name"), "Silver Crate");
    EXPECT_EQ(Player::Find("Left/Picture")->Get<Image>()->sprite, Texture::Load("pictures/items/crate3.png"));
    EXPECT_TRUE(IsShown("Platform/Grade3"));
    finger.Tap("GachaBoxPanel");  // the crate itself
    EXPECT_FALSE(IsShown("GachaBoxPanel/Skip"));
    Wait(1.8f);
    EXPECT_EQ(TextOf("Detail/Amount"), R"(<sprite="sprite_assets" name="gold">1)");
    // A crate opened by touch takes two taps, one for the gift and one for the summary. A skipped
    // crate below takes one.
    CloseReveal();
    CloseReveal();

    for (const auto* left : {"Crates left: 2", "Crates left: 1"}) {
        EXPECT_EQ(TextOf("GachaBoxPanel/Left/Label"), left);
        EXPECT_EQ(closed, 0);
        finger.Tap("GachaBoxPanel/Skip");
        Wait(0.3f);
        EXPECT_EQ(Count("Summary/Things"), 1) << "at once, without the reveal";
        CloseReveal();
    }
    EXPECT_EQ(closed, 1);
    EXPECT_FALSE(IsShown("GachaBoxPanel"));
    EXPECT_TRUE(IsShown("LobbyPanel"));
}

TEST_F(GachaBoxPanelTest, BeginsWithTheFirstBoxWhateverWasBefore) {
    Open(2);
    finger.Tap("GachaBoxPanel/Skip");
    Wait(0.3f);
    CloseReveal();
    UiManager::Instance->GetPopup<GachaBoxPanel>()->Hide(nullptr);  // broken off
    // One of two crates was opened before the break. The new list has to start at its own first
    // crate and not go on from the old position.
    Open(1);
    EXPECT_EQ(TextOf("GachaBoxPanel/Left/Label"), "Crates left: 1");
}

TEST_F(GachaBoxPanelTest, CanBeOpenedAgainAfterSomethingCameBetween) {
    Open(1);
    finger.Tap("GachaBoxPanel/Open");
    Wait(0.5f);
    const auto panel = UiManager::Instance->GetPopup<GachaBoxPanel>()->object;
    panel->SetActive(false);
    // Longer than the opening takes, so whatever was under way has had its time while the panel
    // was inactive. The second touch must start it anew.
    Wait(3);
    panel->SetActive(true);
    Wait(0.3f);
    finger.Tap("GachaBoxPanel/Open");
    Wait(1.8f);
    EXPECT_TRUE(IsShown("ReceiveGiftPanel"));
}

TEST_F(GachaBoxPanelTest, AQuestionThatComesMeanwhileIsAnsweredFirst) {
    Open(1);
    finger.Tap("GachaBoxPanel/Open");
    Wait(0.5f);
    UiManager::Instance->ShowPopup<ConfirmPopup>({.data = ConfirmPopupData{.content = "Join?"}});
    // The opening would be over by now, but the reveal waits until the question is answered.
    Wait(3);
    finger.Tap("ConfirmPopup/Confirm");
    Wait(0.5f);
    EXPECT_TRUE(IsShown("ReceiveGiftPanel"));
    Wait();
    CloseReveal();
    CloseReveal();
    EXPECT_EQ(closed, 1);
}

TEST_F(GachaBoxPanelTest, FestivalsAndOffersHaveBoxesOfTheirOwn) {
    for (const auto& [box, model] : {std::pair(10004, "Platform/Festival"), {10006, "Platform/Offer"}}) {
        Open(1, true, 4, box);
        EXPECT_TRUE(IsShown(model));
        // The third child is the model itself, so a model left over from the crate before would
        // raise the count.
        EXPECT_EQ(Count("Stage/Platform"), 3) << "with shadow and ring";
        finger.Tap("GachaBoxPanel/Skip");
        Wait(0.3f);
        CloseReveal();
    }
}

TEST_F(GachaBoxPanelTest, ABoxWithoutAModelOpensToo) {
    Open(1, true, 1);
    EXPECT_FALSE(IsShown("GachaBoxPanel/Left"));
    // Grade 1 has no model, which is logged as an error. The crate then opens at once: 0.3 seconds
    // are enough, where the others need 1.8.
    EXPECT_NE(TakeLoggedErrors(), "");
    finger.Tap("GachaBoxPanel/Open");
    Wait(0.3f);
    EXPECT_TRUE(IsShown("ReceiveGiftPanel"));
}

TEST_F(GachaBoxPanelTest, SaysThatTheInventoryIsFullWhenAllIsOpen) {
    session->InventoryFullNotice = true;
    Open(1);
    finger.Tap("GachaBoxPanel/Skip");
    Wait(0.3f);
    CloseReveal();
    EXPECT_EQ(TextOf("ConfirmPopup/Message"), LocalizeSystem::GetText(StringKey::Inventory_full));
    // Showing the message does not clear the notice, confirming it does.
    EXPECT_TRUE(session->InventoryFullNotice);
    finger.Tap("ConfirmPopup/Confirm");
    EXPECT_FALSE(session->InventoryFullNotice);
}
