// Plays whole journeys through the program.
//     journeys                              without a window
//     journeys --pictures FOLDER 1024x768   with one, and leaves a picture of every step
//     journeys --pictures FOLDER 1024x768 Thailand

#include <filesystem>

#include "tests/journeys/journey.h"

int main(int count, char** arguments) {
    testing::InitGoogleTest(&count, arguments);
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
