/*
 * Fills a room with bots around one player. MakeBotRoom has MakeBots create the others, each with
 * a name, a class, a look and weapons that OfLevel picks near the given level; EquipmentText packs
 * those weapons into the text that the record carries.
 */
#include "rules/bots.h"

#include "engine/data/content_file.h"
#include "engine/data/random.h"
#include "engine/data/text.h"
#include "game/data/game_data.h"
#include "game/data/rcd.h"
#include "game/data/room_records.h"
#include "rules/match_length.h"

namespace {

/// Those whom a beginner meets fall sooner than he does.
std::int16_t HealthOfBot(int health, int level) {
    // Level 21 gives 0.89 of the class's health; from level 46 on it is the whole.
    constexpr float first = 0.8f, more = 0.0045f;  // at level 1, and with each further one
    return static_cast<std::int16_t>(static_cast<float>(health) *
                                     std::min(first + more * static_cast<float>(level - 1), 1.f));
}

Shared<RoomPlayerRecord> MakeBot(const Catalogue& catalogue, std::string name, int classId, int level) {
    const auto player = Share<RoomPlayerRecord>();
    player->N = std::move(name);
    player->SX = RoomPlayerRecord::bot;
    player->SR = true;
    player->CID = static_cast<std::uint8_t>(classId);
    player->HP = HealthOfBot(catalogue.classes.at(static_cast<ClassType>(classId))->Health, level);
    // What practised ones wear instead of the first look.
    constexpr std::array outfits = {0, 0, 0, 0, 6, 2000};
    // From level 10 on, four of the six entries are still 0 and keep the first look.
    player->AVI = FirstLookOf(classId, Random::Between(0, 2)) +
                  (level >= 10 ? outfits[Random::Between(0, std::ssize(outfits))] : 0);
    std::vector<Shared<ItemRecord>> weapons;
    for (const int kind : GameData::ClassDatas.at(classId)->weaponDefaultIds)
        weapons.push_back(OfLevel(catalogue, catalogue.items.at(kind), level + Random::Between(-5, 6)));
    player->WE = EquipmentText(weapons, MainItemType::Weapons);
    return player;
}

std::vector<Shared<RoomPlayerRecord>> MakeBots(const Catalogue& catalogue, const RoomPlayerRecord& player,
                                               int level, int count) {
    const auto text = ReadContent("server/bot_names.txt");
    auto names = Parts(text, '\n');
    // No bot may bear the player's own name.
    std::erase(names, player.N);
    Random::Shuffle(names);
    const int classes = static_cast<int>(catalogue.classes.size());
    std::vector<Shared<RoomPlayerRecord>> bots;
    for (int i = 0; i < count; ++i) {
        // Runs 0, 1, 1, 2, 2 and is added to the player's class, wrapping round. With 4 classes
        // and a player of class 4, the bots are of class 4, 1, 1, 2 and 2. MakeBotRoom puts the
        // two of a pair on different teams.
        const int pair = (i + 1) / 2;  // the first one is for the player
        bots.push_back(
            MakeBot(catalogue, std::string(names.at(i)), (player.CID - 1 + pair) % classes + 1, level));
        bots.back()->VarnokStarPoint =  // others have come about as far
            static_cast<int>(static_cast<float>(player.VarnokStarPoint) * Random::Between(0.4f, 1.4f));
    }
    return bots;
}

}  // namespace

Shared<ItemRecord> OfLevel(const Catalogue& catalogue, const Shared<ItemRecord>& kind, int level) {
    // Levels below 10 give grade 1, 25 gives 3, and from 30 on it stays 4.
    const int grade = std::clamp(1 + level / 10, 1, 4);
    for (const auto& [id, item] : catalogue.items) {
        if (item->IT == kind->IT && item->IST == kind->IST && item->G == grade) return item;
    }
    // Nothing of this grade exists, so the kind itself is taken.
    return kind;
}

// Writes SIID|REXP for each item of the type, with |PIID added for weapons, as in 12|0|5,13|0|6.
// No fitting item gives an empty text.
std::string EquipmentText(const std::vector<Shared<ItemRecord>>& items, MainItemType type) {
    std::string text;
    for (const auto& item : items) {
        if (item->IT != static_cast<int>(type)) continue;
        if (!text.empty()) text += ',';
        text += Join(std::to_string(item->SIID), "|", std::to_string(item->REXP));
        if (type == MainItemType::Weapons) text += Join("|", std::to_string(item->PIID));
    }
    return text;
}

RoomRecord MakeBotRoom(const Catalogue& catalogue, const RCD& settings,
                       const Shared<RoomPlayerRecord>& player, int level, GameMode mode, int team) {
    RoomRecord room;
    room.H = player->N;
    // A setting of 4 makes 7 bots, and 8 players with the one who is inserted in front.
    room.P = MakeBots(catalogue, *player, level, settings.NPPTL * 2 - 1);
    room.P.insert(room.P.begin(), player);
    // Alternates, beginning with the player, who gets team himself. The other side is 3 - team, so
    // team has to be 1 or 2. His record is shared, so the caller sees the new TI too.
    for (std::size_t i = 0; i < room.P.size(); ++i) room.P[i]->TI = i % 2 == 0 ? team : 3 - team;
    room.TM = secondsOfMatch + secondsToReport;
    room.SC = "0-0";
    room.M = NameOf(mode);
    room.GameMode = mode;
    return room;
}
