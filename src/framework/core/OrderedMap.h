#pragma once

#include <bit>
#include <cstdint>
#include <initializer_list>
#include <new>
#include <stdexcept>
#include <utility>
#include <vector>

#include "framework/core/KeyHash.h"

/// A map that iterates in the order of insertion, except that new entries fill the places of removed ones,
/// the last removed first.
/// References to values are valid until the next insertion or the removal of their entry. Don't insert or
/// remove entries while iterating; iterate over a copy of `Keys()` or `Values()` instead.
template <class K, class V, class Hash = KeyHash<K>>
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
  OrderedMap(const OrderedMap& other) = default;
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
    std::swap(_indexed, other._indexed);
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
    _slots[slot].Empty();
    _free.push_back(slot);
    return true;
  }
  void Clear() {
    _slots.clear();
    _free.clear();
    _index.clear();
    _indexed = 0;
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
  /// Up to this size, linear search is faster than an index and needs less memory.
  static constexpr size_t fewSlots = 8;

  /// Returns the size of _slots if there is no such key.
  size_t SlotOf(const K& key) const {
    if (_index.empty()) {
      size_t slot = 0;
      while (slot < _slots.size() && !(_slots[slot] && _slots[slot]->first == key)) ++slot;
      return slot;
    }
    for (size_t place = PlaceOf(key); _index[place] != 0; place = NextPlace(place)) {
      const size_t slot = _index[place] - 1;
      if (_slots[slot] && _slots[slot]->first == key) return slot;
    }
    return _slots.size();
  }
  V& Insert(const K& key, V value) {
    size_t slot = _slots.size();
    if (_free.empty()) {
      _slots.emplace_back();
    } else {
      slot = _free.back();
      _free.pop_back();
    }
    _slots[slot].Fill(key, std::move(value));
    if (_slots.size() > fewSlots) AddToIndex(slot);
    return _slots[slot]->second;
  }

  size_t PlaceOf(const K& key) const {
    const uint64_t mixed = Hash()(key) * 0x9E3779B97F4A7C15;
    return (mixed ^ mixed >> 32) & (_index.size() - 1);
  }
  size_t NextPlace(size_t place) const { return (place + 1) & (_index.size() - 1); }
  void AddToIndex(size_t slot) {
    if (2 * (_indexed + 1) > _index.size()) {
      _index.assign(std::bit_ceil(4 * _slots.size()), 0);
      _indexed = 0;
      for (size_t i = 0; i < _slots.size(); ++i) {
        if (_slots[i]) AddToIndex(i);
      }
      return;
    }
    size_t place = PlaceOf(_slots[slot]->first);
    while (_index[place] != 0) place = NextPlace(place);
    _index[place] = slot + 1;
    ++_indexed;
  }

  /// An optional entry. std::optional compiles far more slowly, and nearly every file uses maps.
  class Slot {
   public:
    Slot() {}
    Slot(const Slot& other) {
      if (other) new (&_entry) Entry(*other);
      _isFilled = other._isFilled;
    }
    /// Declared noexcept, because a growing vector would otherwise copy all entries.
    Slot(Slot&& other) noexcept {
      if (other) new (&_entry) Entry(std::move(*other));
      _isFilled = other._isFilled;
    }
    Slot& operator=(const Slot&) = delete;
    ~Slot() { Empty(); }
    void Fill(const K& key, V&& value) {
      new (&_entry) Entry(key, std::move(value));
      _isFilled = true;
    }
    void Empty() {
      if (std::exchange(_isFilled, false)) _entry.~Entry();
    }
    explicit operator bool() const { return _isFilled; }
    Entry& operator*() { return _entry; }
    const Entry& operator*() const { return _entry; }
    Entry* operator->() { return &_entry; }
    const Entry* operator->() const { return &_entry; }

   private:
    union {
      Entry _entry;
    };
    bool _isFilled = false;
  };

  std::vector<Slot> _slots;
  std::vector<size_t> _free;
  /// A hash table with linear probing: slot numbers plus 1, or 0 for a free place. Empty while there are few
  /// slots. The places of removed entries stay in use until the table is rebuilt; SlotOf compares the key in
  /// the slot.
  std::vector<uint32_t> _index;
  /// The number of places in use.
  size_t _indexed = 0;
};
