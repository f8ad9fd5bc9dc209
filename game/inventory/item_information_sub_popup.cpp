/*
 * Draws the card of one item, or a waiting or failed state while its details are missing. ShowItem
 * decides between DrawItem and LoadItemDetail; the answer to a load ends in DrawItem or
 * ShowFailure, and the reload button starts the load again. The drawing steps read currentItem, so
 * it is set before they run. An answer that arrives after another item was chosen draws nothing.
 */
#include "game/inventory/item_information_sub_popup.h"

#include "game/core/localize_system.h"
#include "game/data/item_look.h"
#include "game/data/sheet_record.h"
#include "game/inventory/item_details.h"
#include "game/inventory/item_texts.h"
#include "game/startup/game_manager.h"
#include "game/texts/item_information_sub_popup.h"
#include "game/ui/place_like.h"
#include "game/weapons/item_icon.h"

COMPONENT(ItemInformationSubPopup, rectTransform, sheet, content, loading, loadingIcon, loadingError, titleBg,
          itemLevel, itemLevelPaints, itemLevelText, itemNameArea, itemNameAreaSize, itemNameText1,
          itemNameText2, delayRunItemName, runItemNameSpeed, primaryDescriptionBg, primaryDescriptionBgColors,
          itemTypeText, itemTypeTextColors, primaryDescriptionTitleText, primaryDescriptionText,
          primaryDescriptionBonusColor, itemIcon, avatarIcon, secondaryDescriptionContent, edge, statItems,
          Click_ReloadSecondaryInfoItem)

namespace {

// Grades count from 1, so grade 1 takes the first value. A grade beyond the list takes the last
// one: with five colours, grade 7 gets the fifth. The list must not be empty, because the clamp
// needs an upper bound of at least 1.
template <class Value>
const Value& OfGrade(const std::vector<Value>& values, int grade) {
    return values.at(std::clamp<std::size_t>(grade, 1, values.size()) - 1);
}

}  // namespace

void ItemInformationSubPopup::ShowItem(const Shared<ItemRecord>& item) {
    if (!item) return;
    object->SetActive(true);
    item->ISN = false;  // wherever he looks at it
    const bool isKnown = item->IsGetPrimaryInformation && item->IsGetSecondaryInformation;
    // An avatar is drawn at once, whatever is known of its details. The same item is not loaded a
    // second time while the loading view is on.
    if (isKnown || item->MainItemType == MainItemType::Avatar) {
        currentItem = item;
        DrawItem();
    } else if (currentItem != item || !loading->IsSwitchedOn()) {
        currentItem = item;
        LoadItemDetail();
    }
}

void ItemInformationSubPopup::PlaceAt(const Ref<RectTransform>& anchor) {
    // A null anchor leaves the card where it is, and the anchor already in use is not applied
    // again.
    if (!anchor || currentAnchor == anchor) return;
    currentAnchor = anchor;
    PlaceLike(rectTransform, anchor);
}

// ---- What is not known yet

void ItemInformationSubPopup::LoadItemDetail() {
    GameManager::ShowLoading(true);
    content->SetActive(false);
    loading->SetActive(true);
    loadingIcon->SetActive(true);
    loadingError->SetActive(false);
    // The lambda keeps its own copy of the item, because currentItem may be another one when the
    // answer comes. ShowLoading is ended in either case, since it was begun for this request.
    LoadItemDetails(currentItem, {this, [this, item = currentItem](bool isKnown) {
                                      GameManager::ShowLoading(false);
                                      if (item == currentItem) isKnown ? DrawItem() : ShowFailure();
                                  }});
}

// The loading view itself stays on, so ShowItem with the same item keeps showing the failure. The
// next attempt comes from the reload button.
void ItemInformationSubPopup::ShowFailure() {
    loadingIcon->SetActive(false);
    loadingError->SetActive(true);
}

void ItemInformationSubPopup::Click_ReloadSecondaryInfoItem() {
    // LoadItemDetail hides the error at once, so a second tap during the new load does nothing.
    if (!loadingError->IsActive()) return;
    LoadItemDetail();
}

// ---- The card

void ItemInformationSubPopup::DrawItem() {
    content->SetActive(true);
    loading->SetActive(false);
    currentItem->GetItemNameAndDescription();
    titleBg->SetGrade(currentItem->G);
    DrawLevel();
    DrawName();
    DrawPrimaryDescription();
    DrawPicture();
    DrawStats();
}

