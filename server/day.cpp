#include "server/day.h"

#include "rules/rewards.h"
#include "server/game_server.h"
#include "server/quests.h"
#include "server/tables.h"

/// The next gift can be had, or a new calendar begins once all were taken or four weeks have passed.
static void MoveOn(Calendar& calendar, DateTime today) {
    const int days = static_cast<int>(Tables().dailyLogin.size());
    const bool isOver =
        static_cast<int>(calendar.Claimed.size()) == days || today - calendar.Start >= TimeSpan::FromDays(28);
    if (isOver || calendar.Event == 0) calendar = {.Event = calendar.Event + 1, .Start = today};
    calendar.Day = std::min(calendar.Day + 1, days);
}

bool BeginDay(Visit& visit) {
    auto& account = visit.account;
    const auto today = visit.server.Now().Date();
    // A clock that is put back a little begins no day twice. Days that were far ahead are forgotten.
    if (account.Today >= today && account.Today - today <= TimeSpan::FromDays(1)) return false;
    account.Today = today;
    account.MatchesToday = account.MatchesLeft = account.MatchesIdled = 0;
    for (auto& character : account.Characters) character.ItemsShared = 0;
    account.GoldFromMatches = 0;
    MailQuestGifts(visit);
    DrawQuests(account);
    MoveOn(account.DailyLogin, today);
    std::erase_if(account.Mails,
                  [&](const Mail& mail) { return (today - mail.Sent.Date()).Days() >= daysMailsAreKept; });
    return true;
}
