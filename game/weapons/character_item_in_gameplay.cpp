/*
 * Binds an item to its holder and lights the effects that fit its enhancement level. Initialize,
 * for a match, and AttachToPoints, for an avatar, both store the item and go through
 * ShowEnhanceVfx, which gathers what it lights for SetEnhanceVfxVisible.
 */
#include "game/weapons/character_item_in_gameplay.h"

#include "game/match/player_in_gameplay.h"

COMPONENT(CharacterItemInGameplay, subItemType, vfxEnhances)

void CharacterItemInGameplay::Initialize(const Ref<IPlayerInGameplay>& owner, const Shared<ItemRecord>& item,
                                         int /*index*/) {
    this->owner = owner;
    Item = item;
    if (item) ShowEnhanceVfx(item->CurrentEnhanceLevel);
}

void CharacterItemInGameplay::AttachToPoints(const Shared<ItemRecord>& item, const AvatarSockets&) {
    Item = item;
    if (item) ShowEnhanceVfx(item->CurrentEnhanceLevel);
}

// Four kinds of effects take turns: one for each five levels from 5 to 24.
void CharacterItemInGameplay::ShowEnhanceVfx(int enhanceLevel) {
    if (vfxEnhances.size() < 2) return;
    // Level 12 gives 12 / 5 - 1 = 1, which lights the effects 1, 5, 9 and so on; -1 matches none.
    const int kind = std::abs(enhanceLevel) < 5 ? -1 : enhanceLevel / 5 - 1;
    for (std::size_t i = 0; i < vfxEnhances.size(); ++i) {
        const bool isOn = static_cast<int>(i % 4) == kind;
        vfxEnhances[i]->SetActive(isOn);
        if (isOn) activeEnhanceVfx.push_back(vfxEnhances[i]);
    }
}

void CharacterItemInGameplay::SetEnhanceVfxVisible(bool visible) {
    for (const auto& effect : activeEnhanceVfx) effect->SetActive(visible);
}

void CharacterItemInGameplay::HangOn(const Ref<Object>& socket) { object->SetParent(socket); }
