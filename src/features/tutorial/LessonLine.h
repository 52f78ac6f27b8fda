// STAND-IN
#pragma once
#include "ui/UIBuilderUIElement.h"

namespace game {

// In place of a card: one sentence below the board, until the level is won. A level names it in its `data`:
// {"type": "lesson", "text": "lesson_arrow", "picture": "row_breaker"}.
class LessonLine : public UIBuilderUIElement {
public:
    static constexpr rt::Name NAME = "LessonLine";
    enum class Stay { AllLevel, Briefly };  // briefly where it covers the boosters
    LessonLine(rt::Value lesson, Stay stay)
        : UIBuilderUIElement(NAME, "lesson_line", Scaling::ToParent), _lesson(std::move(lesson)),
          _stay(stay) {}

private:
    void bind(rt::Binder&) override;
    void build() override;
    void arrive();
    void leave();

    rt::Value _lesson;
    Stay _stay;
    rt::Image* _picture = nullptr;
    rt::TextField* _text = nullptr;
};

}  // namespace game
