/*
 * Runs the client's session against a local server that answers badly, late or not at all, and
 * checks what callers hear and which popup comes up. The request key picks the server's behaviour:
 * a test sends a key, Misbehave acts on it, and frames are run until the listener has recorded
 * enough answers. Recorded answers read "key: code text", so a plain echo of key 609 is heard as
 * 609: 0 {"N":"x"}. Popups, login flags, scene type and clocks are shared by all tests, so each
 * test has to put back what it changes.
 */
#include "engine/content/scene.h"
#include "engine/input/raw_event.h"
#include "engine/object/scene_file.h"
#include "engine/storage/preferences.h"
#include "engine/time/time.h"
#include "game/core/localize_system.h"
#include "game/data/account_records.h"
#include "game/data/character_records.h"
#include "game/data/match_records.h"
#include "game/data/remote_config_manager.h"
#include "game/data/room_records.h"
#include "game/data/sign_in_records.h"
#include "game/match/gameplay.h"
#include "game/match/match_timer.h"
#include "game/match/player_entry.h"
#include "game/startup/change_scene_manager.h"
#include "game/startup/disconnect_popup.h"
#include "game/startup/login_panel.h"
#include "game/startup/reconnect_popup.h"
#include "game/ui/confirm_popup.h"
#include "game/ui/ui_manager.h"
#include "tests/game/net/session_test.h"
#include "tests/machine_clock.h"
#include "tests/temporary_folder.h"
#include "tests/web_server.h"

namespace {

// The keys run from 601 to 611, and some tests spell them out in expected texts, such as 609 for
// Twice and 611 for Late. Adding or moving an entry before those shifts the numbers and breaks
// these texts.
enum Ask {
    Close = 601,
    Drop,
    Garbage,
    OtherKey,
    NoHeader,
    LongLength,
    NegativeLength,
    NoJson,
    Twice,
    Large,
    Late
};

// A frame whose header says what it likes.
std::string FrameWithLength(std::uint32_t length) {
    // The size is given because the key's zero bytes would otherwise end the string after one
    // character.
    std::string plain{"\x05\0\0\0", 4};
    // Appends the length lowest byte first, so 3 becomes 03 00 00 00. The body is always the two
    // bytes of "{}", whatever the header claims.
    for (int shift = 0; shift < 32; shift += 8) plain += static_cast<char>(length >> shift);
    return CipherUtility::Encrypt(plain + "{}", SessionServer::sessionKey);
}

// Read when a Logout request arrives: "refuse" gets an error reply, "drop" cuts the connection,
// and any other value leaves the request without an answer.
std::string logoutEnds;

// Does what the key asks for, then answers.
void Misbehave(SessionServer::Stream& stream, MessageFrame message) {
    // Holds the text of one Late request between calls. It goes out only after a request that
    // reaches the end of the function; cases that return, such as ServerTime, leave it waiting.
    static std::string late;
    // An empty text would make a held Late reply look like no reply at all.
    if (message.text.empty()) message.text = "{}";
    switch (message.key) {
        case Close:
            return stream.Close();
        case Drop:
            return stream.Drop();
        // The broken frames from here to NoJson end with break, so the proper echo follows each
        // one. The client can only hear that echo if it survived the bad frame before it.
        case Garbage:
            stream.Send("garbage");
            break;
        case OtherKey:
            stream.Send(MessageFrame{5, "{}"}.Encipher("another key"));
            break;
        case NoHeader:
            stream.Send(CipherUtility::Encrypt("1234", SessionServer::sessionKey));
            break;
        case LongLength:
            stream.Send(FrameWithLength(3));
            break;
        // With the top bit set, this length is negative when read as a signed 32-bit number.
        case NegativeLength:
            stream.Send(FrameWithLength(0x80000000));
            break;
        case NoJson:
            SessionServer::Send(stream, {message.key, "{\"EC\":"});
            break;
        // The first of two equal replies; the echo at the end is the second.
        case Twice:
            SessionServer::Send(stream, message);
            break;
        case Large:
            return SessionServer::Send(stream, {Large, R"({"EM":")" + std::string(10'000'000, 'x') + "\"}"});
        case Late:  // after the reply to the next request
            late = message.text;
            return;
        case NetworkKey::Logout:
            if (logoutEnds == "refuse") SessionServer::Send(stream, {message.key, R"({"EC":1})"});
            if (logoutEnds == "drop") stream.Drop();
            return;
        case NetworkKey::SpawnInfo:
            return SessionServer::Send(stream, {message.key, R"({"EC":14})"});
        case NetworkKey::ServerTime:
            return SessionServer::Send(stream, {message.key, R"({"T":"2030-01-01 12:00:00"})"});
    }
    SessionServer::Send(stream, message);
    if (!late.empty()) SessionServer::Send(stream, {Late, std::exchange(late, "")});
}

}  // namespace

