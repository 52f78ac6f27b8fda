// The picture decoder. It never scales, and returns an empty value if the bytes are not a picture.
#include "services/assets/Pictures.h"
#include "services/assets/WebP.h"
#include "services/device/phone/Extension.h"

namespace game {
namespace {

class PretendPictures : public Extension {
    Functions functions() override {
        return {{"decode", [](Arguments given) {
                     return rt::make<NativeBitmap>(decodePicture(given[0].text(), "WebP"));
                 }}};
    }
};

const Extensions::Entry<PretendPictures> ENTRY{"com.vantor.webp", "pictures", Form::Direct, EVERYWHERE};

}  // namespace
}  // namespace game
