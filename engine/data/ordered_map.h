/*
 * Keeps the entries in a linked list in the order of their adding, and beside it a hash table from
 * key to list node, so that a lookup need not walk the list. Methods that add or erase must change
 * both. List nodes do not move, so iterators and references outlive additions and the erasing of
 * other entries.
 */
#pragma once

#include <list>
#include <stdexcept>
#include <unordered_map>

/// A map that is walked in the order in which its keys were added. What it holds keeps its place in memory.
template <class Key, class Value>
class OrderedMap {
public:
    using value_type = std::pair<const Key, Value>;
    using iterator = typename std::list<value_type>::iterator;
    using const_iterator = typename std::list<value_type>::const_iterator;

    OrderedMap() = default;
    OrderedMap(std::initializer_list<value_type> entries) {
        // Goes through operator[], so a key given twice keeps its first place and takes its last
        // value: a=1, b=2, a=3 is walked as a=3, b=2.
        for (const auto& [key, value] : entries) (*this)[key] = value;
    }
    // Copied places would point into the other map's list, so they are built anew for the copied
    // nodes.
    OrderedMap(const OrderedMap& other) : entries_(other.entries_) { Index(); }
    OrderedMap(OrderedMap&& other) noexcept { swap(other); }
    // Taken by value: the copy is finished before anything changes here, even when a map is
    // assigned to itself.
    OrderedMap& operator=(OrderedMap other) noexcept {
        swap(other);
        return *this;
    }
    void swap(OrderedMap& other) noexcept {
        // Swapping lists moves no node, so the places swapped along with them stay valid.
        entries_.swap(other.entries_);
        places_.swap(other.places_);
    }

    iterator begin() { return entries_.begin(); }
    iterator end() { return entries_.end(); }
    const_iterator begin() const { return entries_.begin(); }
    const_iterator end() const { return entries_.end(); }
    std::size_t size() const { return entries_.size(); }
    bool empty() const { return entries_.empty(); }

    bool contains(const Key& key) const { return places_.contains(key); }
    iterator find(const Key& key) {
        const auto place = places_.find(key);
        return place == places_.end() ? end() : place->second;
    }
    const_iterator find(const Key& key) const { return const_cast<OrderedMap*>(this)->find(key); }

    /// Throws when there is no such key.
    Value& at(const Key& key) {
        const auto found = find(key);
        if (found == end()) throw std::out_of_range("a map does not have this key");
        return found->second;
    }
    const Value& at(const Key& key) const { return const_cast<OrderedMap*>(this)->at(key); }

    /// Adds the key when it is new.
    Value& operator[](const Key& key) {
        const auto [place, isNew] = places_.try_emplace(key);
        if (isNew) place->second = entries_.emplace(end(), key, Value());
        return place->second->second;
    }

    iterator erase(const_iterator entry) {
        // The table goes first, since the key is read from the node that the next line frees.
        places_.erase(entry->first);
        return entries_.erase(entry);
    }
    std::size_t erase(const Key& key) {
        const auto found = find(key);
        if (found == end()) return 0;
        erase(found);
        return 1;
    }
    void clear() {
        entries_.clear();
        places_.clear();
    }

    // Order counts: equal pairs that were added in another order make unequal maps.
    bool operator==(const OrderedMap& other) const { return entries_ == other.entries_; }

private:
    void Index() {
        for (auto entry = begin(); entry != end(); ++entry) places_[entry->first] = entry;
    }

    std::list<value_type> entries_;
    std::unordered_map<Key, iterator> places_;
};
