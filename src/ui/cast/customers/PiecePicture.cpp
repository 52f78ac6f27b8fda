#include "ui/cast/customers/PiecePicture.h"

#include "board/definitions/GameObjectDef.h"
#include "runtime/display/Image.h"
#include "services/Singleton.h"
#include "services/assets/AssetManager.h"

namespace game {
namespace {

constexpr float FRUIT_ON_PLATE_SCALE = 0.64f;

rt::Image& addCentred(rt::Container& picture, rt::Name texture) {
    auto& image = picture.add<rt::Image>(Singleton::assetManager().getTexture(texture));
    image.alignPivot();
    return image;
}

}  // namespace

rt::Ref<rt::Container> pictureOfPiece(rt::Name texture, const GameObjectDef* definition) {
    const auto picture = rt::make<rt::Container>();
    if (texture.empty()) return picture;

    addCentred(*picture, texture == "cow" ? rt::Name("milk") : texture);
    const rt::Name fruit = definition ? definition->textures["fruit"].asName() : rt::Name();
    if (!fruit.empty()) addCentred(*picture, fruit).setScale(FRUIT_ON_PLATE_SCALE);
    return picture;
}

}  // namespace game
