// Per-thread cache for small memory blocks, since level rules allocate and free many of them.
#include <cstdlib>
#include <new>

// Sanitizers must see all allocations.
#if !defined(__SANITIZE_ADDRESS__) && !defined(__SANITIZE_THREAD__)

namespace {

constexpr size_t Step = 16;
constexpr size_t Sizes = 32;
/// Maximum per block size. Further blocks go back to the system allocator.
constexpr size_t MaxCachedBytes = 32 << 10;

/// Free blocks of one size. All of them come from the system allocator, so any thread can free them.
struct KeptBlocks {
  struct Block {
    Block* Next;
  };
  Block* First = nullptr;
  size_t Bytes = 0;
};

constinit thread_local KeptBlocks keptBlocks[Sizes];
constinit thread_local bool doesKeepBlocks = false;

/// Frees all blocks when the thread ends.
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
  // Rounded up to a multiple of `Step`, because a cached block can be reused for any size that rounds up to
  // it.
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
  // For size 0 the subtraction wraps around, so that no cached block is used.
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
    if (kept.Bytes < MaxCachedBytes) {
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
