#pragma once
#include "ui/time/AbstractTimerUtil.h"

#include <vector>

namespace rt {
class TextField;
}

namespace game {

// A countdown that writes the time left into text fields. Several popups may share one countdown.
class TextFieldTimerUtil : public AbstractTimerUtil {
public:
    using AbstractTimerUtil::AbstractTimerUtil;
    enum class Format { Adaptive, Simplified };

    void setTextToDisplayOnEndTimer(std::string_view text) { _endText = text; }

    // The format applies to all fields. A field is removed when it is destroyed, or when the popup that holds
    // it closes.
    void addTextField(rt::TextField&, Format = Format::Adaptive);
    void removeTextField(const rt::TextField&);

protected:
    void onTimerUpdate() override;

private:
    std::string currentText() const;

    std::vector<rt::Weak<rt::TextField>> _fields;
    Format _format = Format::Adaptive;
    std::string _endText;
};

}  // namespace game
