/*
 * Plays the installation and start of a program whose files come in a package, and checks how they
 * reach the content folder. Start writes the package with its list of hashes and opens it;
 * ReadContent then fetches single files, and Unpack brings over the rest. The content folder is a
 * global that opening changes, so the tests look it up after Start, and the fixture puts it back
 * at the end.
 */
#include "engine/device/content_package.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "engine/crypto/crypto.h"
#include "engine/data/content_file.h"
#include "engine/data/text.h"
#include "engine/log/log.h"
#include "engine/storage/file.h"
#include "tests/temporary_folder.h"

class ContentPackageTest : public testing::Test {
protected:
    ~ContentPackageTest() override {
        contentFolder = "content";
        beforeContentIsRead = nullptr;
    }

    /// The program comes with these files and starts.
    void Start(const std::map<std::string, std::string>& files) const {
        // Each line of the list holds the MD5 of a file in hex, two spaces and its address, so
        // changed content changes the list too.
        std::string list;
        for (const auto& [address, content] : files) {
            ReplaceFile(Join(folder.path, "/package/", address), content);
            list += Join(ToHex(Md5(content)), "  ", address, "\n");
        }
        ReplaceFile(folder.path + "/package/files.txt", list);
        ContentPackage::Open(folder.path + "/package", folder.path + "/data");
    }

    const TemporaryFolder folder;
};

TEST_F(ContentPackageTest, UnpacksWhatIsAskedForAtOnceAndTheRestInTheBackground) {
    Start({{"scenes/Start.scene", "first"}, {"sounds/hit.ogg", "hit"}});
    EXPECT_EQ(ReadContent("scenes/Start.scene"), "first");
    EXPECT_THROW(ReadContent("scenes/None.scene"), std::exception);
    // Reading one file must not have brought the other along.
    EXPECT_FALSE(std::filesystem::exists(contentFolder + "/sounds/hit.ogg"));
    EXPECT_TRUE(ContentPackage::Unpack());
    // With the source gone, the next read can succeed only from the copy that Unpack made.
    std::filesystem::remove_all(folder.path + "/package/sounds");
    EXPECT_EQ(ReadContent("sounds/hit.ogg"), "hit");
}

TEST_F(ContentPackageTest, ANewerProgramReplacesTheContentOfTheOldOne) {
    Start({{"scenes/Start.scene", "first"}});
    EXPECT_TRUE(ContentPackage::Unpack());
    // A copy of the name, because the next Start moves contentFolder elsewhere.
    const auto old = contentFolder;
    Start({{"scenes/Start.scene", "second"}});
    EXPECT_EQ(ReadContent("scenes/Start.scene"), "second");
    EXPECT_TRUE(ContentPackage::Unpack());
    EXPECT_FALSE(std::filesystem::exists(old));
    // Starting again with the same files must leave what is already unpacked readable.
    Start({{"scenes/Start.scene", "second"}});
    EXPECT_EQ(ReadContent("scenes/Start.scene"), "second");
}

TEST_F(ContentPackageTest, AFullDeviceCanTryAgain) {
    Start({{"sounds/hit.ogg", "hit"}});
    // A file with the name of the folder keeps the folder from being made, which stands for any
    // failed write.
    ReplaceFile(contentFolder + "/sounds", "in the way of the folder");
    EXPECT_FALSE(ContentPackage::Unpack());
    EXPECT_NE(TakeLoggedErrors(), "");
    std::filesystem::remove(contentFolder + "/sounds");
    EXPECT_TRUE(ContentPackage::Unpack());
    EXPECT_EQ(ReadContent("sounds/hit.ogg"), "hit");
}