class ConnectionTest : public SessionTest {
protected:
    ConnectionTest() : SessionTest(Misbehave) {}
    // These values are static or global and outlive the fixture, so the next test would otherwise
    // start with an open popup or a shifted clock.
    ~ConnectionTest() override {
        GamePopup::CloseAll(false);
        DisconnectPopup::isOpen = false;
        machineClockOffset = 0;
    }

    // Loading a scene would take the session and the listener with it, so both are kept first. The
    // scene type is set last, so a test that needs another type while it goes on must set it after
    // this call.
    void OpenPopups() {
        session->object->KeepAcrossScenes();
        listener->object->KeepAcrossScenes();
        Scene::Load("../tests/data/connection_popups.scene");
        RunFrames(3, 0);
        ChangeSceneManager::CurrentSceneType = SceneType::Main_Menu;
    }
    // Feeds the sign-in reply straight to the client instead of asking the server. The counter
    // gives each sign-in a session name of its own, and the touch at the end counts as fresh
    // activity by the player.
    void SignIn() {
        Connect();
        static int ticket = 0;
        Receive(6, Join(R"({"UId":0,"Ss":"session )", std::to_string(++ticket), R"("})"));
        Touch();
    }
    static void Touch() {
        rawEvents.push_back({.kind = RawEvent::Kind::KeyDown, .key = 'a'});
        RunFrames(1, 0);
    }
    void Ask(int key) { session->SendDataToServer(key, SelectCharacterRequest{.N = "x"}, hear, 5, 1); }
    // Names the popup on screen, or gives an empty string for none. If both were showing,
    // "reconnect" would win.
    static std::string Popup() {
        const auto& ui = *UiManager::Instance;
        if (ReconnectPopup::IsReconnecting) TakeLoggedErrors();  // there is nothing here to go back to
        return ui.IsShowing<ReconnectPopup>()    ? "reconnect"
               : ui.IsShowing<DisconnectPopup>() ? "disconnect"
                                                 : "";
    }
};

TEST_F(ConnectionTest, GoesOnWhateverTheServerSends) {
    Connect();
    for (const int key : {Garbage, OtherKey, NoHeader, LongLength, NegativeLength, NoJson}) {
        listener->heard.clear();
        Ask(key);
        RunUntilHeard(1);
        // Exactly one answer is expected: the bad frame must reach no listener and only leave a
        // "was dropped" error in the log.
        EXPECT_EQ(listener->heard, Heard{std::to_string(key) + R"(: 0 {"N":"x"})"});
        const auto errors = TakeLoggedErrors();
        EXPECT_NE(errors.find("was dropped"), std::string::npos) << key << errors;
    }

    listener->heard.clear();
    Ask(Late);
    Ask(Twice);
    RunUntilHeard(2);
    // Late was asked first but is heard second, since the server sends it behind the replies to
    // Twice. The second 609 finds nobody waiting and is not recorded.
    EXPECT_EQ(listener->heard, Heard({R"(609: 0 {"N":"x"})", R"(611: 0 {"N":"x"})"}));
    Ask(Large);
    RunUntilHeard(3);
    EXPECT_EQ(listener->heard.back().size(), 10'000'000 + std::string(R"(610: 0 {"EM":""})").size());
}

TEST_F(ConnectionTest, AnOldConnectionHasNoSay) {
    session->ConnectLoginServer(hear);  // never told
    Connect();
    EXPECT_EQ(session->GetConnectionState(), ConnectionState::Open);
    session->Disconnect();
    EXPECT_EQ(session->GetConnectionState(), ConnectionState::None);
    RunFrames(50, 0);
    EXPECT_EQ(listener->heard, Heard());

    // Both names lead to port 1 of this machine, where the attempt is expected to fail, so the
    // callback hears -1 under key 0.
    FirebaseManager::Config.ServerDomain2 = R"({"login":"127.0.0.1:1","game":"127.0.0.1:1"})";
    NetworkManager::UpdateServerDomain();
    session->SetServerUris("login", "game");
    session->ConnectLoginServer(hear);
    RunUntilHeard(1);
    EXPECT_EQ(listener->heard, Heard{"0: -1 "});
}

