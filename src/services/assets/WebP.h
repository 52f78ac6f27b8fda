#pragma once
#include "runtime/paint/Bitmap.h"
#include "services/device/bridge/ExtensionBinding.h"

namespace game {

// A picture that is passed to or from an extension.
class NativeBitmap : public NativeObject {
public:
    explicit NativeBitmap(rt::Bitmap pixels) : bitmap(std::move(pixels)) {}

    Native invoke(std::string_view method, const NativeArguments&) override {
        throw ArgumentError("A bitmap has no method " + std::string(method));
    }
    std::string qualifiedClassName() const override { return "BitmapData"; }

    rt::Bitmap bitmap;
};

// The phone's decoder of WebP pictures.
class WebP : public ExtensionBinding {
public:
    static constexpr rt::Name NAME = "WebP";
    static constexpr std::string_view EXTENSION_ID = "com.vantor.webp";

    WebP() : ExtensionBinding(EXTENSION_ID, "WebP") {}
    static WebP& instance();
    static void init() {}

private:
    friend rt::Bitmap DecodeWebP(std::string_view, double, double);
    std::string_view handOverCall() const override { return "setCorvaleThis"; }
};

// Returns a magenta square if the phone's decoder (the native extension WebP::EXTENSION_ID) is missing.
// Throws an rt::LoadError if the decoder returns no picture.
rt::Bitmap DecodeWebP(std::string_view data, double scalar = 0, double disableHoudiniCheck = 0);

}  // namespace game
