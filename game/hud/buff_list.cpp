/*
 * Keeps the shown icons in two rows, one for what helps and one for what harms, and uses finished
 * icons again through a pool. ShowBuffIcon takes an icon out of the pool into a row and
 * ReturnBuffIcon brings it back, also when the icon's own time ends. Both then show or hide the
 * row's object by whether it holds icons.
 */
#include "game/hud/buff_list.h"

COMPONENT(BuffList, buffIconPrefab, buffObject, debuffObject)

BuffList::Row BuffList::RowOf(BuffType type) {
    if (type <= BuffType::Buff_Auto_Heal) return {buffObject, shownBuffIcons};
    return {debuffObject, shownDebuffIcons};
}

Ref<BuffIcon> BuffList::ShowBuffIcon(BuffType type, float duration, bool emptyCountdown, bool keepExisting) {
    if (!keepExisting) RemoveBuffIcon(type);
    const auto row = RowOf(type);
    if (buffIconPool.empty()) buffIconPool.push_back(Clone(buffIconPrefab, row.object));
    const auto icon = buffIconPool.front();
    buffIconPool.pop_front();
    icon->object->SetParent(row.object);
    row.icons.push_back(icon);
    ShowUsed(row);
    icon->ShowBuff(type, duration, emptyCountdown);
    return icon;
}

Ref<BuffIcon> BuffList::Find(BuffType type) const {
    for (const auto* icons : {&shownBuffIcons, &shownDebuffIcons}) {
        const auto found = std::ranges::find(*icons, type, [](const auto& icon) { return icon->BuffType; });
        if (found != icons->end()) return *found;
    }
    return nullptr;
}

void BuffList::RemoveBuffIcon(BuffType type) {
    if (const auto icon = Find(type)) ReturnBuffIcon(icon);
}

void BuffList::ReturnBuffIcon(const Ref<BuffIcon>& icon) {
    const auto returned = icon;  // the reference may lie in the row
    const auto row = RowOf(returned->BuffType);
    // An icon missing from its row has been returned already. Stopping here keeps it from entering
    // the pool twice and serving two effects at once.
    if (std::erase(row.icons, returned) == 0) return;
    returned->Stop();
    buffIconPool.push_back(returned);
    ShowUsed(row);
}

void BuffList::ResetBuffIcons() {
    while (!shownDebuffIcons.empty()) ReturnBuffIcon(shownDebuffIcons.front());
    // Refresh sends icons with limited time back, which erases them from this row, so the loop
    // walks a copy.
    for (const auto& icon : std::vector(shownBuffIcons)) icon->Refresh();
}
