#include <gtest/gtest.h>
#include <sys/resource.h>
#include <sys/wait.h>

#include <fstream>

#include "engine/log/log.h"
#include "engine/storage/file.h"
#include "engine/storage/preferences.h"
#include "engine/storage/protected_store.h"
#include "tests/temporary_folder.h"

class StorageTest : public testing::Test {
protected:
    StorageTest() {
        setenv("DBUS_SESSION_BUS_ADDRESS", "unix:path=/nowhere", 1);  // keep out of the developer's keyring
        Preferences::Open(folder.path + "/new");
    }
    ~StorageTest() override { Preferences::Open(""); }
    void Restart() const { Preferences::Open(Preferences::Folder()); }

    const TemporaryFolder folder;
};

TEST_F(StorageTest, RemembersWhatWasFlushed) {
    const std::string text = "two\nlines \"quoted\" tiếng Việt";
    Preferences::Set("text", text);
    Preferences::Flush();
    Preferences::Set("late", "lost");
    Restart();
    EXPECT_EQ(Preferences::Get("text"), text);
    EXPECT_EQ(Preferences::Get("late"), "");
}

TEST_F(StorageTest, AProgramKilledWhileItWritesLeavesTheOldContent) {
    Preferences::Set("record", "old");
    Preferences::Set("hash", "of old");
    Preferences::Flush();
    const auto child = fork();
    if (child == 0) {
        const rlimit limit{50'000, 50'000};  // the kernel kills whoever writes more
        setrlimit(RLIMIT_FSIZE, &limit);
        Preferences::Set("record", std::string(100'000, 'x'));
        Preferences::Set("hash", "of new");
        Preferences::Flush();
        _exit(0);
    }
    int status = 0;
    waitpid(child, &status, 0);
    ASSERT_TRUE(WIFSIGNALED(status));
    Restart();
    EXPECT_EQ(Preferences::Get("record"), "old");
    EXPECT_EQ(Preferences::Get("hash"), "of old");
    Preferences::Set("record", "next");
    Preferences::Flush();  // what the dead one left is in nobody's way
    Restart();
    EXPECT_EQ(Preferences::Get("record"), "next");
}

TEST_F(StorageTest, AnUnreadableFileCountsAsEmpty) {
    ReplaceFile(Preferences::Folder() + "/preferences.json", "[{\"key\"");
    Restart();
    EXPECT_EQ(Preferences::Get("key"), "");
    EXPECT_NE(TakeLoggedErrors(), "");
}

TEST_F(StorageTest, OnlyTheOwnerCanReadPasswords) {
    ProtectedStore::Set("password", "secret");
    EXPECT_EQ(ProtectedStore::Get("password"), "secret");
    EXPECT_EQ(ProtectedStore::Get("other"), "");
    const auto status = std::filesystem::status(Preferences::Folder() + "/protected.json");
    EXPECT_EQ(status.permissions(), std::filesystem::perms::owner_read | std::filesystem::perms::owner_write);
}
