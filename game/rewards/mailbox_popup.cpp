/*
 * Runs the mailbox: the list, the opened mail with its attachments, and taking gifts or deleting
 * mails, one at a time or all at once. The records in mailList are shared with the rows, so a
 * change to one shows after a redraw, and rows are matched to mails by pointer. A row calls
 * OnMailSelected once its content is there, and the detail side relies on that. Player requests go
 * through Ask, which notes the mail in askedMail and turns the loading sign on; their reply
 * handlers turn it off first, then update the records and redraw.
 */
#include "game/rewards/mailbox_popup.h"

#include "engine/canvas/touch_router.h"
#include "game/common/common_utils.h"
#include "game/core/localize_system.h"
#include "game/data/reasons.h"
#include "game/data/reward_records.h"
#include "game/net/network_manager.h"
#include "game/rewards/receive_gift_panel.h"
#include "game/startup/game_manager.h"
#include "game/startup/lost_reply.h"
#include "game/texts/mailbox_popup.h"
#include "game/ui/confirm_popup.h"
#include "game/ui/rows.h"
#include "game/ui/ui_manager.h"

COMPONENT(MailboxPopup, mailListScrollView, mailListContent, mailboxElementTemplate, deleteAllButton,
          receiveAllButton, notificationText, mailDetailContent, mailTitleText, dateReceiveMailText,
          mailContentText, attachment, attachmentContent, mailAttachmentElementTemplate, deleteButton,
          receiveButton, Click_BackgroundPopup, Click_ReceiveMail, Click_ReceiveAllMail, Click_DeleteMail,
          Click_DeleteAllMail)

static constexpr float replySeconds = 5;

/// Gifts may have been taken all the same, and the reply comes late: the server's list counts. Those that
/// have come by the time the player has read this can still be shown.
static void TellLostGifts(int key, int resultCode, const Callback<>& showGifts = {}) {
    const auto session = NetworkManager::Instance;
    if (resultCode == NetworkManager::SocketNotOpenCode) RevealAfterLoss();
    // Emptied so that whatever is in the list when the player confirms has come since this
    // failure.
    MailboxPopup::receivedGifts.clear();
    const auto askAnew = [session, showGifts] {
        // Without showGifts, as for a single mail, the mail list is asked for in any case.
        if (showGifts && !MailboxPopup::receivedGifts.empty()) return showGifts();
        session->SendDataToServer(NetworkKey::MailList, nullptr, {}, replySeconds, 1);
    };
    NetworkManager::ShowErrorPopup(key, resultCode, {.onConfirm = {session, askAnew}});
}

/// What can be counted is one gift, however many mails have brought it.
static std::vector<Shared<ItemRecord>> AddUp(const std::vector<Shared<ItemRecord>>& gifts) {
    std::vector<Shared<ItemRecord>> sums;
    for (const auto& gift : gifts) {
        // Two mails with 3 and 5 of the same Counted item give one entry of 8; gifts of other unit
        // types stay apart.
        const auto same = std::ranges::find(sums, gift->SIID, &ItemRecord::SIID);
        if (gift->UT == UnitType::Counted && same != sums.end()) {
            (*same)->UN += gift->UN;
        } else {
            sums.push_back(gift->MakeCopy());  // the inventory has the gifts themselves
        }
    }
    return sums;
}

/// Mails that are known keep their records: an open mailbox shows and changes them.
void MailboxPopup::SetMailList(std::vector<Shared<MailRecord>> mails) {
    for (auto& mail : mails) {
        const auto known = std::ranges::find_if(mailList, [&](const auto& each) {
            return each->ID == mail->ID && each->ST == mail->ST;  // another account uses the same numbers
        });
        if (known == mailList.end()) continue;
        // The new record overwrites the known one below, so the content fetched earlier is carried
        // over first or it would be lost.
        mail->Content = (*known)->Content;
        **known = *mail;
        // The old pointer goes back into the list, because ShowNews finds rows and the selected
        // mail by it.
        mail = *known;
    }
    mailList = std::move(mails);
    CountUnread();
}

void MailboxPopup::CountUnread() {
    UnreadMailCount = std::ranges::count_if(mailList, [](const auto& mail) { return !mail->IO; });
}

// ---- What it shows

void MailboxPopup::Show(bool, Any data, Callback<Any> onClosed, bool dim) {
    GamePopup::Show(false, std::move(data), std::move(onClosed), dim);
    ShowMails();
}

/// None of them is open; perhaps there is none.
void MailboxPopup::ShowMails() {
    constexpr float besideTheList = 330;  // from the middle
    const bool isEmpty = mailList.empty();
    selectedElement = nullptr;
    mailDetailContent->SetActive(false);
    notificationText->object->SetActive(true);
    notificationText->text =
        LocalizeSystem::GetText(isEmpty ? StringKey::Mailbox_empty : StringKey::Click_to_read_mail);
    notificationText->object->Get<RectTransform>()->anchoredPosition.x = isEmpty ? 0 : besideTheList;
    mailListScrollView->SetActive(!isEmpty);
    FillList();
}

