/*
 * Removes repeated texts and merges histories whose entries run from oldest to newest. The merge
 * collects entries backwards from the newest, cuts the list at the limit and then restores the
 * order.
 */
#include "framework/values/ListUtils.h"

#include <string_view>
#include <unordered_set>

ListUtils::Texts ListUtils::RemoveDuplicates(const Texts& list) {
  Texts unique;
  for (const std::string& text : list) {
    if (!Contains(unique, text)) unique.push_back(text);
  }
  return unique;
}

void ListUtils::MergeUniqueLists(Texts& merge, const Texts& local, const Texts& cache, const Texts& remote,
                                 int limit) {
  // What follows the common start of both lists is new on the device: with cache a, b and local a,
  // b, c, just c is added.
  const auto [localEnd, cacheEnd] = std::mismatch(local.begin(), local.end(), cache.begin(), cache.end());
  const Texts added(localEnd, local.end());

  // Built from the newest to the oldest entry, so that entries in both lists keep their newer position.
  Texts merged(added.rbegin(), added.rend());
  std::unordered_set<std::string_view> known(added.begin(), added.end());
  for (auto item = remote.rbegin(); item != remote.rend(); ++item) {
    if (known.insert(*item).second) merged.push_back(*item);
  }
  // The list is still newest first here, so cutting its end drops the oldest entries. A negative
  // limit counts as 0.
  if (merged.size() > static_cast<size_t>(std::max(limit, 0))) merged.resize(std::max(limit, 0));
  merge.assign(merged.rbegin(), merged.rend());
}

void ListUtils::MergeUniqueList(Texts& merge, const std::vector<Texts>& lists, int limit) {
  if (lists.size() == 3) {
    MergeUniqueLists(merge, lists[0], lists[1], lists[2], limit);
  } else {
    merge.clear();
  }
}
