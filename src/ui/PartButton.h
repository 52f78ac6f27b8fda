#pragma once
#include "runtime/display/Container.h"

namespace rt {
class Quad;
class TextField;
struct Touch;
}  // namespace rt

namespace game {

// A flat pad of the developers' particle panel; it lights up under the pointer.
class PartButton : public rt::Container {
public:
    // The button's text may name a particle preset. If `click` is empty, a click shows that preset on the
    // stage.
    PartButton(float width, float height, std::string_view text = "???", rt::Action click = nullptr);

    rt::Action callback, hold, release;

    void setAlphaMin(float);
    void setAlphaMax(float alpha) { _alphaMax = alpha; }
    void setStr(std::string_view);

private:
    void onTouch(const rt::Touch&);
    void tryPreset();

    rt::Quad* _background;
    rt::TextField* _label;
    float _alphaMin = 0.1f, _alphaMax = 0.7f;
};

}  // namespace game