void MailboxPopup::FillList() {
    FillRows(mailElements, mailboxElementTemplate, mailListContent, mailList,
             [this](MailboxElement& row, const auto& mail) {
                 row.SetData(mail, {this, &MailboxPopup::OnMailSelected});
             });
    ShowBulkButtons(std::ranges::any_of(mailList, [](const auto& mail) { return !mail->IR; }));
}

void MailboxPopup::ShowNews() {
    // Tells whether a row already shows the mail; asked before FillList, as afterwards new mails
    // would have rows too.
    const auto isListed = [this](const auto& mail) {
        return std::ranges::any_of(mailElements, [&](const auto& row) { return row->GetMailData() == mail; });
    };
    // Nobody deletes what he has not seen.
    if (!std::ranges::all_of(mailList, isListed)) TouchRouter::HoldTaps(deleteAllButton);
    const auto read = selectedElement ? selectedElement->GetMailData() : nullptr;
    // Covers both no selection, where read is null, and a selected mail that has left the list.
    if (std::ranges::count(mailList, read) == 0) return ShowMails();
    FillList();
    // Rows may have been given other mails, so the selection is looked up again by record. The
    // search relies on FillList having made a row for each mail.
    selectedElement =
        *std::ranges::find(mailElements, read, [](const auto& row) { return row->GetMailData(); });
    selectedElement->SetSelected(true);
    ShowAttachments();
}

// Deleting all is offered once nothing is left to receive, so the two buttons never show together.
void MailboxPopup::ShowBulkButtons(bool canReceive) {
    receiveAllButton->SetActive(canReceive);
    deleteAllButton->SetActive(!canReceive && !mailList.empty());
}

void MailboxPopup::OnMailSelected(Ref<MailboxElement> row, bool firstOpen) {
    // The row reports true when its mail was unread, so one less matches what CountUnread would
    // find; the bound keeps the count from going below 0.
    if (firstOpen) UnreadMailCount = std::max<std::int64_t>(UnreadMailCount - 1, 0);
    // Comes before the new row is marked, so tapping the selected row again leaves it highlighted.
    if (selectedElement) selectedElement->SetSelected(false);
    selectedElement = row;
    row->SetSelected(true);
    notificationText->object->SetActive(false);
    mailDetailContent->SetActive(false);  // so that it comes in again
    mailDetailContent->SetActive(true);

    const auto& mail = *row->GetMailData();
    mailTitleText->text = MailboxElement::TextNamed(mail.SJ, StringKey::Mail_title_1);
    mailContentText->text = MailboxElement::TextNamed(mail.Content->CT, StringKey::Mail_content_1);
    DateTime sent;
    const bool hasDate = CommonUtils::TryParseDate(mail.ST, sent);
    dateReceiveMailText->text = hasDate ? CommonUtils::FormatDate(sent.Date(), "dd-MM-yyyy") : "";
    // Scrolls the attachments back to the start, as the last mail may have left them moved.
    attachmentContent->Get<RectTransform>()->anchoredPosition = {};
    ShowAttachments();
}

// Needs a selected row whose content has been fetched. Exactly one of the two buttons shows:
// receive while gifts wait, delete when there are none or they are taken.
void MailboxPopup::ShowAttachments() {
    const auto& mail = *selectedElement->GetMailData();
    const auto& items = mail.Content->ItemInformationDatas;
    const bool hasAny = mail.IT && !items.empty();
    attachment->SetActive(hasAny);
    receiveButton->SetActive(hasAny && !mail.IR);
    deleteButton->SetActive(!hasAny || mail.IR);
    if (!hasAny) return;
    FillRows(attachmentElements, mailAttachmentElementTemplate, attachmentContent, items,
             [&](MailAttachmentElement& cell, const auto& item) { cell.SetData(item, mail.IR); });
}

void MailboxPopup::Click_BackgroundPopup() { CloseWithClick(); }

/// For the selected mail or for all.
template <class Reply>
void MailboxPopup::Ask(MessageKey<MailRequest, Reply> key, bool all,
                       void (MailboxPopup::*onReply)(int, int)) {
    // Remembered because the selection may change before the reply; null stands for all mails.
    askedMail = all ? nullptr : selectedElement->GetMailData();
    const MailRequest request{.MI = all ? 0 : askedMail->ID, .F = std::uint8_t(!all)};
    GameManager::ShowLoading(true);
    NetworkManager::Instance->SendDataToServer(key, request, {this, onReply}, replySeconds, 1);
}

// ---- The player takes gifts

void MailboxPopup::Click_ReceiveMail() {
    if (selectedElement) Ask(NetworkKey::MailAttachments, false, &MailboxPopup::OnReceiveMailResponse);
}

void MailboxPopup::OnReceiveMailResponse(int key, int resultCode) {
    GameManager::ShowLoading(false);
    if (resultCode != 0) TellLostGifts(key, resultCode);
    // Claimed goes on after the error notice, so the mail is still marked as received and its
    // receive button disappears.
    const bool isReceived = resultCode == 0 || resultCode == Reason::Claimed;  // a reply had been lost
    if (!isReceived) return;
    askedMail->IR = true;
    ShowWhatIsLeft();
}

