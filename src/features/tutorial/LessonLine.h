// STAND-IN
#pragma once
#include "ui/UIBuilderUIElement.h"

namespace game {

// In place of a card: one sentence below the board, until the level is won. A level names it in its `data`:
// {"type": "lesson", "text": "lesson_arrow", "picture": "row_breaker"}.
class LessonLine : public UIBuilderUIElement {
public:
    static constexpr rt::Name NAME = "LessonLine";
    explicit LessonLine(rt::Value lesson)
        : UIBuilderUIElement(NAME, "lesson_line", Scaling::ToParent), _lesson(std::move(lesson)) {}

private:
    void bind(rt::Binder&) override;
    void build() override;

    rt::Value _lesson;
    rt::Image* _picture = nullptr;
    rt::TextField* _text = nullptr;
};

}  // namespace game
