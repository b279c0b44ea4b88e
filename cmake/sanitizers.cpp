// Linked into sanitized programs. Drivers of the system keep some memory until the end: libraries
// stay loaded, so that the leak report can name them, and theirs are left out.
extern "C" int dlclose(void*) { return 0; }

extern "C" const char* __lsan_default_suppressions() {
  return "leak:libfontconfig\nleak:swrast_dri.so\nleak:libEGL_mesa\n";
}

// Undefined behaviour in a helper is mended where it was called.
extern "C" const char* __ubsan_default_options() { return "print_stacktrace=1"; }
