#pragma once
#include "runtime/controls/Control.h"
#include "runtime/text/TextField.h"

namespace rt {

// A text in the theme's format: one line as long as it needs, or wrapped to the width that it is given.
class Label : public Control {
public:
    explicit Label(std::string_view text = "");

    const std::string& text() const { return _field->text(); }
    void setText(std::string_view);
    void setFormat(TextFormat);

protected:
    Size measure() override;
    void arrange(Size) override;

private:
    TextField* _field;
};

}  // namespace rt
