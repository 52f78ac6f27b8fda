// The GL driver is loaded and unloaded with each runtime. The leak checker would go on following its
// per-thread storage, and crash at exit.
extern "C" const char* __asan_default_options() {
    return "intercept_tls_get_addr=0";
}

// On a desktop SDL talks to the session's message bus, which keeps a little memory to the end.
extern "C" const char* __lsan_default_suppressions() {
    return "leak:libdbus-1.so\n";
}
