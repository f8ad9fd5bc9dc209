/*
 * Registers how replies about mail, gifts, quests and daily logins are read, and credits what they
 * bring. Each Take function wraps the reply's items in a Grant, then passes on the goods and the
 * amounts G and D. RegisterRewardParsers ties the keys to these functions and to the
 * NetworkManager fields that hold the replies.
 */
#include "game/data/match_result_records.h"
#include "game/data/ranking_records.h"
#include "game/data/reasons.h"
#include "game/data/reward_records.h"
#include "game/net/grant.h"
#include "game/net/message_parsing.h"
#include "game/net/session_host.h"

namespace {

void TakeAttachments(MailAttachmentsReply& reply) {
    Grant grant(reply.Items);
    grant.Goods(reply.A, reply.ST);
    // Unlike the other rewards, attachments show their gains and set the balances in two separate
    // calls.
    grant.ShowGains(reply.G, reply.D);
    grant.Balances(reply.G, reply.D);
    SessionHost::Instance->TakeMailGifts(reply);
}

/// Of a day, or of the road of stars.
template <class Reply>
void TakeReward(Reply& reply) {
    Grant grant(reply.I);
    // Goods are handed over only when F is 0. G and D are credited below in either case.
    reply.F == 0 ? grant.Goods(reply.A, reply.ST) : Grant::Mailed();
    grant.Gains(reply.G, reply.D);
}

void TakeGift(GiftCodeReply& reply) {
    // The key is registered with When::Always, so failed replies arrive here too. GoodsInMail is
    // the one nonzero code that still goes on to the grant.
    if (reply.EC != 0 && reply.EC != Reason::GoodsInMail) return;
    Grant grant(reply.Items);
    grant.Goods(reply.A, reply.ST);
    grant.Gains(reply.G, reply.D);
}

void TakeQuestReward(QuestRewardReply& reply) {
    Grant grant(reply.I);
    if (reply.F == 0) {
        grant.Items();
        for (const auto& skin : reply.ST) NetworkManager::PlayerData->AddWeaponSkin(skin);
    }
    grant.Gains(reply.G, reply.D);
}

}  // namespace

// Lets code outside this file use the template, which the unnamed namespace hides.
void NetworkManager::TakeDailyLoginReward(DailyLoginRewardReply& reply) { TakeReward(reply); }

void NetworkManager::RegisterRewardParsers() {
    Parse(
        NetworkKey::MailList, [](MailListReply& reply) { SessionHost::Instance->TakeMailList(reply); },
        When::Always);
    Lend(NetworkKey::ReadMail, &NetworkManager::MailContentRespondData);
    Parse(NetworkKey::MailAttachments, TakeAttachments);
    Lend(NetworkKey::ResultReward, &NetworkManager::ResultRewardRespondData);
    Keep(NetworkKey::StarReward, &NetworkManager::VarnokRoadRewardRespondData, TakeReward<StarRewardReply>);
    Keep(NetworkKey::GiftCode, &NetworkManager::GiftCodeRespondData, TakeGift, When::Always);

    // A TD of 5 May sets NextDayStartTime to 6 May at the same time of day. If TD cannot be read,
    // the old value stays.
    Keep(NetworkKey::DailyLogin, &NetworkManager::DailyLoginRespondData, [this](DailyLoginReply& calendar) {
        calendar.UpdateData();
        DailyLoginDay = calendar.DN;
        DailyLoginReceivedDays = calendar.DR;
        // The next day begins by the server's clock, which may still be a moment behind.
        if (const auto today = DateTime::Parse(calendar.TD))
            NextDayStartTime = *today + TimeSpan::FromDays(1);
    });
    Keep(NetworkKey::DailyLoginReward, &NetworkManager::DailyLoginRewardRespondData,
         [this](DailyLoginRewardReply& reply) { TakeDailyLoginReward(reply); });
    Keep(NetworkKey::DailyQuests, &NetworkManager::DailyQuestRespondData, &DailyQuestsReply::UpdateData);
    Keep(NetworkKey::QuestReward, &NetworkManager::QuestRewardRespondData, TakeQuestReward);
    Keep(NetworkKey::NewQuest, &NetworkManager::NewQuestRespondData, &NewQuestReply::UpdateNewQuest);
}
