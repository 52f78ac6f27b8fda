#pragma once
#include "runtime/display/Container.h"

namespace game {

// The loading bar. It fills to 95 % within two seconds of the first report, whatever the reports say.
class LoaderMeter : public rt::Container {
public:
    void update(double progress);
    void fillTo(float share);                                // for an owner that knows the real progress
    rt::Rect boundsUnder(const rt::Matrix&) const override;  // as if the bar were empty

private:
    void build() override;

    rt::DisplayObject* _background = nullptr;
    rt::DisplayObject* _mask = nullptr;
    rt::DisplayObject* _van = nullptr;  // drives along the top, at the end of the fill
    bool _filling = false;
};

}  // namespace game
