#include "features/store/CountersAbove.h"

#include "features/pages/bars/MainMapTopElement.h"
#include "services/Singleton.h"
#include "services/player/LifeManager.h"
#include "ui/popups/BaseUIBuilderPopup.h"
#include "ui/screens/LayoutUtils.h"

namespace game {

CountersAbove::~CountersAbove() {
    remove();
}

void CountersAbove::show(rt::DisplayObject& popup, std::string_view screenVisual) {
    if (_bar || !popup.parent()) return;
    auto& bar =
        popup.parent()->add<MainMapTopElement>(LayoutUtils::stageWidth(), MainMapTopElement::Animation::None);
    bar.setScreenVisual(screenVisual);
    const auto* below = dynamic_cast<BaseUIBuilderPopup*>(&popup);
    if (!below || below->kind() != BaseUIBuilderPopup::Kind::Lives) bar.heartHud().onlyCount();
    _bar = bar;
}

void CountersAbove::ignoreTaps() {
    _bar.with([](MainMapTopElement& bar) { bar.setTouchable(false); });
}

void CountersAbove::remove() {
    std::exchange(_bar, nullptr).with([](MainMapTopElement& bar) { bar.dispose(); });
}

void CountersAbove::showCoins(int coins) {
    _bar.with([=](MainMapTopElement& bar) { bar.coinHud().coinsText().setText(std::to_string(coins)); });
}

void CountersAbove::showHearts(int hearts) {
    LifeManager& lives = Singleton::lifeManager();
    const int onTheirWay = lives.numLife() - hearts;
    _bar.with([&](MainMapTopElement& bar) {
        bar.heartHud().lifeText().setText(std::to_string(hearts));
        if (auto* timer = bar.heartHud().find<rt::TextField>("_timerText"))
            timer->setText(onTheirWay > 0 ? "+" + std::to_string(onTheirWay) : lives.timeToSpawnFormatted());
    });
}

}  // namespace game
