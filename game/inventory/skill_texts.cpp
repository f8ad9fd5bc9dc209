/*
 * Builds the texts of skills from language templates and the number lists of the tables. Values
 * are first made unbreakable, then put into the template, then recoloured for bright paper.
 */
#include "game/inventory/skill_texts.h"

#include "engine/data/format.h"
#include "engine/log/log.h"
#include "game/core/localize_system.h"

/// The numbers of the tables are coloured for dark ground, these screens are of bright paper.
static std::string OnPaper(std::string text) {
    constexpr std::pair<std::string_view, std::string_view> inks[] = {{"#7FD91A", "#0D8236"},
                                                                      {"#FCE34F", "#B4530A"}};
    for (const auto& [bright, dark] : inks) {
        // The search goes on at the place of the replacement. It ends because no dark code
        // contains the bright one it replaces.
        for (auto at = text.find(bright); at != std::string::npos; at = text.find(bright, at))
            text.replace(at, bright.size(), dark);
    }
    return text;
}

/// A line does not end between a number and its unit.
static std::string InOnePiece(std::string value) {
    for (auto at = value.find(' '); at != std::string::npos; at = value.find(' ', at))
        value.replace(at, 1, "\u00A0");
    return value;
}

std::string GetSkillText(const SkillDatabase& skill, const std::string& part) {
    return LocalizeSystem::GetTextByName(Format("Skill_{0}_{1}", skill.SkillId, part));
}

SkillLevelTexts GetSkillLevelTexts(const SkillDatabase& skill, int level) {
    if (level < 0 || level >= std::ssize(skill.LevelInfo)) {
        LogError(Format("skill {0} has no level {1}", skill.SkillId, level));
        return {};
    }
    const auto text = GetSkillText(skill, "level_info");
    const auto fill = [&](std::vector<std::string> values) {
        // Only the values are bound together; the sentence around them may still wrap at its
        // spaces.
        std::ranges::transform(values, values.begin(), InOnePiece);
        const std::vector<FormatValue> all(values.begin(), values.end());
        std::string out;
        FormatInto(out, text, all.data(), all.size());
        // Recoloured after filling, so that colour codes inside the values are changed as well as
        // those of the template.
        return OnPaper(std::move(out));
    };
    const auto& info = skill.LevelInfo[level];
    // Entry 0 stands for a skill not learned yet: it has no current effect, only that of level 1
    // as the next.
    return {level == 0 ? "" : fill(info.CurrentLevelDescriptions), fill(info.NextLevelDescriptions)};
}
