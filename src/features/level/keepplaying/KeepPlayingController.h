// Playing on
//
// Each purchase of more moves raises the price of the next one in the same round by one tier. The player pays
// exactly the price that the popup shows. The store takes the coins and sends "keepPlaying" in one step, and
// only then does the popup close. If a purchase is refused, the popup stays open, so the player never faces a
// board without moves. A video gives fewer moves and does not raise the price.
#pragma once
#include "features/level/keepplaying/ExtraMoves.h"

namespace game {

class BaseUIBuilderPopup;

// The purchase behind the buttons of one popup.
class KeepPlayingController : public rt::Object {
public:
    // From level 7 on, a purchase at a raised price also gives a spoon (the mallet), unless the player
    // already has this many.
    static constexpr int MAX_SPOONS = 20;

    enum class Buttons { Single, Dual };  // dual: the video has a button of its own
    enum class Outcome { Paid, VideoPaid, NotPaid, VideoFailed };
    using Answer = std::function<void(Outcome)>;

    // The popup, if given, is closed once the video has been watched.
    KeepPlayingController(int levelId, Buttons, rt::Ref<IExtraMovesController>,
                          BaseUIBuilderPopup* = nullptr);

    bool adsAvail() const { return _adsAvail; }
    int sumPay() const { return int(_sumPay); }
    const std::optional<AbstractStoreObject>& keepPlayingStoreItem() const { return _keepPlayingStoreItem; }
    void forceCoinPurchaseUI(bool coins);

    // Each calls its callback once, unless removeListeners() is called first.
    void onKeepPlaying(Answer);
    void onKeepPlayingCoins(Answer);
    void onKeepPlayingAd(Answer);
    void removeListeners() { _waiting.end(); }

    void onKeepPlayingCallback();  // gives the moves for free, after a bundle was bought

private:
    void build() override;
    void determineSumPay();
    bool isAffordable() const;
    void countTierOnceAffordable();
    void giveBonusBooster() const;

    int _levelId;
    Buttons _buttons;
    rt::Ref<IExtraMovesController> _extraMovesController;
    BaseUIBuilderPopup* _popup;
    bool _adsAvail = false, _tierCounted = false;
    std::optional<AbstractStoreObject> _keepPlayingStoreItem;
    double _sumPay = 0;
    rt::Scope _waiting{*this};
};

}  // namespace game
