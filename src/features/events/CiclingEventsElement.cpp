#include "features/events/CiclingEventsElement.h"

#include "data/StringUtil.h"
#include "features/events/popups/EventPopup.h"
#include "features/rewards/FirstTryWinConfigVO.h"
#include "features/rewards/RewardElement.h"
#include "runtime/display/Image.h"
#include "runtime/text/TextField.h"
#include "services/texts/TextManager.h"

namespace game {
namespace {

using rt::StringUtil::numbered;

using namespace EventTypes;

constexpr const char* BAR_NAMES[] = {"turboEventBar",   "wnwEventBar", "bnbEventBar",
                                     "collectEventBar", "pvpEventBar", "dizzyoffEventBar"};
constexpr float BAR_LENGTH = 440;
constexpr std::size_t TIERS = 5, STREAK_TIERS = 3;
constexpr rt::Color TOO_FEW_KEYS = 0xff5a5a;

int percentOf(double score, double maximum) {
    return int(std::clamp(score, 0.0, maximum) / maximum * 100);
}

}  // namespace

void CiclingEventsElement::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    for (std::size_t kind = 0; kind < _views.size(); ++kind) b.need(BAR_NAMES[kind], _views[kind]);
    b.need("collectionIcon", _collectionIcon);
    b.need("pvpIcon", _pvpIcon);
    b.need("dizzyOffGoal", _dizzyOffGoal);
}

void CiclingEventsElement::build() {
    UIBuilderUIElement::build();
    alignPivot();
    setTouchable(false);
    const auto config = FirstTryWinConfigVO::get();
    for (const auto& [seconds, wished] : {std::pair{&_barSeconds, config->ciclingEventsBarDuration},
                                          {&_slideSeconds, config->ciclingEventsTransitionDuration},
                                          {&_fadeInSeconds, config->ciclingEventsFadeInDuration},
                                          {&_fadeOutSeconds, config->ciclingEventsFadeOutDuration}})
        if (wished > 0) *seconds = wished;

    for (const EventDef& event : std::exchange(_events, {})) {
        const std::optional<Kind> kind = kindOf(event);
        const bool isWanted = kind && _views[*kind]->numChildren() > 0;  // empty if its layout failed to load
        if (isWanted && std::ranges::count(_bars, _views[*kind], &Bar::view) == 0) addBar(*kind, event);
    }
    for (rt::Container* view : _views) view->setAlpha(0);
}

std::optional<CiclingEventsElement::Kind> CiclingEventsElement::kindOf(const EventDef& event) {
    if (event.type == EVENT_TYPE_WIN_STREAK) return Streak;
    if (event.type == EVENT_TYPE_LIMITED_TIME_MINIMAP) return event.isPaidWithKeys() ? KeyTrail : Trail;
    if (event.type == EVENT_TYPE_COLLECTION) return Collection;
    if (event.type == EVENT_TYPE_PLAYER_VS_PLAYER && !event.isWeekendLeague()) return Versus;
    return event.type == EVENT_TYPE_DIZZY_OFF ? std::optional(Cup) : std::nullopt;
}

// ---- the bars ----

void CiclingEventsElement::addBar(Kind kind, const EventDef& event) {
    rt::Container& view = *_views[kind];
    Bar bar{&view, view.x(), view.width(), std::nullopt};
    if (kind == Trail || kind == KeyTrail) {
        showNodes(view, event);
    } else if (kind == Cup) {
        const EventList parts = event.subEvents();
        const auto* board = parts.empty() ? nullptr : &parts.front().get().leaderboard;
        if (!board || !*board || !((*board)->endScore > 0)) return;
        bar.percent = showCup(view, event, **board);
    } else {
        if (event.getGoals().empty() || event.getGoals().back().amount <= 0) return;
        const UserEventProgressVO progress = event.progress();
        const double score =
            kind == Streak ? progress.currentProgress : progress.getScoreForEvent(event.type);
        part<rt::TextField>(view, "amount").setText(rt::numberToText(score));
        showTiers(kind, view, event);
        bar.percent = percentOf(score, event.getGoals().back().amount);
        if (kind != Streak && event.getQuestObject().isObject())
            RewardElement::showIcon(kind == Versus ? *_pvpIcon : *_collectionIcon,
                                    EventPopup::questIconOf(event));
    }
    _bars.push_back(bar);
}

