#include "ui/phone/PhoneSheet.h"

#include "runtime/Runtime.h"
#include "runtime/clock/Tween.h"
#include "runtime/controls/ScrollContainer.h"
#include "runtime/controls/TextInput.h"
#include "runtime/display/Quad.h"
#include "runtime/display/SlicedImages.h"
#include "runtime/display/Stage.h"
#include "runtime/touch/Input.h"
#include "services/Singleton.h"
#include "services/assets/AssetManager.h"
#include "services/device/phone/Phone.h"
#include "services/texts/FontsManager.h"
#include "services/texts/TextManager.h"
#include "ui/ContainerButton.h"
#include "ui/phone/AdvertPoster.h"
#include "ui/popups/FLPopUpManager.h"

namespace game {
namespace {

constexpr float WIDTH = 640, MARGIN = 36, INNER = WIDTH - 2 * MARGIN, GAP = 14, BUTTON_HEIGHT = 80;
constexpr float ROW_PADDING = 20, PICTURE_HEIGHT = 480, DESIGN_HEIGHT = 1136;
constexpr double SLIDE_SECONDS = 0.25;
constexpr rt::Color INK = 0x25224a, GREY = 0x6c6890, ACCENT = 0x3a3fb8;

rt::Stage& theStage() {
    return rt::runtime().stage();
}

rt::Texture texture(std::string_view name) {
    return Singleton::assetManager().getTexture(name);
}

rt::TextFormat formatOf(float size, rt::Color color, rt::HAlign align = rt::HAlign::Center) {
    return {.font = FontsManager::getFontNameByLanguage(Fonts::contemp_white_86),
            .size = size,
            .color = color,
            .hAlign = align};
}

rt::TextField& addParagraph(rt::Container& to, rt::Point place, float width, std::string_view text,
                            rt::TextFormat format) {
    auto& field = to.add<rt::TextField>(width, 10.f, text, std::move(format));
    field.setAutoSize(rt::TextField::AutoSize::Vertical);
    field.setPosition(place);
    return field;
}

rt::Ref<rt::Container> makeRow(const Question::Row& row) {
    constexpr float TEXT_WIDTH = INNER - 2 * ROW_PADDING;
    const auto made = rt::make<rt::Container>();
    auto& card = made->add<rt::NineSlice>(texture("pay_row"));
    float y = ROW_PADDING * 0.7f;
    y += addParagraph(*made, {ROW_PADDING, y}, TEXT_WIDTH, row.title, formatOf(26, INK, rt::HAlign::Left))
             .height();
    if (!row.text.empty())
        y += addParagraph(*made, {ROW_PADDING, y}, TEXT_WIDTH, row.text, formatOf(23, GREY, rt::HAlign::Left))
                 .height();
    card.setSize(INNER, y + ROW_PADDING * 0.7f);
    return made;
}

std::string labelOf(const std::string& choice) {
    TextManager& texts = Singleton::textManager();
    return texts.hasKey("phone_" + choice) ? texts.getText("phone_" + choice) : choice;
}

}  // namespace

bool PhoneSheet::isAsking() {
    return Phone::instance().question() != nullptr;
}

void PhoneSheet::build() {
    Container::build();
    setName(NAME);
    on(Phone::instance(), Phone::QUESTION_CHANGED, [this] { show(); });
    on(*this, rt::KEY_DOWN, [this](const rt::KeyPress& press, rt::Event& event) {
        event.stop();
        if (press.key != rt::Key::Back) return;
        FLPopUpManager::backKeyClosedASheet();
        const std::vector<std::string>& choices = Phone::instance().question()->choices;
        choose(_poster && _secondsLeft == 0 ? choices.front() : choices.back());
    });
    on(*this, rt::ADDED_TO_STAGE, [this] { show(); });
    on(theStage(), rt::RESIZE, [this] {
        if (const Question* question = Phone::instance().question()) layOut(*question, false);
    });
}

void PhoneSheet::show() {
    rt::Input& input = rt::runtime().input();
    const Question* question = Phone::instance().question();
    _whileShown.end();
    _input = nullptr;
    _poster = nullptr;
    removeChildren();
    setVisible(question);
    if (!question) {
        if (input.focus() == this) input.setFocus(nullptr);
        return;
    }

    input.cancelTouches();
    input.overruleLocks(_whileShown);
    _secondsLeft = question->countdown;
    layOut(*question, true);
    _whileShown.everyFrame([this](double seconds) {
        parent()->setChildIndex(*this, parent()->numChildren() - 1);
        if (!_input || !_input->hasFocus()) rt::runtime().input().setFocus(this);
        const double before = std::exchange(_secondsLeft, std::max(0.0, _secondsLeft - seconds));
        if (_poster) return _poster->showTimeLeft(_secondsLeft);
        if (std::ceil(before) != std::ceil(_secondsLeft)) layOut(*Phone::instance().question(), false);
    });
}

// Sizes are in the units of a phone's stage. In a lower window, the sheet is smaller.
void PhoneSheet::layOut(const Question& question, bool slides) {
    if (!question.poster.empty()) return layOutPoster(question);
    const auto [width, height] = theStage().size();
    const float scale = std::clamp(height / DESIGN_HEIGHT, 0.75f, 1.f), room = height / scale * 0.94f;
    const std::string typed = _input ? _input->text() : question.input.value_or("");
    removeChildren();
    add<rt::Quad>(width, height, 0x000000).setAlpha(0.55f);

    auto& sheet = add<rt::Container>();
    auto& paper = sheet.add<rt::NineSlice>(texture("pay_sheet"));
    auto& handle = sheet.add<rt::Image>(texture("pay_handle"));
    handle.setPosition((WIDTH - handle.width()) / 2, 16);
    float y = addText(sheet, 38, Singleton::textManager().getText("phone_pretend"), 20, ACCENT) - GAP / 2;
    y = addText(sheet, y, question.title, 36, INK);
    y = addText(sheet, y, question.text, 25, GREY);

    const float below =
        float(question.choices.size() + question.input.has_value()) * (BUTTON_HEIGHT + GAP) + MARGIN;
    if (!question.picture.empty()) {
        auto& picture = sheet.add<rt::Image>(texture(question.picture));
        picture.setScale(std::min(
            {1.f, INNER / picture.width(), std::min(PICTURE_HEIGHT, room - y - below) / picture.height()}));
        picture.setPosition((WIDTH - picture.width()) / 2, y);
        y += picture.height() + GAP;
    }
    y = addRows(sheet, y, question, room - y - below);
    if (question.input) {
        _input = &sheet.add<rt::TextInput>();
        _input->setName("input");
        _input->setSize(INNER, BUTTON_HEIGHT);
        _input->setPosition(MARGIN, y);
        _input->setMaxChars(1000);
        _input->setText(typed);
        _input->setFocus();
        _whileShown.on(*_input, rt::ENTER, [this] { choose(Phone::instance().question()->choices.front()); });
        y += BUTTON_HEIGHT + GAP;
    }
    y = addChoices(sheet, y + GAP / 2, question) + MARGIN / 2;

    paper.setSize(WIDTH, y);
    sheet.setScale(scale);
    sheet.setPosition((width - WIDTH * scale) / 2, height - y * scale);
    if (slides) _whileShown.tween(sheet, SLIDE_SECONDS).from(rt::Property::Y, height);
}

void PhoneSheet::layOutPoster(const Question& question) {
    const rt::Size window = theStage().size();
    removeChildren();
    add<rt::Quad>(window.width, window.height, INK);
    _poster = &add<AdvertPoster>(question.poster, question.countdown,
                                 guarded([this](const std::string& choice) { choose(choice); }));
    _poster->setPosition(rt::Rect::of(window).center() - _poster->bounds().center());
    _poster->showTimeLeft(_secondsLeft);
}

float PhoneSheet::addText(rt::Container& to, float y, std::string_view text, float size, rt::Color color) {
    return text.empty()
               ? y
               : y + addParagraph(to, {MARGIN, y}, INNER, text, formatOf(size, color)).height() + GAP;
}

float PhoneSheet::addRows(rt::Container& to, float y, const Question& question, float mostHeight) {
    if (question.rows.empty()) return y;
    auto& list = to.add<rt::ScrollContainer>(rt::Arrangement{rt::Arrangement::Vertical, GAP / 2});
    list.setOptions({.horizontal = false});
    for (const Question::Row& row : question.rows) list.content().addChild(makeRow(row));
    list.setSize(INNER,
                 std::min(list.content().contentSize(INNER).height, std::max(mostHeight, BUTTON_HEIGHT)));
    list.setPosition(MARGIN, y);
    if (question.input) list.scrollTo(list.maxScrollPosition());  // a conversation: shows its newest messages
    return y + list.height() + GAP;
}

float PhoneSheet::addChoices(rt::Container& to, float y, const Question& question) {
    for (const std::string& choice : question.choices) {
        const bool isMain = &choice == &question.choices.front(), waits = isMain && _secondsLeft > 0;
        auto& button = to.add<ContainerButton>();
        button.setName(choice);
        button.useTracking = false;
        button.scaleWhenDown = 0.97f;
        if (question.kind == "payment") button.setDeliberate();
        button.add<rt::NineSlice>(texture(isMain ? "pay_button" : "pay_row")).setSize(INNER, BUTTON_HEIGHT);
        const std::string label = waits ? rt::numberToText(std::ceil(_secondsLeft)) : labelOf(choice);
        button.add<rt::TextField>(INNER, BUTTON_HEIGHT, label, formatOf(30, isMain ? rt::WHITE : ACCENT))
            .setAutoScale(true);
        button.setPosition(MARGIN, y);
        button.setEnabled(!waits);
        _whileShown.tap(&button, [this, choice] { choose(choice); });
        y += BUTTON_HEIGHT + GAP;
    }
    return y;
}

void PhoneSheet::choose(const std::string& choice) {
    Phone::instance().answer({choice, _input ? _input->text() : ""});
}

}  // namespace game
