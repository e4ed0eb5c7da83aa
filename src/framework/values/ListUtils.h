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
  /// Keeps the first occurrence of each text.
  static Texts RemoveDuplicates(const Texts& list);
  /// Merges a history: the server's entries, followed by those that the device has added since the last
  /// common version. Keeps only the newest `limit` entries.
  static void MergeUniqueLists(Texts& merge, const Texts& local, const Texts& cache, const Texts& remote,
                               int limit);
  /// Like above, with exactly three lists: local, cache, remote. Otherwise the result is empty.
  static void MergeUniqueList(Texts& merge, const std::vector<Texts>& lists, int limit);
};
