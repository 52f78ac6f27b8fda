// The four counters of the top bar. Each keeps itself up to date, and its tap leads to where more is had.
#pragma once
#include "ui/UIBuilderUIElement.h"

namespace game {

class TopElementHeart : public UIBuilderUIElement {
public:
    TopElementHeart() : UIBuilderUIElement("TopElementHeart", "top_element_heart", Scaling::ToParent) {}

    bool canGetLifeFromAd() const;
    rt::Image& livesAd() const { return *_livesAd; }
    rt::Image& actualHeart() const { return *_actualHeart; }
    rt::TextField& lifeText() const { return *_lifeText; }

private:
    void bind(rt::Binder&) override;
    void build() override;
    void update();
    void showHeart();

    ContainerButton* _heartHud = nullptr;
    rt::Image *_actualHeart = nullptr, *_infinity = nullptr, *_livesAd = nullptr, *_addLives = nullptr;
    rt::TextField *_lifeText = nullptr, *_timerText = nullptr;
};

// One whose tap opens the store.
class TopElementCurrency : public UIBuilderUIElement {
protected:
    TopElementCurrency(rt::Name name, std::string_view layout)
        : UIBuilderUIElement(name, layout, Scaling::ToParent) {}

    void showBalanceOf(std::string_view currency, rt::TextField&);  // from now on
    void openStorePage(const rt::Value& tab);

private:
    rt::Handle _awaitingStore;
};

class TopElementCoins : public TopElementCurrency {
public:
    TopElementCoins() : TopElementCurrency("TopElementCoins", "top_element_coins") {}

    rt::TextField& coinsText() const { return *_coinsText; }

private:
    void bind(rt::Binder&) override;
    void build() override;
    void onTap();

    ContainerButton* _coinHud = nullptr;
    rt::Image* _addCoins = nullptr;
    rt::TextField* _coinsText = nullptr;
};

class TopElementUranium : public TopElementCurrency {
public:
    TopElementUranium() : TopElementCurrency("TopElementUranium", "top_element_uranium") {}

    bool canGetUraniumFromAd() const;
    rt::Image& uraniumAd() const { return *_uraniumAd; }

private:
    void bind(rt::Binder&) override;
    void build() override;

    ContainerButton* _uraniumHud = nullptr;
    rt::Image* _uraniumAd = nullptr;
    rt::TextField* _uraniumText = nullptr;
};

// Shows the season's tokens in place of pearls while a seasonal story plays.
class TopElementPearls : public UIBuilderUIElement {
public:
    TopElementPearls() : UIBuilderUIElement("TopElementPearls", "top_element_pearls", Scaling::ToParent) {}

private:
    enum class Shown { Pearls, Tokens };

    void bind(rt::Binder&) override;
    void build() override;
    void show(Shown);
    void update();

    ContainerButton* _pearlsHud = nullptr;
    rt::Image *_plusImage = nullptr, *_pearlsImage = nullptr, *_tokenImage = nullptr;
    rt::TextField* _pearlsText = nullptr;
};

}  // namespace game
