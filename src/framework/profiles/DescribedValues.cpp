#include "framework/profiles/DescribedValues.h"

#include <cstring>
#include <tuple>
#include <utility>

#include "framework/core/UnknownMembers.h"
#include "framework/profiles/RecordMap.h"

namespace {

/// Common base of the visitors that store an object's members in memory.
class MemberWalk : public Fields {
 public:
  bool IsReading() const override { return false; }

 protected:
  void EndList() override {}
  bool IsNoneHere() const override { return false; }
  std::shared_ptr<Describable> ReadObject(const DeclaredClass&) override { return nullptr; }
};

/// Writes the values of an object as bytes, in order to compare objects.
class ValueWriter : public MemberWalk {
 public:
  /// How to write the shared records of a `RecordMap`. `AsOne`: only their common address, which is fast.
  /// `InOrder`: their values. `Sorted`: their values, with the entries of all maps sorted.
  enum class Records { AsOne, InOrder, Sorted };

  explicit ValueWriter(Records records) : _records(records), _sortsMaps(records == Records::Sorted) {}
  const std::string& Bytes() const { return _bytes; }
  bool HasTakenRecordsAsOne() const { return _hasTakenRecordsAsOne; }

  using Fields::Visit;
  void Visit(bool& value) override { Add(value); }
  void Visit(int32_t& value) override { Add(value); }
  void Visit(int64_t& value) override { Add(value); }
  void Visit(float& value) override { Add(value); }
  void Visit(double& value) override { Add(value); }
  void Visit(std::string& value) override { AddText(value); }
  void Visit(AnyValue& value) override {
    Add(value.Value.index());
    std::visit(
        [this](auto& held) {
          if constexpr (!std::is_same_v<std::decay_t<decltype(held)>, std::monostate>) Visit(held);
        },
        value.Value);
  }
  void Visit(Describable& value) override {
    Add(typeid(value).hash_code());
    value.Describe(*this);
  }
  void VisitLink(FieldLink& link) override {
    const auto* records = _records == Records::AsOne ? dynamic_cast<const SharedRecords*>(&link) : nullptr;
    if (!records) return link.VisitAsData(*this);
    _hasTakenRecordsAsOne = true;
    Add(records->Shared());
    records->VisitOwn(*this);
  }

 protected:
  bool EnterField(std::string_view key, FieldRule, bool isNone) override {
    if (!_maps.empty() && _maps.back().Depth == _depth) _maps.back().Entries.push_back(_bytes.size());
    AddText(key);
    Add(isNone);
    if (isNone) return false;
    ++_depth;
    return true;
  }
  void LeaveField() override { --_depth; }
  size_t BeginList(size_t count) override {
    Add(count);
    return count;
  }
  void EnterItem(size_t) override { ++_depth; }
  void LeaveItem() override { --_depth; }
  std::vector<std::string> BeginMap() override {
    if (_sortsMaps) _maps.push_back({_depth, {}});
    return {};
  }
  void EndMap() override {
    // The final "}" marks the end, so that the following data doesn't look like another entry.
    if (_sortsMaps) {
      SortEntries(_maps.back().Entries);
      _maps.pop_back();
    }
    Add('}');
  }
  void WriteNone() override { Add('0'); }
  void VisitEnum(int32_t& value, const char* const*, size_t) override { Add(value); }

 private:
  struct Map {
    int Depth;
    /// Start positions in `_bytes`.
    std::vector<size_t> Entries;
  };

  template <class T>
  void Add(const T& value) {
    char bytes[sizeof value];
    std::memcpy(bytes, &value, sizeof value);
    _bytes.append(bytes, sizeof value);
  }
  void AddText(std::string_view text) {
    Add(text.size());
    _bytes.append(text);
  }
  void SortEntries(const std::vector<size_t>& starts) {
    if (starts.size() < 2) return;
    const std::string unsorted = _bytes.substr(starts[0]);
    std::vector<std::string_view> entries;
    for (size_t i = 0; i < starts.size(); ++i) {
      const size_t end = i + 1 < starts.size() ? starts[i + 1] : _bytes.size();
      entries.push_back(std::string_view(unsorted).substr(starts[i] - starts[0], end - starts[i]));
    }
    std::sort(entries.begin(), entries.end());
    _bytes.resize(starts[0]);
    for (const std::string_view entry : entries) _bytes.append(entry);
  }