void ItemInformationSubPopup::DrawLevel() {
    const auto type = currentItem->MainItemType;
    const bool hasLevel = type == MainItemType::Weapons || type == MainItemType::Rings;
    itemLevel->object->SetActive(hasLevel);
    // The left margin is 25 without a level and 85 with one; the right margin is 25 in both cases.
    // The width is therefore set to -50 or to -110.
    const float left = hasLevel ? itemNameAreaSize.y : itemNameAreaSize.x;
    itemNameArea->size.x = -left - itemNameAreaSize.x;
    itemNameArea->anchoredPosition.x = left;
    if (!hasLevel) return;
    const int level = currentItem->CurrentEnhanceLevel;
    itemLevelText->text = std::to_string(level);
    // Levels 1 to 5 give index 0, 6 to 10 give 1, 11 to 15 give 2, and everything above gives 3.
    // Four paints are needed, or at() throws.
    itemLevel->paint = itemLevelPaints.at(std::clamp((level - 1) / 5, 0, 3));
}

// A name that is too long runs through its area, followed by itself.
void ItemInformationSubPopup::DrawName() {
    // The old run has to end first, or it would go on moving the name after its position is reset.
    itemNameSequence.Kill();
    const auto name = itemNameText1->object->Get<RectTransform>();
    name->anchoredPosition.x = 0;
    itemNameText1->text = currentItem->ItemName;
    itemNameText2->text = "";
    if (name->LocalRect().width <= itemNameArea->LocalRect().width) return;
    itemNameText2->text = "\t" + currentItem->ItemName;
    // The width includes the tab, so after one pass the copied name stands exactly where the first
    // one began and the jump back is not seen. A way of 260 units at 65 a second takes 4 seconds.
    const float way = itemNameText2->object->Get<RectTransform>()->LocalRect().width;
    itemNameSequence = Tween::To(name, &RectTransform::anchoredPosition, {-way, name->anchoredPosition.y},
                                 {.seconds = way / runItemNameSpeed,
                                  .delay = delayRunItemName,
                                  .passes = 0,
                                  .pause = delayRunItemName});
}

void ItemInformationSubPopup::DrawPrimaryDescription() {
    const auto& item = *currentItem;
    std::string title, value;
    if (item.MainItemType == MainItemType::Weapons) {
        title = LocalizeSystem::GetText(StringKey::Damage_title);
        value =
            GetStatText(item, SheetRecordExtended::DN, FindBonus(item.EnhancePluses, SheetRecordExtended::DN))
                .Colored(primaryDescriptionBonusColor);
    } else if (item.MainItemType == MainItemType::Items) {
        // Something that restores nothing has an empty text, and its title stays empty too.
        value = GetRestoreText(item);
        if (!value.empty()) title = LocalizeSystem::GetText(StringKey::Restore_title);
    } else if (item.MainItemType == MainItemType::Wings) {
        title = LocalizeSystem::GetText(StringKey::Flying_time_title);
        value = GetFlyingTimeText(item) + "s";
    }
    primaryDescriptionTitleText->text = title;
    primaryDescriptionText->text = value;
    // An empty value is the sign that the type has no main figure, as with rings, and hides the
    // whole box.
    primaryDescriptionBg->object->SetActive(!value.empty());
    primaryDescriptionBg->color = OfGrade(primaryDescriptionBgColors, item.G);
    itemTypeText->text = GetSubTypeText(item);
    itemTypeText->color = primaryDescriptionTitleText->color = OfGrade(itemTypeTextColors, item.G);
}

void ItemInformationSubPopup::DrawPicture() {
    const bool isAvatar = currentItem->MainItemType == MainItemType::Avatar;
    itemIcon->object->SetActive(!isAvatar);
    ShowIcon();
    // ShowIcon is handed over without an item, so whenever it is called it draws the one that is
    // current then.
    AwaitPaint(*currentItem, {this, &ItemInformationSubPopup::ShowIcon});
    avatarIcon->Show(isAvatar ? currentItem->SIID : 0);
}

void ItemInformationSubPopup::ShowIcon() { itemIcon->sprite = ItemIcon(*currentItem); }

void ItemInformationSubPopup::DrawStats() {
    secondaryDescriptionContent->anchoredPosition = {};
    // The count is static and shared by the rows of all cards, so it starts again before the first
    // row is shown.
    ItemStatInformation::VisibleRowCount = 0;
    for (const auto& row : statItems) row->Show(currentItem);
    const auto view = secondaryDescriptionContent->object->Parent()->Get<RectTransform>();
    // Measured after the rows are shown, since they decide the height. With rows 400 high and a
    // view size of -60, 460 is wanted: a card 500 high gives all of it, while one 420 high cuts
    // the sheet to 420 and shows the edge.
    const float wanted = secondaryDescriptionContent->LocalRect().height - view->size.y,
                most = rectTransform->LocalRect().height;
    sheet->size.y = std::min(wanted, most);
    edge->SetActive(wanted > most);
}
