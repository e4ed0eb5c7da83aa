#pragma once

/// Returns the allocator's free memory to the system. Slow. Any thread.
void ReturnFreedMemory();
