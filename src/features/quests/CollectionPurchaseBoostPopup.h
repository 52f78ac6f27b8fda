#pragma once
#include "features/quests/QuestVO.h"
#include "features/store/AbstractStoreObject.h"
#include "ui/popups/UIBuilderPopup.h"

namespace game {

// Sells a boost, for coins or for a video, with which an event's quest advances faster for a while. If the
// popup is opened by name, with the event's id, it offers to renew a boost that has run out.
class CollectionPurchaseBoostPopup : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "CollectionPurchaseBoostPopup";
    static constexpr std::string_view VIDEO_ZONE = "QuestRewardBoost";
    enum class Occasion { FirstPurchase, RePurchase };

    explicit CollectionPurchaseBoostPopup(QuestVO questVO, Occasion occasion = Occasion::FirstPurchase)
        : UIBuilderPopup(NAME, "event13_boost_purchase_popup"), _questVO(std::move(questVO)),
          _rePurchase(occasion == Occasion::RePurchase) {}

private:
    // The player on the left, the rival on the right; the one with the boost glows.
    struct Side {
        rt::Image* image = nullptr;
        rt::DisplayObject* backgroundImage = nullptr;
        rt::Image* questImage = nullptr;
        rt::DisplayObject* boostIcon = nullptr;
    };

    void bind(rt::Binder&) override;
    void init() override;
    void showOffer();
    void showRivals();
    void onWatchVideo();
    void onPurchase();

    QuestVO _questVO;
    bool _rePurchase;
    bool _buying = false;
    AbstractStoreObject _item;
    Side _left, _right;
    rt::TextField *_descriptionText0 = nullptr, *_descriptionText1 = nullptr;
    rt::Image* _descriptionQuestImage = nullptr;
    rt::TextField *_durationText = nullptr, *_bonusText = nullptr, *_coinsButtonText = nullptr;
    rt::Image* _coinsButtonImage = nullptr;
    ContainerButton *_coinsButton = nullptr, *_adsButton = nullptr, *_closeButton = nullptr;
};

}  // namespace game
