#include "ui/images/TiledScaleImages.h"

#include "runtime/layout/LayoutElement.h"

namespace game {
namespace {

rt::Ref<rt::DisplayObject> sized(rt::Ref<TiledScale9Image> image, rt::LayoutElement& element) {
    image->setBox(element.takeSize(image->box()));
    return image;
}

const rt::LayoutClasses::Entry NINE{"TiledScale9Image", [](rt::LayoutElement& element) {
                                        return sized(rt::make<TiledScale9Image>(element.takeTexture()),
                                                     element);
                                    }};

const rt::LayoutClasses::Entry THREE{
    "TiledScale3Image", [](rt::LayoutElement& element) {
        const auto direction =
            TiledScale3Image::Direction(element.takeChoice("direction", {"horizontal", "vertical"}));
        return sized(rt::make<TiledScale3Image>(element.takeTexture(), direction), element);
    }};

}  // namespace

rt::Margins TiledScale3Image::usedMargins() const {
    rt::Margins ends = margins();
    if (_direction == Direction::Horizontal)
        ends.top = ends.bottom = 0;
    else
        ends.left = ends.right = 0;
    return ends;
}

void TiledScale3Image::draw(rt::Painter& painter, const rt::Matrix& toScreen, rt::Look look) {
    const rt::Size given = box(), own = texture().size();
    setBox(_direction == Direction::Horizontal ? rt::Size{given.width, own.height}
                                               : rt::Size{own.width, given.height});
    TiledScale9Image::draw(painter, toScreen, look);
    setBox(given);
}

}  // namespace game
