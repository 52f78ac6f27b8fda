#pragma once
#include "runtime/controls/Button.h"

namespace rt {

// Buttons of equal width of which one is selected; choosing another sends CHANGE.
class TabBar : public Control {
public:
    explicit TabBar(const std::vector<std::string>& labels);

    int selectedIndex() const { return _selectedIndex; }
    void setSelectedIndex(int);  // -1: none

protected:
    Size measure() override;
    void arrange(Size) override;

private:
    std::vector<Button*> _tabs;
    int _selectedIndex = 0;
};

}  // namespace rt
