/*
 * Gives tests a world with a session, one known character and a listener that writes down replies
 * as text. Replies enter through Receive and pass through the session's own dispatch to its
 * handlers, among them hear, whose notes the tests then compare.
 */
#pragma once

#include "engine/time/time.h"
#include "game/core/save_load_data.h"
#include "game/data/remote_config_manager.h"
#include "game/net/network_manager.h"
#include "tests/world_test.h"

/// Notes what handlers hear: "12: 0 text".
class ReplyListener : public Component {
public:
    void Hear(int key, int resultCode, const std::string& text) {
        heard.push_back(std::to_string(key) + ": " + std::to_string(resultCode) + " " + text);
    }
    std::vector<std::string> heard;
};

/// A session without a server, and a player with one character. Messages come in by hand.
class PlayerTest : public WorldTest {
protected:
    using Heard = std::vector<std::string>;

    PlayerTest() {
        // The server's clock goes on with all frames of all tests.
        Time::SetServerNow((DateTime::UtcNow() - NetworkManager::unixEpoch).TotalSeconds());
        player->Id = 7;
        player->N = "Lan";
        player->CID = 2;
        player->G = 100;
        player->Initialize();
        // The saved list and the current player share one object with the member player, until a
        // login or a choice makes another one current.
        SaveLoadData::Data.CharacterData = {player};
        NetworkManager::PlayerData = player;
    }
    ~PlayerTest() override { NetworkManager::StartScoreText.clear(); }

    void Receive(int key, const std::string& json) { session->DispatchMessage(key, json); }
    // For replies that the session must log as errors. It also takes the log, so later checks of
    // it start empty.
    void ReceiveRefusal(int key, const std::string& json) {
        Receive(key, json);
        EXPECT_TRUE(TakeLoggedErrors().starts_with("Network Key Error")) << json;
    }
    // Reads the tab of the fixture's own hero, who need not be the current one after a login.
    std::vector<std::int64_t> IdsIn(InventoryTab tab) const {
        std::vector<std::int64_t> ids;
        for (const auto& item : *player->InventoryItemDatas.at(tab)) ids.push_back(item->PIID);
        return ids;
    }

    const Shared<CharacterRecord> player = Share<CharacterRecord>();
    Ref<NetworkManager> session = Object::Create("session")->Add<NetworkManager>();
    Ref<ReplyListener> listener = Object::Create("listener")->Add<ReplyListener>();
    // Has to stay below listener, from which it is built, since members are initialized in the
    // order of their declaration.
    const NetworkMessageHandler hear{listener, &ReplyListener::Hear};
};
