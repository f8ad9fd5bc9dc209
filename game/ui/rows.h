#pragma once

#include "engine/canvas/touch_router.h"

/// All that it says; nothing while it is hidden.
std::string TextsOf(const Object& row);

/// A list on a screen: as many copies of a row as there are things. Each is filled with its own; rows that
/// are left over are hidden. A tap that was meant for one thing does not hit another that has just taken its
/// row.
///     FillRows(mails, mailTemplate, list, received, [](MailRow& row, const auto& mail) { row.Show(mail); });
template <class Row, class Things>
void FillRows(std::vector<Ref<Row>>& rows, const Ref<Row>& original, const Ref<Object>& list,
              const Things& things, const auto& fill) {
    while (rows.size() < things.size()) rows.push_back(Clone(original, list));
    for (std::size_t i = 0; i < rows.size(); ++i) {
        if (i < things.size()) {
            const auto& row = rows[i]->object;
            const auto before = TextsOf(*row);
            fill(*rows[i], things[i]);
            if (!before.empty() && TextsOf(*row) != before) TouchRouter::HoldTaps(row);
        } else {
            rows[i]->object->SetActive(false);
        }
    }
}
