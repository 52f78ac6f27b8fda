#include "ui/time/TextFieldTimerUtil.h"

#include "runtime/text/TextField.h"
#include "services/bus/NotificationType.h"
#include "services/texts/TimeFormat.h"

namespace game {

void TextFieldTimerUtil::addTextField(rt::TextField& field, Format format) {
    _fields.emplace_back(field);
    _format = format;
    once(field.root(), NotificationType::CLOSE_POPUP, [this, added = _fields.back()] {
        if (added) removeTextField(*added.get());
    });
    onTimerUpdate();
}

void TextFieldTimerUtil::removeTextField(const rt::TextField& field) {
    std::erase_if(_fields, [&](const auto& listed) { return listed.get() == &field; });
}

void TextFieldTimerUtil::onTimerUpdate() {
    std::erase_if(_fields, [](const auto& listed) { return !listed; });
    const std::string text = currentText();
    for (const auto& field : _fields) field.get()->setText(text);
}

std::string TextFieldTimerUtil::currentText() const {
    if (timeLeft() <= 0 && !_endText.empty()) return _endText;
    if (_format == Format::Simplified) return TimeFormat::formatTimeAbvSimplified(timeLeft());
    return TimeFormat::formatTimeAdaptive(timeLeft());
}

}  // namespace game
