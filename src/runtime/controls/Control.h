// How controls find their size
//
// A control has a box: the size that it was given, or else the size that it measures. A change only marks it
// invalid, and also the controls that contain it. Just before the picture is drawn, each invalid control
// measures itself and arranges its parts in its box. Asking for a control's bounds, or `validate`, does that
// earlier, so a caller never reads a stale size.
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
