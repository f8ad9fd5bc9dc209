/*
 * Turns the text of the content tables into records, and makes that text from the table files.
 * PublishedTable drops the lines that begin with # and trims the others; the Read functions then
 * split a text into lines and cells and throw at the first one that does not fit. ForEachLine
 * walks the lines for the readers that allow blank ones. ReadSkills works in two passes, because
 * the descriptions of a level need the values of the next. Nothing is kept between calls.
 */
#include "game/data/game_tables.h"

#include <filesystem>

#include "engine/data/content_file.h"
#include "engine/data/text.h"

namespace {

constexpr std::size_t skillHeadings = 18;  // lines that nobody reads
constexpr std::string_view changed = "<color=#7FD91A>";
constexpr std::string_view unchanged = "<color=#FCE34F>";

// Throws instead of returning a default, so that a bad cell cannot pass as 0. Callers get an int
// unless they ask for another type, as StatIn does with float.
template <class Number = int>
Number NumberIn(std::string_view cell) {
    Number number{};
    if (!ReadNumber(cell, number)) throw std::runtime_error(Join("'", cell, "' is no number"));
    return number;
}

// Empty cells are kept because the readers go by position: "a,,c" has three cells, and "c" stays
// at index 2. More cells than the least are accepted. The cells are views, so the text must
// outlive them.
std::vector<std::string_view> Cells(std::string_view line, std::size_t least) {
    auto cells = Parts(line, ',', Empty::Kept);
    if (cells.size() < least) throw std::runtime_error(Join("'", line, "' has too few cells"));
    return cells;
}

/// Calls for each line after the headings that is not blank; a failure names the line.
template <class Read>
void ForEachLine(std::string_view text, std::size_t headings, const Read& read) {
    const auto lines = Parts(text, '\n', Empty::Kept);
    for (std::size_t i = headings; i < lines.size(); ++i) {
        if (Trim(lines[i]).empty()) continue;
        try {
            read(lines[i]);
        } catch (const std::exception& mistake) {
            throw std::runtime_error(Join("line ", std::to_string(i + 1), ": ", mistake.what()));
        }
    }
}

// "Cooldown=10=1"
SkillStatsData StatIn(std::string_view cell) {
    const auto parts = Parts(cell, '=', Empty::Kept);
    const auto key = ValueNamed<SkillStatKey>(parts[0]);
    // This must come before parts[1] and parts[2] are read, as a cell such as "Cooldown=10" has
    // only two parts.
    if (!key || parts.size() < 3) throw std::runtime_error(Join("'", cell, "' is no stat"));
    // The last part is 0 for a constant stat, so "Cooldown=10=1" gives the value 10 and
    // IsConstantValue false.
    return {.StatsKey = *key, .Value = NumberIn<float>(parts[1]), .IsConstantValue = NumberIn(parts[2]) == 0};
}

// Cells 0 and 1 belong to the skill and are read in ReadSkills. Cell 2 is the level, and every
// cell from index 3 on must be a stat.
SkillLevelInfo SkillLevelIn(const std::vector<std::string_view>& cells) {
    SkillLevelInfo level{.Level = Join("Level ", cells[2])};
    // The result is not checked: a level that is no number does not stop the reading, and Level
    // shows the cell's text in any case.
    ReadNumber(cells[2], level.iLevel);
    for (std::size_t i = 3; i < cells.size(); ++i) {
        const auto stat = StatIn(cells[i]);
        // Without this test the map would keep the later value while the list held both.
        if (level.Stats.contains(stat.StatsKey)) throw std::runtime_error("a stat stands there twice");
        level.Stats[stat.StatsKey] = stat.Value;
        // The list keeps the order of the cells, by which DescribeLevels pairs the stats of
        // neighbouring levels.
        level.SkillStatsDatas.push_back(stat);
    }
    return level;
}

std::string Describe(const SkillStatsData& stat, std::string_view unit, std::string_view color,
                     bool isPlain) {
    // std::to_chars writes the shortest text that reads back as the same float, 10 as "10" and 1.5
    // as "1.5", which fits well into 32 characters. It adds no terminating zero, hence the length
    // taken from the returned pointer.
    char digits[32];
    const std::string_view value(digits,
                                 std::to_chars(digits, digits + sizeof(digits), stat.Value).ptr - digits);
    return isPlain ? Join(value, unit) : Join(color, value, unit, "</color>");
}

// What the skill screens show of each level: its values, and those of the next one.
void DescribeLevels(SkillDatabase& skill) {
    auto& levels = skill.LevelInfo;
    // Index 1 is read even for the entry at index 0, so there must be two entries at least.
    if (levels.size() < 2)
        throw std::runtime_error(Join("skill ", std::to_string(skill.SkillId), " has one level"));
    const std::size_t last = levels.size() - 1;
    for (std::size_t i = 0; i <= last; ++i) {
        // Entry 0 shows the values of entry 1 as its own, and the last entry has itself as the
        // next. With three entries, now and next are 1 and 1, then 1 and 2, then 2 and 2.
        const std::size_t now = std::max<std::size_t>(i, 1), next = std::min(i + 1, last);
        for (std::size_t s = 0; s < levels[i].SkillStatsDatas.size(); ++s) {
            // Stats are paired by position, not by key, so a later level may add stats at its end
            // but must not have fewer.
            if (s >= levels[next].SkillStatsDatas.size() || s >= levels[now].SkillStatsDatas.size()) {
                throw std::runtime_error(Join("skill ", std::to_string(skill.SkillId), " loses a stat"));
            }
            const bool isPlain = levels[i].SkillStatsDatas[s].IsConstantValue;
            const auto& current = levels[now].SkillStatsDatas[s];
            const auto& following = levels[next].SkillStatsDatas[s];
            // For entry 0 both sides are the same stat, so the comparison alone would never mark
            // it as changed. If Cooldown goes from 10 at index 1 to 8 at index 2, entry 1 shows
            // "10s" in the unchanged colour and "8s" in the changed one.
            const bool changes = i == 0 || current.Value != following.Value;
            levels[i].CurrentLevelDescriptions.push_back(
                Describe(current, GetStatUnit(current.StatsKey), i == 0 ? changed : unchanged, isPlain));
            levels[i].NextLevelDescriptions.push_back(
                Describe(following, GetStatUnit(following.StatsKey), changes ? changed : unchanged, isPlain));
        }
    }
}

}  // namespace

