#include "app/editor/forms/SmallPopups.h"

namespace game {
namespace {

constexpr float WIDTH = 540, HEIGHT_WITHOUT_ROWS = 244, ROW_HEIGHT = 82, LABEL_WIDTH = 170;

}  // namespace

LevelNumbersPopup::LevelNumbersPopup(std::string_view title, std::vector<Field> fields)
    : EditorPopup(title, {WIDTH, HEIGHT_WITHOUT_ROWS + ROW_HEIGHT * float(fields.size())}, LABEL_WIDTH),
      _fields(std::move(fields)) {}

void LevelNumbersPopup::build() {
    EditorPopup::build();
    for (const Field& field : _fields) {
        _inputs.push_back(&addInput(field.label));
        on(*_inputs.back(), rt::ENTER, [this] { confirm(); });
    }
    addButton("OK", [this] { confirm(); });
    addCancelButton();
    once(*this, rt::ADDED_TO_STAGE, [this] {
        _inputs.front()->setFocus();
        _inputs.front()->selectAll();
    });
}

void LevelNumbersPopup::initData(const rt::Value& record) {
    for (std::size_t i = 0; i < _fields.size(); ++i) _inputs[i]->setText(record[_fields[i].key].toString());
}

void LevelNumbersPopup::confirm() {
    rt::Value answer;
    for (std::size_t i = 0; i < _fields.size(); ++i) answer.set(_fields[i].key, _inputs[i]->text());
    complete(answer);
}

void ValidationPopup::build() {
    FormPopup::build();
    setName("ValidationPopup");
    auto& text = add<rt::TextArea>();
    text.setName("findings");
    text.setEditable(false);
    text.setText(_errors);
    stretch(text, formArea());
    addButton("OK", [this] { removePopUp(); });
}

}  // namespace game
