#pragma once

#include "engine/object/object.h"

/// The card with this number. Cards are copied from the original when a list is longer than any before.
template <class Card>
Ref<Card> GetOrCreateItem(std::size_t index, std::vector<Ref<Card>>& cards, const Ref<Card>& original,
                          const Ref<Object>& parent) {
    while (index >= cards.size()) cards.push_back(Clone(original, parent));
    return cards[index];
}

/// Hides the cards that a list needs no more.
template <class Card>
void HideFrom(std::size_t count, const std::vector<Ref<Card>>& cards) {
    for (; count < cards.size(); ++count) cards[count]->object->SetActive(false);
}
