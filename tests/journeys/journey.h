#pragma once

#include <chrono>
#include <filesystem>
#include <fstream>
#include <regex>

#include "engine/content/scene.h"
#include "engine/data/json.h"
#include "engine/draw/render_target.h"
#include "engine/draw/window.h"
#include "engine/storage/file.h"
#include "engine/storage/preferences.h"
#include "engine/time/time.h"
#include "game/core/localize_system.h"
#include "game/core/save_load_data.h"
#include "game/data/game_data.h"
#include "game/data/remote_config_manager.h"
#include "game/net/network_manager.h"
#include "game/rewards/mailbox_popup.h"
#include "game/rewards/receive_gift_panel.h"
#include "game/startup/authentication_service.h"
#include "game/startup/change_scene_manager.h"
#include "game/startup/game_manager.h"
#include "game/ui/game_popup.h"
#include "game/ui/ui_manager.h"
#include "tests/journeys/local_server.h"
#include "tests/money_check.h"
#include "tests/player.h"
#include "tests/temporary_folder.h"

/// Plays the whole program against the local server, from its first frame on, as somebody who has just
/// installed it.
class Journey : public testing::Test {
protected:
    Journey() {
        setenv("DBUS_SESSION_BUS_ADDRESS", "unix:path=/nowhere", 1);  // keep out of the developer's keyring
        Preferences::Open(folder.path + "/player");
    }
    ~Journey() override { Application::Close(); }

    static void Begin() {
        Scene::Load("scenes/Start.scene");
        Application::RunFrame(0);
    }

    /// Ends the program and starts it again.
    static void Restart() {
        World::Empty(World::Kept());
        GameData::IsInitialized = RemoteConfigManager::LoadState = LocalizeSystem::LoadState =
            DataLoadState::None;
        Preferences::Open(Preferences::Folder());
        AuthenticationService::SignOut();
        SaveLoadData::Data = {};
        MailboxPopup::SetMailList({});
        SaveLoadData::Load();
        Begin();
    }

    /// As a guest, up to the creation of a character.
    void SignIn() {
        Begin();
        Tap("SelectLanguagePopup/" + language);
        Tap("SelectLanguagePopup/Close");
        Tap("LoginPanel/Guest");
        WaitFor("CreateCharacterPanel/Create");
    }

    /// As a new player, with the hero that is offered.
    void EnterLobby() {
        SignIn();
        Tap("CreateCharacterPanel/Create");
        WaitFor("LobbyPanel/Battle");
    }
    /// Who has a hero comes back to the lobby.
    void StartAgain() {
        Restart();
        WaitFor("LobbyPanel/Battle");
    }
    /// As a player who has come further since.
    void EnterLobbyWith(const std::function<void(Account&)>& change) {
        EnterLobby();
        ChangeAccount(change);
        StartAgain();
    }

    /// Of the player, the only one that the server has. The server is stopped meanwhile.
    void ChangeAccount(const std::function<void(Account&)>& change) {
        server.Kill();
        {
            Database database(folder.path + "/server/accounts.db");
            ::ChangeAccount(database, 1, change);
        }
        server.Start();
    }

    /// Goes on until the control is on the screen, and takes a picture of it when there is a window. Hints
    /// that cover it are skipped, and what the lobby shows by itself is closed.
    void WaitFor(const std::string& control) {
        const auto isThere = [&] {
            if (IsBusy()) return false;
            if (Player::Find("CharacterLevelUpPanel")) player.Tap("CharacterLevelUpPanel");
            for (const char* way :
                 {"DailyLoginPanel/Back", "MonetiLobbyPopup/Close", "RaceIsCommingPopup/Close"}) {
                if (!control.starts_with("LobbyPanel/") || !Player::Find(way)) continue;
                player.Tap(way);
                return false;
            }
            return bool(Player::Find(control));
        };
        if (!WaitUntil(isThere)) {
            TakePicture("lost");
            FAIL() << control << " does not appear";
        }
        Pass(0.5f);  // it may still come in
        if (control.starts_with("LobbyPanel/") && !isThere()) return WaitFor(control);  // a notice has come
        TakePicture(control);
        const auto tutorial = Player::Find("Tutorial");
        if (!Player::Find("Tutorial/Skip") || Player::Find(control)->IsIn(*tutorial)) return;
        player.Tap("Tutorial/Skip");
        // Nobody taps at once what has just come into view.
        WaitUntil([since = Time::RealNow()] { return Time::RealNow() > since + 0.4; });
    }

    /// Nobody can use what is on the screen: it is about to go, or the loading overlay covers it.
    static bool IsBusy() {
        const auto top = GamePopup::GetTop();
        return ChangeSceneManager::IsChangingScene || (top && top->IsClosing()) ||
               (GameManager::Instance && GameManager::Instance->loadingCount > 0);
    }

