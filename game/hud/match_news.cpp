/*
 * Shows short-lived news of the match: points, kill lines, hit marks and badges. Point texts come
 * from a pool and go back through ReturnPointText, while kill lines are reused in a ring. Hit
 * marks and badges are hidden by delayed calls, and each new one cancels the pending call first so
 * that it gets its full time.
 */
#include "game/hud/match_news.h"

#include "engine/data/format.h"
#include "engine/time/delayed_call.h"
#include "engine/time/time.h"
#include "game/core/game_event_hub.h"
#include "game/core/sound_manager.h"
#include "game/data/game_data.h"

COMPONENT(MatchNews, totalPointText, pointTextContainer, pointTextTemp, killRecords, hitIndicator,
          reloadWeapon, damageController, comboKillIcon, comboKillSprites, comboKillText, revengeIcon,
          assistIcon, contentionZoneDoneIcon, occupyZoneDoneIcon, comboKillShowTime)

void MatchNews::OnStarted() {
    HideHitIndicator();
    HideKillIcons();
    for (const auto& record : killRecords) record->object->SetActive(false);
    ShowTotal(0);
}

// ---- Points

void MatchNews::ShowTotal(int total) {
    totalPointText->text = Format(R"(<sprite="sprite_assets" name="points"> {0})", total);
}

void MatchNews::ShowScorePoint(int total, ScorePointType kind, int gained) {
    constexpr double together = 0.3;
    ShowTotal(total);
    if (gained <= 0) return;
    auto& last = lastPoints.at(static_cast<std::size_t>(kind));
    // The time counts from the first gain and is not renewed. Gains of 10 at 0 s and 20 at 0.2 s
    // show as one 30; another at 0.4 s starts a new text.
    if (!last.text || Time::Now() - last.since > together) {
        // The pool grows only when every text is still in use.
        if (pointTextPool.empty()) pointTextPool.push_back(Clone(pointTextTemp, pointTextContainer));
        last = {.text = pointTextPool.front(), .since = Time::Now()};
        pointTextPool.pop_front();
    }
    last.points += gained;
    last.text->Show(kind, last.points);
}

void MatchNews::AddKillRecord(const std::string& killerName, int weaponKind, const std::string& victimName) {
    killRecords.at(killRecordIndex)->Show(killerName, weaponKind, victimName);
    // After the last line it starts over at the first, so the oldest one is overwritten.
    killRecordIndex = (killRecordIndex + 1) % killRecords.size();
}

// ---- Hits

void MatchNews::ShowHitIndicator(const Ref<IPlayerInGameplay>& target, int amount, bool isSpecial,
                                 bool isWeaken) {
    if (MarkHit(amount)) damageController->ShowDamageTextOnPlayer(target, amount, isSpecial, isWeaken);
}

void MatchNews::ShowHitIndicatorAt(const Ref<Object>& target, int amount, bool isSpecial, bool isWeaken) {
    if (MarkHit(amount)) damageController->ShowDamageText(target, amount, isSpecial, isWeaken);
}

// The server says more than this when something is simply over.
bool MatchNews::MarkHit(int amount) {
    constexpr int mostDamage = 9998;
    // False keeps back the number as well as the mark: 9998 is still shown, 9999 is not.
    if (amount > mostDamage) return false;
    // During a reload the damage number still appears, only the mark stays away.
    if (reloadWeapon->IsActive()) return true;
    hitIndicator->SetActive(true);
    // Without this, the call of an earlier hit would hide the mark too soon after this one.
    CancelCalls({this, &MatchNews::HideHitIndicator});
    CallAfter(0.2f, {this, &MatchNews::HideHitIndicator});
    return true;
}

// ---- Badges

void MatchNews::HideKillIcons() {
    for (const auto& badge :
         {comboKillIcon, revengeIcon, assistIcon, contentionZoneDoneIcon, occupyZoneDoneIcon}) {
        badge->SetActive(false);
    }
}

void MatchNews::ShowBadge(const Ref<Object>& badge) {
    badge->SetActive(false);  // each pops in
    badge->SetActive(true);
    CancelCalls({this, &MatchNews::HideKillIcons});
    CallAfter(comboKillShowTime, {this, &MatchNews::HideKillIcons});
}

void MatchNews::ShowKillStreakNotice(bool isRevenge, bool isAssist, int comboCount) {
    // The revenge quest is only a default here; nothing is triggered unless one of the flags is
    // set. If both are set, the assist wins.
    const auto quest = isAssist ? GameEvent::Daily_Quest_Support_Kill : GameEvent::Daily_Quest_Revenge;
    if (isAssist || isRevenge) GameEventHub::Trigger(quest, CountedEventArgs{.Event = quest});
    if (isAssist) return ShowBadge(assistIcon);

    // Clears the other badges, which ShowBadge alone would leave standing. The revenge icon is
    // switched after it and goes away with the same delayed call.
    HideKillIcons();
    ShowBadge(comboKillIcon);
    revengeIcon->SetActive(isRevenge);
    // Up to 5 kills take the first look, 6 to 10 the second, 11 and more the third.
    const std::size_t level = comboCount < 6 ? 0 : comboCount <= 10 ? 1 : 2;
    for (std::size_t i = 0; i < comboKillSprites.size(); ++i) comboKillSprites[i]->SetActive(i == level);
    comboKillText->text = Format("<color=white><size= 30>x</size></color>{0}", comboCount);
    SoundManager::PlaySfx(SoundId::kill_player, 1, comboCount);
}
