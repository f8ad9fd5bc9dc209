/*
 * Shows one mail as a row and fetches its content on the first tap. Click_ReadMail asks the
 * server, OnReadMailResponse stores the content in the mail record, ParseAttachments turns its
 * item text into records, and OnAttachmentInfoLoaded fills in grades before Open tells the popup
 * through onSelected. The callbacks carry the mail they were begun for, since the row may show
 * another one by the time a reply arrives. The static wanted, shared by all rows, keeps a late
 * reply from opening a mail when another has been tapped since.
 */
#include "game/rewards/mailbox_element.h"

#include "engine/data/format.h"
#include "engine/data/text.h"
#include "game/common/common_utils.h"
#include "game/core/localize_system.h"
#include "game/data/inventory_records.h"
#include "game/net/network_manager.h"
#include "game/startup/game_manager.h"
#include "game/texts/mailbox_popup.h"
#include "game/texts/toast_manager.h"
#include "game/ui/toast_manager.h"
#include "rules/rewards.h"

COMPONENT(MailboxElement, ground, groundPaints, highlightSelected, mailStateIcon, mailStateSprites,
          senderNameText, mailTitleText, dateText, dateColors, attachmentIcon, attachmentColors,
          Click_ReadMail)

namespace {

constexpr float replySeconds = 5;

Shared<ItemRecord> CurrencyOf(int unitType, int count) {
    constexpr int gold = 1;
    const auto& currency = unitType == gold ? GameManager::GoldItemInfo : GameManager::GemItemInfo;
    if (!currency) return nullptr;
    // The count goes into a copy, so that the record GameManager holds stays unchanged.
    const auto item = currency->MakeCopy();
    item->UN = count;
    return item;
}

/// From "item id,count,unit type,resource,main type"; none when it does not read. Notes down whose grade has
/// to be asked for.
Shared<ItemRecord> AttachmentOf(std::string_view entry, std::vector<int>& ungraded) {
    const auto fields = Split(entry, ',');
    int id = 0, count = 0, unitType = 0, type = 0;
    if (fields.size() < 5 || !ReadNumber(Trim(fields[0]), id) || !ReadNumber(Trim(fields[1]), count) ||
        !ReadNumber(Trim(fields[2]), unitType) || !ReadNumber(Trim(fields[4]), type))
        return nullptr;
    const bool isAvatar = type == static_cast<int>(MainItemType::Avatar);
    // Without an item id the entry is currency and the unit type picks the kind: id 0, count 500,
    // unit type 1 gives 500 gold. Avatars are let through with any id.
    if (id < 1 && !isAvatar) return CurrencyOf(unitType, count);
    // Avatars get their grade from GameData when they are drawn.
    if (!isAvatar) ungraded.push_back(id);
    return std::make_shared<ItemRecord>(id, static_cast<std::uint8_t>(type), 1, count, unitType, 0,
                                        std::string(fields[3]));
}

}  // namespace

const std::string& MailboxElement::TextNamed(const std::string& name, TextKey usual) {
    int number = 0;
    // A key's name wins, then a key's number such as "12", then the usual text.
    const auto key = ValueNamed<TextKey>(name);
    return LocalizeSystem::GetText(key                        ? *key
                                   : ReadNumber(name, number) ? static_cast<TextKey>(number)
                                                              : usual);
}

// ---- The row

void MailboxElement::SetData(const Shared<MailRecord>& mail, Selected onSelected) {
    mailData = mail;
    this->onSelected = std::move(onSelected);
    // The row may still be waiting for another mail's content, which must not block taps on this
    // one.
    isReading = false;
    SetSelected(false);
    senderNameText->text = TextNamed(mail->SD, StringKey::Sender_name_1);
    mailTitleText->text = TextNamed(mail->SJ, StringKey::Mail_title_1);
    ShowState();
    object->SetActive(true);
}