    /// False when it does not come to pass.
    static bool WaitUntil(const std::function<bool()>& isSo) {
        using Clock = std::chrono::steady_clock;
        const auto begin = Clock::now();
        for (auto last = begin; !isSo();) {
            const auto now = Clock::now();
            if (now - begin > std::chrono::seconds(15)) return false;
            RunFrame(std::chrono::duration<float>(now - last).count());
            last = now;
        }
        return true;
    }

    /// Also all that it was asked before, and no question is on its way.
    static bool HearsTheServer() {
        int result = 1;  // none yet
        NetworkManager::Instance->GetUtcTime({UiManager::Instance, [&](int, int code) { result = code; }},
                                             15);
        WaitUntil([&] { return result != 1; });
        return result == 0;
    }

    void Tap(const std::string& control) {
        WaitFor(control);
        if (!HasFatalFailure()) player.Tap(control);
    }

    /// Links to all folders but one.
    static void LinkContent(const std::string& from, const std::string& to, const std::string& left) {
        std::filesystem::create_directory(to);
        for (const auto& entry : std::filesystem::directory_iterator(from)) {
            const auto name = entry.path().filename();
            if (name != left)
                std::filesystem::create_symlink(absolute(entry.path()), to + "/" + name.string());
        }
    }

    /// Content with tables of its own, in which each pattern is replaced: {"items.csv", "CD=[0-9]+", "CD=1"}.
    using TableChange = std::array<const char*, 3>;
    static void MakeContent(const std::string& content, const std::vector<TableChange>& changes) {
        LinkContent("content", content, "tables");
        const auto tables = content + "/tables/";
        std::filesystem::copy("content/tables", tables, std::filesystem::copy_options::recursive);
        for (const auto& [file, pattern, text] : changes) {
            const auto before = ReadFile(tables + file);
            ReplaceFile(tables + file, std::regex_replace(before, std::regex(pattern), text));
        }
    }

    /// Lets the server have a folder of content that the test may change.
    std::string OwnContentOfTheServer(const std::string& name) {
        const auto own = folder.path + "/server content";
        LinkContent("content", own, name);
        std::filesystem::copy("content/" + name, own + "/" + name);
        server.Kill();
        server.content = own;
        server.Start();
        return own + "/" + name;
    }

    /// Through all pages of the result of a match, back to the lobby.
    void LeaveResult() {
        WaitFor("ScoreboardPanel/Next");
        const auto turnPage = [this]() -> bool {
            for (const std::string control : {"CharacterLevelUpPanel", "ScoreboardPanel/Lobby",
                                              "ConfirmPopup/Confirm", "ScoreboardPanel/Next"}) {
                if (!Player::Find(control) || IsBusy()) continue;
                TakePicture(control);
                player.Tap(control);
                break;
            }
            for (int i = 0; i < 10; ++i) RunFrame(0.05f);
            return bool(Player::Find("LobbyPanel/Battle"));
        };
        ASSERT_TRUE(WaitUntil(turnPage));
    }

    /// Through the whole reveal, thing by thing.
    void CloseReveal() {
        WaitFor("ReceiveGiftPanel/Continue");
        while (UiManager::Instance->IsShowing<ReceiveGiftPanel>()) {
            if (Player::Find("ReceiveGiftPanel/Continue")) player.Tap("ReceiveGiftPanel");
            WaitUntil([] {
                return Player::Find("ReceiveGiftPanel/Continue") ||
                       !UiManager::Instance->IsShowing<ReceiveGiftPanel>();
            });
        }
    }

    /// Lets time go by faster than the machine's clock does.
    static void Pass(float seconds) {
        constexpr float step = 0.05f;
        for (; seconds > 0; seconds -= step) RunFrame(step);
    }

    static void RunFrame(float seconds) {
        if (Window::IsOpen()) {
            Window::Show();  // the last one, so that a picture can be taken of the next one
            Window::ReadEvents();
        }
        Application::RunFrame(seconds);
        std::this_thread::yield();  // the server may want to answer
    }

    void TakePicture(std::string name) {
        if (pictureFolder.empty()) return;
        std::ranges::replace(name, '/', ' ');
        const auto number = std::to_string(1000 + ++pictures_).substr(1);
        std::ofstream(pictureFolder + "/" + number + " " + name + ".png", std::ios::binary)
            << RenderTarget::ReadWindow().ToPng();
    }

    const TemporaryFolder folder;
    LocalServer server{folder.path + "/server"};
    Player player;

private:
    int pictures_ = 0;

public:
    static inline std::string pictureFolder;  // empty: no pictures
    static inline std::string language = "English";
};
