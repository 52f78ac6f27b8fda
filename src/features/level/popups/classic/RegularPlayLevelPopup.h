#pragma once
#include "features/level/popups/classic/BasePlayLevelPopup.h"
#include "features/store/AbstractStoreObject.h"

namespace game {

// The older popup before a level of the main map. It adds the stars, the hard look, a booster for a video, an
// offer, signing in, and a reset that makes the next try count as the first.
class RegularPlayLevelPopup : public BasePlayLevelPopup {
public:
    static constexpr rt::Name NAME = "RegularPlayLevelPopup";
    explicit RegularPlayLevelPopup(LevelDef level, RequestStartGameDef request = {},
                                   std::string_view layoutName = {}, rt::Name popupName = NAME)
        : BasePlayLevelPopup(popupName, layoutName.empty() ? "generic_pregame_popup" : layoutName,
                             std::move(level), std::move(request)) {}

    void onLeftBtnClick() override;

protected:
    void bind(rt::Binder&) override;
    void init() override;
    virtual void onFBConnected();
    bool hasSideButton() const { return _ad_button->visible() || _button_facebook_share->visible(); }
    void centre(rt::DisplayObject&) const;

    rt::DisplayObject* _vessaPreGameIcon = nullptr;

private:
    void showStars();
    void showHardTreatment();
    void applyEventLayoutChanges();
    void addPregameOfferElement();
    void onRightBtnClick();

    void offerVideoBooster();
    void cycleAdRewardIcon(double seconds);
    void onVideo();

    void setFirstTryWinVisuals();
    void showFirstTryHeader();
    void showResetChoice(bool open);
    void onFirstTryResetVideo();
    void onPurchaseRetry();
    void afterReset();

    std::size_t _currentAdRewardIcon = 0;
    int _firstTryAdRange = 0;
    bool _resetsForAVideo = false;
    std::optional<AbstractStoreObject> _firstTryStoreObject;
    rt::Handle _accountChange;

    std::array<rt::Image*, 3> _stars{}, _starSlots{};
    rt::Image *_header = nullptr, *_hardLevelIcon = nullptr, *_adRewardIcon = nullptr,
              *_firstTryIcon = nullptr;
    rt::DisplayObject *_frame = nullptr, *_normalFrame = nullptr, *_newVersionAdButton = nullptr,
                      *_oldVersionAdButton = nullptr;
    rt::DisplayObject *_pregameOfferPosition = nullptr, *_firstTryPurchaseContainer = nullptr;
    rt::Container* _firstTryHeaderContainer = nullptr;
    rt::TextField *_hardLevelText = nullptr, *_weekendLeagueWinStreakText = nullptr,
                  *_firstTryPriceText = nullptr;
    ContainerButton *_firstTryResetButton = nullptr, *_firstTryPurchaseButton = nullptr,
                    *_resetCloseButton = nullptr;
};

}  // namespace game
