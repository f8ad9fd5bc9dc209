#pragma once

#include "tools/wanderer/wanderer.h"

/// One of several who play on the same server, each in a process of his own and behind his own line.
class Fellow : public Wanderer {
public:
    // The words of the command, in this order
    static inline int rounds = 0, players = 0;
    static inline int latest = 0;  // milliseconds one way, at most
    static inline int seed = 0;    // the same number brings much the same again
    static inline int speed = 1;   // how fast time goes by for all of them
    /// Those that are missing are as usual.
    static void ReadWords(int count, char** words);

    static constexpr int most = 16;
    /// Each plays the tests of this program. Returns how many faults they have found.
    static int PlayTogether(LocalServer& server);
    /// On a server of their own, with the content that this makes in a folder.
    static int PlayTogether(void (*makeContent)(const std::string& content));

protected:
    Fellow();

    /// With a hero of his own; all classes are there.
    void EnterAs(const std::string& hero);
    /// Waits for all of them.
    void Meet();
    void MeetAtHome();
    void Report(const std::string& fault) override;
    /// Of all of them.
    static int CountFaults();

    static inline int number = 0;  // of this one
    static inline pid_t line = 0;  // his
};
