#pragma once
#include "ui/UIBuilderUIElement.h"

namespace game {

// A speech bubble that pops up and goes away by itself. Its origin is the point of its tip.
class ToasterMessageElement : public UIBuilderUIElement {
public:
    static constexpr rt::Name NAME = "ToasterMessageElement";
    static constexpr double SHOW_TIME = 2.6;
    struct Options {
        float tipOffset;
        bool showSpeechBubbleTip, backgroundImageVisible;
    };

    explicit ToasterMessageElement(std::string_view messageKey, Options options = {0, true, true})
        : UIBuilderUIElement(NAME, "toaster_message_element"), _messageKey(messageKey), _options(options) {}

    void runAnimation();         // restarts if it is showing: check `animating` first
    void runFloatUpAnimation();  // ignored while it is showing
    bool animating() const { return _animating; }

private:
    void bind(rt::Binder&) override;
    void build() override;
    void finish();

    std::string _messageKey;
    Options _options;
    float _restingY = 0;
    bool _animating = false;

    rt::Container* _container = nullptr;
    rt::TextField* _message = nullptr;
    rt::Image *_tip = nullptr, *_backgroundImage = nullptr;
};

}  // namespace game
