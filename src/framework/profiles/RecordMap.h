#pragma once

#include <algorithm>
#include <memory>
#include <string>

#include "framework/core/UnknownMembers.h"
#include "framework/profiles/DescribedValues.h"

/// Common interface of all record maps, for copying and comparing whole documents.
class SharedRecords : public FieldLink {
 public:
  /// Identifies the shared records: equal for all maps that share them. `VisitOwn` describes the other
  /// records.
  virtual const void* Shared() const = 0;
  virtual void VisitOwn(Fields& fields) const = 0;
  /// other must have the same class.
  virtual void CopyFrom(const SharedRecords& other) = 0;
};

/// Sum of the records in a `RecordMap`. Specialise it for records that have a sum.
template <class T>
struct RecordSum {
  void Add(const T& record) {}
  void Subtract(const T& record) {}
};

/// A map for large numbers of player records, such as one for each played level. Copy-on-write: copies of the
/// map share records, and `Get` copies a shared record before it is changed.
template <class T>
class RecordMap : public SharedRecords {
 public:
  using Record = std::shared_ptr<T>;
  using Records = OrderedMap<std::string, Record>;
  using Entry = std::pair<const std::string&, const T&>;

  /// Iterates over the shared records, then over the others.
  class Walker {
   public:
    Walker(const RecordMap& map, typename Records::const_iterator shared,
           typename Records::const_iterator own)
        : _map(&map), _shared(shared), _own(own) {
      SkipHidden();
    }
    Entry operator*() const {
      if (_shared == _map->_shared->All.end()) return {_own->first, *_own->second};
      const Record* own = _map->_own.Find(_shared->first);
      return {_shared->first, own ? **own : *_shared->second};
    }
    Walker& operator++() {
      _shared == _map->_shared->All.end() ? ++_own : ++_shared;
      SkipHidden();
      return *this;
    }
    bool operator==(const Walker& other) const { return _shared == other._shared && _own == other._own; }

   private:
    void SkipHidden() {
      const auto isRemoved = [this](const std::string& id) {
        const Record* own = _map->_own.empty() ? nullptr : _map->_own.Find(id);
        return own && !*own;
      };
      while (_shared != _map->_shared->All.end() && isRemoved(_shared->first)) ++_shared;
      if (_shared != _map->_shared->All.end()) return;
      while (_own != _map->_own.end() && (!_own->second || _map->_shared->All.Contains(_own->first))) ++_own;
    }
    const RecordMap* _map;
    typename Records::const_iterator _shared, _own;
  };

  RecordMap() = default;
  RecordMap(Records records) { Share(std::move(records)); }
  RecordMap(std::initializer_list<typename Records::Entry> records) : RecordMap(Records(records)) {}
  RecordMap(const RecordMap& other) : SharedRecords(other), _shared(other._shared) {
    for (const auto& [id, record] : other._own) _own.Set(id, record ? CopyOf(*record) : nullptr);
  }
  RecordMap& operator=(const RecordMap& other) {
    RecordMap copy(other);
    _shared.swap(copy._shared);
    _own.swap(copy._own);
    return *this;
  }

  Walker begin() const { return {*this, _shared->All.begin(), _own.begin()}; }
  Walker end() const { return {*this, _shared->All.end(), _own.end()}; }
  bool empty() const { return begin() == end(); }
  size_t size() const { return Keys().size(); }
  std::vector<std::string> Keys() const {
    std::vector<std::string> keys;
    for (const auto& [id, record] : *this) keys.push_back(id);
    return keys;
  }

  /// Fast also for large maps, because the sum of the shared records is stored.
  RecordSum<T> Sum() const {
    RecordSum<T> sum = _shared->Sum;
    for (const auto& [id, record] : _own) {
      if (const Record* shared = _shared->All.Find(id)) sum.Subtract(**shared);
      if (record) sum.Add(*record);
    }
    return sum;
  }

