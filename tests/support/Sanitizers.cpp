// The GL driver is loaded and unloaded with each runtime. The leak checker would go on following the
// driver's per-thread storage, and crash at exit.
extern "C" const char* __asan_default_options() {
    return "intercept_tls_get_addr=0";
}

// These keep their tables until the process ends: the desktop's message bus, to which SDL talks, the
// packer's font and SVG libraries, and the GL driver since Debian 13.
extern "C" const char* __lsan_default_suppressions() {
    return "leak:libdbus-1.so\nleak:libfontconfig\nleak:libpango\nleak:librsvg\nleak:libgallium\n";
}
