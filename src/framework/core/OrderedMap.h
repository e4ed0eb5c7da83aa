#pragma once

#include <functional>
#include <initializer_list>
#include <memory>
#include <optional>
#include <stdexcept>
#include <unordered_map>
#include <utility>
#include <vector>

/// A map that keeps the order of insertion. The slot of a removed entry is reused by the next insertion, the
/// last freed one first; level rules rely on this order.
/// References to values are valid until the next insertion. Don't insert or remove entries while iterating;
/// iterate over a copy of `Keys()` or `Values()` instead.
template <class K, class V, class Hash = std::hash<K>>
class OrderedMap {
 public:
  using Entry = std::pair<const K, V>;

  template <class Map, class Value>
  class Walker {
   public:
    using difference_type = std::ptrdiff_t;
    using value_type = Value;
    using reference = Value&;
    using pointer = Value*;
    using iterator_category = std::forward_iterator_tag;

    Walker() = default;
    Walker(Map* map, size_t slot) : _map(map), _slot(slot) { SkipFree(); }
    reference operator*() const { return *_map->_slots[_slot]; }
    pointer operator->() const { return &*_map->_slots[_slot]; }
    Walker& operator++() {
      ++_slot;
      SkipFree();
      return *this;
    }
    Walker operator++(int) {
      Walker before = *this;
      ++*this;
      return before;
    }
    bool operator==(const Walker& other) const { return _slot == other._slot; }

   private:
    void SkipFree() {
      while (_slot < _map->_slots.size() && !_map->_slots[_slot]) ++_slot;
    }
    Map* _map = nullptr;
    size_t _slot = 0;
  };
  using iterator = Walker<OrderedMap, Entry>;
  using const_iterator = Walker<const OrderedMap, const Entry>;
  using value_type = Entry;

  OrderedMap() = default;
  OrderedMap(std::initializer_list<Entry> entries) {
    for (const Entry& entry : entries) Set(entry.first, entry.second);
  }
  OrderedMap(const OrderedMap& other) : _slots(other._slots), _free(other._free) {
    if (other._index) _index = std::make_unique<Index>(*other._index);
  }
  OrderedMap(OrderedMap&& other) noexcept { swap(other); }
  OrderedMap& operator=(const OrderedMap& other) {
    OrderedMap copy(other);
    swap(copy);
    return *this;
  }
  OrderedMap& operator=(OrderedMap&& other) noexcept {
    OrderedMap taken(std::move(other));
    swap(taken);
    return *this;
  }
  void swap(OrderedMap& other) noexcept {
    _slots.swap(other._slots);
    _free.swap(other._free);
    _index.swap(other._index);
  }

  size_t size() const { return _slots.size() - _free.size(); }
  bool empty() const { return size() == 0; }
  iterator begin() { return iterator(this, 0); }
  iterator end() { return iterator(this, _slots.size()); }
  const_iterator begin() const { return const_iterator(this, 0); }
  const_iterator end() const { return const_iterator(this, _slots.size()); }

  bool Contains(const K& key) const { return Find(key); }
  /// Returns the value, or null.
  V* Find(const K& key) {
    const size_t slot = SlotOf(key);
    return slot == _slots.size() ? nullptr : &_slots[slot]->second;
  }
  const V* Find(const K& key) const { return const_cast<OrderedMap*>(this)->Find(key); }
  /// Returns the value, or the given default.
  V Get(const K& key, V otherwise = V()) const {
    const V* value = Find(key);
    return value ? *value : std::move(otherwise);
  }
  V& At(const K& key) {
    if (V* value = Find(key)) return *value;
    throw std::out_of_range("no such key in the map");
  }
  const V& At(const K& key) const { return const_cast<OrderedMap*>(this)->At(key); }
  V& operator[](const K& key) {
    if (V* value = Find(key)) return *value;
    return Insert(key, V());
  }
  /// Inserts or replaces. A replaced value keeps its position.
  void Set(const K& key, V value) {
    if (V* old = Find(key)) {
      *old = std::move(value);
    } else {
      Insert(key, std::move(value));
    }
  }
  /// Inserts only new keys. Returns whether the key was new.
  bool Add(const K& key, V value) {
    if (Contains(key)) return false;
    Insert(key, std::move(value));
    return true;
  }
  bool Remove(const K& key) {
    const size_t slot = SlotOf(key);
    if (slot == _slots.size()) return false;
    // Before the entry is removed, since the key may be part of it.
    if (_index) _index->erase(key);
    _slots[slot].reset();
    _free.push_back(slot);
    return true;
  }
  void Clear() {
    _slots.clear();
    _free.clear();
    _index.reset();
  }
  std::vector<K> Keys() const {
    std::vector<K> keys;
    keys.reserve(size());
    for (const Entry& entry : *this) keys.push_back(entry.first);
    return keys;
  }
  std::vector<V> Values() const {
    std::vector<V> values;
    values.reserve(size());
    for (const Entry& entry : *this) values.push_back(entry.second);
    return values;
  }

 private:
  using Index = std::unordered_map<K, size_t, Hash>;
  /// Up to this size, linear search is faster than an index and needs less memory.
  static constexpr size_t fewSlots = 8;

  /// Returns the size of _slots if there is no such key.
  size_t SlotOf(const K& key) const {
    if (_index) {
      const auto found = _index->find(key);
      return found == _index->end() ? _slots.size() : found->second;
    }
    size_t slot = 0;
    while (slot < _slots.size() && !(_slots[slot] && _slots[slot]->first == key)) ++slot;
    return slot;
  }
  V& Insert(const K& key, V value) {
    size_t slot = _slots.size();
    if (_free.empty()) {
      _slots.emplace_back();
    } else {
      slot = _free.back();
      _free.pop_back();
    }
    _slots[slot].emplace(key, std::move(value));
    if (_index) {
      _index->emplace(key, slot);
    } else if (_slots.size() > fewSlots) {
      _index = std::make_unique<Index>();
      for (size_t i = 0; i < _slots.size(); ++i) {
        if (_slots[i]) _index->emplace(_slots[i]->first, i);
      }
    }
    return _slots[slot]->second;
  }

  /// Declared as nothrow movable, because a growing vector would otherwise copy all entries.
  struct Slot : std::optional<Entry> {
    Slot() = default;
    Slot(const Slot&) = default;
    Slot(Slot&& other) noexcept : std::optional<Entry>(std::move(other)) {}
  };

  std::vector<Slot> _slots;
  std::vector<size_t> _free;
  /// Null while there are few entries.
  std::unique_ptr<Index> _index;
};
