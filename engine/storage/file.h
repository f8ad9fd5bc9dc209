#pragma once

#include <string>

/// Replaces what a file holds. Whatever stops the program meanwhile, the file holds all of the old or all of
/// the new. Only its owner can read it. With a name for the former content that is kept too. Throws when it
/// cannot be written.
void ReplaceFile(const std::string& path, const std::string& content, const std::string& former = "");

/// All that a file holds; empty when there is none.
std::string ReadFile(const std::string& path);

/// Keeps a folder, which it makes, for one program at a time.
class FolderLock {
public:
    explicit FolderLock(const std::string& folder);
    ~FolderLock();
    FolderLock(const FolderLock&) = delete;

    /// Another program has the folder.
    bool IsTaken() const { return isTaken_; }

private:
    int folder_;
    bool isTaken_;
};
