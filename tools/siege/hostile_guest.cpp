#include "tools/siege/hostile_guest.h"

#include <thread>

#include "engine/data/text.h"
#include "game/data/account_records.h"
#include "game/data/character_records.h"
#include "game/data/friend_records.h"
#include "game/data/inventory_records.h"
#include "game/data/match_records.h"
#include "game/data/match_result_records.h"
#include "game/data/ranking_records.h"
#include "game/data/reward_records.h"
#include "game/data/room_records.h"
#include "game/data/shop_records.h"
#include "game/data/sign_in_records.h"
#include "game/data/skill_records.h"
#include "game/data/social_records.h"

HostileGuest::HostileGuest(const std::string& address, int number)
    : address_(address),
      name_("Wolf" + std::to_string(number)),
      chance_(number),
      client_(address, name_),
      second_(address, name_ + " too") {
    KnowAllRequests();
}

int HostileGuest::Act() {
    using Deed = void (HostileGuest::*)();
    static constexpr Deed deeds[] = {&HostileGuest::Search,      &HostileGuest::Search,
                                     &HostileGuest::EnterRoom,   &HostileGuest::EnterRoom,
                                     &HostileGuest::ReportMatch, &HostileGuest::BeginAnewWithAHero,
                                     &HostileGuest::SignInTwice, &HostileGuest::DeleteAccount,
                                     &HostileGuest::HangUp,      &HostileGuest::SendNonsense};
    try {
        if (client_.credentials.Un.empty()) SignIn();
        if (Below(3) > 0) return SendRequests();
        (this->*OneOf(deeds))();
        return 3;
    } catch (const std::exception&) {  // the server has sent him away, as it should
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
        client_.credentials = {};
        return 1;
    }
}

void HostileGuest::SignIn() {
    client_.pushes.clear();
    client_.SignIn();
    client_.CreateCharacter(name_, static_cast<std::uint8_t>(1 + Below(3)));
}

void HostileGuest::Search() {
    static constexpr const char* modes[] = {"TEAM_DEATH", "TEAM_DEATH", "CONTENTION", "OCCUPY", "RANDOM"};
    client_.Send(NetworkKey::AutoMatch, ToJson(AutoMatchRequest{OneOf(modes)}));
    if (Below(2) == 0) std::this_thread::sleep_for(std::chrono::milliseconds(Below(6000)));
}

void HostileGuest::EnterRoom() {
    const auto rooms = client_.Ask<RoomListReply>(NetworkKey::RoomList).LR;
    if (rooms.empty() || Below(3) == 0) {
        client_.Ask(NetworkKey::CreateRoom, CreateRoomRequest{"TEAM_DEATH_PRACTICE", Below(3), ""});
    } else {
        client_.Ask(NetworkKey::JoinRoom, JoinRoomRequest{OneOf(rooms)->RID, ""});
    }
    client_.Ask(NetworkKey::ChangeTeam, ChangeTeamRequest{1 + Below(2)});
    client_.Send(NetworkKey::Ready);
    client_.Send(NetworkKey::StartMatch, ToJson(StartMatchRequest{Below(3)}));
    if (Below(3) == 0) std::this_thread::sleep_for(std::chrono::milliseconds(Below(5000)));
}

