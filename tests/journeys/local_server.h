#pragma once

#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <filesystem>
#include <fstream>
#include <string>

#include "engine/data/date_time.h"
#include "tests/program_beside.h"

/// The local server as ./play starts it, with accounts of its own.
class LocalServer {
public:
    explicit LocalServer(std::string folder, std::string itsContent = "content")
        : content(std::move(itsContent)), folder_(std::move(folder)) {
        if (DateTime::UtcNow().Hour() == 23) Pass(TimeSpan::FromSeconds(3600));  // no day ends amid a test
        Start();
    }
    ~LocalServer() { Kill(); }

    /// At the same port as before.
    void Start() {
        const int output = Launch();
        std::string line;  // "listening 127.0.0.1:41234 /folder/deployment.json"
        for (char letter; read(output, &letter, 1) == 1 && letter != '\n';) line += letter;
        close(output);
        const auto colon = line.find(':'), end = line.find(' ', colon);
        if (end == line.npos) throw std::runtime_error("the server does not start: " + line);
        port_ = line.substr(colon + 1, end - colon - 1);
        setenv("BOLTYARD_DEPLOYMENT", line.substr(end + 1).c_str(), 1);
    }

    /// Without waiting until it listens. Returns its output.
    int Launch() {
        int ends[2];
        if (pipe(ends) != 0) throw std::runtime_error("no pipe");
        const auto program = ProgramBeside("game-server");
        process_ = fork();
        if (process_ == 0) {
            prctl(PR_SET_PDEATHSIG, SIGKILL);  // it ends with the test, however that ends
            dup2(ends[1], STDOUT_FILENO);
            close(ends[0]);
            execl(program.c_str(), program.c_str(), "--port", port_.c_str(), "--data", folder_.c_str(),
                  "--content", content.c_str(), "--clock", ClockFile().c_str(), nullptr);
            _exit(1);
        }
        close(ends[1]);
        return ends[0];
    }

    void Kill() {
        if (process_ <= 0) return;
        kill(process_, SIGKILL);
        waitpid(process_, nullptr, 0);
        process_ = 0;
    }

    /// Time flies for it alone: clients ask it for the time when they sign in.
    void Pass(TimeSpan time) {
        ahead_ = ahead_ + time;
        const auto fresh = ClockFile() + ".new";  // it may read at any moment
        std::ofstream(fresh) << std::fixed << ahead_.TotalSeconds();
        std::filesystem::rename(fresh, ClockFile());
    }
    void SetClock(DateTime now) { Pass(now - DateTime::UtcNow() - ahead_); }

    std::string content = "content";

    std::string Address() const { return "127.0.0.1:" + port_; }
    pid_t Process() const { return process_; }
    /// While it is paused it takes requests and does not answer.
    void Pause(bool isPaused) const {
        if (process_ <= 0) throw std::logic_error("the server does not run");  // else all would be paused
        kill(process_, isPaused ? SIGSTOP : SIGCONT);
    }

private:
    std::string ClockFile() const { return folder_ + ".clock"; }

    const std::string folder_;
    TimeSpan ahead_;
    std::string port_ = "0";
    pid_t process_ = 0;
};
