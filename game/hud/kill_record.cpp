/*
 * Fills one line of the kill list with both names in team colours and the picture of the weapon,
 * then shows it. If the local player did it, the matching quest events are triggered too.
 */
#include "game/hud/kill_record.h"

#include "engine/data/lookup.h"
#include "game/core/game_event_hub.h"
#include "game/data/item_look.h"
#include "game/data/weapon_kinds.h"
#include "game/net/network_manager.h"
#include "game/weapons/character_item_in_gameplay.h"
#include "game/weapons/item_icon.h"
#include "rules/quests.h"

COMPONENT(KillRecord, playerKillText, weaponIcon, dieByFalling, playerKilledText, colorGradientsPreset,
          ownGround)

void KillRecord::Show(const std::string& killerName, int weaponKind, const std::string& victimName) {
    // Players who have left are not known any more.
    const auto& players = NetworkManager::Instance->PlayersInRoom;
    // Either may be null; hasTeam turns that away before anything is read from it.
    const auto killer = Lookup(players, killerName), victim = Lookup(players, victimName);
    const auto hasTeam = [this](const Shared<CharacterRecord>& player) {
        return player && player->TI >= 1 && player->TI <= std::ssize(colorGradientsPreset);
    };
    // Teams count from 1 and the gradients from 0, so team 2 takes entry 1. A team outside the
    // presets leaves the line as it was.
    if (!hasTeam(killer) || !hasTeam(victim)) return;
    const auto write = [this](Text& text, const CharacterRecord& player) {
        text.text = player.N;
        text.gradient = colorGradientsPreset[static_cast<std::size_t>(player.TI - 1)];
    };
    write(*playerKillText, *killer);
    write(*playerKilledText, *victim);

    // Beating oneself is not an own kill: no ground is lit and no quest counts.
    const bool isOwn = killerName == NetworkManager::PlayerData->N && killerName != victimName;
    ownGround->SetActive(isOwn);
    ShowWeapon(*killer, weaponKind);
    object->SetActive(true);
    object->MoveLast();
    if (!isOwn) return;
    const auto item = ItemLook(weaponKind)->Prefab;
    const auto weapon = item ? item->Get<CharacterItemInGameplay>() : nullptr;
    // Without a weapon component the quests are looked up with a default SubItemType.
    for (const auto quest :
         QuestsOfKill(static_cast<ClassType>(victim->CID), weapon ? weapon->subItemType : SubItemType()))
        GameEventHub::Trigger(quest, CountedEventArgs{.Event = quest});
}

void KillRecord::ShowWeapon(const CharacterRecord& killer, int weaponKind) {
    weaponIcon->sprite = weaponKind == FallDeathWeaponKind ? dieByFalling : WeaponIcon(killer, weaponKind);
    // With no picture the image is switched off, and it comes back on with the next one found.
    weaponIcon->SetEnabled(weaponIcon->sprite != nullptr);
}
