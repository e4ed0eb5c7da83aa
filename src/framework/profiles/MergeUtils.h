#pragma once

#include <algorithm>
#include <cstdint>
#include <memory>
#include <stdexcept>
#include <string>
#include <type_traits>

/// Common rules for merging player data: the device's version (local), the last common version (cached) and
/// the server's version (remote).
class MergeUtils {
 public:
  /// For values that only one side normally changes: the changed value wins, or the local one if both have
  /// changed. Pointers and optionals are compared by content. Null and an empty remote text never replace a
  /// value.
  template <class T>
  static T MergeValue(const T& local, const T& cached, const T& remote) {
    if constexpr (std::is_same_v<T, std::string>) {
      // The server doesn't have a value yet.
      if (remote.empty()) return local;
    }
    if constexpr (requires {
                    *local;
                    !local;
                  }) {
      if (!local) return remote;
      if (!remote) return local;
      return cached && IsSame(*local, *cached) ? remote : local;
    } else {
      return IsSame(local, cached) ? remote : local;
    }
  }

  /// For counters changed by both sides: applies both changes. Never negative.
  static int32_t MergeInt(int32_t local, int32_t cached, int32_t remote) {
    const int64_t merged = int64_t{local} + remote - cached;
    return static_cast<int32_t>(std::clamp<int64_t>(merged, 0, INT32_MAX));
  }

  static int64_t MergeLong(int64_t local, int64_t cached, int64_t remote) {
    // Avoids an overflow with damaged numbers.
    const auto merged = static_cast<__int128>(local) + remote - cached;
    return static_cast<int64_t>(std::clamp<__int128>(merged, 0, INT64_MAX));
  }

  static void AssertNotNull(const void* value, const std::string& name) {
    if (!value) throw std::invalid_argument("Value cannot be null. Parameter name: " + name);
  }

 private:
  template <class T>
  static bool IsSame(const T& one, const T& two) {
    if constexpr (requires { one.IsEqual(&two); }) {
      return one.IsEqual(&two);
    } else {
      return one == two;
    }
  }
};
