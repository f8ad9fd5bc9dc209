/*
 * Answers the web requests of clients: where the servers are, content to load, the handshake,
 * settings and reports. Answer picks a method by the path; ContentFile turns a path into a table,
 * a list or a file, and ConfigServer works on handshakes and accounts. A refusal thrown there
 * becomes a JSON reply, an unknown path a 404. LoadTables must have run first, as Settings and the
 * downloaded tables are read here. Lists and texts are kept in static maps without a lock, so
 * calls must not overlap.
 */
#include "server/web_site.h"

#include <filesystem>
#include <fstream>

#include "engine/crypto/crypto.h"
#include "engine/data/content_file.h"
#include "engine/data/json.h"
#include "engine/data/record.h"
#include "engine/data/table.h"
#include "engine/data/text.h"
#include "game/common/cipher_utility.h"
#include "game/data/inventory_records.h"
#include "game/data/item_look.h"
#include "game/data/sign_in_records.h"
#include "game/data/weapon_kinds.h"
#include "server/game_server.h"
#include "server/refusal.h"
#include "server/replies.h"
#include "server/tables.h"

// The servers that a client goes to; both are this one.
struct ServerHosts {
    std::string login, game;
};
RECORD(ServerHosts, login, game)

struct ServiceRecord {
    std::string WebsocketType;
    std::string ServerDomain1;
    std::string ServerDomain2;
    std::string ServerAsset;
    std::string ServerConfig;
};
RECORD(ServiceRecord, WebsocketType, ServerDomain1, ServerDomain2, ServerAsset, ServerConfig)

struct QuestIcon {
    int ID = 0;
    std::string Picture;
};
RECORD(QuestIcon, ID, Picture)

struct ConnectReply : Respond {
    // The two values are the field names of ServerHosts, which ServiceConfig sends in
    // ServerDomain2.
    std::string RURL = "login";
    std::string LURL = "game";
};
RECORD(ConnectReply, RURL, LURL)

