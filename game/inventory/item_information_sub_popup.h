#pragma once

#include "engine/canvas/scroll_view.h"
#include "engine/canvas/slider.h"
#include "engine/time/tween.h"
#include "game/data/game_data.h"
#include "game/inventory/item_stat_information.h"
#include "game/player/avatar_picture.h"
#include "game/ui/grade_look.h"

/// The card that tells everything about an item: inventory/ItemInformationSubPopup. Screens hold one of their
/// own and hide it by its object. It fetches what is not known yet.
class ItemInformationSubPopup : public Component {
public:
    void ShowItem(const Shared<ItemRecord>& item);
    /// Lays it out like another rectangle.
    void PlaceAt(const Ref<RectTransform>& anchor);
    void Click_ReloadSecondaryInfoItem();

private:
    void LoadItemDetail();
    void ShowFailure();
    void DrawItem();
    void DrawLevel();
    void DrawName();
    void DrawPrimaryDescription();
    void DrawPicture();
    void ShowIcon();
    void DrawStats();

    Ref<RectTransform> rectTransform;
    Ref<RectTransform> sheet;  // as high as its rows, and at most as high as the card
    Ref<Object> content;
    Ref<Object> loading;
    Ref<Object> loadingIcon;
    Ref<Object> loadingError;
    Ref<GradeLook> titleBg;  // with the marks of the grade
    Ref<Shape> itemLevel;
    std::vector<Paint> itemLevelPaints;  // up to level 5, 10, 15, above
    Ref<Text> itemLevelText;
    Ref<RectTransform> itemNameArea;
    Vec2 itemNameAreaSize{25, 85};  // what lies left of it: without and with a level
    Ref<Text> itemNameText1;
    Ref<Text> itemNameText2;  // the name once more, right of it while it runs
    float delayRunItemName = 2;
    float runItemNameSpeed = 65;  // units a second
    Ref<Shape> primaryDescriptionBg;
    std::vector<Color> primaryDescriptionBgColors;
    Ref<Text> itemTypeText;
    std::vector<Color> itemTypeTextColors;
    Ref<Text> primaryDescriptionTitleText;
    Ref<Text> primaryDescriptionText;
    std::string primaryDescriptionBonusColor = "#37FF58";
    Ref<Image> itemIcon;
    Ref<AvatarPicture> avatarIcon;
    Ref<RectTransform> secondaryDescriptionContent;
    Ref<Object> edge;  // where it goes on below
    std::vector<Ref<ItemStatInformation>> statItems;

    Shared<ItemRecord> currentItem;
    Ref<RectTransform> currentAnchor;
    Tween itemNameSequence;
};
