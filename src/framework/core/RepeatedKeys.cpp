/*
 * Walks the JSON text as a stream of parser events instead of building a document, which would
 * keep just one value per key. The collector holds a stack of the open containers, each with its
 * current key or index, and joins that stack into a path when a key turns up again in its object.
 */
#include "framework/core/RepeatedKeys.h"

#include <nlohmann/json.hpp>
#include <set>

namespace {

class KeyCollector : public nlohmann::json_sax<nlohmann::json> {
 public:
  std::vector<std::string> Repeated;

  bool null() override { return Next(); }
  bool boolean(bool) override { return Next(); }
  bool number_integer(number_integer_t) override { return Next(); }
  bool number_unsigned(number_unsigned_t) override { return Next(); }
  bool number_float(number_float_t, const string_t&) override { return Next(); }
  bool string(string_t&) override { return Next(); }
  bool binary(binary_t&) override { return false; }
  bool start_object(size_t) override { return Open(false); }
  bool start_array(size_t) override { return Open(true); }
  bool end_object() override { return Close(); }
  bool end_array() override { return Close(); }
  bool key(string_t& value) override {
    _open.back().Key = value;
    // A key that occurs three times is reported twice.
    if (!_open.back().Keys.insert(value).second) Repeated.push_back(Place());
    return true;
  }
  bool parse_error(size_t, const std::string&, const nlohmann::detail::exception&) override {
    Repeated.clear();
    return false;
  }

 private:
  struct Container {
    bool IsList = false;
    size_t Index = 0;
    std::string Key;
    std::set<std::string> Keys;
  };

  bool Open(bool isList) {
    _open.emplace_back().IsList = isList;
    return true;
  }
  bool Close() {
    _open.pop_back();
    // The closed container is itself an element of its parent: after "[{}" the list's index is 1.
    return Next();
  }
  bool Next() {
    if (!_open.empty()) ++_open.back().Index;
    return true;
  }
  std::string Place() const {
    std::string place;
    // For {"a":[5,{"b":1,"b":2}]} the second "b" gives "/a/1/b".
    for (const Container& one : _open) place += "/" + (one.IsList ? std::to_string(one.Index) : one.Key);
    return place;
  }

  std::vector<Container> _open;
};

}  // namespace

std::vector<std::string> FindRepeatedKeys(std::string_view text) {
  KeyCollector keys;
  nlohmann::json::sax_parse(text.begin(), text.end(), &keys);
  return keys.Repeated;
}