namespace {

// longestSetting is 65,536 bytes; it limits the whole body of item_Info as well as a setting.
constexpr std::size_t longestId = 100, longestSetting = 64 << 10, mostItemKinds = 200;
constexpr int mostReports = 100;

WebReply NotFound() { return {.status = 404, .body = "there is no such page\n"}; }

template <class Record>
WebReply JsonReply(const Record& record) {
    return {.body = ToJson(record), .contentType = "application/json"};
}

// The reason travels in EC of a JSON body; the status is not set for it.
WebReply Refuse(Reason reason = Reason::BadRequest) {
    return JsonReply(Respond{.EC = static_cast<std::int16_t>(reason)});
}

// Setting the bit of 32 turns upper case into lower: 'B' (66) becomes 'b' (98) and gives 11. What
// is no hex digit gives -1.
int HexDigit(char letter) {
    if (letter >= '0' && letter <= '9') return letter - '0';
    const char lower = static_cast<char>(letter | 32);
    return lower >= 'a' && lower <= 'f' ? lower - 'a' + 10 : -1;
}

/// Undoes how addresses and forms write letters.
std::string Decode(std::string_view text, bool isForm) {
    std::string letters;
    for (std::size_t i = 0; i < text.size(); ++i) {
        // "%2F" becomes 2 * 16 + 15 = 47, a slash. An incomplete one such as "%4" at the end, or
        // "%G1", stays as it is written.
        if (text[i] == '%' && i + 2 < text.size() && HexDigit(text[i + 1]) >= 0 &&
            HexDigit(text[i + 2]) >= 0) {
            letters += static_cast<char>(HexDigit(text[i + 1]) * 16 + HexDigit(text[i + 2]));
            i += 2;
        } else {
            letters += isForm && text[i] == '+' ? ' ' : text[i];
        }
    }
    return letters;
}

/// The value of a field of a form; empty when it has none.
std::string FormField(std::string_view form, std::string_view name) {
    // The form is split before it is decoded, so an encoded & or = does not cut a value short. The
    // first field of that name counts.
    for (const auto part : Parts(form, '&')) {
        const auto sign = part.find('=');
        if (sign != part.npos && part.substr(0, sign) == name) return Decode(part.substr(sign + 1), true);
    }
    return "";
}

/// Where the picture of "IconQuest/7/icon.png" is; empty when there is none.
std::string QuestPicture(std::string_view path) {
    static const auto icons = ReadTable<QuestIcon>("server/quest_icons.csv");
    const auto steps = Parts(path, '/');
    int id = 0;
    // An empty result fails IsDownloadable, so ContentFile answers it with a 404.
    if (steps.size() != 3 || steps[2] != "icon.png" || !ReadNumber(steps[1], id)) return "";
    const auto icon = std::ranges::find(icons, id, [](const auto& each) { return each->ID; });
    return icon == icons.end() ? "" : Join("pictures/", (*icon)->Picture, ".png");
}

/// Where the picture of "Banner/4/lobby.png" is, by the kind of item that is offered; empty when there is
/// none. Its icon is that of the item.
std::string BannerPicture(std::string_view path) {
    const auto steps = Parts(path, '/');
    int kind = 0;
    if (steps.size() != 3 || !ReadNumber(steps[1], kind) || !FindItem(kind)) return "";
    if (steps[2] == "icon.png") return ItemLook(kind)->ItemIcon;
    if (steps[2] != "shop.png" && steps[2] != "lobby.png") return "";
    const auto pictureOf = [place = steps[2].substr(0, steps[2].find('.'))](std::string_view name) {
        return Join("pictures/banners/", name, "_", place, ".jpg");
    };
    const auto own = pictureOf(steps[1]);
    // For "Banner/4/lobby.png" this is pictures/banners/4_lobby.jpg. Without such a file, the
    // class that uses the item chooses, as in gunner_lobby.jpg.
    if (std::filesystem::exists(Join(contentFolder, "/", own))) return own;
    const auto user = KindOf(FindItem(kind)->SubItemType).user;
    const std::string hero = user == ClassType::Guardian   ? "guardian"
                             : user == ClassType::Gunner   ? "gunner"
                             : user == ClassType::Assassin ? "assassin"
                                                           : "all";
    return pictureOf(hero);
}

/// What clients may lack and load from here. Each of these folders is also a label: labels/maps.txt lists its
/// files.
bool IsDownloadable(std::string_view path) {
    // Only this view is shortened, not that of the caller. "labels/maps.txt" becomes "maps.txt",
    // and the cut at the dot leaves "maps".
    if (path.starts_with("labels/")) path.remove_prefix(7);
    const auto folder = path.substr(0, path.find_first_of("/."));
    return folder == "maps" || folder == "models" || folder == "pictures" || folder == "sounds";
}

/// "1024 5d41402a sounds/hit.ogg", one file a line: size, the beginning of its MD5 and address.
std::string FilesOf(std::string_view list) {
    const std::string folder(list.substr(0, list.find('.')));
    static std::unordered_map<std::string, std::string>
        known;  // the content stays as long as the program runs
    if (const auto made = known.find(folder); made != known.end()) return made->second;
    std::string files;
    for (const auto& file : std::filesystem::recursive_directory_iterator(Join(contentFolder, "/", folder))) {
        if (!file.is_regular_file()) continue;
        const auto address = std::filesystem::relative(file.path(), contentFolder).string();
        // Four bytes of the MD5 make the eight hex digits.
        const auto version = ToHex(Md5(ReadContent(address)).substr(0, 4));
        files += Join(std::to_string(file.file_size()), " ", version, " ", address, "\n");
    }
    // Kept only once the list is whole: a folder that cannot be read throws before this, and the
    // next request tries again.
    return known[folder] = files;
}

/// Shared by all who load it at the time, however slowly they do.
std::shared_ptr<const std::string> TextOfFile(const std::string& file) {
    // Weak pointers do not keep a text in memory: it goes with the last reply that holds it, and
    // the next request reads the file again.
    static std::unordered_map<std::string, std::weak_ptr<const std::string>> sent;
    if (const auto known = sent.find(file); known != sent.end()) {
        if (auto text = known->second.lock()) return text;
    }
    const auto text = std::make_shared<const std::string>(ReadContent(file));
    sent[file] = text;
    return text;
}

WebReply Enciphered(const std::string& text, const std::string& key) {
    // The cipher gives raw bytes; Base64 makes them text.
    return {.body = ToBase64(CipherUtility::Encrypt(text, key))};
}

}  // namespace