std::string PublishedTable(const std::string& file) {
    const auto source = ReadContent(file);
    // ReadSkills skips this many lines, so they are put back as empty ones. The 18 line breaks
    // fill indexes 0 to 17, and the first row lands at index 18.
    std::string text(file == "tables/skills.csv" ? skillHeadings : 0, '\n');
    for (const auto line : Parts(source, '\n')) {
        if (!line.starts_with('#')) text.append(Trim(line)).append("\n");
    }
    if (!text.empty()) text.pop_back();  // some tables must not end with an empty line
    return text;
}

// Describe puts the unit right behind the number, so the space in " HP" and " m" belongs to the
// unit: "50 HP", but "10s". A key without a case is shown as a bare number.
std::string_view GetStatUnit(SkillStatKey key) {
    switch (key) {
        case SkillStatKey::Cooldown:
        case SkillStatKey::Delay_Time_Per_Recovery:
        case SkillStatKey::Duration:
            return "s";
        case SkillStatKey::Total_Hp_Recovery:
        case SkillStatKey::Hp_Recovery_Per_Time:
            return " HP";
        case SkillStatKey::Shooting_Speed_Up:
        case SkillStatKey::Accuracy_Down:
        case SkillStatKey::Probability:
        case SkillStatKey::Critical_Rate_Increase:
        case SkillStatKey::Shooting_Speed_Down:
        case SkillStatKey::Energy_Percent:
        case SkillStatKey::Reduce_Resistance:
            return "%";
        case SkillStatKey::Radius:
            return " m";
        default:
            return "";
    }
}

// Rows with the same id in a run form one skill. The first row of the run sets its name, icon and
// kind, and each row adds one level.
std::vector<Shared<SkillDatabase>> ReadSkills(std::string_view text,
                                              const OrderedMap<int, std::string>& icons) {
    std::vector<Shared<SkillDatabase>> skills;
    ForEachLine(text, skillHeadings, [&](std::string_view line) {
        // Such lines are dropped before they are split, so they need not have any cells.
        if (line.starts_with('-')) return;
        const auto cells = Cells(line, 3);
        const int id = NumberIn(cells[0]);
        if (skills.empty() || skills.back()->SkillId != id) {
            const auto isKnown = [id](const auto& skill) { return skill->SkillId == id; };
            // The id differs from the last skill's, so finding it further back means that its rows
            // are torn apart: ids 1, 1, 2, 1 fail at the fourth row.
            if (std::ranges::any_of(skills, isKnown))
                throw std::runtime_error("the rows of a skill belong together");
            const auto icon = icons.find(id);
            if (icon == icons.end()) throw std::runtime_error("the skill has no icon");
            auto& skill = *skills.emplace_back(Share<SkillDatabase>());
            skill.SkillId = id;
            skill.SkillIcon = icon->second;
            // The name is the icon's file name without folder and extension: "icons/Heal.png"
            // gives "Heal".
            skill.SkillName = std::filesystem::path(icon->second).stem();
            // 0 stands for active. The cell is read from the first row of a skill only.
            skill.IsActive = NumberIn(cells[1]) == 0;
        }
        skills.back()->LevelInfo.push_back(SkillLevelIn(cells));
    });
    // Runs after all rows are in, since a level looks ahead to the next. An error here names the
    // skill, not a line.
    for (const auto& skill : skills) DescribeLevels(*skill);
    return skills;
}

