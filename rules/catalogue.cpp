/*
 * Loads all the tables in the constructor and keeps them for lookup by key. Items are read first,
 * because offers, crates, class stats and daily logins are then checked against them. A repeated
 * item or an unknown id throws with the name of the table, so no half-read catalogue comes into
 * being.
 */
#include "rules/catalogue.h"

#include "engine/data/record.h"
#include "engine/data/table.h"
#include "engine/data/text.h"
#include "game/data/shop_records.h"

RECORD(ClassStats, classType, Health, WeaponSlots, StartItems, SpareItems)
RECORD(BoxContent, Box, SID, UN, Weight)
RECORD(QuestKind, ID, Target, M, For, Gold, Gems)
RECORD(MatchReward, Outcome, Experience, Gold, SkillPoints, Stars)

Catalogue::Catalogue() {
    for (const auto& item : ReadTable<ItemRecord>("tables/items.csv")) {
        item->UpdateData();
        // The exchange stores the item and returns what was there; a new entry holds null, so
        // anything else means a duplicate SIID.
        if (std::exchange(items[item->SIID], item))
            throw std::runtime_error(
                Join("tables/items.csv: there are two items ", std::to_string(item->SIID)));
    }
    const auto find = [this](const std::string& file, int id) -> const ItemRecord& {
        const auto found = items.find(id);
        if (found == items.end())
            throw std::runtime_error(Join(file, ": there is no item ", std::to_string(id)));
        return *found->second;
    };

    shop = ReadTable<OfferRecord>("tables/shop.csv");
    for (const auto& entry : shop) {
        // These fields of an offer are overwritten from its item, whatever the shop table says.
        const auto& item = find("tables/shop.csv", entry->SID);
        entry->RES = item.RES;
        entry->IT = item.IT;
        entry->IST = item.IST;
        entry->G = item.G;
        entry->UT = item.UT;
    }
    for (const auto& content : ReadTable<BoxContent>("tables/boxes.csv")) {
        // Called for its check alone; the item is not needed.
        find("tables/boxes.csv", content->SID);
        boxes[content->Box].push_back(content);
    }
    for (const auto& quest : ReadTable<QuestKind>("tables/quests.csv")) quests[quest->ID] = quest;
    for (const auto& reward : ReadTable<MatchReward>("tables/match_rewards.csv"))
        matchRewards[reward->Outcome] = reward;
    for (const auto& stats : ReadTable<ClassStats>("tables/class_stats.csv")) {
        for (const auto* ids : {&stats->StartItems, &stats->SpareItems}) {
            for (const int id : *ids) find("tables/class_stats.csv", id);
        }
        classes[stats->classType] = stats;
    }

    const auto text = PublishedTable("tables/daily_login.csv");
    const auto days = Parts(text, '\n');
    // Starts at 1 to skip the first line. Each line is parsed to check its item, but kept as text.
    for (std::size_t i = 1; i < days.size(); ++i) {
        find("tables/daily_login.csv", DailyLoginRewardData(days[i]).Siid);
        dailyLogin.emplace_back(days[i]);
    }
}

// Ids run in pairs: class 1 has 100001 and 100002 for sex 0 and 1, class 2 starts at 100003.
int FirstLookOf(int classId, int sex) { return 100001 + (classId - 1) * 2 + sex; }
