/*
 * Fills the heading of a shop section and, for daily offers, runs a countdown to midnight. When
 * that ends it triggers Reset_Daily_Shop, which makes listeners such as MonetizationPopup ask for
 * a new list.
 */
#include "game/shop/shop_content.h"

#include "game/core/countdown.h"
#include "game/core/game_event_hub.h"
#include "game/core/localize_system.h"

COMPONENT(ShopContent, rectTransform, header, size, titleText, timeRemain, timeRemainText)

void ShopContent::OnCreated() {
    // A closed shop needs no clock; cancelling also keeps this countdown from announcing the new
    // day.
    GameEventHub::Register(GameEvent::Shop_Panel_Closed, {this, &ShopContent::CancelCountdown});
}

void ShopContent::Setup(ShopTab tab) {
    shopTab = tab;
    const std::string name(NameOf(tab));
    object->name = "Tab " + name + " Content";
    // The text is looked up by the tab's name, so renaming a ShopTab value also changes the key
    // needed here.
    titleText->text = LocalizeSystem::GetTextByName("Tab_" + name);
    const bool isDaily = tab == ShopTab::Daily_Offer;
    timeRemain->SetActive(isDaily);
    if (isDaily) {
        // Setup can run again on the same section, and two countdowns would write to one text and
        // announce the reset twice.
        CancelCountdown();
        CountdownToReset(countdownCancel);
    }
    object->SetActive(true);
}

// Its rectangle hangs on one height.
void ShopContent::SetHeight(float height) { rectTransform->size.y = height; }

Task<> ShopContent::CountdownToReset(CancelSource&) {
    for (auto countdown = Countdown::ToMidnight(); countdown.Left() > TimeSpan();
         co_await countdown.NextSecond())
        timeRemainText->text = countdown.Left().ToString("hh:mm:ss");
    // The clock goes before the extra second, so it doesn't stand still at the end.
    timeRemain->SetActive(false);
    co_await Seconds(1);  // the server's own clock may be a moment behind
    GameEventHub::Trigger(GameEvent::Reset_Daily_Shop);
}
