#include "services/assets/WebP.h"

#include "services/ServicesManager.h"

namespace game {
namespace {

constexpr int FALLBACK_SIZE = 128;
constexpr rt::Pixel MAGENTA{255, 0, 255, 255};

}  // namespace

WebP& WebP::instance() {
    return Singleton::service<WebP>();
}

rt::Bitmap DecodeWebP(std::string_view data, double scalar, double disableHoudiniCheck) {
    const WebP& decoder = WebP::instance();
    if (!decoder.contextAvailable()) return {FALLBACK_SIZE, FALLBACK_SIZE, MAGENTA};
    const auto decoded =
        decoder.callDirectly("decode", {data, scalar, disableHoudiniCheck}).object.as<NativeBitmap>();
    if (!decoded) throw rt::LoadError("the WebP decoder answered no picture");
    return std::move(decoded->bitmap);
}

}  // namespace game
