#pragma once

#include <array>
#include <string>

/// A named pair of directions, such as the two ends of an axis. Comparison ignores the name and the angle.
struct ParallelDirectionSet {
  std::string Name;
  int H = 0;
  int K = 0;
  float Angle = 0;

  std::array<int, 2> EnumerableList() const { return {H, K}; }
  bool Contains(int direction) const { return direction == H || direction == K; }
  bool operator==(const ParallelDirectionSet& other) const { return H == other.H && K == other.K; }
};
