#pragma once

#include "game/rewards/mail_attachment_element.h"
#include "game/rewards/mailbox_element.h"
#include "game/ui/game_popup.h"

/// The player's mails, and what each one says and brings. The session keeps the list up to date.
class MailboxPopup : public GamePopup {
public:
    static void SetMailList(std::vector<Shared<MailRecord>> mails);
    static inline std::int64_t UnreadMailCount = 0;
    static inline std::vector<Shared<ItemRecord>> receivedGifts;  // the latest ones

    /// The list may have changed while it is open. What the player reads stays there.
    void ShowNews();
    void Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool dim) override;
    void Click_BackgroundPopup() override;

    void Click_ReceiveMail();
    void Click_ReceiveAllMail();
    void Click_DeleteMail();
    void Click_DeleteAllMail();

private:
    static void CountUnread();
    static bool HasGifts(const Shared<MailRecord>& mail) { return mail->IT && !mail->IR; }

    void ShowMails();
    void FillList();
    void ShowBulkButtons(bool canReceive);
    void OnMailSelected(Ref<MailboxElement> row, bool firstOpen);
    void ShowAttachments();
    /// After some gifts were taken. False: all were.
    bool ShowWhatIsLeft();

    template <class Reply>
    void Ask(MessageKey<MailRequest, Reply> key, bool all, void (MailboxPopup::*onReply)(int, int));
    void OnReceiveMailResponse(int key, int resultCode);
    void OnReceiveAllMailResponse(int key, int resultCode);
    void OnMailsLeft(int key, int resultCode);
    void ConfirmDelete(bool losesGifts, void (MailboxPopup::*remove)());
    void DeleteSelectedMail();
    void DeleteAllMail();
    void OnDeleteMailResponse(int key, int resultCode);
    void OnDeleteAllMailResponse(int key, int resultCode);

    Ref<Object> mailListScrollView;
    Ref<Object> mailListContent;
    Ref<MailboxElement> mailboxElementTemplate;
    Ref<Object> deleteAllButton;
    Ref<Object> receiveAllButton;
    Ref<Text> notificationText;
    Ref<Object> mailDetailContent;
    Ref<Text> mailTitleText;
    Ref<Text> dateReceiveMailText;
    Ref<Text> mailContentText;
    Ref<Object> attachment;
    Ref<Object> attachmentContent;
    Ref<MailAttachmentElement> mailAttachmentElementTemplate;
    Ref<Object> deleteButton;
    Ref<Object> receiveButton;

    static inline std::vector<Shared<MailRecord>> mailList;  // as the server has sorted it
    std::vector<Ref<MailboxElement>> mailElements;
    std::vector<Ref<MailAttachmentElement>> attachmentElements;
    Ref<MailboxElement> selectedElement;
    Shared<MailRecord> askedMail;  // what the server does something with; another one may be open by then
};
