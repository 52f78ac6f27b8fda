// How controls find their size
//
// A control has a box: the size that it was given, or else the size that it measures. A change only marks it
// invalid; once, just before the picture is drawn, it measures itself and arranges its parts in the box.
// Asking for its bounds, or `validate`, does that earlier, so a caller never reads a stale size. When its box
// turns out different, the control that holds it is arranged again as well.
#pragma once
#include "runtime/display/Container.h"

namespace rt {

// Sent by a control when it has been arranged for the first time.
inline constexpr Message<> CREATION_COMPLETE{"creationComplete"};

class Control : public Container {
public:
    // Width and height set the box, not a scale.
    void setWidth(float) override;
    void setHeight(float) override;
    Size box() const;
    Rect boundsUnder(const Matrix& fromOwnSpace) const override {
        return fromOwnSpace.apply(Rect::of(box()));
    }

    bool enabled() const { return _enabled; }
    void setEnabled(bool);

    void invalidate();
    void validate();

protected:
    void build() override;
    void draw(Painter&, const Matrix& toScreen, Look) override;

    virtual Size measure() { return {}; }  // its preferred size
    virtual void arrange(Size /*box*/) {}

    const std::optional<float>& givenWidth() const { return _givenWidth; }
    static void stretch(DisplayObject&, const Rect& over);
    DisplayObject* hitWholeBox(Point local);  // for a hitTest that also hits the gaps between children

private:
    std::optional<float> _givenWidth, _givenHeight;
    Size _box;
    bool _enabled = true, _invalid = false, _validating = false, _created = false;
    Handle _validation;
};

}  // namespace rt
