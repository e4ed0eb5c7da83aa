// The address sanitizer keeps freed memory in quarantine to detect use after free. The default of 256 MB is
// too much for the many tests of the whole game that run in parallel.
#ifdef __SANITIZE_ADDRESS__
extern "C" const char* __asan_default_options() {
  // Keeps freed pages: returning them to the system and getting them again takes several per cent of a test's
  // time.
  return "quarantine_size_mb=32:allocator_release_to_os_interval_ms=-1";
}
#endif