WebSite::WebSite(std::string folder, std::string address, const Deployment& deployment,
                 Handshakes& handshakes, GameServer& server)
    : folder_(std::move(folder)),
      address_(std::move(address)),
      deployment_(deployment),
      handshakes_(handshakes),
      server_(server) {}

WebReply WebSite::Answer(const WebRequest& request) {
    const std::string_view path = request.path;
    if (path == "/service/config")
        return {.body = ServiceConfig(address_), .contentType = "application/json"};
    if (path == "/reports") return StoreReport(request);
    if (path.starts_with("/assets/")) return ContentFile(path.substr(8));
    if (!path.starts_with("/config/")) return NotFound();
    // TakeFrom, for one, throws a Refusal when a host has no tries left. Other exceptions pass
    // through to the caller.
    try {
        return ConfigServer(request);
    } catch (const Refusal& refusal) {
        return Refuse(refusal.reason);
    }
}

std::string WebSite::ServiceConfig(const std::string& address) {
    // The address has to contain "//". From "host:41234", ServerDomain1 gets "host" and the login
    // address becomes "host:41234/login". ServerDomain2 is JSON inside a JSON string.
    const auto place = address.substr(address.find("//") + 2);  // "127.0.0.1:41234"
    return ToJson(ServiceRecord{
        .WebsocketType = address.starts_with("https:") ? "wss://" : "ws://",
        .ServerDomain1 = place.substr(0, place.find_first_of(":/")),
        .ServerDomain2 = ToJson(ServerHosts{place + "/login", place + "/game"}),
        .ServerAsset = address + "/assets",
        .ServerConfig = address,
    });
}

// Each build reads the files below its number. Pictures are the same for all.
WebReply WebSite::ContentFile(std::string_view path) const {
    int build = 0;
    const auto end = path.find('/');
    // "12/maps/a" becomes "maps/a". A first step that is no number, as in "IconQuest/7/icon.png",
    // belongs to the path and stays.
    if (end != path.npos && ReadNumber(path.substr(0, end), build)) path.remove_prefix(end + 1);
    if (path == "remote_config.txt")
        return Enciphered(RemoteConfig(), deployment_.Key("remoteConfigEncryptKey"));
    if (path == "app_version_android.txt")
        return Enciphered(ReadContent("server/app_version.json"), deployment_.Key("appVersionEncryptKey"));
    // The names of both lists come from the settings. They are compared before the general rule
    // for files, since these replies are made here and not copied from a file.
    if (path == Settings().LCLT) return {.body = SheetNames()};
    if (path == Settings().LCGD) {
        std::string names;
        for (const auto& table : GameData::DownloadedTables) names.append(table.file).append("\n");
        return {.body = std::move(names)};
    }
    for (const auto& table : GameData::DownloadedTables) {
        if (path == table.file)
            return Enciphered(PublishedTable(table.file), deployment_.Key(table.encryptKey));
    }
    if (path == "privacy.html" || path == "terms.html" || path == "pages.css")
        return {.contentType = path.ends_with(".css") ? "text/css" : "text/html; charset=utf-8",
                .file = TextOfFile(Join("server/pages/", path))};
    const auto file = path.starts_with("IconQuest/") ? QuestPicture(path)
                      : path.starts_with("Banner/")  ? BannerPicture(path)
                                                     : std::string(path);
    const bool isText = file.starts_with("Localized/");
    // Localized texts are let through apart from IsDownloadable, which does not know their folder.
    // That function looks only at the first folder, so a path that climbs with ".." has to be
    // refused here.
    if ((!isText && !IsDownloadable(file)) || file.find("..") != file.npos) return NotFound();
    // A file or folder that cannot be read throws, and the client gets a 404 for it.
    try {
        if (file.starts_with("labels/")) return {.body = FilesOf(file.substr(7))};
        return {.contentType = isText ? "text/plain; charset=utf-8" : "application/octet-stream",
                .file = TextOfFile(file)};
    } catch (const std::exception&) {
        return NotFound();
    }
}

