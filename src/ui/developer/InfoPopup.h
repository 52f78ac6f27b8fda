#pragma once
#include "runtime/controls/Group.h"
#include "runtime/controls/Label.h"
#include "ui/developer/BasePopupDev.h"

namespace game {

// A developer's message box: `on(*InfoPopup::show("Delete?", {"OK", "Cancel"}), InfoPopup::COMPLETE, ...)`.
class InfoPopup : public BasePopupDev {
public:
    static constexpr rt::Message<int> COMPLETE{"complete"};  // index of the pressed button; the box closes

    static rt::Ref<InfoPopup> show(std::string_view title, const std::vector<std::string>& buttons = {"OK"});

    void setTitle(std::string_view title) { _title->setText(title); }
    void setButtons(const std::vector<std::string>& labels);

private:
    void build() override;

    rt::Label* _title = nullptr;
    rt::Group* _buttons = nullptr;
};

}  // namespace game
