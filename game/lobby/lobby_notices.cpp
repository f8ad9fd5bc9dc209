// What is new and shows itself on the home of the lobby: dots, notices, offers and hints.
#include "engine/data/format.h"
#include "engine/time/delayed_call.h"
#include "game/common/big_number_formatter.h"
#include "game/core/localize_system.h"
#include "game/core/user_setting_manager.h"
#include "game/data/remote_config_manager.h"
#include "game/events/race_system.h"
#include "game/lobby/lobby_panel.h"
#include "game/net/network_manager.h"
#include "game/offline/tutorial_controller.h"
#include "game/rewards/mailbox_popup.h"

namespace {

constexpr float replySeconds = 5;
constexpr float friendNoticeSeconds = 2;
constexpr float raceNoticeSeconds = 3;
constexpr Vec2 highlightSize{508, 508};
constexpr auto upArrow = R"(<sprite="sprite_assets" name="muiten" color=#62E700> )";
constexpr auto downArrow = R"(<sprite="sprite_assets" name="muiten" color=#FE1C1C> )";

// A quest pays at one half, three quarters and all of its goal.
bool IsClaimable(const Data21& quest) {
    if (quest.Condition <= 0) return false;
    if (quest.S == 0 && quest.L == 0) return quest.Condition == quest.Parameter;
    return static_cast<float>(quest.Parameter) / quest.Condition >= (quest.S + 2) * 0.25f;
}

/// Offers 1 to 3 of the recommended ones are for one class each.
bool IsForClass(std::size_t offer, int classId) {
    return offer < 1 || offer > 3 || static_cast<int>(offer) == classId;
}

std::size_t OfferCount(int level) {
    const auto& config = *RemoteConfigManager::Config;
    const auto& counts = config.NPFL;
    if (counts.empty()) return 0;
    const auto band = std::ranges::find_if(config.LSMC, [&](int upTo) { return level <= upTo; });
    const std::size_t index = band - config.LSMC.begin();
    return std::max(counts[std::min(index, counts.size() - 1)], 0);
}

}  // namespace

// ---- Dots

void LobbyPanel::CheckMail() {
    NetworkManager::Instance->SendDataToServer(NetworkKey::MailList, nullptr,
                                               {this, &LobbyPanel::OnMailListReply}, replySeconds, 1);
}

void LobbyPanel::OnMailListReply(int, int) {
    RefreshMailDots();
}

void LobbyPanel::RefreshMailDots() {
    indicatorMailbox->SetActive(MailboxPopup::UnreadMailCount > 0);
    if (characterData) indicatorInventory->SetActive(Indicators().IsShowIndicatorInventory);
}

void LobbyPanel::RefreshFriendDot() {
    const auto& saved = SaveLoadData::Data;
    indicatorFriend->SetActive(saved.IsShowIndicatorNewFriend || saved.IsShowIndicatorNewFriendRequest);
}

void LobbyPanel::ShowMessageDot() { indicatorMessage->SetActive(true); }

void LobbyPanel::RefreshQuestDots() {
    indicatorQuest->SetActive(false);
    indicatorNewDayQuest->SetActive(false);
    const auto& quests = NetworkManager::Instance->DailyQuestRespondData;
    if (!quests || quests->ITQ.empty()) return;
    const auto isUntouched = [](const auto& quest) { return quest->Parameter == 0; };
    if (isQuestBadgeArmed && std::ranges::all_of(quests->ITQ, isUntouched))
        return indicatorNewDayQuest->SetActive(true);
    indicatorQuest->SetActive(
        std::ranges::any_of(quests->ITQ, [](const auto& quest) { return IsClaimable(*quest); }));
}

void LobbyPanel::RefreshRaceDot() {
    indicatorRace->SetActive(RemoteConfigManager::Config->EFRACE && RaceSystem::showIndicator &&
                             characterData->CurrentCharacterLevel >= raceLevel);
}

// ---- Notices

void LobbyPanel::ShowFriendOnline(const Any& payload) {
    const auto someone = payload.As<Data19>();
    if (!someone || !SaveLoadData::Data.IsSignedUpFriendService) return;
    const auto& medals = GameData::VarnokMedalIcons;
    auto medal = medals.find(GameData::GetMedalIndex(someone->LS));
    if (medal == medals.end()) medal = medals.find(0);
    friendRankIcon->SetEnabled(medal != medals.end());
    if (medal != medals.end()) friendRankIcon->sprite = Texture::Load(medal->second);
    friendNameText->text = someone->PN;
    if (const int last = static_cast<int>(friendNameTextColors.size()) - 1; last >= 0)
        friendNameText->color = friendNameTextColors[std::clamp(someone->PC - 1, 0, last)];
    notifyFriendOnline->SetActive(false);  // so that it comes in again
    notifyFriendOnline->SetActive(true);
    CancelCalls({this, &LobbyPanel::HideFriendOnline});
    CallAfter(friendNoticeSeconds, {this, &LobbyPanel::HideFriendOnline});
}

