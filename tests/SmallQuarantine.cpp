// The address sanitizer keeps freed memory in quarantine to detect late accesses. The default of 256 MB
// doubles the memory of a test of the whole game, and many such tests run in parallel.
#ifdef __SANITIZE_ADDRESS__
extern "C" const char* __asan_default_options() {
  return "quarantine_size_mb=32";
}
#endif
