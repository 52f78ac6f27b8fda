#pragma once
#include "runtime/display/Image.h"
#include "runtime/text/TextFormat.h"

namespace rt {

enum class Skin { Button, SelectedButton, Field, Track, TrackFill, Knob, Tick, ScrollThumb, Header };

// The look of the controls. A skin without a picture is a plain colour, so controls work before any art is
// loaded.
class Theme : public Object {
public:
    static Theme& current();

    TextFormat label{.size = 26};
    TextFormat title{.size = 34};
    TextFormat input{.size = 26, .color = 0x202020, .hAlign = HAlign::Left};
    float controlHeight = 64;
    float padding = 16;

    void setPictures(Function<Texture(Skin)> pictures) { _pictures = std::move(pictures); }
    Ref<DisplayObject> makeSkin(Skin) const;  // the caller sets its size

private:
    Function<Texture(Skin)> _pictures;
};

}  // namespace rt