TEST_F(ConnectionTest, OffersWhatFitsTheLoss) {
    struct Case {
        int how;
        bool isIdle, isSigningIn, isKicked;
        std::string popup;
    };
    const Case cases[] = {
        {Drop, false, false, false, "reconnect"}, {Close, false, false, false, "reconnect"},
        {Drop, true, false, false, "disconnect"}, {Close, false, true, false, "disconnect"},
        {Drop, false, false, true, ""},
    };
    for (const auto& [how, isIdle, isSigningIn, isKicked, popup] : cases) {
        OpenPopups();
        SignIn();
        // Skipped time must not count as idleness, while the same 601 seconds spent in a frame
        // must. Hence the first case still offers "reconnect" and the third "disconnect".
        Time::Skip(601);  // whoever wakes his phone is not idle
        if (isIdle) RunFrames(1, 601);
        LoginPanel::IsOpen = isSigningIn;
        session->isKicked = isKicked;
        Ask(how);
        RunUntil([&] { return !session->IsConnected(); });
        EXPECT_EQ(Popup(), popup) << how;
        // Requests lost with the connection get their answer in a later frame, so one runs before
        // the list is cleared for the next case.
        RunFrames(1, 0);
        listener->heard.clear();
        GamePopup::CloseAll(true);
        DisconnectPopup::isOpen = session->isKicked = false;
    }
}

TEST_F(ConnectionTest, OffersTheWayBackAlsoBelowThePhonesQuickSettings) {
    OpenPopups();
    BuildFromFile("startup/GameManager.prefab", World::Scene());
    SignIn();
    // The connection is lost while the game has no focus, and the popup must come up without
    // waiting for the focus to return.
    World::ChangeFocus(false);
    Ask(Drop);
    RunUntil([&] { return !session->IsConnected(); });
    EXPECT_EQ(Popup(), "reconnect");
    World::ChangeFocus(true);
}

TEST_F(ConnectionTest, TheNextSceneGoesOnWithTheWayBack) {
    SaveLoadData::Data.LastLoginType = NetworkKey::LoginGuest;
    OpenPopups();
    SignIn();
    Ask(Drop);
    RunUntil([&] { return !session->IsConnected(); });
    EXPECT_EQ(Popup(), "reconnect");
    for (const auto scene : {SceneType::Main_Menu, SceneType::Scoreboard}) {
        // OpenPopups loads the scene and runs its frames under this type, and only afterwards sets
        // Main_Menu.
        ChangeSceneManager::CurrentSceneType = scene;
        OpenPopups();
        EXPECT_EQ(Popup(), "reconnect") << NameOf(scene);
    }
    SaveLoadData::Data.LastLoginType = 0;
}

TEST_F(ConnectionTest, NothingIsLostByWhoIsBackAtTheStart) {
    OpenPopups();
    SignIn();
    session->GetUtcTime(hear, 5);
    RunUntilHeard(1);  // and nobody waits for another answer
    session->DisconnectAndReset();
    // A request on a closed connection normally brings up the reconnect popup; after
    // DisconnectAndReset it must not.
    session->GetUtcTime({}, 3);  // he was called away there
    RunFrames(3, 0);
    EXPECT_EQ(Popup(), "");
}

// No frame runs between the requests and Disconnect, so they are all still open when the
// connection goes. The request made afterwards, 702, is refused at once under key 0, while the
// open ones hear of the loss in the next frames: 611 once and 120 once for each of its two
// callers.
TEST_F(ConnectionTest, WhoeverHasAskedHearsOnceThatTheConnectionIsGone) {
    OpenPopups();
    SignIn();
    session->SendDataToServer(Late, nullptr, hear, 5, 1);
    session->RequestSpawnInfo(hear, 5);
    session->RequestSpawnInfo(hear, 5);  // asked for already
    session->ResetSessionData();         // another scene comes, but this one stays
    session->AddResponseHandler(700, hear);
    session->Disconnect();
    session->SendDataToServer(702, nullptr, hear, 5, 1);
    EXPECT_EQ(listener->heard, Heard{"0: -200 "});
    EXPECT_EQ(Popup(), "reconnect");
    RunFrames(3, 0);
    const std::string lost = ": -200 ErrorCode_ServerNotRespond";
    EXPECT_EQ(listener->heard, (Heard{"0: -200 ", "611" + lost, "120" + lost, "120" + lost}));
    // The handler added for 700 is no pending request, so it hears nothing of the loss and still
    // works. The one for 611 was used up by its error, so a reply to it now goes unheard and 700
    // stays last.
    Receive(700, "{}");
    Receive(611, "{}");
    EXPECT_EQ(listener->heard.back(), "700: 0 {}");
}

