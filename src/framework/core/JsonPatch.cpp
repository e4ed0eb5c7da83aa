/*
 * Makes and applies JSON patches with the library's own diff and patch functions. Both texts are
 * parsed into `Json`, whose objects are `Members`: a list that keeps the order, plus an index by
 * key once there are many members. `Try` runs the work, dumps the result and turns the library's
 * exceptions into `JsonError`.
 */
#include "framework/core/JsonPatch.h"

#include <list>
#include <nlohmann/json.hpp>
#include <string_view>
#include <unordered_map>

#include "framework/core/Json.h"
#include "framework/core/KeyHash.h"

namespace {

/// Container for the members of a JSON object. Keeps their insertion order, because the order of maps in the
/// player's document matters. The JSON library's own ordered map searches linearly, which is too slow for
/// large objects.
template <class Key, class T, class, class Allocator>
class Members : public std::list<std::pair<const Key, T>, Allocator> {
  using List = std::list<std::pair<const Key, T>, Allocator>;

 public:
  using key_type = Key;
  using mapped_type = T;
  using key_compare = std::equal_to<>;
  using iterator = typename List::iterator;
  using const_iterator = typename List::const_iterator;

  Members() = default;
  template <class Iterator>
  Members(Iterator first, Iterator last) {
    insert(first, last);
  }
  // Inserts the members one by one, because the index holds iterators and key views into its own
  // list. A copied index would point into the other object.
  Members(const Members& other) : Members(other.begin(), other.end()) {}
  Members(Members&& other) noexcept { swap(other); }
  Members& operator=(Members other) noexcept {
    swap(other);
    return *this;
  }
  void swap(Members& other) noexcept {
    // Swapping lists keeps iterators to their elements valid, so each index can simply move along
    // with its list.
    List::swap(other);
    _places.swap(other._places);
  }

  iterator find(std::string_view key) {
    // An empty index means that there are few members, or none.
    if (_places.empty()) {
      return std::find_if(this->begin(), this->end(),
                          [&](const auto& member) { return member.first == key; });
    }
    const auto place = _places.find(key);
    return place == _places.end() ? this->end() : place->second;
  }
  const_iterator find(std::string_view key) const { return const_cast<Members*>(this)->find(key); }
  size_t count(std::string_view key) const { return find(key) == this->end() ? 0 : 1; }
  T& operator[](const Key& key) { return emplace(key, T()).first->second; }

  // Doesn't replace the value of a known key, but returns its place and false.
  std::pair<iterator, bool> emplace(const Key& key, T value) {
    if (const iterator known = find(key); known != this->end()) return {known, false};
    this->emplace_back(key, std::move(value));
    const iterator added = std::prev(this->end());
    if (!_places.empty()) {
      // The index keeps only a view of the key, so it must refer to the text in the list, which
      // lives as long as the member. The argument may be gone after the call.
      _places.emplace(added->first, added);
    } else if (this->size() > FewMembers) {
      // Adding the 17th member indexes all of them at once. The index then stays in use, even if
      // erasing brings the size back to 16 or less.
      for (iterator at = this->begin(); at != this->end(); ++at) _places.emplace(at->first, at);
    }
    return {added, true};
  }
  std::pair<iterator, bool> insert(const typename List::value_type& member) {
    return emplace(member.first, member.second);
  }
  template <class Iterator>
  void insert(Iterator first, Iterator last) {
    for (; first != last; ++first) insert(*first);
  }
  iterator erase(iterator member) {
    // Comes before the list's erase, which destroys the key that the index entry views.
    _places.erase(member->first);
    return List::erase(member);
  }
  size_t erase(std::string_view key) {
    const iterator member = find(key);
    if (member == this->end()) return 0;
    erase(member);
    return 1;
  }
  void clear() {
    _places.clear();
    List::clear();
  }

 private:
  /// Up to this size, linear search is faster than hashing.
  static constexpr size_t FewMembers = 16;
  // Either empty or complete, with one entry per member. Every change to the list must keep it so,
  // because `find` doesn't search the list when the index has entries.
  std::unordered_map<std::string_view, iterator, KeyHash<std::string_view>> _places;
};

using Json = nlohmann::basic_json<Members>;

template <class Work>
std::string Try(const Work& work) {
  try {
    // `dump` is inside the `try` as well, because it throws for invalid UTF-8.
    return work().dump();
  } catch (const Json::exception& error) {
    throw JsonError(error.what());
  }
}

}  // namespace

std::string JsonPatch::Make(std::string_view from, std::string_view to) {
  // From {"a":1} to {"a":2}, the result is [{"op":"replace","path":"/a","value":2}].
  return Try([&] { return Json::diff(Json::parse(from), Json::parse(to)); });
}

std::string JsonPatch::Apply(std::string_view text, std::string_view patch) {
  return Try([&] {
    // A local copy, so a patch that fails halfway leaves the caller with an exception and no
    // partial result.
    Json document = Json::parse(text);
    // `patch` would copy the document.
    document.patch_inplace(Json::parse(patch));
    return document;
  });
}
