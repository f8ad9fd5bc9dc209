#pragma once

#include "engine/canvas/image.h"
#include "engine/canvas/slider.h"
#include "engine/canvas/text.h"
#include "engine/time/routine.h"
#include "game/core/game_event_hub.h"
#include "game/core/save_load_data.h"
#include "game/net/network_manager.h"
#include "game/player/player_avatar_controller.h"
#include "game/ui/game_popup.h"

class LobbyOffers;
class MatchSearch;

/// The home of the lobby: the player's hero, his money and level, and the doors to everything else. Doors
/// whose screens do not exist yet say so.
class LobbyPanel : public GamePopup {
public:
    /// Whoever may have brought new mail sets it.
    static inline bool IsMailRefreshNeeded = false;
    static inline bool IsAutoMatching = false;

    void Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool dim) override;
    void OnRevealed(Any result) override;

    /// A match goes on without the player, who is asked whether he comes back. Nothing may cover the
    /// question.
    static bool IsPlayerMissed() { return NetworkManager::Instance->MatchId > 0; }

    /// For doors whose screens do not exist yet.
    static void SayComingSoon();

    void Click_AutoMatching();
    void Click_CharacterRoom();
    void Click_ChangeCharacter();
    void Click_SelectGameMode();
    void Click_Inventory();
    void Click_Shop();
    void Click_BuyGold();
    void Click_BuyGem();
    void Click_Quest();
    void Click_DailyLogin();
    void Click_OpenMailbox();
    void Click_Chat();
    void Click_Friend();
    void Click_Rank();
    void Click_Race();
    void Click_VarnokRoad();
    void Click_GiftCodeBox();
    void Click_Setting();

    /// After another one was chosen.
    void RefreshGameMode();

    /// Asks at once whether there is new mail.
    void CheckMail();

    /// Searches a match, or ends the search.
    void ToggleAutoMatch();
    void CancelAutoMatch();

    /// What keeps a character from playing, as a result and its text: 0 nothing, 10 no weapon, 11 things
    /// that are worn out or expired.
    struct EquipmentCheck {
        int code = 0;
        std::string text;
    };
    static EquipmentCheck CheckEquipmentForMatch(const Data2& character);

    /// When the match of the player's room begins, or has begun.
    static DateTime StartOfMatch(const Respond29& room);

private:
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;

    // ---- What it shows of the player
    void Refresh();
    void RefreshIndicators();
    IndicatorData& Indicators() const { return SaveLoadData::Data.Indicator(characterData->Id); }
    void RefreshHero();
    Task<> LoadPlayerAvatarAsync(Shared<AvatarData> avatar);
    void RefreshBalances();
    void ShowGoldAfterFee();
    void ShowExpMultiplier();
    void RefreshGiftCode();

    // ---- The doors
    void EnterWithInventory(std::string door);
    void OpenDoor();
    void GoToInventory() { EnterWithInventory("GoToInventory"); }
    void OnInventoryReply(int key, int resultCode);

    // ---- What is new
    void OnMailListReply(int key, int resultCode);
    void RefreshMailDots();
    void RefreshFriendDot();
    void RefreshQuestDots();
    void RefreshRaceDot();
    void RefreshMessageDot();
    void ShowTutorialHints();
    void ShowAutoMatchHint();
    void ShowInventoryHint();
    void ShowRoadHint();

    // ---- What happens on entry
    void StartEntryChain();
    void CheckRaceOnReveal();
    void RefreshRace(bool skipNoticeChain);
    void CheckRankingDaily();
    void OnPreviousRankReply(int key, int resultCode);
    void OnRankRewardReply(int key, int resultCode);
    void ShowPreviousRankMedals();
    void ShowPostMatchPopups();
    void ShowUnfitEquipment(const EquipmentCheck& check);
    void OnLevelUpClosed();
    Routine WaitReadyRoutine();

    Ref<Graphic> avatarBg;
    std::vector<Color> avatarBgColors;  // by class
    Ref<Image> avatarIcon;
    Ref<Image> classIcon;
    Ref<Text> nicknameText, levelText, expText;
    Ref<Slider> expSlider;
    Ref<Image> rankIcon;
    Ref<Text> goldText, gemText;
    Ref<Object> giftCodeButton;
    Ref<Object> environments;  // the stage
    Ref<PlayerAvatarController> playerAvatar;
    Ref<Object> loadingPlayerIcon;
    Ref<Text> gameModeText, gameModeDetail;
    Ref<Image> gameModeIcon;
    Ref<Object> buttonAutoMatch, buttonInventory;
    Ref<MatchSearch> search;
    Ref<LobbyOffers> offers;

    Ref<Object> indicatorVarnokRoad, indicatorCharacter, indicatorGameMode, indicatorInventory,
        indicatorMailbox, indicatorMessage, indicatorFriend, indicatorShop, indicatorDailyLogin,
        indicatorQuest, indicatorNewDayQuest, indicatorRace;
    std::vector<Ref<Image>> achiveImage;  // medals of previous rankings

    Shared<Data2> characterData;
    std::string inventoryDoor;           // where the player waits for his inventory
    static constexpr int raceLevel = 5;  // that opens the race
    static inline bool isQuestBadgeArmed = true;
};
