// Extensions that only need to be opened. Requesting the service does that:
// `Singleton::service<AndroidSupport>()`.
#pragma once
#include "services/device/bridge/NativeLibrary.h"

namespace game {

struct AndroidSupport : NativeLibrary {
    static constexpr rt::Name NAME = "AndroidSupport";
    AndroidSupport() : NativeLibrary("com.tollgarth.androidsupport", NAME) {}
};

struct TGFirebase : NativeLibrary {
    static constexpr rt::Name NAME = "TGFirebase";
    TGFirebase() : NativeLibrary("com.tollgarth.tgfirebase", NAME) {}
};

struct AndroidArch : NativeLibrary {
    static constexpr rt::Name NAME = "AndroidArch";
    AndroidArch() : NativeLibrary("com.tollgarth.androidarch", NAME) {}
};

struct AndroidResources : NativeLibrary {
    static constexpr rt::Name NAME = "AndroidResources";
    AndroidResources() : NativeLibrary("com.tollgarth.androidresources", NAME) {}
};

}  // namespace game
