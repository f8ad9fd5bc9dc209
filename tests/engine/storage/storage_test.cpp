/*
 * Checks that preferences survive restarts, a killed writer, damaged files and a second program,
 * and that passwords are stored in a file for the owner alone. Each test works in a folder of its
 * own, and most of what matters is read back after Restart, when memory no longer helps. Where
 * another process is needed, the test forks and learns the outcome from the child's exit status.
 */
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
    // The preferences are global and still point into the folder, which is destroyed right after
    // this.
    ~StorageTest() override { Preferences::Open(""); }
    // Opening the same folder again drops what was not flushed, as the end of the program would.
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
        // The record of 100,000 bytes passes this limit in the middle of writing, so the child
        // dies of SIGXFSZ before it is done.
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

TEST_F(StorageTest, AFileThatIsLostOrDamagedIsReplacedByTheOneBefore) {
    const auto file = Preferences::Folder() + "/preferences.json";
    for (const auto* text : {"first", "second", "third"}) {
        Preferences::Set("text", text);
        Preferences::Flush();
    }
    // Ten bytes are no longer whole JSON, so the flush before, "second", has to step in.
    std::filesystem::resize_file(file, 10);
    Restart();
    EXPECT_EQ(Preferences::Get("text"), "second");
    Preferences::Flush();
    std::filesystem::remove(file);
    Restart();
    EXPECT_EQ(Preferences::Get("text"), "second");
    EXPECT_FALSE(Preferences::AreDamaged());
    EXPECT_NE(TakeLoggedErrors(), "");
}

TEST_F(StorageTest, DamagedFilesStayUntilThePlayerBeginsAnew) {
    const auto file = Preferences::Folder() + "/preferences.json";
    // The file breaks off in one round and is empty in the other, and no good one came before it.
    for (const std::string damaged : {"[{\"key\"", ""}) {
        ReplaceFile(file, damaged);
        Restart();
        EXPECT_TRUE(Preferences::AreDamaged());
        Preferences::Set("key", "late");
        // Flush refuses, so the damaged bytes stay on the disk until BeginAnew is called.
        EXPECT_FALSE(Preferences::Flush());
        EXPECT_EQ(ReadFile(file), damaged);
    }
    Preferences::BeginAnew();
    EXPECT_EQ(Preferences::Get("key"), "");
    EXPECT_TRUE(Preferences::Flush());
    Restart();
    EXPECT_FALSE(Preferences::AreDamaged());
    TakeLoggedErrors();
}

TEST_F(StorageTest, ASecondRunIsAnotherPlayer) {
    Preferences::Set("player", "first");
    Preferences::Flush();
    const auto child = fork();
    if (child == 0) {
        Preferences::Open(folder.path + "/new");  // what it had belongs to the first, who goes on
        Preferences::Set("player", "second");
        // Expectations that fail in the child do not reach the parent, so the result travels as
        // exit status.
        _exit(Preferences::Flush() ? 0 : 1);
    }
    int status = 0;
    waitpid(child, &status, 0);
    EXPECT_EQ(status, 0);
    Restart();
    EXPECT_EQ(Preferences::Get("player"), "first");
    Preferences::Open(folder.path + "/new/player 2");
    EXPECT_EQ(Preferences::Get("player"), "second");
}

TEST_F(StorageTest, OnlyTheOwnerCanReadPasswords) {
    ProtectedStore::Set("password", "secret");
    EXPECT_EQ(ProtectedStore::Get("password"), "secret");
    EXPECT_EQ(ProtectedStore::Get("other"), "");
    Preferences::Flush();
    const auto status = std::filesystem::status(Preferences::Folder() + "/preferences.json");
    EXPECT_EQ(status.permissions(), std::filesystem::perms::owner_read | std::filesystem::perms::owner_write);
}

TEST_F(StorageTest, PasswordsOfOlderBuildsMoveIn) {
    Preferences::Flush();
    const auto former = Preferences::Folder() + "/protected.json";
    ReplaceFile(former, R"([{"key": "password", "text": "secret"}])");
    Restart();
    EXPECT_EQ(ProtectedStore::Get("password"), "secret");
    Preferences::Flush();
    // The former file has to be gone once the flush has written the password to its new place,
    // which the next restart proves.
    EXPECT_FALSE(std::filesystem::exists(former));
    Restart();
    EXPECT_EQ(ProtectedStore::Get("password"), "secret");
}

// /dev/null is no folder, so nothing can be created below it.
TEST_F(StorageTest, ALogThatCannotBeWrittenStopsNobody) { EXPECT_NO_THROW(LogToFile("/dev/null/log.txt")); }
