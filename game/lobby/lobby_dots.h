#pragma once

#include "engine/object/object.h"
#include "game/core/save_load_data.h"

/// The dots at the doors of the lobby: behind them is something new. The mail is asked for it now and then.
class LobbyDots : public Component {
public:
    /// The day whose quests the player has looked at.
    static inline DateTime questsSeen;

    /// After others may have changed what they tell.
    void Refresh();
    void RefreshMail();
    void RefreshMessages();
    void RefreshQuests();
    void RefreshRace();

    /// Asks at once whether there is new mail.
    void CheckMail();

    /// The player has looked at what this one told.
    void Clear(bool IndicatorData::*dot);

private:
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void RefreshFriends();
    void OnMail(int key, int resultCode);
    void AskForNewDay();

    Ref<Object> indicatorVarnokRoad, indicatorCharacter, indicatorGameMode, indicatorInventory,
        indicatorMailbox, indicatorMessage, indicatorFriend, indicatorShop, indicatorDailyLogin,
        indicatorQuest, indicatorNewDayQuest, indicatorRace;

    std::int64_t characterId = 0;  // whose mail is known
};