void CiclingEventsElement::showTiers(Kind kind, rt::Container& bar, const EventDef& event) const {
    const std::vector<EventGoalDef>& goals = event.getGoals();
    auto& tiers = part<rt::Container>(bar, "tiers");
    const float strip = tiers.width();
    for (std::size_t i = 0; i < (kind == Streak ? std::min(goals.size(), STREAK_TIERS) : TIERS); ++i) {
        auto* marker = tiers.childByName<rt::Container>(numbered("tier", i + 1));
        if (!marker) continue;
        marker->setVisible(i < goals.size());
        if (!marker->visible()) continue;
        part<rt::TextField>(*marker, "count").setText(std::to_string(goals[i].amount));
        const float share = float(goals[i].amount) / float(goals.back().amount);
        if (kind == Collection) marker->setX(marker->x() + share * BAR_LENGTH);
        if (kind == Versus) marker->setX(share * strip - marker->width() / 2);
    }
}

void CiclingEventsElement::showNodes(rt::Container& bar, const EventDef& event) const {
    const UserEventProgressVO progress = event.progress();
    const std::vector<EventGoalDef>& goals = event.getGoals();
    const auto& nodes = part<rt::Container>(bar, "node");
    for (std::size_t i = 0; auto* node = nodes.childByName<rt::Container>(numbered("node", i)); ++i) {
        node->setVisible(i < goals.size());
        const bool isDone = double(i) < progress.currentProgress;
        for (const char* mark : {"completed", "checkContainer"})
            if (rt::DisplayObject* shown = node->find(mark)) shown->setVisible(isDone);

        auto* keys = node->find<rt::Container>("keysNeeded");
        if (keys) keys->setVisible(node->visible() && double(i) == progress.currentProgress);
        if (!keys || !keys->visible()) continue;
        auto& held = part<rt::TextField>(*keys, "currentKeys");
        held.setText(std::to_string(progress.keys));
        held.setColor(progress.keys >= goals[i].currencyAmount ? rt::WHITE : TOO_FEW_KEYS);
        part<rt::TextField>(*keys, "cost")
            .setText(std::string("/").append(std::to_string(goals[i].currencyAmount)));
    }
}

int CiclingEventsElement::showCup(rt::Container& bar, const EventDef& event,
                                  const EventLeaderboardModule& board) const {
    const int percent = percentOf(board.user ? board.user->score() : 0, board.endScore);
    rt::DisplayObject& avatar = part(bar, "avatar");
    avatar.setX(avatar.x() + float(percent) * BAR_LENGTH / 100);
    part<rt::TextField>(bar, "amount")
        .setText(Singleton::textManager().getText("event_dizzyoff_levels",
                                                  rt::numberToText(event.progress().currentProgress)));
    _dizzyOffGoal->setText(rt::numberToText(board.endScore));
    return percent;
}

// ---- animation ----

void CiclingEventsElement::init() {
    isActive() ? show() : setVisible(false);
}

void CiclingEventsElement::show() {
    const Bar& bar = _bars[_current];
    bar.view->setX(bar.x + bar.width);
    tween(*bar.view, _slideSeconds).x(bar.x);
    tween(*bar.view, _fadeInSeconds).alpha(1);
    if (bar.percent) uncover(part<rt::Container>(*bar.view, "fillbar"), *bar.percent / 100.0);
    if (_bars.size() > 1) after(_barSeconds, [this] { next(); });
}

// Clips the fill, because scaling would distort its round end. The part that is already visible stays.
void CiclingEventsElement::uncover(rt::Container& fill, double share) {
    const rt::Rect whole = fill.childAt(0).boundsIn(fill);
    const double shown = fill.clipRect() ? fill.clipRect()->width / whole.width : 0;
    tween(fill, _barSeconds).count(shown, share, [&fill, whole](double uncovered) {
        fill.setClipRect(rt::Rect{whole.x, whole.y, whole.width * float(uncovered), whole.height});
    });
}

void CiclingEventsElement::next() {
    const Bar& leaving = _bars[_current];
    tween(*leaving.view, _slideSeconds).x(leaving.x - leaving.width);
    tween(*leaving.view, _fadeOutSeconds).alpha(0);
    _current = (_current + 1) % _bars.size();
    show();
}

}  // namespace game
