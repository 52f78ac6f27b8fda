#include "features/social/page/SocialScreen.h"

#include "features/pages/HomePages.h"
#include "features/pages/MainMapConfigVO.h"
#include "features/pages/bars/MainMapBottomElement.h"
#include "features/pages/bars/MainMapTopElement.h"
#include "features/social/FacebookManager.h"
#include "features/social/SocialInterface.h"
#include "features/social/inbox/InboxManager.h"
#include "features/social/inbox/Letters.h"
#include "features/social/page/FacebookMessageElement.h"
#include "features/social/page/SocialScreenTabButton.h"
#include "features/social/popups/FacebookLivesPopup.h"
#include "runtime/display/SlicedImages.h"
#include "services/analytics/TrackingManager.h"
#include "services/bus/SocialNotifications.h"
#include "services/player/User.h"

namespace game {
namespace {

using namespace NotificationType;

constexpr float TOP_EDGE = 88, BOTTOM_EDGE = 1012;  // edges of the bars, in the layout
constexpr float FRAME_MIDDLE = 543, TABS_HEIGHT = 60;
constexpr float LETTER_WIDTH = 0.9f;  // share of the list's width

// A player who hides their friends from the game is asked to share them instead.
void sendHearts() {
    if (!FacebookManager::instance().seesFriends()) return FacebookManager::instance().askToSeeFriends();
    rt::make<FacebookLivesPopup>(FacebookLivesPopup::Mode::Send)->displayPopUp();
}

}  // namespace

void SocialScreen::bind(rt::Binder& b) {
    IMainMapScreen::bind(b);
    b.need("notificationsContainer", _notificationsContainer);
    b.need("scrollNotification", _scrollNotification);
    b.need("noNotifications", _noNotifications);
    b.need("connectToFacebookTab", _connectToFacebookTab);
    b.need("connectButton", _connectButton);
    b.need("sendLives", _sendLives);
    b.need("sendLivesPopup", _sendLivesPopup);
    b.need("titleContainer", _titleContainer);
    b.need("bgContainer", _bgContainer);
    b.need("lowerEdge", _lowerEdge);
    b.need("notification", _notification);
    b.need("profile", _profile);
    b.need("clans", _clans);
    b.need("notificationButtonPlaceholder", _notificationButtonPlaceholder);
    b.need("profileButtonPlaceholder", _profileButtonPlaceholder);
    b.need("clansButtonPlaceholder", _clansButtonPlaceholder);
}

void SocialScreen::build() {
    IMainMapScreen::build();
    InboxManager::instance().refresh();
}

void SocialScreen::init() {
    IMainMapScreen::init();
    _sendLivesPopup->setVisible(false);
    _scrollNotification->setOptions({.horizontal = false, .scrollBar = false});
    _scrollNotification->content().setArrangement(
        {rt::Arrangement::Vertical, 8, {4, 4, 4, 4}, rt::HAlign::Center});
    _designed = {part(*_bgContainer, "frame").height(), _scrollNotification->height()};

    tap(_connectButton, [this] { onConnect(); });
    tap(_sendLives, &sendHearts);
    on(InboxManager::instance(), rt::COMPLETE, [this] { bus().send(SOCIAL_SCREEN_UPDATE); });
    // Sending a heart, or failing to, changes which friends' wishes are shown.
    for (const auto& heartsWent : {FB_REQUEST_SENT, FB_REQUEST_NOT_SENT})
        on(bus(), heartsWent, [this] { bus().send(SOCIAL_SCREEN_UPDATE); });
    on(bus(), SOCIAL_SCREEN_UPDATE, [this] { buildInbox(); });
    on(SocialDataManager::instance(), SocialDataManager::REFRESHED, [this] { buildInbox(); });
    on(FacebookManager::instance(), SocialEventType::LOGOUT, [this] { buildInbox(); });
    on(bus(), SOCIAL_SCREEN_TAB_UPDATE, [this](const rt::Value& tab) { openTab(tab["type"].text()); });
    buildInbox();
    setTabButtons();
}

rt::Ref<rt::DisplayObject> SocialScreen::getBackground(float width, float height) {
    const auto background = rt::make<rt::Container>();
    background->add<rt::ThreeSlice>(texture("TV_bg_9slice")).setSize(width, height);
    auto& rays = background->add<rt::Image>(texture("fx_rays"));
    rays.setSize(height * 1.4f, height * 1.4f);
    rays.alignPivot(0.5f, 0.5f);
    rays.setPosition(width / 2, height * 0.2f);
    rays.setAlpha(0.12f);
    return background;
}

// ---- between the bars ----

void SocialScreen::postInit(MainMapTopElement& topBar, MainMapBottomElement& bottomBar) {
    _topBar = &topBar;
    _bottomBar = &bottomBar;
    windowResized();
}

void SocialScreen::windowResized() {
    const float windowHeight = parent()->localBounds().height;
    const float down = (_topBar->height() - y()) / scale() - TOP_EDGE;
    const float gained = (windowHeight - _bottomBar->height() - y()) / scale() - BOTTOM_EDGE - down;
    for (rt::Container* part : {_titleContainer, _tabs, _bgContainer, _notification, _profile, _clans})
        part->setY(down);
    _lowerEdge->setY(down + gained);
    auto& frame = part(*_bgContainer, "frame");
    frame.setHeight(_designed.frame + gained);
    _scrollNotification->setHeight(_designed.letters + gained);
    for (rt::Container* sign : {_noNotifications, _connectToFacebookTab})
        sign->setY(frame.y() + frame.height() / 2 - FRAME_MIDDLE);
}

// Looks for wishes that can be answered again: a friend who got a heart yesterday may get another today.
void SocialScreen::enabled(bool isThePageShown) {
    if (isThePageShown) bus().send(SOCIAL_SCREEN_UPDATE);
}

// ---- tabs ----

void SocialScreen::setTabButtons() {
    const rt::Value configuration = MainMapConfigVO::get()->socialScreenButtons;
    _tabs = _notificationButtonPlaceholder->parent();
    const auto replace = [&](rt::DisplayObject& placeholder, const rt::Ref<SocialScreenTabButton>& button) {
        if (button) {
            _tabs->addChild(button);
            button->setPosition(placeholder.x(), placeholder.y());
            button->scaleToWidth(placeholder.width());
        }
        placeholder.dispose();
    };
    const bool hasTabs = configuration["enableTabs"].toBool();
    replace(*_notificationButtonPlaceholder,
            hasTabs ? rt::make<SocialScreenNotificationButton>(configuration) : nullptr);
    replace(*_profileButtonPlaceholder,
            hasTabs ? rt::make<SocialScreenProfileButton>(configuration) : nullptr);
    replace(*_clansButtonPlaceholder, hasTabs ? rt::make<SocialScreenClansButton>(configuration) : nullptr);
    if (!hasTabs) giveTheTabsRoomToTheLetters();
    bus().send(SOCIAL_SCREEN_TAB_UPDATE, rt::Value::object({{"type", _lastOpenedTab}}));
}

void SocialScreen::giveTheTabsRoomToTheLetters() {
    auto& frame = part(*_bgContainer, "frame");
    frame.setY(frame.y() - TABS_HEIGHT);
    _scrollNotification->setY(_scrollNotification->y() - TABS_HEIGHT);
    _designed.frame += TABS_HEIGHT;
    _designed.letters += TABS_HEIGHT;
}

void SocialScreen::openTab(std::string_view tab) {
    _lastOpenedTab = tab;
    _notification->setVisible(tab == SocialScreenTabButton::TYPE_NOTIFICATION);
    _profile->setVisible(tab == SocialScreenTabButton::TYPE_PROFILE);
    _clans->setVisible(tab == SocialScreenTabButton::TYPE_CLANS);
}

// ---- letters ----

void SocialScreen::buildInbox() {
    const bool connected = Singleton::socialInterface().isFacebookConnected();
    showLetters();
    const bool hasLetters = !_scrollNotification->content().children().empty();
    _connectToFacebookTab->setVisible(!connected && !hasLetters);
    _connectButton->setVisible(!connected);
    _sendLives->setVisible(connected);
    _notificationsContainer->setVisible(connected || hasLetters);
    _scrollNotification->setVisible(hasLetters);
    _noNotifications->setVisible(!hasLetters);
}

void SocialScreen::showLetters() {
    rt::Group& list = _scrollNotification->content();
    list.removeChildren();
    for (const rt::Ref<AbstractMessage>& message : InboxManager::instance().dataToShow())
        if (Letters::canBeAnswered(*message))
            list.add<FacebookMessageElement>(message).scaleToWidth(_scrollNotification->width() *
                                                                   LETTER_WIDTH);
}

void SocialScreen::onConnect() {
    FacebookManager::instance().loginWithCallback(
        {.source = TrackingManager::SOCIAL_CONNECT_FROM_SETTINGS_POPUP},
        [](FacebookManager::Outcome outcome) {  // without `this`: the page may be gone by then
            if (outcome == FacebookManager::Outcome::SocialReady) InboxManager::instance().refresh();
        });
}

// ---- the page's tab in the hub ----

void MainMapSocialButton::init() {
    _notificationIcon->setVisible(false);
    on(InboxManager::instance(), rt::COMPLETE, [this] { setNotificationIcon(); });
    on(bus(), SOCIAL_SCREEN_UPDATE, [this] { setNotificationIcon(); });
    on(SocialDataManager::instance(), SocialDataManager::REFRESHED, [this] { setNotificationIcon(); });
    on(FacebookManager::instance(), SocialEventType::LOGOUT, [this] { setNotificationIcon(); });
    MainMapBottomButton::init();
}

void MainMapSocialButton::setNotificationIcon() {
    const std::size_t letters = Letters::count();
    _notificationContainer->setVisible(letters > 0);
    _pearlText->setText(letters <= 9 ? std::to_string(letters) : "9+");
}

static const HomePages::Entry PAGE{
    MainMapScreenTypes::SOCIAL_SCREEN,
    {[](const HomePage::Dioramas&) -> rt::Ref<IMainMapScreen> { return rt::make<SocialScreen>(); },
     [](std::string_view id, const HomePage::Dioramas&) -> rt::Ref<MainMapBottomButton> {
         return rt::make<MainMapSocialButton>(id);
     }}};

}  // namespace game
