// The GL driver is loaded and unloaded with each runtime. The leak checker would go on following its
// per-thread storage, and crash at exit.
extern "C" const char* __asan_default_options() {
    return "intercept_tls_get_addr=0";
}
