#pragma once
#include "runtime/controls/Arrangement.h"
#include "runtime/controls/Control.h"

namespace rt {

// Places its visible children by an arrangement. Call `invalidate` after you show or hide a child, or resize
// one that is not a control.
class Group : public Control {
public:
    explicit Group(Arrangement arrangement = {}) : _arrangement(arrangement) {}

    const Arrangement& arrangement() const { return _arrangement; }
    void setArrangement(Arrangement);
    Size contentSize(std::optional<float> width) const;

protected:
    Size measure() override { return contentSize(givenWidth()); }
    void arrange(Size) override;
    void childrenChanged() override { invalidate(); }

private:
    std::vector<DisplayObject*> items() const;

    Arrangement _arrangement;
};

}  // namespace rt
