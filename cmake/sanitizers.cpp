// Settings of the sanitizers for every program, however it is started.

extern "C" const char* __asan_default_options();
extern "C" const char* __ubsan_default_options();
extern "C" const char* __lsan_default_suppressions();
extern "C" const char* __tsan_default_suppressions();

const char* __asan_default_options() { return "detect_leaks=1:strict_string_checks=1:detect_stack_use_after_return=1"; }
const char* __ubsan_default_options() { return "print_stacktrace=1"; }

// Leaks inside graphics and sound drivers, and in the D-Bus library, which SDL starts with its first window.
const char* __lsan_default_suppressions() {
  return "leak:libEGL\n"
         "leak:libGLX\n"
         "leak:_dri.so\n"
         "leak:libLLVM\n"
         "leak:libdbus-1\n";
}

// Locks within SDL and graphics drivers can't be seen from here; the standard library fills a table of letters more
// than once.
const char* __tsan_default_suppressions() {
  return "called_from_lib:libSDL2-2.0.so\n"
         "race:_dri.so\n"
         "race:std::ctype<char>::narrow\n";
}

// Libraries stay loaded to the end, or the leaks of drivers couldn't be told by the library's name.
#if __has_feature(address_sanitizer)
extern "C" int dlclose(void*) { return 0; }
#endif
