#pragma once

#include "engine/canvas/image.h"
#include "engine/canvas/slider.h"
#include "engine/canvas/text.h"
#include "game/core/save_load_data.h"
#include "game/player/player_avatar_controller.h"
#include "game/ui/game_popup.h"

/// The home of the lobby: the player's hero, his money and level, and the doors to everything else. Doors
/// whose screens do not exist yet say so.
class LobbyPanel : public GamePopup {
public:
    /// Whoever may have brought new mail sets it.
    static inline bool IsMailRefreshNeeded = false;
    static inline bool IsAutoMatching = false;

    void Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool dim) override;
    void OnRevealed(Any result) override;

    void Click_AutoMatching() { SayComingSoon(); }
    void Click_CharacterRoom() { SayComingSoon(); }
    void Click_ChangeCharacter();
    void Click_SelectGameMode() { SayComingSoon(); }
    void Click_Inventory() { SayComingSoon(); }
    void Click_Shop() { SayComingSoon(); }
    void Click_BuyGold() { SayComingSoon(); }
    void Click_BuyGem() { SayComingSoon(); }
    void Click_Quest();
    void Click_DailyLogin();
    void Click_OpenMailbox() { SayComingSoon(); }
    void Click_Chat();
    void Click_Friend() { SayComingSoon(); }
    void Click_Rank() { SayComingSoon(); }
    void Click_Race() { SayComingSoon(); }
    void Click_VarnokRoad();
    void Click_GiftCodeBox() { SayComingSoon(); }
    void Click_Setting();

private:
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;

    static void SayComingSoon();

    void Refresh();
    void RefreshHero();
    Task<> LoadPlayerAvatarAsync(Shared<AvatarData> avatar);
    void RefreshGameMode();
    void RefreshBalances();
    void RefreshGiftCode();

    void RefreshMailDots();
    void RefreshFriendDot();
    void RefreshQuestDots();
    void ShowMessageDot();

    void CheckMail();
    void OnMailListReply(int key, int resultCode);

    void StartEntryChain();
    void CheckRankingDaily();
    void OnPreviousRankReply(int key, int resultCode);
    void ShowPreviousRankMedals();
    void ShowExpMultiplier();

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

    Ref<Object> indicatorVarnokRoad, indicatorCharacter, indicatorGameMode, indicatorInventory,
        indicatorMailbox, indicatorMessage, indicatorFriend, indicatorShop, indicatorDailyLogin,
        indicatorQuest, indicatorNewDayQuest, indicatorRace;
    std::vector<Ref<Image>> achiveImage;  // medals of previous rankings

    Shared<Data2> characterData;
    Shared<IndicatorData> indicatorData;  // in the save record
    static inline bool isQuestBadgeArmed = true;
};
