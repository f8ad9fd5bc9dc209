#pragma once

#include "engine/canvas/image.h"
#include "engine/canvas/shape.h"
#include "engine/canvas/text.h"
#include "engine/data/date_time.h"
#include "engine/time/routine.h"
#include "game/core/string_key.h"

using ItemRecord = struct Data3;

ENUM(ItemStatsKey, None = -1, Class, Level, Critical, Fire_Speed, Accuracy, Bullet, Durability, Bonus,
     Cooldown, Effective_Time, Description, Damage, Shared_By = 100)

/// A row of an item card: one thing about the item. It hides when the item has no such thing.
class ItemStatInformation : public Component {
public:
    void Show(const Shared<ItemRecord>& item);

    /// Of the card that is being drawn; every other row has a stripe.
    static inline int VisibleRowCount = 0;

private:
    /// False when there is nothing to say.
    bool Draw(ItemRecord& item);
    bool DrawClass(const ItemRecord& item);
    bool DrawWeaponStat(const ItemRecord& item, const std::string& key);
    bool DrawDurability(ItemRecord& item);
    bool DrawCooldown(const ItemRecord& item);
    bool DrawBonus(const ItemRecord& item);
    void SetTitle(TextKey key);
    void SetText(std::string text, bool isWarning = false);
    void SetStat(const ItemRecord& item, const std::string& key);
    void ShowRemaining(TimeSpan remaining);
    Routine StatCountdownRoutine(TimeSpan remaining);

    Ref<Shape> background;
    ::ItemStatsKey itemStatsKey = ::ItemStatsKey::None;
    Ref<Text> statTitleText;
    Ref<Text> statText;
    Color statTextDefaultColor;
    Color statTextWarningColor;
    std::vector<std::string> gradeColors;  // of bonuses, by grade
    std::string statBonusColor = "#37FF58";
    Ref<Image> classIcon;
    TimeSpan lastHour;  // counted down while it is shown; zero: nothing is
    Routine countdown;
};