TEST_F(ConnectionTest, AFailedLogoutEnds) {
    struct Case {
        std::string account;  // tells the server what to do
        float seconds;
        std::string heard;
    };
    for (const auto& [account, seconds, heard] : {
             Case{"refuse", 0, R"(7: 1 {"EC":1})"},
             Case{"stall", 6, "7: -100 ErrorCode_ServerNotRespond"},
             Case{"drop", 0, "7: -200 ErrorCode_ServerNotRespond"},
         }) {
        logoutEnds = account;
        OpenPopups();
        SignIn();
        session->Logout(hear);
        // For "stall" this makes 20 frames of 0.3 seconds, 6 in all, enough for the logout to time
        // out with -100. The other two cases let no time pass.
        RunFrames(20, seconds / 20);
        RunUntilHeard(1);
        EXPECT_EQ(std::exchange(listener->heard, {}), Heard{heard});
        TakeLoggedErrors();
        // Some endings leave the connection closed. The drop that follows must offer the way back,
        // which shows that the failed logout no longer counts as a wanted goodbye.
        if (!session->IsConnected()) SignIn();
        Ask(Drop);
        RunUntil([&] { return !session->IsConnected(); });
        EXPECT_EQ(Popup(), "reconnect") << account;
        RunFrames(1, 0);
        listener->heard.clear();
        GamePopup::CloseAll(true);
    }
}

TEST_F(ConnectionTest, AServerThatHasLostTheRoomEndsTheMatch) {
    OpenPopups();
    SignIn();
    session->GetUtcTime(hear, 5);
    RunUntilHeard(1);  // or the answer comes after what here are minutes
    session->ResetRoomState();
    const auto isCancelled = [] { return UiManager::Instance->IsShowing<ConfirmPopup>(); };
    // The refusals come at 0, 1 and 301 seconds. Two within a second must not end the match; the
    // third, after minutes without success, must.
    for (const float seconds : {0.f, 1.f, 300.f}) {
        EXPECT_FALSE(isCancelled());
        RunFrames(1, seconds);
        ReceiveRefusal(NetworkKey::MoveSamples, R"({"EC":-1})");
    }
    RunFrames(1);
    EXPECT_TRUE(isCancelled());
}

TEST_F(ConnectionTest, ErrorsHaveTexts) {
    LocalizeSystem::ParseSheet(ReadContent("Localized/interface.txt"));
    OpenPopups();
    struct Case {
        int code;
        std::string text;
    };
    // The request key 12 shows up only in the text for -1. A code with no text of its own, here
    // 4711, falls back to the general sentence.
    for (const auto& [code, text] : {Case{-1, "The connection failed.(12)"},
                                     {-200, "The connection to the server was lost."},
                                     {15, "The room is full."},
                                     {4711, "This cannot be done at the moment."}}) {
        LoginPanel::IsOpen = code == NetworkManager::SocketNotOpenCode;  // elsewhere it has its own popup
        NetworkManager::ShowErrorPopup(12, code);
        RunFrames(2, 0);
        const auto popup = UiManager::Instance->GetPopup<ConfirmPopup>();
        EXPECT_EQ(popup->object->Find("Message")->Get<Text>()->text, text);
        GamePopup::CloseAll(true);
    }
}

TEST_F(ConnectionTest, TheServersClockRulesWhateverHappensToThisOne) {
    SignIn();
    Ask(Late);
    session->GetUtcTime(hear, 3);
    session->GetUtcTime(hear, 3);  // served by the same reply
    machineClockOffset = 3600;
    RunUntilHeard(2);
    const DateTime noon(2030, 1, 1, 12);
    EXPECT_EQ(NetworkManager::GetServerTime().Date(), noon.Date());
    RunFrames(20, 0.125f);
    // 20 frames of 0.125 seconds make 2.5 seconds since the reply, although the machine's clock
    // has jumped by an hour meanwhile.
    EXPECT_NEAR((NetworkManager::GetServerTime() - noon).TotalSeconds(), 2.5, 0.01);
    // Key 701 has no case of its own, so it is echoed, and the held Late reply follows as the
    // fourth answer. The time requests before it returned early and left that reply waiting.
    Ask(Close + 100);
    RunUntilHeard(4);
    EXPECT_EQ(listener->heard.back(), R"(611: 0 {"N":"x"})");  // it was waited for all the time

    session->GetUtcTime({}, 30);
    RunFrames(1, 10);  // so slow that half of it is a bad guess
    // Half of a ten-second round trip would set the clock to about five seconds past noon. It gets
    // below one second only when a quicker exchange replaces that measurement.
    RunUntil([&] { return NetworkManager::GetServerTime() < noon + TimeSpan::FromSeconds(1); });
}

