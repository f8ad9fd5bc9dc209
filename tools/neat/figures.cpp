/*
 * Compares numbers on the screen with the player's data and reports those that are wrong in two
 * looks running. Truth recognizes a text by the end of its path and gives nothing for one it
 * cannot judge.
 */
#include "tools/neat/figures.h"

#include "engine/canvas/text.h"
#include "engine/data/format.h"
#include "game/common/common_utils.h"
#include "game/core/app_state.h"
#include "game/data/character_records.h"
#include "game/data/item_records.h"
#include "game/inventory/inventory_slot_item.h"
#include "game/net/network_manager.h"

namespace {

Shared<ItemRecord> Owned(std::int64_t id) {
    for (const auto& [tab, things] : NetworkManager::PlayerData->InventoryItemDatas)
        for (const auto& item : things ? *things : std::vector<Shared<ItemRecord>>())
            if (item->PIID == id) return item;
    return nullptr;
}

/// What the text should say, if that is known.
std::optional<std::string> Truth(const Text& text) {
    const auto path = text.object->Path();
    if (path.ends_with("Money/Gold/Amount")) return CommonUtils::FormatAmount(NetworkManager::PlayerData->G);
    if (path.ends_with("Money/Gems/Amount")) return CommonUtils::FormatAmount(AppState::GemBalance);
    const auto cell = text.object->GetAbove<InventorySlotItem>();
    const auto item = cell && cell->Item && cell->Item->PIID > 0 ? Owned(cell->Item->PIID) : nullptr;
    // A single thing is not judged.
    if (item && path.ends_with("Marks/Count") && item->UN > 1) return std::to_string(item->UN);
    if (item && path.ends_with("Marks/Level/Label")) {
        // Keeps what stands before the digits: "Lv. 12" gives 4, so "Lv. " stays and the true
        // level follows. With digits alone, npos + 1 is 0 and nothing is kept.
        const auto end = text.text.find_last_not_of("0123456789") + 1;
        return text.text.substr(0, end) + std::to_string(item->CurrentEnhanceLevel);
    }
    return {};
}

}  // namespace

void Figures::Watch(const std::vector<Seen>& all) {
    std::set<std::string> doubtful;
    if (!NetworkManager::PlayerData) return;
    for (const auto& seen : all) {
        const auto text = seen.graphic.As<Text>();
        if (!text || seen.alpha < 0.5f) continue;
        const auto truth = Truth(*text);
        if (!truth || *truth == text->text) continue;
        // Contains both values, so a number that is still counting gives another entry each time
        // and is not reported.
        const auto place = Format("{0} {1} for {2}", text->object->Path(), text->text, *truth);
        if (doubtful_.contains(place)) report_("is not so", place);
        doubtful.insert(place);
    }
    // Replaced as a whole, so a difference that was absent once has to appear twice again.
    doubtful_ = std::move(doubtful);
}
