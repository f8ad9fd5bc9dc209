/*
 * Packs samples into three texts, in which '_' parts the moments and '&' the values within one.
 * Take lends the texts out without emptying them, so the next Add does that first.
 */
#include "game/player/move_samples.h"

#include "game/common/common_utils.h"

void MoveSamples::Add(const Sample& sample) {
    if (isTaken) Clear();
    if (!IsEmpty()) {
        for (auto* text : {&request.SP, &request.R, &request.V}) *text += '_';
    }
    auto& text = request.SP;
    CommonUtils::AppendVector3(text, sample.position);
    text += '&';
    text += CommonUtils::FormatFloat(sample.matchClock);
    for (const int number : {sample.deaths, sample.team, sample.key}) {
        text += '&';
        text += std::to_string(number);
    }
    text += sample.parts;
    CommonUtils::AppendVector3(request.R, sample.facing);
    // The '&' below is written even at rest, so a moment without velocity starts with it: moving
    // and then resting gives velocity&aim_&aim.
    if (sample.velocity) CommonUtils::AppendVector3(request.V, *sample.velocity);
    request.V += '&';
    CommonUtils::AppendVector3(request.V, sample.aimPoint);
}

void MoveSamples::Clear() {
    constexpr std::size_t usualLength = 1000;  // so that they need not grow while somebody shoots
    for (auto* text : {&request.SP, &request.R, &request.V}) {
        text->clear();
        text->reserve(usualLength);
    }
    isTaken = false;
}

const MoveSamplesRequest& MoveSamples::Take(Vec3 position) {
    request.P.assign({position.x, position.y, position.z});
    isTaken = true;
    return request;
}
