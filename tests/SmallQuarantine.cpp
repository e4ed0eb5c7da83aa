// The address sanitizer holds back freed memory to catch late uses. Its 256 MB double what a test of the
// whole game needs, and many run side by side.
#ifdef __SANITIZE_ADDRESS__
extern "C" const char* __asan_default_options() {
  return "quarantine_size_mb=32";
}
#endif
