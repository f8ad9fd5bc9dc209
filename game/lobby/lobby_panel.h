#pragma once

#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "game/net/network_manager.h"
#include "game/player/player_avatar_controller.h"
#include "game/ui/game_popup.h"

class LobbyDots;
class LobbyEntry;
class LobbyHints;
class LobbyOffers;
class MatchSearch;
class PlayerPlate;
using RoomRecord = struct Respond29;

/// The home of the lobby: the player's hero, his money, the next match, and the doors to everything else.
class LobbyPanel : public GamePopup {
public:
    static inline bool IsAutoMatching = false;

    void Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool dim) override;
    void OnRevealed(Any result) override;

    /// A match is searched, or goes on without the player, who is asked whether he comes back. Nothing may
    /// come between.
    static bool IsAboutToPlay();

    /// For what is closed for now.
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
    static EquipmentCheck CheckEquipmentForMatch(const CharacterRecord& character);
    /// Leads to where it can be mended.
    void ShowUnfitEquipment(const EquipmentCheck& check);

    /// When the match of the player's room begins, or has begun.
    static DateTime StartOfMatch(const RoomRecord& room);

private:
    void OnCreated() override;
    void OnEnabled() override;

    void Refresh();
    void RefreshHero();
    void RefreshBalances();
    void ShowGoldAfterFee();
    void RefreshGiftCode();

    void EnterWithInventory(std::string door);
    void OpenDoor();
    void GoToInventory() { EnterWithInventory("GoToInventory"); }
    void OnInventoryReply(int key, int resultCode);
    void EnterRace();

    Ref<PlayerPlate> plate;
    Ref<LobbyDots> dots;
    Ref<LobbyHints> hints;
    Ref<LobbyEntry> entry;
    Ref<MatchSearch> search;
    Ref<LobbyOffers> offers;
    Ref<Text> goldText, gemText;
    Ref<Object> giftCodeButton;
    Ref<Object> environments;  // the stage
    Ref<PlayerAvatarController> playerAvatar;
    Ref<Object> loadingPlayerIcon;
    Ref<Text> gameModeText, gameModeDetail;
    Ref<Image> gameModeIcon;

    Shared<CharacterRecord> characterData;
    std::string inventoryDoor;  // where the player waits for his inventory
    double lastBattleTap = -1;
};
