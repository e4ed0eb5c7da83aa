#include "framework/core/Memory.h"

#include <malloc.h>

void ReturnFreedMemory() {
  // Under a sanitizer nobody uses the C library's allocator. It isn't set up then, and two threads that are
  // the first to call it crash.
#if !defined(__SANITIZE_ADDRESS__) && !defined(__SANITIZE_THREAD__)
  malloc_trim(0);
#endif
}
