#include "framework/core/Memory.h"

#include <malloc.h>

void ReturnFreedMemory() {
  // Not for builds with sanitizers, which replace the allocator that malloc_trim works on.
#if !defined(__SANITIZE_ADDRESS__) && !defined(__SANITIZE_THREAD__)
  malloc_trim(0);
#endif
}
