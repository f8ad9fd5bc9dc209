/*
 * Starts the server from the command line and keeps it going until the listener returns. main
 * turns the words into Options, and Run takes the folder, opens the log, loads the tables, binds
 * the port and writes the deployment file before it builds what answers requests. The order
 * matters: the file must name the port that was really obtained, and the line for programs is
 * printed once the file can be read. Errors travel as exceptions to main, which prints them and
 * returns 1.
 */
#include <sys/stat.h>

#include <csignal>
#include <cstdlib>
#include <filesystem>
#include <iostream>

#include "engine/data/content_file.h"
#include "engine/data/json.h"
#include "engine/data/text.h"
#include "engine/log/log.h"
#include "engine/storage/file.h"
#include "game/common/cipher_utility.h"
#include "server/game_server.h"
#include "server/handshakes.h"
#include "server/listener.h"
#include "server/tables.h"
#include "server/web_site.h"

namespace {

constexpr auto help = R"(game-server: the servers of Boltyard in one program.

It serves the remote configuration, the content files, the key exchange and the game itself on one port, and keeps
the accounts in one folder, which no second one can use. End it with Ctrl-C or SIGTERM; killed, it loses nothing that
it has confirmed.

  game-server [options]

  --port N          the port; 0, which is the default, takes a free one
  --host ADDRESS    where to listen; 127.0.0.1, which is the default, is heard on this machine only
  --public ADDRESS  how clients reach it, when that is not where it listens: https://play.example.org, where
                    a proxy with TLS stands before it
  --data FOLDER     accounts, logs and deployment.json; the default is ~/.local/share/boltyard/server
  --content FOLDER  the content files; the default is "content"
  --clock FILE      says how many seconds its clock is ahead, and may change; for tests that cannot wait a week
  --help            this text

Once it listens it prints one line for programs:

  listening 127.0.0.1:41234 /home/me/.local/share/boltyard/server/deployment.json

The file holds the address and the keys of the enciphered files. It is made at the first start and its keys stay.
Clients find everything through it: start them with BOLTYARD_DEPLOYMENT=that file.
)";

// An empty publicAddress or clock means that the option was not given.
struct Options {
    std::string host = "127.0.0.1";
    unsigned short port = 0;
    std::string publicAddress;
    std::string data;
    std::string clock;
};

// An XDG_DATA_HOME that is set but empty counts as unset. Without HOME the folder lies below the
// working directory.
std::string DefaultFolder() {
    if (const char* folder = std::getenv("XDG_DATA_HOME"); folder && *folder)
        return Join(folder, "/boltyard/server");
    const char* home = std::getenv("HOME");
    return Join(home ? home : ".", "/.local/share/boltyard/server");
}

// Words are read in pairs, a name and its value, and the later of two equal options wins.
Options ReadOptions(int count, char** words) {
    Options options{.data = DefaultFolder()};
    for (int i = 1; i < count; ++i) {
        const std::string_view name = words[i];
        if (i + 1 == count) throw std::invalid_argument(Join(name, " needs a value, or is no option"));
        const std::string value = words[++i];
        if (name == "--port") {
            if (!ReadNumber(value, options.port))
                throw std::invalid_argument(Join("'", value, "' is no port"));
        } else if (name == "--host") {
            options.host = value;
        } else if (name == "--public") {
            if (!value.starts_with("http://") && !value.starts_with("https://"))
                throw std::invalid_argument(Join("'", value, "' does not begin with http:// or https://"));
            options.publicAddress = value.substr(0, value.find_last_not_of('/') + 1);
        } else if (name == "--data") {
            options.data = value;
        } else if (name == "--content") {
            // Set at once and not carried in Options, so it holds before Run loads the tables.
            contentFolder = value;
        } else if (name == "--clock") {
            options.clock = value;
        } else {
            throw std::invalid_argument(Join("there is no option ", name));
        }
    }
    return options;
}

/// The file keeps its keys, and gets the address of this run.
Deployment Deploy(const std::string& path, const std::string& address) {
    Deployment deployment;
    if (const auto text = ReadFile(path); !text.empty()) FromJson(text, deployment);
    std::vector<std::string> names = {"remoteConfigEncryptKey", "appVersionEncryptKey"};
    for (const auto& table : GameData::DownloadedTables) names.push_back(table.encryptKey);
    for (const auto& name : names) {
        // Only missing keys are drawn. A table that is new gets its key at the next start, while
        // clients with an older deployment file can go on using the others.
        if (!deployment.Keys.contains(name)) deployment.Keys[name] = CipherUtility::RandomString(24);
    }
    deployment.HasProviderStandIns = true;
    deployment.ServiceAddress = address;
    deployment.remoteConfigBackup = WebSite::ServiceConfig(address);
    // Written at every start, since the address may differ each time, above all with port 0.
    ReplaceFile(path, ToJson(deployment, JsonForm::Indented));
    return deployment;
}

void Run(const Options& options) {
    // Has to come before anything is created, because the mask does not touch files that exist
    // already.
    umask(077);  // accounts and keys are nobody else's business
    // Held until Run returns. It must be checked before the log and the deployment file are
    // written, which belong to whoever has the folder.
    const FolderLock lock(options.data);
    if (lock.IsTaken()) {
        throw std::runtime_error(Join("another one runs already and keeps its accounts in ", options.data,
                                      "; --data names another folder"));
    }
    // The mask does not narrow a folder that was there before, so this does.
    std::filesystem::permissions(options.data, std::filesystem::perms::owner_all);
    std::signal(SIGPIPE, SIG_IGN);  // nobody need read what it says
    LogToFile(options.data + "/log.txt");
    LoadTables();

    Listener listener(options.host, options.port);
    const auto file = std::filesystem::absolute(options.data + "/deployment.json").string();
    const bool isPublic = !options.publicAddress.empty();
    // Asks the listener and not the options: with port 0 the number is known only now.
    const auto address = isPublic ? options.publicAddress : "http://" + listener.Address();
    const auto deployment = Deploy(file, address);
    Handshakes handshakes;
    GameServer server(options.data);
    if (!options.clock.empty()) {
        // Reads the file again at each call, so a test can move the time while the server runs:
        // 86400 puts it a day ahead.
        server.clock = [&] {
            double ahead = 0;
            ReadNumber(ReadFile(options.clock), ahead);
            return DateTime::UtcNow() + TimeSpan::FromSeconds(ahead);
        };
    }
    WebSite site(options.data, address, deployment, handshakes, server);
    // Names where it listens, even if clients use a public address. The flush matters when a
    // program waits for this line through a pipe.
    std::cout << "listening " << listener.Address() << " " << file << std::endl;
    listener.Serve(site, server, handshakes);
}

}  // namespace

int main(int count, char** words) {
    if (count == 2 && std::string_view(words[1]) == "--help") {
        std::cout << help;
        return 0;
    }
    try {
        Run(ReadOptions(count, words));
        return 0;
    } catch (const std::exception& error) {
        std::cerr << "game-server: " << error.what() << "\n";
        return 1;
    }
}