  /// Returns the record for reading, or null. Valid until the map changes.
  const T* Find(const std::string& id) const {
    const Record* record = _own.Find(id);
    if (!record) record = _shared->All.Find(id);
    return record ? record->get() : nullptr;
  }
  /// Returns the record for writing, or null.
  Record Get(const std::string& id) {
    if (const Record* own = _own.Find(id)) return *own;
    const Record* shared = _shared->All.Find(id);
    if (!shared) return nullptr;
    _own.Set(id, CopyOf(**shared));
    return _own.At(id);
  }
  void Set(const std::string& id, Record record) { _own.Set(id, std::move(record)); }
  void Remove(const std::string& id) {
    if (_shared->All.Contains(id)) {
      _own.Set(id, nullptr);
    } else {
      _own.Remove(id);
    }
  }
  /// Uses the shared records of `likely` where they are equal, or makes all records shared if there are too
  /// many differences. Later copies are then cheap. Records returned by earlier `Get` calls must not be
  /// changed afterwards.
  void ShareAll(const RecordMap& likely) {
    constexpr size_t few = 50;
    Records changed;
    for (const auto& [id, record] : *this) {
      const Record* known = likely._shared->All.Find(id);
      if (!known || !IsExactly(record, **known)) changed.Set(id, CopyOf(record));
      if (changed.size() > few) break;
    }
    for (const auto& [id, record] : likely._shared->All) {
      if (changed.size() > few) break;
      if (!Find(id)) changed.Set(id, nullptr);
    }
    if (changed.size() <= few) {
      _shared = likely._shared;
      _own = std::move(changed);
    } else if (!_own.empty()) {
      Share(All());
    }
  }

  /// Compares the records with `IsEqual`, which may ignore some of their values.
  bool HasSameValues(const RecordMap& other) const {
    if (_shared == other._shared) {
      const auto isSame = [&](const auto& entry) {
        const T *mine = Find(entry.first), *others = other.Find(entry.first);
        return mine == others || (mine && others && mine->IsEqual(others));
      };
      return std::all_of(_own.begin(), _own.end(), isSame) &&
             std::all_of(other._own.begin(), other._own.end(), isSame);
    }
    size_t count = 0;
    for (const auto& [id, record] : *this) {
      const T* others = other.Find(id);
      if (!others || !record.IsEqual(others)) return false;
      ++count;
    }
    return count == other.size();
  }

  const void* Shared() const override { return _shared.get(); }
  void VisitOwn(Fields& fields) const override {
    Records own = _own;
    fields.Visit(own);
  }
  void CopyFrom(const SharedRecords& other) override { *this = static_cast<const RecordMap&>(other); }
  void VisitAsData(Fields& fields) override {
    Records all;
    if (!fields.IsReading()) all = All();
    fields.Visit(all);
    if (fields.IsReading()) Share(std::move(all));
  }

 private:
  static bool IsExactly(const T& one, const T& other) {
    return &one == &other ||
           (!UnknownMembers::Of(one) && !UnknownMembers::Of(other) && DescribedValues::AreEqual(one, other));
  }
  Records All() const {
    Records all;
    for (const std::string& id : Keys()) {
      const Record* own = _own.Find(id);
      all.Set(id, own ? *own : _shared->All.At(id));
    }
    return all;
  }
  static Record CopyOf(const T& record) { return record.Copy(); }
  void Share(Records records) {
    for (const std::string& id : records.Keys()) {
      if (!records.At(id)) records.Remove(id);
    }
    _shared = std::make_shared<const SharedPart>(std::move(records));
    _own.Clear();
  }

  /// Immutable, including its records.
  struct SharedPart {
    Records All;
    RecordSum<T> Sum;

    explicit SharedPart(Records records) : All(std::move(records)) {
      for (const auto& [id, record] : All) Sum.Add(*record);
    }
  };
  std::shared_ptr<const SharedPart> _shared = std::make_shared<const SharedPart>(Records());
  /// New and changed records. Null for removed shared records.
  Records _own;
};

template <class T>
void VisitField(Fields& fields, RecordMap<T>& records) {
  fields.VisitLink(records);
}