void LobbyPanel::ShowRaceInform(const Any& payload) {
    const auto notice = payload.As<RankChangeNotice>();
    if (!notice) return;
    auto& saved = SaveLoadData::Data;
    const auto points = BigNumberFormatter::Format(notice->value, 10000);
    const auto say = [&](StringKey key, auto... values) {
        changeRaceText->text = Format(LocalizeSystem::GetText(key), values...);
    };
    switch (notice->noticeType) {
        case GameEvent::Rank_Change_Up:
            say(StringKey::Change_Rank_RaceUp, saved.lastRankRace, upArrow, notice->value);
            saved.lastRankRace = notice->value;
            break;
        case GameEvent::Rank_Change_Down:
            say(StringKey::Change_Rank_RaceDown, saved.lastRankRace, downArrow, notice->value);
            saved.lastRankRace = notice->value;
            break;
        case GameEvent::Score_Change_Up:
            say(StringKey::Next_Point_Up, points, notice->aboveRank);
            saved.distancePreviousPointRace = notice->value;
            break;
        case GameEvent::Score_Change_Down:
            say(StringKey::Next_Point_Down, points);
            saved.distanceNextPointRace = notice->value;
            break;
        case GameEvent::Race_Top_1:
            say(StringKey::Race_Top_1, notice->value);
            saved.distanceNextPointRace = notice->value;
            break;
        case GameEvent::Race_Top_10:
            say(StringKey::Race_Top_10, notice->value, notice->aboveRank);
            saved.distancePreviousPointRace = notice->value;
            break;
        default:
            return;
    }
    raceInform->SetActive(false);
    raceInform->SetActive(true);
    CancelCalls({this, &LobbyPanel::HideRaceInform});
    CallAfter(raceNoticeSeconds, {this, &LobbyPanel::HideRaceInform});
}

// ---- Offers

void LobbyPanel::ChooseOffers() {
    offers.clear();
    const auto& shop = NetworkManager::Instance->ShopRespondData;
    if (RemoteConfigManager::Config->EFML && shop) {
        const auto& recommended = shop->ShopItems[ShopTab::Recommended];
        const auto count = std::min(OfferCount(characterData->CurrentCharacterLevel), recommended.size());
        for (std::size_t i = 0; i < count; ++i) {
            if (IsForClass(i, characterData->CID) && recommended[i]->QT == 0)
                offers.push_back(recommended[i]);
        }
    }
    ShowIconMoneti();
}

void LobbyPanel::ShowIconMoneti() {
    const std::size_t start = offerRotationIndex < offers.size() ? offerRotationIndex : 0;
    for (std::size_t slot = 0; slot < monetiIconLobbySpawn.size(); ++slot) {
        const auto& icon = monetiIconLobbySpawn[slot];
        if (start + slot >= offers.size()) {
            icon->object->SetActive(false);
            continue;
        }
        icon->UpdateIcon(offers[start + slot]);
        offerRotationIndex = (start + slot + 1) % offers.size();
    }
}

// ---- Hints for new players

void LobbyPanel::ShowTutorialHints() {
    if (!TutorialController::isLobbyTutorialAllowed) return;
    const auto& done = *UserSettingManager::Current;
    const int level = characterData->CurrentCharacterLevel;
    const bool hasPlayed = done.IsTutorialIngameDone || done.IsTutorialLobbyAutoMatchDone;
    if (!done.IsTutorialInventoryDone && level >= 2 && level <= 5) {
        ShowInventoryHint();
    } else if (hasPlayed || level > 5) {
        ShowRoadHint();
    } else {
        ShowAutoMatchHint();
    }
}

void LobbyPanel::ShowAutoMatchHint() {
    TutorialController::ShowSkipLobbyAutoMatch();
    const auto start = [this] {
        Click_AutoMatching();
        TutorialController::HideSkipLobbyAutoMatch();
    };
    TutorialController::ShowHighlight(buttonAutoMatch->Position() + Vec3{3, 3, 0}, highlightSize,
                                      LocalizeSystem::GetText(StringKey::Click_autoMatch), 3, {this, start},
                                      2);
}

void LobbyPanel::ShowInventoryHint() {
    TutorialController::ShowSkipLobbyInventory();
    const auto enter = [this] {
        TutorialController::HideSkipLobbyInventory();
        Click_Inventory();
    };
    TutorialController::ShowHighlight(buttonInventory->Position(), highlightSize,
                                      LocalizeSystem::GetText(StringKey::Click_inventory), 3, {this, enter},
                                      3);
}

void LobbyPanel::ShowRoadHint() {
    const auto& done = *UserSettingManager::Current;
    if (!done.IsTutorialVarnokRoadDone && Indicators().IsShowIndicatorVarnokRoad &&
        done.CountFinishMatch >= 3 && characterData->CurrentCharacterLevel <= 9)
        TutorialController::ShowLobbyVarnokRoadHint();
}
