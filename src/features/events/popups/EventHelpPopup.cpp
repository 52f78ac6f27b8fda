#include "features/events/popups/EventHelpPopup.h"

#include "runtime/text/TextField.h"
#include "services/analytics/TrackingManager.h"
#include "services/texts/TextManager.h"
#include "ui/ContainerButton.h"
#include "ui/effects/particles/ParticleEffects.h"
#include "ui/popups/NamedPopups.h"

namespace game {
namespace {

const PopupClasses::Entry ENTRY{EventHelpPopup::NAME, EventPopup::named<EventHelpPopup>};

constexpr std::pair<const char*, const char*> FIXED_TEXTS[] = {
    {"teamDescription01", "event_team_compete"},
    {"teamDescription02", "event_team_pointlevels"},
    {"teamDescription03", "event_team_prize"},
    {"text_header", "event_team_information"}};

std::string ownLayoutOf(const EventDef& event, int page) {
    const EventPopupDef help = event.getPopup("help").value_or(EventPopupDef{});
    return page == 0 ? help.layout : page == 1 ? help.layout_1 : "";
}

std::string layoutOf(const EventDef& event, int page) {
    const std::string own = ownLayoutOf(event, page);
    return own.empty() ? "gas_event_reward_info_popup" : own;
}

void showRanksHelp(const EventDef& event, const rt::Ref<BaseUIBuilderPopup>& followUp,
                   decltype(NamedPopups::display) openItsOwn) {
    const std::string own = event.getClass(UIBuilderPopup::POPUP_NAME_LEADERBOARD_HELP);
    if (!own.empty() && openItsOwn(own, {.eventId = event.id})) return;
    const auto goOn = [followUp] {
        if (followUp) followUp->displayPopUp();
    };
    if (!NamedPopups::display("EventLeaderboardHelpPopup", {.eventId = event.id, .onConfirm = goOn})) goOn();
}

}  // namespace

EventHelpPopup::EventHelpPopup(const EventDef& event, Options options)
    : EventPopup(NAME, layoutOf(event, options.version), event, BackKey::Closes),
      _options(std::move(options)) {}

void EventHelpPopup::bind(rt::Binder& b) {
    EventPopup::bind(b);
    b.maybe("playBtn", _playBtn);
    b.maybe("button_close", _button_close);
    b.maybe("previousBtn", _previousBtn);
    for (std::size_t i = 0; i < _fixedTexts.size(); ++i) b.maybe(FIXED_TEXTS[i].first, _fixedTexts[i]);
}

void EventHelpPopup::init() {
    EventPopup::init();
    UserEventProgressVO::markAsShown(_event.id, UserEventProgressVO::EXPLAINED);
    for (ContainerButton* exit : {_playBtn, _button_close}) tap(exit, [this] { onExit(); });
    tap(_previousBtn, [this] { turnPage(-1); });
    for (std::size_t i = 0; i < _fixedTexts.size(); ++i)
        if (_fixedTexts[i]) _fixedTexts[i]->setText(localized(FIXED_TEXTS[i].second));
    if (_event.tvt) Singleton::trackingManager().appItemShowed("info_screen");
}

void EventHelpPopup::onExit() {
    if (isClosing()) return;
    const rt::Ref<EventHelpPopup> self(this);
    const bool explainsBoost = _event.getQuestObject().isObject() && _event.questBoostEnabled;
    if (!explainsBoost && !_options.onlyOne && !ownLayoutOf(_event, _options.version + 1).empty())
        return turnPage(+1);

    closePopUp();
    if (explainsBoost)
        rt::make<BoosterBonusHelpPopup>(_event, _options.introPopup)->displayPopUp();
    else if (_event.getPopup(POPUP_NAME_LEADERBOARD_HELP) && !_event.pvp)
        showRanksHelp(_event, _options.introPopup, [](std::string_view name, const PopupContext& about) {
            return NamedPopups::queueFirst(name, about);
        });
    else if (_options.introPopup)
        _options.introPopup->displayPopUp();
}

void EventHelpPopup::turnPage(int by) {
    const auto next = rt::make<EventHelpPopup>(
        _event, Options{.version = _options.version + by, .introPopup = _options.introPopup});
    next->_tweenMotion = by > 0 ? TweenInFromRight : TweenInFromLeft;
    closePopUp(nullptr, by > 0 ? TweenOutToLeft : TweenOutToRight);
    next->displayPopUp();
}

// ---- the boost ----

void BoosterBonusHelpPopup::bind(rt::Binder& b) {
    EventPopup::bind(b);
    b.need("boostButton0", _boostButton0);
    b.need("boostButton1", _boostButton1);
    b.need("nextButton", _nextButton);
    b.need("descriptionText", _descriptionText);
}

void BoosterBonusHelpPopup::init() {
    EventPopup::init();
    const double percent = _event.getQuestObject()["boosterBonusAmount"].toDouble() * 100 - 100;
    _descriptionText->setText(Singleton::textManager().getText(
        "event_leaderboard_ftue2", rt::numberToText(std::floor(percent + 1e-9)).append("%")));
    addSparkles();
    UserEventProgressVO::edit(_event.id, [](UserEventProgressVO& progress) {
        progress.shownPopups.push_back(std::string("intro").append(progress.id));
    });
    tap(_nextButton, [this] {
        closePopUp();
        showRanksHelp(_event, _introPopup, NamedPopups::display);
    });
}

void BoosterBonusHelpPopup::addSparkles() {
    const auto addLine = [](ParticleField& field, rt::Name preset, rt::Point end) {
        const auto emitter = Singleton::particleEffects().getPresetLineEmitter(preset);
        if (!emitter) return emitter;
        emitter->setEnds(end * -1.f, end);
        emitter->spawnDelay *= 2;
        field.addEmitter(emitter);
        return emitter;
    };
    const rt::Point corner{0.4f * _boostButton0->width(), 0.4f * _boostButton0->height()};
    auto& over = _boostButton0->add<ParticleField>();
    over.run({0.02, 0.04f});
    addLine(over, "vipSparklePackage", corner);
    addLine(over, "vipSparklePackage", {corner.x, -corner.y});

    const float width = _boostButton1->width();
    auto& behind = _boostButton1->addChildAt(rt::make<ParticleField>(), 0);
    behind.run(ParticleField::POPUP);
    if (const auto flames = addLine(behind, "questBoostEffect", {0.35f * width, 0})) flames->scaleAvg = 0.5f;
}

}  // namespace game
