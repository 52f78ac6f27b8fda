#pragma once
#include "ui/UIBuilderUIElement.h"

#include <array>

namespace game {

class TextFieldTimerUtil;

// The card of one side quest. A claim or a replacement is saved at once; then the card turns over.
class NarrativeQuestElement : public UIBuilderUIElement {
public:
    static constexpr rt::Color GREEN = 5963520, YELLOW = 16774656, RED = 14690582, GRAY = 8224125;
    static constexpr std::string_view EASY = "Easy", MEDIUM = "Medium", HARD = "Hard";

    explicit NarrativeQuestElement(std::string_view difficulty)
        : UIBuilderUIElement("NarrativeQuestElement", "narrative_quest_element", Scaling::ToParent),
          _difficulty(difficulty) {}

    void refresh();

private:
    void bind(rt::Binder&) override;
    void build() override;
    void showFace(bool isResting);
    void showProgress();
    void setTimer();
    void claim();
    void offerReplacement(int price, std::string question, std::optional<rt::Milliseconds> endOfPause = {});
    void turnOver();

    std::string _difficulty;
    rt::Ref<TextFieldTimerUtil> _countdown;
    rt::Scope _face{*this};

    rt::TextField *_quest = nullptr, *_percent = nullptr, *_tokenAmount = nullptr, *_timerText = nullptr;
    rt::Image *_bar = nullptr, *_tokenReward = nullptr;
    rt::Container *_rewards = nullptr, *_timerContainer = nullptr;
    ContainerButton *_claimButton = nullptr, *_skipButton = nullptr, *_refreshButton = nullptr;
    ContainerButton* _devClaim = nullptr;
    std::array<rt::DisplayObject*, 4> _tinted{};
};

}  // namespace game
