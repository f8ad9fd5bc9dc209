/*
 * Draws one socket from its kind, the gem in it and, for worn sockets, the hero's level. Init and
 * SetItem both end in Refresh, which works out the lock anew and sets the pictures and buttons
 * from it. Taps go back to the owner through onAction. Nothing here listens for a new level, so
 * the owner has to call Refresh when the hero gains one.
 */
#include "game/inventory/gem_socket_item.h"

#include "engine/data/format.h"
#include "game/core/localize_system.h"
#include "game/data/item_look.h"
#include "game/data/remote_config_manager.h"
#include "game/net/network_manager.h"
#include "game/texts/change_character_panel.h"
#include "game/texts/toast_manager.h"
#include "game/ui/toast_manager.h"

COMPONENT(GemSocketItem, icon, lockSprite, socketSlotVfx, removeButton, lockLevel, lockLevelText,
          Click_SelectGemSlot, Click_RemoveGem)

void GemSocketItem::Init(int index, GemSlotKind kind, const Shared<ItemRecord>& gem, Action onAction) {
    // Index and kind come before SetItem, because the Refresh inside it reads both.
    SocketIndex = index;
    slotKind = kind;
    this->onAction = std::move(onAction);
    SetItem(gem);
}

void GemSocketItem::SetItem(const Shared<ItemRecord>& gem) {
    Gem = gem;
    Refresh();
}

int GemSocketItem::LevelNeeded() const {
    const auto& levels = RemoteConfigManager::Config->LUSGS;
    // A socket beyond the configured list asks for the largest int, so a worn one stays locked
    // instead of reading past the end.
    return SocketIndex < std::ssize(levels) ? levels[SocketIndex] : std::numeric_limits<int>::max();
}

void GemSocketItem::Refresh() {
    const bool isWorn = slotKind == GemSlotKind::Socket_Slot;
    isLocked = isWorn && NetworkManager::PlayerData->CurrentCharacterLevel < LevelNeeded();
    icon->object->SetActive(isLocked || Gem);
    // The lock fills its picture, gems do not.
    icon->object->SetLocalScale(Vec3{1, 1, 1} * (isLocked ? 0.6f : 1));
    lockLevel->SetActive(isLocked);
    lockLevelText->text = Format(LocalizeSystem::GetText(StringKey::Title_level), LevelNeeded());
    if (isLocked) {
        icon->sprite = lockSprite;
    } else if (Gem) {
        icon->sprite = Texture::Load(ItemLook(Gem->ResourceAssetId)->ItemIcon);
    }
    socketSlotVfx->SetActive(!isLocked && !Gem);
    // Worn sockets show this button only after Select; those for combining show it as soon as a
    // gem lies in them.
    removeButton->SetActive(!isWorn && Gem);
}

void GemSocketItem::Select() {
    if (Gem) removeButton->SetActive(true);
}

void GemSocketItem::Deselect() { removeButton->SetActive(false); }

void GemSocketItem::Click_SelectGemSlot() {
    constexpr int silentSocket = 5;  // of those for combining
    if (isLocked) return ToastManager::Say(StringKey::Toast_level_unlock_socket_gem_slot, LevelNeeded());
    if (slotKind == GemSlotKind::Combine_Slot && SocketIndex == silentSocket) return;
    onAction(SlotActionType::Click, this);
}

void GemSocketItem::Click_RemoveGem() { onAction(SlotActionType::Remove, this); }