// Turns the table on its side: a column is a grade and a line is a level. "5,10" and then "7,14"
// give the lists 5, 7 and 10, 14.
std::vector<Shared<ExpUpgradeItemData>> ReadExpUpgradeItems(std::string_view text) {
    std::vector<Shared<ExpUpgradeItemData>> grades;
    ForEachLine(text, 0, [&](std::string_view line) {
        const auto cells = Parts(line, ',');
        // The first line fixes the number of grades. Later lines may be shorter but not longer.
        if (grades.empty()) {
            for (std::size_t i = 0; i < cells.size(); ++i) grades.push_back(Share<ExpUpgradeItemData>());
        }
        if (cells.size() > grades.size()) throw std::runtime_error("the line has more cells than the first");
        for (std::size_t i = 0; i < cells.size(); ++i)
            grades[i]->TotalExpPerLevel.push_back(NumberIn(cells[i]));
    });
    return grades;
}

std::vector<int> ReadExpCharacter(std::string_view text) {
    std::vector<int> levels;
    ForEachLine(text, 0, [&](std::string_view line) { levels.push_back(NumberIn(line)); });
    return levels;
}

std::vector<Shared<CardRewardData>> ReadCardRewards(std::string_view text) {
    std::vector<Shared<CardRewardData>> cards;
    ForEachLine(text, 1, [&](std::string_view line) {
        const auto cells = Parts(line, ',');
        if (cells.size() < 6) throw std::runtime_error("a card needs six cells");
        cards.push_back(Share(CardRewardData{
            .Siid = NumberIn(cells[0]),
            .Grade = NumberIn(cells[1]),
            .Amount = NumberIn(cells[2]),
            .Rate = NumberIn(cells[3]),
            .MainItemType = NumberIn(cells[4]),
            .UnitType = NumberIn(cells[5]),
        }));
    });
    return cards;
}

OrderedMap<int, std::vector<Shared<VarnokRoadRewardData>>> ReadVarnokRoads(std::string_view text) {
    OrderedMap<int, std::vector<Shared<VarnokRoadRewardData>>> roads;
    int classId = 0;
    // Any usual star is below this, so the first row already counts as the start of a road and
    // raises classId to 1.
    int before = std::numeric_limits<int>::max();
    ForEachLine(text, 1, [&](std::string_view line) {
        const auto cells = Cells(line, 9);
        const auto type = static_cast<MainItemType>(NumberIn(cells[2]));
        const auto tier = Share(VarnokRoadRewardData{
            .VarnokStar = NumberIn(cells[0]),
            .IconIndex = NumberIn(cells[7]),
            .Siid = NumberIn(cells[1]),
            .Amount = NumberIn(cells[3]),
            .UnitType = NumberIn(cells[4]),
            .Grade = NumberIn(cells[6]),
            .MainItemType = type,
            .SubItemType = SubTypeOf(type, NumberIn(cells[5])),
            .ResourceAssetId = NumberIn(cells[8]),
        });
        // Stars 1, 2, 3, 1, 2 give three tiers to class 1 and two to class 2. An equal star stays
        // on the same road, so a road must begin lower than the one before it ended.
        if (tier->VarnokStar < std::exchange(before, tier->VarnokStar)) ++classId;  // the next road begins
        roads[classId].push_back(tier);
    });
    return roads;
}

std::pair<std::vector<int>, std::vector<int>> ReadPenances(std::string_view text) {
    std::pair<std::vector<int>, std::vector<int>> penances;
    const auto lines = Parts(text, '\n', Empty::Kept);
    // Starts behind the heading. A line break at the end of the text would leave an empty last
    // line and make Cells throw; PublishedTable takes it off.
    for (std::size_t i = 1; i < lines.size(); ++i) {  // here an empty line is a mistake
        const auto cells = Cells(lines[i], 2);
        penances.first.push_back(NumberIn(cells[0]));
        penances.second.push_back(NumberIn(cells[1]));
    }
    return penances;
}

DailyLoginRewardData::DailyLoginRewardData(std::string_view line) {
    const auto cells = Cells(line, 9);
    OrderDay = NumberIn(cells[0]);
    Siid = NumberIn(cells[1]);
    // The leading :: is needed because the member of the same name hides the type.
    MainItemType = static_cast<::MainItemType>(NumberIn(cells[2]));
    Quantity = NumberIn(cells[3]);
    UnitType = NumberIn(cells[4]);
    // Reads the member set above, so the main type must be assigned first.
    SubItemType = SubTypeOf(MainItemType, NumberIn(cells[5]));
    // Grades outside 1 to 5 are moved to the nearest end instead of being refused: 0 becomes 1,
    // and 7 becomes 5.
    Grade = std::clamp(NumberIn(cells[6]), 1, 5);
    ResourceAssetId = NumberIn(cells[7]);
    IsBig = NumberIn(cells[8]) != 0;
}
