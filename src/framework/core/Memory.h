#pragma once

/// Returns freed memory to the system, which the allocator would otherwise keep. Slow; any thread.
void ReturnFreedMemory();
