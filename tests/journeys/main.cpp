// Plays whole journeys through the program.
//     journeys                              without a window
//     journeys --pictures FOLDER 1024x768   with one, and leaves a picture of every step
//     journeys --pictures FOLDER 1024x768 Thailand

#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <iostream>

#include "engine/data/text.h"
#include "tests/journeys/journey.h"

namespace {

/// Runs this program again, with these arguments besides its own. Returns what it writes, if that is wanted.
int RunAgain(std::vector<std::string> arguments, const std::string& more, std::string* output) {
    arguments.push_back(more);
    std::vector<char*> list;
    for (auto& each : arguments) list.push_back(each.data());
    list.push_back(nullptr);
    int ends[2];
    if (pipe(ends) != 0) return 1;
    std::cout.flush();
    const auto process = fork();
    if (process == 0) {
        if (output) dup2(ends[1], STDOUT_FILENO);
        close(ends[0]);
        close(ends[1]);
        execv("/proc/self/exe", list.data());
        _exit(1);
    }
    close(ends[1]);
    char part[4096];
    for (ssize_t count; output && (count = read(ends[0], part, sizeof part)) > 0;)
        output->append(part, count);
    close(ends[0]);
    int status = 1;
    waitpid(process, &status, 0);
    return status;
}

/// As "Suite.Test".
std::vector<std::string> ChosenJourneys(const std::vector<std::string>& arguments) {
    std::string list, suite;
    RunAgain(arguments, "--gtest_list_tests", &list);
    std::vector<std::string> journeys;
    for (const auto line : Parts(list, '\n')) {
        if (line.starts_with("  ")) {
            journeys.push_back(suite + std::string(line.substr(2)));
        } else if (line.ends_with('.')) {
            suite = line;
        }
    }
    return journeys;
}

}  // namespace

int main(int count, char** arguments) {
    const std::vector<std::string> all(arguments, arguments + count);
    testing::InitGoogleTest(&count, arguments);
    // Each journey needs a program that has just started.
    const auto journeys = GTEST_FLAG_GET(list_tests) ? std::vector<std::string>() : ChosenJourneys(all);
    if (journeys.size() > 1) {
        std::vector<std::string> failed;
        for (const auto& journey : journeys) {
            if (RunAgain(all, "--gtest_filter=" + journey, nullptr) != 0) failed.push_back(journey);
        }
        std::cout << journeys.size() << " journeys, " << failed.size() << " failed\n";
        for (const auto& journey : failed) std::cout << "    " << journey << "\n";
        return !failed.empty();
    }

    if (count > 2 && arguments[1] == std::string("--pictures")) {
        int width = 1920, height = 1080;
        if (count > 3) std::sscanf(arguments[3], "%dx%d", &width, &height);
        if (count > 4) Journey::language = arguments[4];
        Journey::pictureFolder = arguments[2];
        std::filesystem::create_directories(Journey::pictureFolder);
        Window::Open("Boltyard", width, height);
    }
    return RUN_ALL_TESTS();
}