// Redraws rows and details from the changed records. The result tells whether gifts remain, which
// OnMailsLeft takes as a full inventory.
bool MailboxPopup::ShowWhatIsLeft() {
    for (const auto& row : mailElements) row->ShowState();
    if (selectedElement) ShowAttachments();
    const bool hasGifts = std::ranges::any_of(mailList, HasGifts);
    ShowBulkButtons(hasGifts);
    return hasGifts;
}

void MailboxPopup::Click_ReceiveAllMail() {
    Ask(NetworkKey::MailAttachments, true, &MailboxPopup::OnReceiveAllMailResponse);
}

void MailboxPopup::OnReceiveAllMailResponse(int key, int resultCode) {
    GameManager::ShowLoading(false);
    // If gifts have come by the time the player confirms, the flow goes on as after a success, by
    // calling this method with result 0.
    const auto goOn = [this, key] { OnReceiveAllMailResponse(key, 0); };
    if (resultCode != 0) return TellLostGifts(key, resultCode, {this, goOn});
    // A success does not say which mails were emptied, so the list is fetched before anything is
    // redrawn.
    GameManager::ShowLoading(true);
    NetworkManager::Instance->SendDataToServer(NetworkKey::MailList, nullptr,
                                               {this, &MailboxPopup::OnMailsLeft}, replySeconds, 1);
}

/// Only what has room was taken.
void MailboxPopup::OnMailsLeft(int key, int resultCode) {
    GameManager::ShowLoading(false);
    // Repeats the list request, not the taking: result 0 enters the method above past its error
    // check.
    const auto askAgain = [this] { OnReceiveAllMailResponse(NetworkKey::MailAttachments, 0); };
    if (resultCode != 0)
        return NetworkManager::ShowErrorPopup(key, resultCode, {.onConfirm = {this, askAgain}});
    const bool isFull = ShowWhatIsLeft();
    // Runs after the gift panel closes, or at once when there are no gifts to show.
    const auto tellOfOthers = [isFull] {
        if (isFull)
            NetworkManager::ShowErrorPopup(NetworkKey::MailAttachments,
                                           static_cast<int>(Reason::InventoryFull));
    };
    if (receivedGifts.empty()) return tellOfOthers();
    // Needs at least one gift, which the return above ensures. Grades 2, 4 and 3 give a summary
    // grade of 4.
    const auto best = std::ranges::max(receivedGifts, {}, [](const auto& gift) { return gift->G; });
    UiManager::Instance->ShowPopup<ReceiveGiftPanel>(
        {.data = ReceiveGiftData{.itemDatas = AddUp(receivedGifts),
                                 .showSummaryOnly = true,
                                 .summaryGrade = best->G,
                                 .sourceName = "MailboxPopup"},
         .closeCallback = {this, tellOfOthers}});
}

// ---- The player deletes mails

void MailboxPopup::Click_DeleteMail() {
    if (selectedElement)
        ConfirmDelete(HasGifts(selectedElement->GetMailData()), &MailboxPopup::DeleteSelectedMail);
}

void MailboxPopup::Click_DeleteAllMail() {
    ConfirmDelete(std::ranges::any_of(mailList, HasGifts), &MailboxPopup::DeleteAllMail);
}

void MailboxPopup::ConfirmDelete(bool losesGifts, void (MailboxPopup::*remove)()) {
    // Mails without waiting gifts go at once; otherwise remove is left to the confirm button.
    if (!losesGifts) return (this->*remove)();
    UiManager::Instance->ShowPopup<ConfirmPopup>(
        {.data = ConfirmPopupData{.content = LocalizeSystem::GetText(StringKey::Warning_delete_mail),
                                  .onConfirm = {this, remove},
                                  .showCancelButton = true}});
}

void MailboxPopup::DeleteSelectedMail() {
    // Checked again, as the selection may have gone while the question was open.
    if (selectedElement) Ask(NetworkKey::DeleteMail, false, &MailboxPopup::OnDeleteMailResponse);
}

void MailboxPopup::DeleteAllMail() {
    Ask(NetworkKey::DeleteMail, true, &MailboxPopup::OnDeleteAllMailResponse);
}

void MailboxPopup::OnDeleteMailResponse(int key, int resultCode) {
    GameManager::ShowLoading(false);
    const bool isGone = resultCode == 0 || resultCode == Reason::UnknownMail;  // a reply had been lost
    if (!isGone) return NetworkManager::ShowErrorPopup(key, resultCode);
    // Goes by askedMail and not by the selection, which may have changed since the request.
    std::erase_if(mailList, [this](const auto& mail) { return mail->ID == askedMail->ID; });
    CountUnread();
    // Drops the selection as well, since its row may have shown the deleted mail.
    ShowMails();
}

void MailboxPopup::OnDeleteAllMailResponse(int key, int resultCode) {
    GameManager::ShowLoading(false);
    if (resultCode != 0) return NetworkManager::ShowErrorPopup(key, resultCode);
    // An empty list drops the records and brings the unread count to 0.
    SetMailList({});
    ShowMails();
}