void MailboxElement::ShowState() {
    ground->paint = groundPaints.at(mailData->IO ? 0 : 1);
    mailStateIcon->sprite = mailStateSprites.at(mailData->IO ? 0 : 1);
    attachmentIcon->object->SetActive(mailData->IT);
    attachmentIcon->color = attachmentColors.at(mailData->IR ? 0 : 1);

    DateTime sent = NetworkManager::GetServerTime();  // for a date that does not read
    CommonUtils::TryParseDate(mailData->ST, sent);
    // Calendar days count, not hours. A mail sent 3 days ago has daysMailsAreKept - 3 left; the
    // clamp shows 1 for overdue mails and no more than the full time for dates in the future.
    const int elapsed = (NetworkManager::GetServerTime().Date() - sent.Date()).Days();
    const int left = std::clamp(daysMailsAreKept - elapsed, 1, daysMailsAreKept);
    const auto text = left < 2 ? StringKey::Mail_remain_one_day : StringKey::Mail_remain_more_day;
    dateText->text = Format(LocalizeSystem::GetText(text), left);
    dateText->color = dateColors.at(left > 2 ? 0 : 1);
}

// ---- Its content

void MailboxElement::Click_ReadMail() {
    // Set even when the content is at hand, so that a slower reply for a mail tapped earlier does
    // not open over this one.
    wanted = mailData;
    if (mailData->Content) return Open();
    // Further taps while the request runs send nothing.
    if (std::exchange(isReading, true)) return;
    const auto read = [this, mail = mailData](int key, int result) { OnReadMailResponse(mail, key, result); };
    NetworkManager::Instance->SendDataToServer(NetworkKey::ReadMail, ReadMailRequest{.MId = mailData->ID},
                                               {this, read}, replySeconds, 1);
}

void MailboxElement::OnReadMailResponse(const Shared<MailRecord>& mail, int key, int resultCode) {
    isReading = false;
    if (resultCode == NetworkManager::ServerNotRespondCode)
        return NetworkManager::ShowErrorPopup(key, resultCode);
    const auto& content = NetworkManager::Instance->MailContentRespondData;
    if (resultCode != 0 || !content || content->EC != 0)
        return ToastManager::Say(StringKey::Toast_cannot_read_mail);
    // Kept in the record even if the row has moved on, so a later tap needs no request.
    mail->Content = content;
    ParseAttachments(mail);
}

void MailboxElement::ParseAttachments(const Shared<MailRecord>& mail) {
    auto& items = (*mail->Content).ItemInformationDatas;
    std::vector<int> ungraded;
    for (const auto entry : Parts(mail->Content->IT, '|')) {
        if (const auto item = AttachmentOf(entry, ungraded)) items.push_back(item);
    }
    if (ungraded.empty()) return OnAttachmentInfoLoaded(mail, true, nullptr);
    const auto grade = [this, mail](bool success, const Shared<ItemKindsReply>& info) {
        OnAttachmentInfoLoaded(mail, success, info);
    };
    GameManager::Instance->RequestItemInfo(ungraded, 0, {this, grade});
}

void MailboxElement::OnAttachmentInfoLoaded(const Shared<MailRecord>& mail, bool success,
                                            const Shared<ItemKindsReply>& info) {
    if (!success) return ToastManager::Say(StringKey::Toast_cannot_read_mail);
    for (const auto& item : mail->Content->ItemInformationDatas) {
        if (!info) break;
        const auto known =
            std::ranges::find(info->LI, item->SIID, [](const auto& each) { return each->SIID; });
        if (known != info->LI.end()) item->G = (*known)->G;
    }
    // The row must still show this mail, and no other may have been tapped since.
    if (mailData == mail && wanted == mail) Open();
}

void MailboxElement::Open() {
    // The old value is read as the new one is set, so opening the mail again gives false; the
    // popup lowers its unread count by this.
    const bool isFirst = !std::exchange(mailData->IO, true);
    ShowState();
    onSelected(this, isFirst);
}
