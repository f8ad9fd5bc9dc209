#pragma once

#include "engine/object/object.h"

/// A list on a screen: as many copies of a row as there are things. Each is filled with its own; rows that
/// are left over are hidden.
///     FillRows(mails, mailTemplate, list, received, [](MailRow& row, const auto& mail) { row.Show(mail); });
template <class Row, class Things>
void FillRows(std::vector<Ref<Row>>& rows, const Ref<Row>& original, const Ref<Object>& list,
              const Things& things, const auto& fill) {
    while (rows.size() < things.size()) rows.push_back(Clone(original, list));
    for (std::size_t i = 0; i < rows.size(); ++i) {
        if (i < things.size()) {
            fill(*rows[i], things[i]);
        } else {
            rows[i]->object->SetActive(false);
        }
    }
}