void HostileGuest::ReportMatch() {
    OfflineResultRequest report;
    report.resultUser->N = report.MW = name_;
    report.resultUser->K = static_cast<std::int16_t>(Below(40));
    report.resultUser->MP = Below(20'000);
    report.Kills = Join("30|", std::to_string(Below(31)));
    client_.Send(NetworkKey::OfflineResult, ToJson(report, JsonForm::Full));
}

void HostileGuest::BeginAnewWithAHero() {
    client_.Send(NetworkKey::DeleteCharacter, ToJson(DeleteCharacterRequest{name_}));
    if (Below(2) == 0) Search();
    client_.CreateCharacter(name_, static_cast<std::uint8_t>(1 + Below(3)));
}

void HostileGuest::DeleteAccount() {
    if (Below(3) > 0) return;
    if (Below(2) == 0) Search();
    client_.Send(NetworkKey::DeleteAccount);
    SendRequests();
    client_.credentials = {};
}

void HostileGuest::SignInTwice() {
    second_.credentials = client_.credentials;
    second_.pushes.clear();
    second_.SignInAgain();
    if (Below(2) == 0) std::swap(client_.credentials, second_.credentials);
    second_.Send(NetworkKey::AutoMatch, ToJson(AutoMatchRequest{"TEAM_DEATH"}));
    SendRequests();
    client_.SignInAgain();
    if (Below(2) == 0) client_.Ask(NetworkKey::Login, LoginRequest{.Un = second_.credentials.Un});
}

void HostileGuest::HangUp() {
    client_.ShakeHands();
    client_.Connect(Below(2) == 0 ? "game" : "login");
    if (Below(2) == 0) SendRequests();
    client_.SignInAgain();
}

void HostileGuest::SendNonsense() {
    std::string bytes(Below(3000), '\0');
    for (auto& byte : bytes) byte = static_cast<char>(Below(256));
    const auto path =
        Join("/config/", OneOf(std::array{"setting/", "get_config/", "save_setting", "item_Info"}), Number());
    client_.Get(path);
    client_.Post(path, Join("PID=", Number(), "&ST=%7B%7D&SI=", Number(), ",", Number()));
    client_.SendBytes(bytes);
    client_.Receive();
    client_.SignInAgain();
}

int HostileGuest::SendRequests() {
    const int count = 1 + Below(30);
    for (int i = 0; i < count; ++i) {
        const auto& request = OneOf(requests_);
        const bool isHarmless = request.key != NetworkKey::DeleteAccount && request.key != NetworkKey::Logout;
        if (isHarmless || Below(20) == 0) client_.Send(request.key, Filled(request.text));
    }
    while (client_.HasMessage()) {
        const auto reply = client_.Receive();
        if (reply.key < 0) throw std::runtime_error("the connection has ended");
        Remember(reply.text);
    }
    return count;
}

// ---- Values

std::string HostileGuest::Number() {
    static constexpr const char* odd[] = {
        "-1",     "0",          "1",           "2",       "3",
        "255",    "32768",      "2147483647",  "1000001", "1000000",
        "111",    "302",        "-2147483648", "1e30",    "9223372036854775807",
        "100001", "1000000000", "0.5"};
    return numbers_.empty() || Below(3) == 0 ? OneOf(odd) : OneOf(numbers_);
}

std::string HostileGuest::Text() {
    static const std::string odd[] = {"",
                                      "TEAM_DEATH",
                                      "CONTENTION",
                                      "OCCUPY_PRACTICE",
                                      "HELLOBOLT",
                                      "30|0",
                                      "1/2/3&4&0&1",
                                      "\\u0000",
                                      "English_1",
                                      "Wolf0",
                                      "Wolf1",
                                      "Honest1a",
                                      "nan/inf/-1",
                                      "<size=99>",
                                      "1,1|2,2|3,3",
                                      std::string(5000, 'x'),
                                      "\\\"",
                                      "1000000,99|1,1|",
                                      "2000-01-01"};
    return texts_.empty() || Below(3) == 0 ? OneOf(odd) : OneOf(texts_);
}

std::string HostileGuest::Filled(const std::string& text) {
    std::string filled;
    for (std::size_t at = 0; at < text.size();) {
        const char letter = text[at];
        if (letter == '"') {
            const auto end = text.find('"', at + 1) + 1;
            const bool isName = end < text.size() && text[end] == ':';
            filled += isName || Below(5) == 0 ? text.substr(at, end - at) : Join("\"", Text(), "\"");
            at = end;
        } else if (letter == '-' || std::isdigit(static_cast<unsigned char>(letter))) {
            const auto end = std::min(text.find_first_of(",]}", at), text.size());
            filled += Below(5) == 0 ? text.substr(at, end - at) : Number();
            at = end;
        } else if (text.compare(at, 2, "[]") == 0 && Below(3) > 0) {
            filled += Below(2) == 0 ? Join("[", Number(), ",", Number(), "]") : Join("[\"", Text(), "\"]");
            at += 2;
        } else {
            filled += letter;
            ++at;
        }
    }
    return filled;
}

void HostileGuest::Remember(const std::string& reply) {
    constexpr std::size_t most = 200;
    const auto keep = [this](std::vector<std::string>& list, std::string value) {
        if (list.size() < most) return list.push_back(std::move(value));
        list[Below(most)] = std::move(value);
    };
    for (int i = 0; i < 5 && !reply.empty(); ++i) {
        const auto colon = reply.find(':', Below(static_cast<int>(reply.size())));
        if (colon == reply.npos || colon + 1 == reply.size()) continue;
        const auto begin = colon + 1;
        if (reply[begin] == '"') {
            const auto text = reply.substr(begin + 1, reply.find('"', begin + 1) - begin - 1);
            if (text.find('\\') == text.npos) keep(texts_, text);
        } else if (std::isdigit(static_cast<unsigned char>(reply[begin]))) {
            keep(numbers_, reply.substr(begin, reply.find_first_of(",]}", begin) - begin));
        }
    }
}

// ---- Requests

template <class Request, class Reply>
void HostileGuest::Know(MessageKey<Request, Reply> key) {
    if constexpr (std::is_void_v<Request>) {
        requests_.push_back({key, ""});
    } else {
        requests_.push_back({key, ToJson(Request{}, JsonForm::Full)});
    }
}

void HostileGuest::KnowAllRequests() {
    const auto know = [this](auto... keys) { (Know(keys), ...); };
    namespace Key = NetworkKey;
    know(Key::AddFriend, Key::AnswerFriend, Key::AskMachineHeal, Key::AssistOrRevenge, Key::AutoMatch,
         Key::AvatarList, Key::BoxContents, Key::BulletHitObstacle, Key::ChangeHost, Key::ChangeTeam,
         Key::ChatHistory, Key::CloseMatch, Key::CombineGems, Key::CreateCharacter, Key::CreateRoom,
         Key::CreateWeaponSkin, Key::DailyLogin, Key::DailyLoginReward, Key::DailyQuests, Key::DeleteAccount,
         Key::DeleteCharacter, Key::DeleteItems, Key::DeleteMail, Key::DeleteSharedItems, Key::DeviceSession,
         Key::EditWeaponSkin, Key::EnhanceNeeds, Key::EnhanceRing, Key::EnhanceWeapon, Key::EnterRoom,
         Key::Equipment, Key::Fall, Key::FindRoom, Key::Fire, Key::FriendList, Key::FriendSearch,
         Key::FriendService, Key::FriendsById, Key::GemSocket, Key::GiftCode, Key::HitMachineHeal,
         Key::HitPlayer, Key::Inventory, Key::InventoryOrder, Key::InviteFriend, Key::ItemDetail,
         Key::JoinChannel, Key::JoinRace, Key::JoinRoom, Key::KickPlayer, Key::LeaveChannel, Key::LeaveRoom,
         Key::LinkAccount, Key::Login, Key::LoginGuest, Key::Logout, Key::MailAttachments, Key::MailList,
         Key::MarkMessagesRead, Key::MoveSamples, Key::NewQuest, Key::OfflineResult, Key::Penance,
         Key::PlaceMachineHeal, Key::PlaceSnare, Key::PlayerIdle, Key::PlayerInfo, Key::PreviousRanks,
         Key::Purchase, Key::QuestReward, Key::RaceConfig, Key::RaceResult, Key::RaceResultSeen,
         Key::RaceStandings, Key::RankingConfig, Key::RankingList, Key::RankingResult, Key::RankingResultSeen,
         Key::ReadMail, Key::Ready, Key::Relationships, Key::ReloadWeapon, Key::RemoveRelationship,
         Key::RemoveSnare, Key::RepairItems, Key::ResultReward, Key::RoomList, Key::RoomSettings,
         Key::SelectCharacter, Key::SendMessage, Key::ServerTime, Key::SetPresence, Key::ShareItems,
         Key::SharedItemDetail, Key::SharedItems, Key::ShopList, Key::SkillLevel, Key::SpawnInfo,
         Key::StarPoints, Key::StarReward, Key::StartMatch, Key::StopMatching, Key::SwitchWeapon,
         Key::TakeBackItems, Key::TakeOffWeaponSkins, Key::UnreadMessages, Key::UseItem, Key::UseSkill,
         Key::WearAvatar, Key::WearWeaponSkin);
}
