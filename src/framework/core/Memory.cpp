#include "framework/core/Memory.h"

#include <malloc.h>

void ReturnFreedMemory() {
  // Sanitizers replace the C library's allocator, which then isn't initialised. Concurrent calls of
  // malloc_trim would crash.
#if !defined(__SANITIZE_ADDRESS__) && !defined(__SANITIZE_THREAD__)
  malloc_trim(0);
#endif
}
