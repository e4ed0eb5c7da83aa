// The address sanitizer keeps freed memory in quarantine to detect use after free. The default of 256 MB is
// too much for the many tests of the whole game that run in parallel.
#ifdef __SANITIZE_ADDRESS__
extern "C" const char* __asan_default_options() {
  // The other options save a fifth of the tests' time. Freed pages aren't returned to the system. Only the
  // first 256 bytes of new memory are filled with a pattern, which reveals uninitialised members. Reports
  // show ten frames of each allocation; ASAN_OPTIONS=malloc_context_size=30 shows more.
  return "quarantine_size_mb=32:allocator_release_to_os_interval_ms=-1:max_malloc_fill_size=256:"
         "malloc_context_size=10";
}
#endif
