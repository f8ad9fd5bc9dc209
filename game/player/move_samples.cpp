#include "game/player/move_samples.h"

#include "engine/data/text.h"
#include "game/common/common_utils.h"

void MoveSamples::Add(const Sample& sample) {
    const auto text = [](Vec3 v) { return CommonUtils::ParseVector3ToString(v); };
    const char* separator = IsEmpty() ? "" : "_";
    request_.SP += Join(separator, text(sample.position), "&", CommonUtils::FormatFloat(sample.matchClock),
                        "&", std::to_string(sample.deaths), "&", std::to_string(sample.team), "&",
                        std::to_string(sample.key), sample.parts);
    request_.R += separator + text(sample.facing);
    request_.V += Join(separator, sample.velocity ? text(*sample.velocity) : "", "&", text(sample.aimPoint));
}

Request31 MoveSamples::Take(Vec3 position) {
    request_.P = {position.x, position.y, position.z};
    return std::exchange(request_, {});
}
