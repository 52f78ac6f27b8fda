#include "runtime/controls/Theme.h"

#include "runtime/Runtime.h"
#include "runtime/display/Quad.h"
#include "runtime/display/SlicedImages.h"

namespace rt {

namespace {

Color plainColorOf(Skin skin) {
    switch (skin) {
    case Skin::Button: return 0x4a5a78;
    case Skin::SelectedButton:
    case Skin::TrackFill:
    case Skin::Tick: return 0x4c9a3c;
    case Skin::Field:
    case Skin::Knob:
    case Skin::ScrollThumb: return 0xe8e8e8;
    default: return 0x262c3a;
    }
}

}  // namespace

Theme& Theme::current() {
    return runtime().get<Theme>();
}

Ref<DisplayObject> Theme::makeSkin(Skin skin) const {
    const Texture picture = _pictures ? _pictures(skin) : Texture();
    if (!picture) return make<Quad>(1, 1, plainColorOf(skin));
    if (!picture.slices()) return make<Image>(picture);
    const Margins slices = *picture.slices();
    if (slices.top == 0 && slices.bottom == 0) return make<ThreeSlice>(picture);
    return make<NineSlice>(picture);
}

}  // namespace rt
