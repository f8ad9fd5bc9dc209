#pragma once

#include <mutex>

#include "engine/object/scene_file.h"
#include "game/core/addressable_manager.h"
#include "game/core/game_event_hub.h"
#include "game/core/localize_system.h"
#include "game/core/user_setting_manager.h"
#include "game/data/character_records.h"
#include "game/data/game_data.h"
#include "game/events/race_system.h"
#include "game/results/scoreboard_panel.h"
#include "game/startup/game_manager.h"
#include "game/ui/ui_manager.h"
#include "tests/game/net/session_test.h"
#include "tests/player.h"

/// The lobby of a player with one character. The server only notes what it is asked: the tests answer.
class LobbyTest : public SessionTest {
protected:
    LobbyTest() : LobbyTest(std::make_shared<Requests>()) {}
    ~LobbyTest() override {
        GamePopup::CloseAll(false);
        GameEventHub::ClearAll();
        AddressableManager::ReleaseAllAssets();
    }

    /// Somebody who needs no hints any more.
    void EnterLobby() {
        auto& settings = *UserSettingManager::Current;
        settings.IsTutorialLobbyAutoMatchDone = settings.IsTutorialInventoryDone =
            settings.IsTutorialEnhanceDone = true;
        EnterLobbyAnew();
    }
    void EnterLobbyAnew() {
        BuildFromFile("scenes/MainMenu.scene", World::Scene());
        RunFrames(6, 0.02f);
        Receive(NetworkKey::Penance, "{}");  // the lobby always asks for it
    }

    /// What the server was asked since the last call.
    std::vector<MessageFrame> Asked() {
        constexpr int last = 500;
        session->SendDataToServer(last, nullptr, {}, 5, 1);
        std::vector<MessageFrame> all;
        RunUntil([&] {
            const std::lock_guard lock(requests_->mutex);
            auto& noted = requests_->all;
            const auto found = std::ranges::find(noted, last, &MessageFrame::key);
            if (found == noted.end()) return false;
            all.assign(noted.begin(), found + 1);
            noted.erase(noted.begin(), found + 1);  // more may have come after it
            return true;
        });
        return all;
    }
    bool HasAsked(int key) {
        const auto all = Asked();
        return std::ranges::find(all, key, &MessageFrame::key) != all.end();
    }

    /// What it was asked with this key since then.
    std::string AskedFor(int key) {
        const auto all = Asked();
        const auto found = std::ranges::find(all, key, &MessageFrame::key);
        return found == all.end() ? "nothing" : found->text;
    }

    static std::string Days(double ago) {
        return (NetworkManager::GetServerTime().Date() - TimeSpan::FromDays(ago)).ToString();
    }
    static bool IsWaiting() { return GameManager::Instance->loadingCount > 0; }
    static std::string TextOf(const char* control) {
        const auto object = Player::Find(control);
        return object ? object->Get<Text>()->text : Join(control, " is not there");
    }

    Player finger;

private:
    struct Requests {
        std::mutex mutex;
        std::vector<MessageFrame> all;
    };
    explicit LobbyTest(const std::shared_ptr<Requests>& requests)
        : SessionTest([requests](SessionServer::Stream&, const MessageFrame& message) {
              const std::lock_guard lock(requests->mutex);
              requests->all.push_back(message);
          }),
          requests_(requests) {
        ScoreboardPanel::isNextBattleRequested = false;  // by the player of another test
        GameData::LoadAssets();
        LocalizeSystem::ParseSheet(ReadContent("Localized/interface.txt"));
        SaveLoadData::Data.lastDateCheckRankingLobby = Days(0);
        BuildFromFile("startup/GameManager.prefab", World::Scene());
        KnowEvents();
        Connect();
    }

    /// A race runs, and the player has seen all notices.
    void KnowEvents() {
        auto& race = *RaceSystem::Instance;
        race.needRefresh = false;
        race.isReminderOff = true;
        session->RaceConfigRespondData = Share<RaceConfigReply>();
        session->RaceConfigRespondData->dateEndRace =
            NetworkManager::GetServerTime() + TimeSpan::FromDays(30);
        session->GetResultRaceRespondData = Share<RaceResultReply>();
    }

    const std::shared_ptr<Requests> requests_;  // the server may still write when the test is over
};
