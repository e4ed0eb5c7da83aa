// Every thread keeps the small blocks that it freed and hands them out again: the rules of a level make and
// forget thousands of events, packages and pieces a second, more than the system's own store for threads
// holds.
#include <cstdlib>
#include <new>

// The sanitizers want to see every block.
#if !defined(__SANITIZE_ADDRESS__) && !defined(__SANITIZE_THREAD__)

namespace {

constexpr size_t Step = 16;
constexpr size_t Sizes = 32;
/// For each size. What a thread frees beyond goes back to the system.
constexpr size_t MostBytesKept = 32 << 10;

/// Blocks of one size. Each comes from the system by itself, so any thread may free it.
struct KeptBlocks {
  struct Block {
    Block* Next;
  };
  Block* First = nullptr;
  size_t Bytes = 0;
};

constinit thread_local KeptBlocks keptBlocks[Sizes];
constinit thread_local bool doesKeepBlocks = false;

/// Gives everything back when its thread ends.
struct Keeper {
  Keeper() { doesKeepBlocks = true; }
  ~Keeper() {
    doesKeepBlocks = false;
    for (KeptBlocks& kept : keptBlocks) {
      while (KeptBlocks::Block* block = kept.First) {
        kept.First = block->Next;
        std::free(block);
      }
      kept.Bytes = 0;
    }
  }
};

void* AllocateAnew(size_t size) {
  thread_local Keeper keeper;
  // Whole steps, since the next one who gets the block may need them.
  size = size == 0 ? Step : (size + Step - 1) / Step * Step;
  for (;;) {
    if (void* block = std::malloc(size)) return block;
    const std::new_handler handler = std::get_new_handler();
    if (!handler) throw std::bad_alloc();
    handler();
  }
}

}  // namespace

void* operator new(size_t size) {
  // Size 0 is no step's.
  const size_t step = (size - 1) / Step;
  if (step < Sizes) {
    KeptBlocks& kept = keptBlocks[step];
    if (KeptBlocks::Block* block = kept.First) {
      kept.First = block->Next;
      kept.Bytes -= (step + 1) * Step;
      return block;
    }
  }
  return AllocateAnew(size);
}

void operator delete(void* memory) noexcept {
  std::free(memory);
}

void operator delete(void* memory, size_t size) noexcept {
  const size_t step = (size - 1) / Step;
  if (step < Sizes && memory && doesKeepBlocks) {
    KeptBlocks& kept = keptBlocks[step];
    if (kept.Bytes < MostBytesKept) {
      auto* block = static_cast<KeptBlocks::Block*>(memory);
      block->Next = kept.First;
      kept.First = block;
      kept.Bytes += (step + 1) * Step;
      return;
    }
  }
  std::free(memory);
}

#endif
