#pragma once
#include "board/definitions/LevelRequirementDef.h"
#include "runtime/display/Container.h"

namespace rt {
class TextField;
}

namespace game {

struct Layout;

// A customer's order: the wanted piece and how many are still missing, or a check mark.
class SpeechBubble : public rt::Container {
public:
    static constexpr rt::Name LAYOUT_NAME = "QZ_SpeechBubbleLayout";
    static constexpr int NO_QUANTITY = -1;

    enum class Picture { Large, BesideGlass };
    struct Options {
        bool hideQty = false;
        int customerNumber = 1;  // 0: the hidden runner
        Picture picture = Picture::Large;
    };

    SpeechBubble(const LevelRequirementDef& req, Options options) : _req(req), _options(options) {}

    const LevelRequirementDef& req() const { return _req; }
    int value() const { return _value; }  // the number that it shows or is counting to
    void setQuantity(int);
    void reduceQuantity();

    void appear();
    void unappear(rt::Action callback = {});
    void pulse(float largest = 1.4f);
    void stopPulse();
    void stopTweens();

private:
    void build() override;
    void addItem(const Layout&);
    void addCount(const Layout&);
    void showNumber(int);

    LevelRequirementDef _req;
    Options _options;
    int _value = 0, _shown = 0;
    rt::DisplayObject* _item = nullptr;
    rt::DisplayObject* _countBg = nullptr;
    rt::TextField* _countText = nullptr;
    rt::DisplayObject* _check = nullptr;
    float _itemScale = 1;
    rt::Handle _scaling, _counting;
};

}  // namespace game
