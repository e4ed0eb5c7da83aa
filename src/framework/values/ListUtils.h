#pragma once

#include <algorithm>
#include <string>
#include <vector>

class ListUtils {
 public:
  using Texts = std::vector<std::string>;

  static bool AreListsEqual(const std::vector<bool>& one, const std::vector<bool>& two) { return one == two; }
  static bool AreListsEqual(const Texts& one, const Texts& two) { return one == two; }
  static bool Contains(const Texts& list, const std::string& text) {
    return std::find(list.begin(), list.end(), text) != list.end();
  }
  /// The first occurrence of each text, in order.
  static Texts RemoveDuplicates(const Texts& list);
  /// Merges a history: what the server holds, followed by what the device added since both last agreed. Only
  /// the newest `limit` items stay.
  static void MergeUniqueLists(Texts& merge, const Texts& local, const Texts& cache, const Texts& remote,
                               int limit);
  /// The same for three lists: local, cache, remote. Any other number gives an empty list.
  static void MergeUniqueList(Texts& merge, const std::vector<Texts>& lists, int limit);
};
