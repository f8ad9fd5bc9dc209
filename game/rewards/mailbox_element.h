#pragma once

#include "engine/canvas/image.h"
#include "engine/canvas/shape.h"
#include "engine/canvas/text.h"
#include "game/core/string_key.h"
#include "game/data/reward_records.h"

using ItemKindsReply = struct Respond26;

/// A mail in the list of the mailbox. The first tap fetches what it says and brings.
class MailboxElement : public Component {
public:
    /// Called when the mail is open; true: the player had not read it before.
    using Selected = Callback<Ref<MailboxElement>, bool>;

    void SetData(const Shared<MailRecord>& mail, Selected onSelected);
    void SetSelected(bool isSelected) { highlightSelected->SetActive(isSelected); }
    void ShowState();
    const Shared<MailRecord>& GetMailData() const { return mailData; }

    void Click_ReadMail();

    /// Mails name their texts by key.
    static const std::string& TextNamed(const std::string& name, TextKey usual);

private:
    void OnReadMailResponse(const Shared<MailRecord>& mail, int key, int resultCode);
    void ParseAttachments(const Shared<MailRecord>& mail);
    void OnAttachmentInfoLoaded(const Shared<MailRecord>& mail, bool success,
                                const Shared<ItemKindsReply>& info);
    void Open();

    Ref<Shape> ground;
    std::vector<Paint> groundPaints;  // opened, unopened
    Ref<Object> highlightSelected;
    Ref<Image> mailStateIcon;
    std::vector<Shared<Texture>> mailStateSprites;  // opened, unopened
    Ref<Text> senderNameText;
    Ref<Text> mailTitleText;
    Ref<Text> dateText;
    std::vector<Color> dateColors;  // while there is time, in the last days
    Ref<Image> attachmentIcon;
    std::vector<Color> attachmentColors;  // received, not yet

    static inline Shared<MailRecord> wanted;  // tapped last; those before it came too late

    Shared<MailRecord> mailData;
    Selected onSelected;
    bool isReading = false;
};