// Clients keep a sheet as long as its name stays, so each name tells what is in the sheet.
std::string WebSite::SheetNames() const {
    const auto sheets = ReadContent(Settings().LCLT);
    std::string names;
    for (const auto sheet : Split(sheets, '\n')) {
        // Each line reads like "name?5d41402a"; a changed sheet gets another version, and with it
        // another name.
        const auto version = ToHex(Md5(ReadContent(std::string(sheet))).substr(0, 4));
        names += Join(sheet, "?", version, "\n");
    }
    return names;
}

std::string WebSite::RemoteConfig() const {
    auto text = ReadContent("tables/remote_config.json");
    // Put right after the first brace, so {"A":1} becomes {"SUXL": "...","A":1}. The comma at the
    // end requires that the file has at least one setting. StoreReport answers at this address.
    return text.insert(text.find('{') + 1, Join("\"SUXL\": \"", address_, "/reports\","));
}

WebReply WebSite::ConfigServer(const WebRequest& request) {
    // The first step is "config", so the page is the second one.
    const auto steps = Parts(request.path, '/');
    const std::string_view page = steps.size() > 1 ? steps[1] : "";
    if (page == "get_config" && steps.size() == 4) {
        // Decoded after the split, so an encoded slash stays within its step. A plus sign is kept,
        // as this is no form.
        const auto device = Decode(steps[2], false), token = Decode(steps[3], false);
        if (device.size() > longestId || token.size() > longestId) return Refuse();
        HandshakeReply reply;
        reply.SR = handshakes_.Begin(device, token);
        reply.PK = handshakes_.PublicKey();
        return JsonReply(reply);
    }
    if (page == "connect" && request.isPost) {
        // Counted before the work is done, so failed handshakes use up tries too.
        server_.handshakesFrom.TakeFrom(request.host, server_.Now());  // each is a millisecond's work
        const bool isAgreed =
            handshakes_.Finish(FormField(request.body, "device"), FormField(request.body, "ps"));
        return isAgreed ? JsonReply(ConnectReply()) : Refuse();
    }
    if (page == "item_Info" && request.isPost) {
        ItemKindsReply reply;
        if (request.body.size() > longestSetting) return Refuse();
        // Holds the decoded text while the loop goes through its parts.
        const auto ids = FormField(request.body, "SI");
        for (const auto part : Parts(ids, ',')) {
            int id = 0;
            const auto* kind = ReadNumber(part, id) ? FindItem(id) : nullptr;
            // What is no number or no known item is left out without an error. An id that comes
            // twice is answered twice, and each counts towards mostItemKinds.
            if (kind && reply.LI.size() < mostItemKinds) reply.LI.push_back(InformationOf(*kind));
        }
        return JsonReply(reply);
    }
    std::int64_t character = 0;
    if (page == "setting" && steps.size() == 3 && ReadNumber(steps[2], character)) {
        // A setting is given only to the host from which its character is being played; saving
        // asks the same.
        if (!server_.IsPlayedFrom(request.host, character)) return Refuse();
        return JsonReply(Respond{.EM = server_.accounts.Setting(character)});
    }
    if (page == "save_setting" && request.isPost) {
        const auto text = FormField(request.body, "ST");
        // A missing PID reads as an empty text, which is no number, so it is refused before
        // anything is saved.
        if (!ReadNumber(FormField(request.body, "PID"), character) || text.size() > longestSetting)
            return Refuse();
        if (!server_.IsPlayedFrom(request.host, character)) return Refuse();
        server_.accounts.SaveSetting(character, text, server_.Now());
        return JsonReply(Respond());
    }
    return NotFound();
}

/// The network logs of clients, the last ones. Nobody waits until they are on the disk.
WebReply WebSite::StoreReport(const WebRequest& request) {
    if (!request.isPost) return NotFound();
    std::filesystem::create_directories(folder_ + "/reports");
    // The names go round: reports 0 to 99 fill 0.txt to 99.txt, and the next one overwrites 0.txt.
    // A stream that cannot open or write does not throw, so the client gets the same reply.
    std::ofstream(Join(folder_, "/reports/", std::to_string(reports_++ % mostReports), ".txt"))
        << request.body;
    return {};
}
