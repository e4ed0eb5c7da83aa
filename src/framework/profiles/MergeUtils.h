#pragma once

#include <algorithm>
#include <cstdint>
#include <memory>
#include <stdexcept>
#include <string>
#include <type_traits>

/// The rules that merges of player data share: what the device holds, what both sides last agreed on, and
/// what the server holds.
class MergeUtils {
 public:
  /// For values that one side is expected to change: the side that changed wins, the local one when both did.
  /// Works on values and on pointers or optionals, which may hold none and are compared by what they hold.
  template <class T>
  static T MergeValue(const T& local, const T& cached, const T& remote) {
    if constexpr (std::is_same_v<T, std::string>) {
      // Nobody has told the server yet.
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

  /// For counters that both sides change: keeps both changes and never goes below zero.
  static int32_t MergeInt(int32_t local, int32_t cached, int32_t remote) {
    const int64_t merged = int64_t{local} + remote - cached;
    return static_cast<int32_t>(std::clamp<int64_t>(merged, 0, INT32_MAX));
  }

  static int64_t MergeLong(int64_t local, int64_t cached, int64_t remote) {
    // Stored numbers can't be trusted not to overflow.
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
