#pragma once

#include <deque>

#include "game/hud/buff_icon.h"

/// The two rows of icons of what helps and what harms the local player.
class BuffList : public Component {
public:
    Ref<BuffIcon> ShowBuffIcon(BuffType type, float duration, bool emptyCountdown, bool keepExisting);
    void RemoveBuffIcon(BuffType type);
    void ReturnBuffIcon(const Ref<BuffIcon>& icon);
    /// For a new life: only what the character always has stays.
    void ResetBuffIcons();
    /// None when it is not shown.
    Ref<BuffIcon> Find(BuffType type) const;

private:
    struct Row {
        const Ref<Object>& object;
        std::vector<Ref<BuffIcon>>& icons;
    };
    Row RowOf(BuffType type);
    static void ShowUsed(const Row& row) { row.object->SetActive(!row.icons.empty()); }

    Ref<BuffIcon> buffIconPrefab;
    Ref<Object> buffObject, debuffObject;

    std::vector<Ref<BuffIcon>> shownBuffIcons, shownDebuffIcons;  // the oldest first
    std::deque<Ref<BuffIcon>> buffIconPool;
};
