#pragma once
#include "runtime/display/Container.h"

namespace game {

// The loading bar. The first `update` fills it to 95 % within two seconds, whatever the real progress is.
class LoaderMeter : public rt::Container {
public:
    void update(double progress);
    void fillTo(float share);                                // for an owner that knows the real progress
    rt::Rect boundsUnder(const rt::Matrix&) const override;  // the background's, without the van

private:
    void build() override;

    rt::DisplayObject* _background = nullptr;
    rt::DisplayObject* _mask = nullptr;
    rt::DisplayObject* _van = nullptr;  // drives along the top, at the end of the fill
    bool _filling = false;
};

}  // namespace game
