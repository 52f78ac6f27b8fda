#include "features/diorama/timed/FTUEDiorama.h"

#include "features/diorama/timed/DioramaManager.h"
#include "features/promotions/PopupFlowManager.h"
#include "features/tutorial/Borrowed.h"
#include "features/tutorial/FTUEHand.h"
#include "runtime/touch/Touch.h"
#include "services/analytics/TrackingManager.h"
#include "services/bus/NotificationType.h"
#include "services/bus/StartGameDef.h"
#include "services/config/FeaturesConfigVO.h"
#include "services/player/User.h"
#include "ui/popups/NamedPopups.h"

namespace game {
namespace {

constexpr int CIRCLE_PAGE = 2, LAST_PAGE = FTUEDiorama::PAGES - 1;

struct Lift {
    int page;
    std::string_view name;
    int most = 1;
};
constexpr Lift LIFTS[] = {{5, "bottomHudDiorama"},   {6, "bottomHudNarrative"}, {7, "bottomHudSocial"},
                          {8, "bottomHudAlbum"},     {9, "bottomHudStore"},     {10, "_fullBadge", 6},
                          {LAST_PAGE, "_fullButton"}};

const PopupClasses::Entry TOUR{FTUEDiorama::NAME,
                               [](const PopupContext&) { return rt::make<FTUEDiorama>(); }};
const PopupClasses::Entry HELP{FTUEDioramaNoTutorial::NAME,
                               [](const PopupContext&) { return rt::make<FTUEDioramaNoTutorial>(); }};

}  // namespace

FTUEDiorama::FTUEDiorama()
    : UIBuilderPopup(NAME, "FTUE_diorama_popup", BackKey::Closes),
      _isNewPlayer(Singleton::user().unlockedLevelId() <= 2),
      _page(_isNewPlayer ? STEP_NEW_USER : STEP_OLD_USER) {}

void FTUEDiorama::bind(rt::Binder& b) {
    UIBuilderPopup::bind(b);
    b.need("buttonNext", _buttonNext);
    b.need("tapAnywhere", _tapAnywhere);
    b.need("layout", _layout);
    b.need("circleLayout", _circleLayout);
    b.need("quadLayout", _quadLayout);
    for (std::size_t page = 0; page < _pages.size(); ++page)
        b.need("popup" + std::to_string(page), _pages[page]);
}

void FTUEDiorama::postInit() {
    _canvas = &add<rt::Container>();
    tap(_buttonNext, [this] { goOn(); });
    on(*_tapAnywhere, rt::TOUCH, [this](const rt::Touch& touch) {
        if (touch.phase == rt::TouchPhase::Began) goOn();
    });
    showPage();
    track("show");
}

void FTUEDiorama::goOn() {
    if (_isNewPlayer || ++_page == PAGES) return closePopUp();
    showPage();
}

void FTUEDiorama::showPage() {
    putBack();
    for (int page = 0; page < PAGES; ++page) _pages[std::size_t(page)]->setVisible(page == _page);
    _circleLayout->setVisible(_page == CIRCLE_PAGE);
    _quadLayout->setVisible(_page != CIRCLE_PAGE);
    _tapAnywhere->setVisible(_page != STEP_NEW_USER && _page != LAST_PAGE);

    for (const Lift& lift : LIFTS) {
        for (int found = 0; lift.page == _page && found < lift.most; ++found) {
            rt::DisplayObject* object = Borrowed::find(lift.name);
            if (!object) break;
            _lifted.push_back(&_canvas->add<Borrowed>(*object, "_", Borrowed::Return::OnTop));
            _lifted.back()->follow();
        }
    }
    if (_page == LAST_PAGE) pointAtPlay();
}

void FTUEDiorama::pointAtPlay() {
    on(bus(), NotificationType::REQUEST_START_GAME, [this] { closePopUp(); });
    if (_lifted.empty()) return;
    rt::DisplayObject& button = _lifted.front()->object();
    button.setTouchable(true);
    auto& hand = _canvas->add<FTUEHand>();
    hand.play();
    hand.follow(button, 0.3f);
}

void FTUEDiorama::putBack() {
    for (Borrowed* lifted : std::exchange(_lifted, {})) lifted->putBack();
    if (_canvas) _canvas->removeChildren();
}

void FTUEDiorama::closePopUp(rt::Action closed, TweenMotion motion) {
    if (isClosing()) return;
    const rt::Ref<FTUEDiorama> whole(this);
    Singleton::user().setDioramaTutorialShown(true);
    putBack();
    if (_layout) _layout->setVisible(false);
    UIBuilderPopup::closePopUp(std::move(closed), std::move(motion));
    track("complete");
}

void FTUEDiorama::track(std::string_view action) const {
    Singleton::trackingManager().gameTutorialstep(_page, {.where = NAME.text(), .what = std::string(action)});
}

// Introduces the timed town, once, when the player comes home.
bool PopupFlowManager::showFTUEs() {
    const User& user = Singleton::user();
    if (BootstrapConfig::getFeaturesConfig()->dioramaProgression["enabled"].toBool() ||
        user.dioramaTutorialShown())
        return false;
    if (user.unlockedLevelId() < Singleton::dioramaManager().getDioramaFTUELevel()) return false;
    NamedPopups::queue(FTUEDiorama::NAME);
    return true;
}

}  // namespace game