TEST_F(ConnectionTest, AMidnightThatTheDeviceHasSleptThroughStillCounts) {
    SignIn();
    session->GetUtcTime(hear, 3);
    RunUntilHeard(1);
    const DateTime today(2030, 1, 1);
    EXPECT_EQ(session->NextDayStartTime, today + TimeSpan::FromDays(1)) << "its clock was years behind";
    session->NextDayStartTime = today;
    // Puts the client a day back, before the midnight in NextDayStartTime, so the next reply
    // carries it across. That midnight must stay in place and not move on to January 2, or the new
    // day would go unnoticed.
    Time::SetServerNow(Time::ServerNow() - 86400);
    session->GetUtcTime(hear, 3);
    RunUntilHeard(2);
    EXPECT_EQ(session->NextDayStartTime, today) << "the lobby asks for the new day's gift";
}

TEST_F(ConnectionTest, ReportsOfABrokenMatchHoldNoSecrets) {
    const TemporaryFolder folder;
    WebServer host;
    host.Put("/log", "");
    Preferences::Open(folder.path);
    RemoteConfigManager::Config->SUXL = host.Address() + "/log";
    RemoteConfigManager::Config->RNLM = 5;
    FirebaseManager::Config.ReportNetworkCustom = FirebaseManager::Config.ReportNetworkPlugin = true;
    session->StartNetworkLog();
    SignIn();
    ChangeSceneManager::CurrentSceneType = SceneType::Gameplay;

    // The quote inside the password checks that masking goes on past an escaped quote and does not
    // stop at the first one.
    const LoginRequest login{.Ss = "secret1", .Un = "lan", .Pw = "secret\"2", .N = "Lan", .CK = "secret3"};
    session->SendDataToServer(705, nullptr, hear, 5, 1);  // too old in the end
    RunUntilHeard(1);
    session->SendDataToServer(704, login, hear, 5, 1);
    session->SendDataToServer(703, JoinRoomRequest{.RID = 5, .PS = "secret4"}, hear, 5, 1);
    RunUntilHeard(3);
    // The blanks around the colon check that masking does not depend on compact JSON.
    Receive(6, R"({"EC":3,"Ss" : "secret5","Password":"secret6"})");
    const auto errors = TakeLoggedErrors();
    EXPECT_NE(errors.find("\"***\""), std::string::npos);
    EXPECT_EQ(errors.find("secret"), std::string::npos) << errors;

    Ask(Drop);
    std::string sent;
    RunUntil([&] {
        // Each call takes the requests that have come in so far, so they are gathered until both
        // the log's name and the closing entry are there. A connection cut without a closing
        // handshake is reported as 1006.
        sent += host.TakeRequests();
        return sent.find("logFile_network_custom") != sent.npos && sent.find("closed with 1006") != sent.npos;
    });
    EXPECT_EQ(sent.find("secret"), std::string::npos) << sent;
    // The message is a JSON text inside another JSON text, hence the escaped quotes. Only the
    // secret fields are masked; the names stay readable.
    EXPECT_NE(
        sent.find(
            R"("K":704,"M":"{\"Ss\":\"***\",\"Un\":\"lan\",\"Pw\":\"***\",\"N\":\"Lan\",\"CK\":\"***\"}")"),
        std::string::npos)
        << sent;
    EXPECT_EQ(sent.find("\"K\":705"), std::string::npos);
    session->StopNetworkLog();
    TakeLoggedErrors();
    Preferences::Open("");
}

TEST_F(ConnectionTest, WhoComesBackAsTheMatchEndsIsBack) {
    Connect();
    player->TI = 1;
    BuildFromFile("Gameplay/Match.prefab", World::Scene());
    World::Scene().GetBelow<MatchTimer>()->SetEnabled(false);
    Gameplay::Current->State = GameplayState::Playing;
    // Empty until the callback runs, which keeps "no answer yet" apart from the answer false.
    std::optional<bool> isBack;
    PlayerEntry::Instance->CompleteReconnect(false, {session, [&](bool answer) { isBack = answer; }});
    // The match ends after the reconnect has begun but before its answer, and that must still
    // count as a success.
    Gameplay::Current->State = GameplayState::GameOver;
    RunUntil([&] { return isBack.has_value(); });
    EXPECT_TRUE(*isBack) << "though the server has no place for him any more";
    TakeLoggedErrors();
}
