#pragma once
#include "ui/UIBuilderUIElement.h"

namespace game {

class ParticleEmitter;
class ParticleField;

// One button of the booster bar.
class BoostSlot : public UIBuilderUIElement {
public:
    static constexpr rt::Name NAME = "BoostSlot";
    static constexpr std::string_view BOOSTERS = "boosters", PREGAME_BOOSTERS = "pregame_boosters";
    static constexpr rt::Message<> PICKED{"picked"};  // sent by a tap, if the slot is enabled

    // `type` is BOOSTERS or PREGAME_BOOSTERS, `mode` is BoostsElement::NORMAL or UNLIMITED.
    BoostSlot(std::string_view type, std::string_view boost, int count, std::string_view mode);
    void init();  // add the slot to a parent first: its shadow goes there too

    const std::string& type() const { return _type; }
    const std::string& boost() const { return _boost; }
    std::string_view mode() const { return _mode; }
    ContainerButton* button() const { return _containerButton; }

    int count() const { return _count; }
    void setCount(int);
    bool enabled() const { return _enabled && _isOfUse; }
    void setEnabled(bool enabled) { _enabled = enabled; }
    bool selected() const { return _selected; }
    void setSelected(bool);
    void update();
    void showPrice(int coins);  // floats up from the slot after a purchase

private:
    void bind(rt::Binder&) override;
    void ending() override;
    void choosePicture();
    void listen();
    void onTriggered();
    void startSelectionEffect();
    void stopSelectionEffect();
    void startWiggle();
    void setSparkling(bool);
    void moveSparklesOn();

    std::string _type, _boost;
    std::string_view _mode;
    int _count;
    bool _isOfUse;  // false for "undo" while there is no move to undo
    bool _enabled = true, _selected = false;
    std::size_t _pointsIndex = 0;
    std::vector<rt::Ref<ParticleEmitter>> _emitters, _sparkles;
    rt::Scope _wiggling{*this}, _sparkling{*this};

    ContainerButton* _containerButton = nullptr;
    rt::DisplayObject *_boosterPlus = nullptr, *_boosterAmount = nullptr, *_checkIcon = nullptr;
    rt::TextField* _amountText = nullptr;
    rt::Container *_columnBreakerContainer = nullptr, *_rowBreakerContainer = nullptr,
                  *_singleBreakerContainer = nullptr;
    rt::Container* _boosterContainer = nullptr;  // the visible one of these three
    rt::DisplayObject *_glow = nullptr, *_shadow = nullptr;
    ParticleField* _particleField = nullptr;
};

}  // namespace game
