/*
 * Fills one cell with an avatar, a currency or an item, chosen by MainItemType. The three branches
 * set the picture and the count, and two of them may also replace the record's grade from
 * GameData, so SetData paints the border after them.
 */
#include "game/rewards/mail_attachment_element.h"

#include "game/common/common_utils.h"
#include "game/data/currency.h"
#include "game/data/game_data.h"

COMPONENT(MailAttachmentElement, border, itemIcon, avatarIcon, goldSprite, gemSprite, countText, received)

void MailAttachmentElement::SetData(const Shared<ItemRecord>& item, bool isReceived) {
    shown = item;
    avatarIcon->Hide();
    itemIcon->object->SetActive(item->MainItemType != MainItemType::Avatar);
    switch (item->MainItemType) {
        case MainItemType::Avatar:
            ShowAvatar();
            break;
        case MainItemType::Currency:
            ShowCurrency();
            break;
        default:
            ShowItem();
    }
    border->SetGrade(item->G);
    received->SetActive(isReceived);
    object->SetActive(true);
}

void MailAttachmentElement::ShowAvatar() {
    countText->text = "";
    const auto found = GameData::AvatarDatas.find(shown->SIID);
    // An avatar missing from the table keeps its grade and shows no picture.
    if (found == GameData::AvatarDatas.end() || !found->second) return;
    shown->G = found->second->Grade;
    avatarIcon->Show(found->first);
}

void MailAttachmentElement::ShowCurrency() {
    if (shown->SIID != goldKind && shown->SIID != gemKind) return;
    itemIcon->sprite = shown->SIID == goldKind ? goldSprite : gemSprite;
    countText->text = CommonUtils::FormatNumber(shown->UN);
}

void MailAttachmentElement::ShowItem() {
    const auto look = GameData::ItemIconDatas.find(shown->ResourceAssetId);
    // Cells are reused, so the icon is switched both ways; an item without a known look shows
    // none.
    itemIcon->object->SetActive(look != GameData::ItemIconDatas.end());
    if (look != GameData::ItemIconDatas.end()) itemIcon->sprite = Texture::Load(look->second->ItemIcon);
    const auto skin = GameData::WeaponSkinDatas.find(shown->SIID);
    if (shown->MainItemType == MainItemType::SkinTexture && skin != GameData::WeaponSkinDatas.end())
        shown->G = skin->second->grade;
    // A count below 2 shows nothing; 90 with Expires is read as seconds, with Counted as a number,
    // and with other types it stays blank.
    countText->text = shown->UN < 2                    ? ""
                      : shown->UT == UnitType::Expires ? CommonUtils::FormatSecondsLeft(shown->UN, true)
                      : shown->UT == UnitType::Counted ? CommonUtils::FormatNumber(shown->UN)
                                                       : "";
}
