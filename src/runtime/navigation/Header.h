#pragma once
#include "runtime/controls/Group.h"
#include "runtime/controls/Label.h"

namespace rt {

// A bar with a title in its middle and room for controls at both ends.
class Header : public Control {
public:
    explicit Header(std::string_view title = "");

    void setTitle(std::string_view title) { _title->setText(title); }
    Group& leftItems() { return *_left; }
    Group& rightItems() { return *_right; }

protected:
    Size measure() override;
    void arrange(Size) override;

private:
    DisplayObject* _face;
    Label* _title;
    Group* _left;
    Group* _right;
};

}  // namespace rt
