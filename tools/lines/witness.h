#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/data/math.h"

/// What a device shows of somebody in one frame.
struct Glimpse {
    double time = 0;  // by the clock of the machine
    Vec3 place;
    std::vector<std::string> words;  // his pose, his weapon and so on
};
/// Of each player.
using Sights = std::map<std::string, std::vector<Glimpse>>;

/// Adds this frame to the notes.
void NoteSights(std::string& notes, double now);
Sights ReadSights(const std::string& notes);

/// Collects what others do and are not seen to do, or are seen to do and do not.
class Witness {
public:
    /// How another device shows somebody, and how his own does.
    void Compare(const std::vector<Glimpse>& seen, const std::vector<Glimpse>& truth, const std::string& who);
    void Print() const;

private:
    void CompareWords(const std::vector<Glimpse>& these, const std::vector<Glimpse>& those, const char* how,
                      double from, double to, const std::string& who);
    void LookForLeaps(const std::vector<Glimpse>& seen, const std::vector<Glimpse>& truth,
                      const std::string& who);
    void Add(const std::string& what, double size, double time, const std::string& where);
    bool IsHeldUp(double time) const;

    struct Fault {
        int count = 0;
        double worst = 0;
        std::string where;
    };
    std::map<std::string, Fault> faults_;
    double seconds_ = 0, begin_ = 0;
    std::vector<double> gaps_;  // when one of both was called away, or had no connection
};
