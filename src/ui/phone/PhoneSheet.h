#pragma once
#include "runtime/display/Container.h"

namespace rt {
class TextInput;
}

namespace game {

class AdvertPoster;
struct Question;

// Shows the questions of the pretend phone, above the game, its popups and its input locks. It is flat and
// pale on purpose, to look unlike the game. A button is named after its choice.
class PhoneSheet : public rt::Container {
public:
    static constexpr rt::Name NAME = "PhoneSheet";
    static bool isAsking();

private:
    void build() override;
    void show();
    void layOut(const Question&, bool slides);
    void layOutPoster(const Question&);
    float addText(rt::Container& to, float y, std::string_view text, float size, rt::Color);
    float addRows(rt::Container& to, float y, const Question&, float mostHeight);
    float addChoices(rt::Container& to, float y, const Question&);
    void choose(const std::string& choice);

    rt::TextInput* _input = nullptr;
    AdvertPoster* _poster = nullptr;
    double _secondsLeft = 0;
    rt::Scope _whileShown{*this};
};

}  // namespace game
