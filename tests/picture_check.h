/*
 * Compares a drawn picture with a stored one, square by square, and writes the new one to the
 * temporary folder when they differ, so that both can be looked at.
 */
#pragma once

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "engine/draw/picture.h"

/// Compares with tests/data/pictures/<name>.png, which is made when it is missing. Small squares are compared
/// by their mean colours: drivers differ along edges, faults do not stay there.
inline void ExpectPicture(const Picture& seen, const std::string& name) {
    const std::string path = "tests/data/pictures/" + name + ".png";
    if (!std::filesystem::exists(path)) {
        std::ofstream(path, std::ios::binary) << seen.ToPng();
        // Fails even though the file is now there: somebody has to look at it before later runs
        // compare with it.
        FAIL() << "look at the new picture " << path;
    }
    std::ifstream stream(path, std::ios::binary);
    const auto known = Picture::Decode(std::string(std::istreambuf_iterator(stream), {}));
    ASSERT_EQ(seen.width, known.width);
    ASSERT_EQ(seen.height, known.height);

    constexpr int square = 8, tolerance = 10;
    int different = 0;
    for (int top = 0; top + square <= seen.height; top += square) {
        for (int left = 0; left + square <= seen.width; left += square) {
            for (int channel = 0; channel < 4; ++channel) {
                int sum = 0;
                for (int i = 0; i < square * square; ++i) {
                    const auto at =
                        (std::size_t(top + i / square) * seen.width + left + i % square) * 4 + channel;
                    // Differences keep their sign, so a shifted edge within a square can cancel
                    // out.
                    sum += seen.pixels[at] - known.pixels[at];
                }
                // The mean may be off by 10, which for 64 pixels is a sum of 640 in one channel.
                if (std::abs(sum) > tolerance * square * square) {
                    ++different;
                    // One channel is enough; the square counts once.
                    break;
                }
            }
        }
    }
    if (different == 0) return;
    const auto seenPath = std::filesystem::temp_directory_path() / (name + ".png");
    std::ofstream(seenPath, std::ios::binary) << seen.ToPng();
    ADD_FAILURE() << different << " squares differ: compare " << seenPath << " with " << path;
}