  const Records _records;
  const bool _sortsMaps;
  bool _hasTakenRecordsAsOne = false;
  std::string _bytes;
  int _depth = 0;
  std::vector<Map> _maps;
};

/// Values of an object, in the order of its `Describe`.
struct MemberValues {
  /// A field, a list item, a map or a value. Small, because a document has many of them.
  struct Step {
    /// Bytes of a number, address of an object, size of a list, or index of a text or `AnyValue`.
    uint64_t Value = 0;
    /// For a field, an item or a map: index of the first step after it.
    uint32_t End = 0;
    bool IsMap = false;
    bool IsNone = false;
    bool HasUnknownMembers = false;
  };
  std::vector<Step> Steps;
  std::vector<std::string> Texts;
  std::vector<AnyValue> AnyValues;

  void Clear() {
    Steps.clear();
    Texts.clear();
    AnyValues.clear();
  }
};

class MemberReader : public MemberWalk {
 public:
  explicit MemberReader(MemberValues& values) : _values(values) {}

  using Fields::Visit;
  void Visit(bool& value) override { AddNumber(value); }
  void Visit(int32_t& value) override { AddNumber(value); }
  void Visit(int64_t& value) override { AddNumber(value); }
  void Visit(float& value) override { AddNumber(value); }
  void Visit(double& value) override { AddNumber(value); }
  void Visit(std::string& value) override {
    Add().Value = _values.Texts.size();
    _values.Texts.push_back(value);
  }
  void Visit(AnyValue& value) override {
    MemberValues::Step& step = Add();
    step.Value = _values.AnyValues.size();
    step.IsNone = value.IsNone();
    _values.AnyValues.push_back(value);
  }
  void Visit(Describable& value) override {
    const Describable* object = &value;
    AddNumber(object);
    _values.Steps.back().HasUnknownMembers = UnknownMembers::Of(value) != nullptr;
    value.Describe(*this);
  }
  void VisitLink(FieldLink& link) override {
    const auto* records = dynamic_cast<const SharedRecords*>(&link);
    if (!records) return link.VisitAsData(*this);
    AddNumber(records);
  }

 protected:
  bool EnterField(std::string_view key, FieldRule, bool) override {
    if (!_open.empty() && _values.Steps[_open.back()].IsMap) {
      Open().Value = _values.Texts.size();
      _values.Texts.emplace_back(key);
    } else {
      Open();
    }
    return true;
  }
  void LeaveField() override { Close(); }
  size_t BeginList(size_t count) override {
    Add().Value = count;
    return count;
  }
  void EnterItem(size_t) override { Open(); }
  void LeaveItem() override { Close(); }
  std::vector<std::string> BeginMap() override {
    Open().IsMap = true;
    return {};
  }
  void EndMap() override { Close(); }
  void WriteNone() override { Add().IsNone = true; }
  void VisitEnum(int32_t& value, const char* const*, size_t) override { AddNumber(value); }

 private:
  MemberValues::Step& Add() { return _values.Steps.emplace_back(); }
  template <class T>
  void AddNumber(T value) {
    std::memcpy(&Add().Value, &value, sizeof value);
  }
  MemberValues::Step& Open() {
    _open.push_back(_values.Steps.size());
    return Add();
  }
  void Close() {
    _values.Steps[_open.back()].End = static_cast<uint32_t>(_values.Steps.size());
    _open.pop_back();
  }
  MemberValues& _values;
  std::vector<size_t> _open;
};

/// Copies the values from another object of the same class.
class MemberFiller : public Fields {
 public:
  explicit MemberFiller(MemberValues& values) : _values(values) {}
  bool IsReading() const override { return true; }

  using Fields::Visit;
  void Visit(bool& value) override { TakeNumber(value); }
  void Visit(int32_t& value) override { TakeNumber(value); }
  void Visit(int64_t& value) override { TakeNumber(value); }
  void Visit(float& value) override { TakeNumber(value); }
  void Visit(double& value) override { TakeNumber(value); }
  void Visit(std::string& value) override { value = std::move(_values.Texts[Next().Value]); }
  void Visit(AnyValue& value) override { value = std::move(_values.AnyValues[Next().Value]); }
  void Visit(Describable& value) override {
    const MemberValues::Step& step = Next();
    if (step.HasUnknownMembers) UnknownMembers::Copy(SourceAt<Describable>(step), value);
    value.Describe(*this);
  }
  void VisitLink(FieldLink& link) override {
    auto* records = dynamic_cast<SharedRecords*>(&link);
    if (!records) return link.VisitAsData(*this);
    records->CopyFrom(SourceAt<SharedRecords>(Next()));
  }

