#include <gtest/gtest.h>

#include <algorithm>
#include <thread>

namespace {

/// Fills its block with a value and checks that the block stays unchanged.
class Filled {
 public:
  Filled(size_t size, unsigned char value)
      : _size(size), _value(value), _bytes(static_cast<unsigned char*>(::operator new(size))) {
    std::fill_n(_bytes, size, value);
  }
  Filled(Filled&& other) noexcept
      : _size(other._size), _value(other._value), _bytes(std::exchange(other._bytes, nullptr)) {}
  ~Filled() { ::operator delete(_bytes, _size); }
  bool IsWhole() const {
    return reinterpret_cast<uintptr_t>(_bytes) % alignof(std::max_align_t) == 0 &&
           std::all_of(_bytes, _bytes + _size, [&](unsigned char byte) { return byte == _value; });
  }

 private:
  size_t _size;
  unsigned char _value;
  unsigned char* _bytes;
};

std::vector<Filled> FillManySizes() {
  std::vector<Filled> blocks;
  for (size_t i = 0; i < 20000; ++i) blocks.emplace_back(i * 7 % 600, static_cast<unsigned char>(i));
  return blocks;
}

// Packages are allocated by a level's thread and freed by the main thread, repeatedly.
TEST(SmallBlocks, HaveOneOwnerWhicheverThreadFreedThem) {
  for (int round = 0; round < 3; ++round) {
    std::vector<Filled> theirs;
    std::thread([&] { theirs = FillManySizes(); }).join();
    const std::vector<Filled> own = FillManySizes();
    EXPECT_TRUE(std::ranges::all_of(theirs, &Filled::IsWhole));
    theirs.clear();
    const std::vector<Filled> again = FillManySizes();
    EXPECT_TRUE(std::ranges::all_of(again, &Filled::IsWhole));
    EXPECT_TRUE(std::ranges::all_of(own, &Filled::IsWhole));
  }
}

// Fails with the system allocator, whose thread cache holds fewer blocks than this test frees.
TEST(SmallBlocks, AreReusedByTheThreadThatFreedThem) {
  std::vector<void*> freed(50), next(50);
  for (void*& block : freed) block = ::operator new(400);
  for (void* block : freed) ::operator delete(block, 400);
  for (void*& block : next) block = ::operator new(400);
  std::ranges::reverse(next);
  EXPECT_EQ(next, freed);
  for (void* block : next) ::operator delete(block, 400);
}

}  // namespace
