#pragma once

/// Gives the system what was freed since, which the allocator keeps otherwise. Takes a while; any thread.
void ReturnFreedMemory();