 protected:
  bool EnterField(std::string_view, FieldRule, bool) override {
    _ends.push_back(Next().End);
    return true;
  }
  void LeaveField() override {
    _at = _ends.back();
    _ends.pop_back();
  }
  size_t BeginList(size_t) override { return Next().Value; }
  void EnterItem(size_t) override { _ends.push_back(Next().End); }
  void LeaveItem() override { LeaveField(); }
  void EndList() override {}
  std::vector<std::string> BeginMap() override {
    const size_t end = Next().End;
    std::vector<std::string> keys;
    for (size_t entry = _at; entry < end; entry = _values.Steps[entry].End) {
      keys.push_back(std::move(_values.Texts[_values.Steps[entry].Value]));
    }
    return keys;
  }
  void EndMap() override {}
  bool IsNoneHere() const override { return _values.Steps[_at].IsNone; }
  void WriteNone() override {}
  std::shared_ptr<Describable> ReadObject(const DeclaredClass& declared) override {
    if (IsNoneHere()) return nullptr;
    const auto& source = SourceAt<Describable>(_values.Steps[_at]);
    std::shared_ptr<Describable> object;
    if (declared.Type == typeid(source)) {
      object = declared.Make();
    } else if (const auto* maker = dynamic_cast<const SelfMaking*>(&source)) {
      object = maker->MakeSame();
    }
    if (!object) throw std::logic_error(std::string("no copies are made of ") + typeid(source).name());
    Visit(*object);
    return object;
  }
  void VisitEnum(int32_t& value, const char* const*, size_t) override { TakeNumber(value); }

 private:
  const MemberValues::Step& Next() { return _values.Steps[_at++]; }
  template <class T>
  static const T& SourceAt(const MemberValues::Step& step) {
    const T* source = nullptr;
    std::memcpy(&source, &step.Value, sizeof source);
    return *source;
  }
  template <class T>
  void TakeNumber(T& value) {
    std::memcpy(&value, &Next().Value, sizeof value);
  }
  MemberValues& _values;
  size_t _at = 0;
  /// For each field or item being read, the index of the first step after it.
  std::vector<size_t> _ends;
};

ValueWriter ValuesOf(const Describable& object, ValueWriter::Records records) {
  ValueWriter writer(records);
  writer.Visit(const_cast<Describable&>(object));
  return writer;
}

}  // namespace

bool DescribedValues::AreEqual(const Describable& one, const Describable& other) {
  using Records = ValueWriter::Records;
  if (typeid(one) != typeid(other)) return false;
  const auto sizesAndEquality = [&](Records records) {
    const ValueWriter values = ValuesOf(one, records), others = ValuesOf(other, records);
    return std::tuple(values.Bytes() == others.Bytes(), values.Bytes().size() == others.Bytes().size(),
                      values.HasTakenRecordsAsOne());
  };
  auto [areEqual, areAsLong, hasSharedRecords] = sizesAndEquality(Records::AsOne);
  if (!areEqual && hasSharedRecords)
    std::tie(areEqual, areAsLong, std::ignore) = sizesAndEquality(Records::InOrder);
  // The order of map entries doesn't matter. Sorting them is slow, and only needed if the sizes are equal.
  return areEqual || (areAsLong && std::get<0>(sizesAndEquality(Records::Sorted)));
}

bool DescribedValues::IsLikeCopy(const Describable& object, const Describable& copy) {
  constexpr auto Records = ValueWriter::Records::AsOne;
  return typeid(object) == typeid(copy) &&
         ValuesOf(object, Records).Bytes() == ValuesOf(copy, Records).Bytes();
}

void DescribedValues::Copy(const Describable& from, Describable& to) {
  // Reused, to avoid allocating memory for each copy of the player's large document.
  thread_local MemberValues spare;
  MemberValues values = std::exchange(spare, {});
  values.Clear();
  MemberReader reader(values);
  const_cast<Describable&>(from).Describe(reader);
  MemberFiller filler(values);
  UnknownMembers::Copy(from, to);
  to.Describe(filler);
  spare = std::move(values);
}
