// The runtime's own classes that a layout document may name.
#include "runtime/controls/ScrollContainer.h"
#include "runtime/display/FrameClip.h"
#include "runtime/display/Quad.h"
#include "runtime/display/SlicedImages.h"
#include "runtime/layout/LayoutElement.h"
#include "runtime/text/TextField.h"

namespace rt {

namespace {

using Made = Ref<DisplayObject>;

Made boxed(Ref<BoxedImage> image, LayoutElement& element) {
    image->setTextureScale(element.take("textureScale").toFloat(1));
    image->setBox(element.takeSize(image->box()));
    return image;
}

Ref<NineSlice> threeSliceOf(const Texture& texture) {
    const Margins slices = texture.slices().value_or(Margins{});
    const bool upright = slices.left == 0 && slices.right == 0 && slices.top > 0;
    return make<ThreeSlice>(texture,
                            upright ? ThreeSlice::Direction::Vertical : ThreeSlice::Direction::Horizontal);
}

Made repeating(Ref<NineSlice> image, LayoutElement& element) {
    image->setFill(NineSlice::Fill::Repeat);
    return boxed(image, element);
}

Made makeImage(LayoutElement& element) {
    const Texture texture = element.takeTexture();
    const bool sized = element.has("size") || element.has("width") || element.has("height");
    if (sized && texture.slices()) {
        const Margins slices = *texture.slices();
        const bool oneWay = slices.left + slices.right == 0 || slices.top + slices.bottom == 0;
        return boxed(oneWay ? threeSliceOf(texture) : make<NineSlice>(texture), element);
    }
    auto image = make<Image>(texture);
    image->setBox(element.takeSize(texture.size()));
    return image;
}

Made makeContainer(LayoutElement& element) {
    auto container = make<Container>();
    container->setClipRect(element.takeRect("clip"));
    return container;
}

Made makeMask(LayoutElement& element) {
    auto container = make<Container>();
    element.addChildrenTo(*container);
    if (container->numChildren() == 0) throw LoadError("a Mask needs a first child as its stencil");
    container->setMask(container->childAt(0).removeFromParent());
    return container;
}

Made makeQuad(LayoutElement& element) {
    const Size size = element.takeSize({100, 100});
    return make<Quad>(size.width, size.height, element.takeColor("color", WHITE));
}

Made makeFrameClip(LayoutElement& element) {
    auto clip = make<FrameClip>(element.takeTextures(), element.take("fps").toFloat(12));
    clip->setLoop(element.take("loop").toBool(true));
    if (element.take("play").toBool(true)) clip->play();
    return clip;
}

Made makeTextField(LayoutElement& element) {
    const Size size = element.takeSize({100, 30});
    auto field = make<TextField>(size.width, size.height, "", element.takeTextFormat());
    element.takeTextSettings(*field);
    return field;
}

Arrangement takeArrangement(LayoutElement& element) {
    const float padding = element.take("padding").toFloat();
    return {
        Arrangement::Kind(element.takeChoice("arrange", {"free", "horizontal", "vertical", "flow", "grid"})),
        element.take("gap").toFloat(),
        {padding, padding, padding, padding},
        element.takeHAlign(HAlign::Left),
        element.takeVAlign(VAlign::Top),
        element.take("columns").toInt()};
}

Made makeScroller(LayoutElement& element) {
    auto scroller = make<ScrollContainer>(takeArrangement(element));
    element.addChildrenTo(scroller->content());
    return scroller;
}

const LayoutClasses::Entry CLASSES[] = {
    {"Container", makeContainer},
    {"Mask", makeMask},
    {"Quad", makeQuad},
    {"Image", makeImage},
    {"FrameClip", makeFrameClip},
    {"TextField", makeTextField},
    {"NineSlice", [](LayoutElement& e) { return boxed(make<NineSlice>(e.takeTexture()), e); }},
    {"ThreeSlice", [](LayoutElement& e) { return boxed(threeSliceOf(e.takeTexture()), e); }},
    {"TiledNineSlice", [](LayoutElement& e) { return repeating(make<NineSlice>(e.takeTexture()), e); }},
    {"TiledThreeSlice", [](LayoutElement& e) { return repeating(threeSliceOf(e.takeTexture()), e); }},
    {"Tiled", [](LayoutElement& e) { return boxed(make<Tiled>(e.takeTexture()), e); }},
    {"Group", [](LayoutElement& e) { return make<Group>(takeArrangement(e)); }},
    {"Scroller", makeScroller},
};

}  // namespace

}  // namespace rt
