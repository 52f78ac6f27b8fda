// The four counters of the top bar. Each keeps itself up to date. A tap leads to a shop, except on pearls.
#pragma once
#include "ui/UIBuilderUIElement.h"

namespace game {

struct StoreWish;

class TopElementHeart : public UIBuilderUIElement {
public:
    TopElementHeart() : UIBuilderUIElement("TopElementHeart", "top_element_heart", Scaling::ToParent) {}

    void onlyCount();  // no plus sign and no tap: for a bar above a popup that sells no hearts
    bool canGetLifeFromAd() const;
    rt::Image& livesAd() const { return *_livesAd; }
    rt::Image& actualHeart() const { return *_actualHeart; }
    rt::TextField& lifeText() const { return *_lifeText; }

private:
    void bind(rt::Binder&) override;
    void build() override;
    void update();
    void showHeart();

    bool _offers = true;
    ContainerButton* _heartHud = nullptr;
    rt::Image *_actualHeart = nullptr, *_infinity = nullptr, *_livesAd = nullptr, *_addLives = nullptr;
    rt::TextField *_lifeText = nullptr, *_timerText = nullptr;
};

// A counter for a currency.
class TopElementCurrency : public UIBuilderUIElement {
public:
    // Spending shows at once. Earnings wait until nothing covers the counter, and then fly in.
    void letEarningsFlyIn();
    void showWhatWasSeen();  // shows the balance without earnings that have not flown in yet
    rt::Rect boundsUnder(const rt::Matrix& fromOwnSpace) const override;  // without what is flying in

protected:
    TopElementCurrency(rt::Name name, std::string_view layout)
        : UIBuilderUIElement(name, layout, Scaling::ToParent) {}

    static constexpr std::string_view TOKENS = "tokens";  // the seasonal story's currency

    // Defined in story/seasonal/SeasonalTokenReward.cpp.
    static int seasonalTokens();
    static std::string seasonalSkin();

    void showBalanceOf(std::string_view currency, rt::TextField&,
                       rt::Image& icon);  // the number stays up to date
    void openStorePage(const StoreWish& tab);

private:
    int balance() const;
    int& seen() const;  // what the top bar last showed
    void onChange();
    void flyIn(int from, int to);
    void land(rt::DisplayObject& flying);

    std::string_view _currency;
    rt::TextField* _number = nullptr;
    rt::Image* _icon = nullptr;
    float _iconScale = 1;
    bool _earningsFlyIn = false;
    double _inSightFor = 0;
    rt::Scope _watching{*this}, _climbing{*this};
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
    rt::Image *_coinImage = nullptr, *_addCoins = nullptr;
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
    static bool areGemsOnSale();  // defined in store/page/StoreVariantDataBuilder.cpp

    ContainerButton* _uraniumHud = nullptr;
    rt::Image *_uraniumImage = nullptr, *_uraniumAd = nullptr, *_plusImage = nullptr;
    rt::TextField* _uraniumText = nullptr;
};

// Shows the season's tokens in place of pearls while a seasonal story plays.
class TopElementPearls : public TopElementCurrency {
public:
    TopElementPearls() : TopElementCurrency("TopElementPearls", "top_element_pearls") {}

private:
    enum class Shown { Pearls, Tokens };

    void bind(rt::Binder&) override;
    void build() override;
    void show(Shown);

    ContainerButton* _pearlsHud = nullptr;
    rt::Image *_plusImage = nullptr, *_pearlsImage = nullptr, *_tokenImage = nullptr;
    rt::TextField* _pearlsText = nullptr;
};

}  // namespace game
