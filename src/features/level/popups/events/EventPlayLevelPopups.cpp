#include "features/level/popups/events/EventPlayLevelPopups.h"

#include "features/events/EventClock.h"
#include "features/events/EventKind.h"
#include "features/events/EventManager.h"
#include "features/events/maps/EventMapPopup.h"
#include "features/events/maps/MinimapEventLevelFlowManager.h"
#include "features/level/boosters/PreLevelBoosters.h"
#include "features/level/popups/before/Pregame.h"
#include "features/level/popups/events/EventParts.h"
#include "features/navigation/UIManager.h"
#include "services/SessionFlagsVO.h"
#include "services/bus/EventNotifications.h"
#include "services/bus/NotificationRecords.h"
#include "services/texts/TextManager.h"
#include "ui/effects/particles/ParticleEffects.h"
#include "ui/popups/NamedPopups.h"

namespace game {
namespace {

template <class Popup> rt::Ref<BaseUIBuilderPopup> makeFrom(const PopupContext& context) {
    return rt::make<Popup>(LevelPopup::levelOf(context), Pregame::requestOf(context));
}

const PopupClasses::Entry ENTRIES[] = {
    {MiniMapEventPlayLevelPopup::NAME, makeFrom<MiniMapEventPlayLevelPopup>},
    {TeamVsTeamPlayLevelPopup::NAME, makeFrom<TeamVsTeamPlayLevelPopup>},
    {TerritoryPlayLevelPopup::NAME, makeFrom<TerritoryPlayLevelPopup>}};

}  // namespace

MiniMapEventPlayLevelPopup::MiniMapEventPlayLevelPopup(LevelDef level, RequestStartGameDef request,
                                                       std::string_view layoutName, rt::Name popupName)
    : BasePlayLevelPopup(popupName, layoutName.empty() ? layoutOr("event_pregame_popup") : layoutName,
                         std::move(level), std::move(request)) {
    _backKey = BackKey::Closes;
    if (_request.eventId.empty()) _request.eventId = Singleton::sessionFlags().minimapCurrentFlow;
}

std::string MiniMapEventPlayLevelPopup::layoutOr(std::string_view usual) {
    const std::string wanted = checkModifiedLayout("prelevel").value_or("");
    return wanted.empty() ? std::string(usual) : wanted;
}

void MiniMapEventPlayLevelPopup::bind(rt::Binder& b) {
    BasePlayLevelPopup::bind(b);
    b.maybe("helpButton", _helpButton);
    b.maybe("timerText", _timerText);
    b.maybe("window", _window);
}

void MiniMapEventPlayLevelPopup::init() {
    BasePlayLevelPopup::init();
    tap(_helpButton, [this] {
        const bool isTrail = event() && event()->kind().road == EventKind::Trail;
        NamedPopups::display("EventHelpPopup", {.eventId = _request.eventId,
                                                .amount = isTrail ? EventParts::nodeOf(*event()) : 0});
    });
    // If its time is not over, the server has switched the event off. Otherwise, see onLeftBtnClick.
    on(bus(), NotificationType::EVENT_EXPIRED, [this](const AboutEvent& expired) {
        if (expired.id == _request.eventId && event() && !EventClock::isOver(*event())) onExit();
    });
    checkEvents();
}

void MiniMapEventPlayLevelPopup::checkEvents() {
    if (!event()) return;
    if (EventParts::isBeingWalked(*event())) {
        const std::string picture = event()->getPopup("prelevel").value_or(EventPopupDef{}).image;
        if (_image && !picture.empty()) _image->setTexture(texture(picture), rt::Image::Fit::KeepSize);
        if (_window) _window->setVisible(picture.empty());
        _text_header->setText(titleOf(EventParts::nodeOf(*event()) + 1));
    }
    startEventTimer(event(), _timerText);
}

// Starts the level on a new screen. Unlike Pregame::onPlayCallback, this keeps the queued popups.
rt::Action MiniMapEventPlayLevelPopup::onPlayCallback(StartGameDef start) const {
    if (event()) start.levelDef->sourceType = event()->type;
    return [start, playCallback = _request.playCallback] {
        EventMapPopup::makeWayForALevel();
        Singleton::uiManager().clearActiveScreen();
        Pregame::onPlayVignetteCallback(start);
        if (playCallback) playCallback();
    };
}

// After the event's time a level would pay nothing, so the popup only closes. The map may still be open then,
// to show the last prize.
void MiniMapEventPlayLevelPopup::onLeftBtnClick() {
    !event() || EventClock::isOver(*event()) ? onExit() : BasePlayLevelPopup::onLeftBtnClick();
}

void MiniMapEventPlayLevelPopup::onExit() {
    if (isLeaving()) return;
    MinimapEventLevelFlowManager* flow = event() ? &Singleton::eventManager().mapFlowOf(*event()) : nullptr;
    BasePlayLevelPopup::onExit();
    if (flow && flow->replayFlow()) flow->exitFlow();
}

// ---- teams ----

void TeamVsTeamPlayLevelPopup::bind(rt::Binder& b) {
    MiniMapEventPlayLevelPopup::bind(b);
    b.need("teamTitle", _teamTitle);
    b.need("teamScore", _teamScore);
    b.need("teamImage", _teamImage);
}

void TeamVsTeamPlayLevelPopup::init() {
    MiniMapEventPlayLevelPopup::init();
    on(bus(), NotificationType::TVT_ROUND_END, [this] { onExit(); });
    _teamTitle->setText(localized("event_team_earn"));
    if (!event()) return;
    _teamScore->setText(EventParts::prizeOfTheNode(*event()));
    if (const EventDef::Team* team = EventParts::playersTeam(*event()))
        _teamImage->setTexture(texture(team->preGame), rt::Image::Fit::KeepSize);
}

void TeamVsTeamPlayLevelPopup::onLeftBtnClick() {
    const bool roundIsOver = !event() || EventParts::endOfTheRound(*event()) < EventClock::now();
    roundIsOver ? onExit() : MiniMapEventPlayLevelPopup::onLeftBtnClick();
}

rt::Action TeamVsTeamPlayLevelPopup::onPlayCallback(StartGameDef start) const {
    start.levelDef->source = _request.eventId;
    return MiniMapEventPlayLevelPopup::onPlayCallback(std::move(start));
}

// ---- territory ----

TerritoryPlayLevelPopup::TerritoryPlayLevelPopup(LevelDef level, RequestStartGameDef request)
    : BasePlayLevelPopup(NAME, "territory_event_pregame_popup", std::move(level), std::move(request)) {
    _backKey = BackKey::Closes;
    if (event()) _layoutName = event()->layoutOf("prelevel", _layoutName);
}

void TerritoryPlayLevelPopup::bind(rt::Binder& b) {
    BasePlayLevelPopup::bind(b);
    b.need("timerText", _timerText);
    b.need("descriptionText", _descriptionText);
    b.need("infoBanner", _infoBanner);
    b.need("spidersContainer", _spidersContainer);
    b.need("hardIcon", _hardIcon);
    b.need("background", _background);
    b.need("backgroundDecor", _backgroundDecor);
    b.need("regularNubbleyImage", _regularNubbleyImage);
    b.need("hardNubbleyImage", _hardNubbleyImage);
}

void TerritoryPlayLevelPopup::init() {
    BasePlayLevelPopup::init();
    EventParts::showSpidersInSeason(_spidersContainer);
    on(bus(), NotificationType::TERRITORY_ROUND_END, [this] { onExit(); });
    on(bus(), NotificationType::EVENT_EXPIRED, [this](const AboutEvent& expired) {
        if (expired.id == _request.eventId) onExit();
    });
    if (!event()) return leaveOutTheBanner();

    const std::vector<rt::Value> nodes = event()->progress().territoryNodes;
    const auto node = std::ranges::find(nodes, _levelDef.numericId,
                                        [](const rt::Value& each) { return each["level"].toInt(); });
    node != nodes.end() && (*node)["owner"] == EventTerritoryDef::OWNER_RIVAL ? showRival(*event())
                                                                              : leaveOutTheBanner();
    _text_header->setText(titleOf(int(node - nodes.begin()) + 1));
    startEventTimer(event(), _timerText);
}

void TerritoryPlayLevelPopup::showRival(const EventDef& market) {
    const double minutes = market.territory ? market.territory->stunDuration / 60'000 : 0;
    _descriptionText->setText(Singleton::textManager().getText("event_nubbley_stunnubbley", minutes));
    _regularNubbleyImage->setVisible(false);

    rt::Container& holder = *_button_next->parent();
    holder.addChild(addParticleField());
    holder.addChild(*_button_next);
    const rt::Rect button = _button_next->boundsIn(*_particleField);
    Singleton::particleEffects().activatePresetLineEffects(*_particleField, {button.x - 5, button.center().y},
                                                           {button.right() + 5, button.center().y},
                                                           {"hardPlayButtonFire", "hardPlayButtonParticles"});
}

void TerritoryPlayLevelPopup::leaveOutTheBanner() {
    const float height = _infoBanner->height();
    for (rt::DisplayObject* rivals : {_infoBanner, _hardNubbleyImage, _hardIcon}) rivals->setVisible(false);
    for (rt::DisplayObject* below : std::initializer_list<rt::DisplayObject*>{prelevelBoosters, _button_next,
                                                                              _sprite->find("boostersTitle")})
        if (below) below->setY(below->y() - height);
    for (rt::DisplayObject* back : {_background, _backgroundDecor}) back->setHeight(back->height() - height);
}

// Saves the event's current round, because a win after the end of that round earns nothing.
void TerritoryPlayLevelPopup::onLeftBtnClick() {
    if (!event() || event()->expired) return onExit();
    if (const auto& territory = event()->territory) {
        const int round = territory->roundId(*event(), EventClock::now());
        UserEventProgressVO::edit(_request.eventId,
                                  [round](auto& saved) { saved.territoryRoundIndex = round; });
    }
    BasePlayLevelPopup::onLeftBtnClick();
}

void TerritoryPlayLevelPopup::onExit() {
    if (!closeQuietly() || !Pregame::isOnLevelScreen()) return;
    if (event() && !EventClock::isOver(*event())) {
        NamedPopups::queueOnce("TerritoryDisplayPopup", {.eventId = _request.eventId});
        return;
    }
    if (EventMapPopup::isUp()) return;  // it leads home by itself
    bus().send(NotificationType::EXIT_GAME);
    bus().send(NotificationType::BACK_TO_MAP);
}

// On the screen of a finished level, the back key goes to the event's map: there is no level to return to.
void TerritoryPlayLevelPopup::closePopUpFromBackButton() {
    Pregame::isOnLevelScreen() ? onExit() : BasePlayLevelPopup::closePopUpFromBackButton();
}

}  // namespace game
