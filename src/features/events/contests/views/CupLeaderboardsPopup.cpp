// The Fizz Cup's three boards, each with a tab: the race to a certain number of wins, the ranking, and
// the legends, each of whom has matched the most fruit of one colour.
#include "features/events/EventManager.h"
#include "features/events/contests/views/LeaderboardHudElement.h"
#include "features/events/contests/views/LeaderboardItems.h"
#include "features/events/contests/views/LeaderboardList.h"
#include "features/events/popups/EventPopup.h"
#include "services/bus/StoreNotifications.h"
#include "services/texts/TextManager.h"

namespace game {
namespace {

class DizzyOffLeaderboardPanel : public UIBuilderUIElement {
public:
    DizzyOffLeaderboardPanel(const EventDef& event, std::string_view layoutName)
        : UIBuilderUIElement("DizzyOffLeaderboardPanel", layoutName, Scaling::ToParent), _event(event) {}

protected:
    void build() override {
        UIBuilderUIElement::build();
        auto& list =
            LeaderboardList::inPlaceOf(part(*_sprite, "scrollPlaceHolder"), [this](const GSUserInfo& user) {
                return rt::make<GSLeaderboardItem>(_event, user);
            });
        list.show(getUsers());
        list.scrollToThePlayer();
    }
    virtual GSUsers getUsers() const { return _event.leaderboard ? _event.leaderboard->users : GSUsers(); }

    const EventDef _event;
};

// When there is a winner, they move from the list to the card above it.
class DizzyOffFirstLeaderboardPanel : public DizzyOffLeaderboardPanel {
public:
    explicit DizzyOffFirstLeaderboardPanel(const EventDef& event)
        : DizzyOffLeaderboardPanel(event, "event_dizzyOff_leaderboard_first") {}

private:
    const GSUserInfo* winner() const {
        return _event.leaderboard && _event.leaderboard->hasEnded ? _event.leaderboard->topUser() : nullptr;
    }

    GSUsers getUsers() const override {
        GSUsers users = DizzyOffLeaderboardPanel::getUsers();
        if (winner()) users.erase(users.begin());
        return users;
    }

    void build() override {
        DizzyOffLeaderboardPanel::build();
        write("title",
              Singleton::textManager().getText("event_dizzyoff_first_desc",
                                               _event.leaderboard ? _event.leaderboard->endScore : 0));
        showSubscriberFrame();
        if (!winner()) return;
        on(bus(), NotificationType::SUBSCRIPTION_STATE_CHANGED, [this] { showSubscriberFrame(); });
        part(*_sprite, "itemBackgroundMe").setVisible(winner()->isMe);
        part(*_sprite, "itemBackground").setVisible(!winner()->isMe);
        GSLeaderboardItem::showName(part<rt::TextField>(*_sprite, "playerName"), *winner());
        GSLeaderboardItem::showPortrait(part<rt::Image>(*_sprite, "portrait"), *winner());
        write("header",
              localized(winner()->isMe ? "event_dizzyoff_board_youfirst" : "event_dizzyoff_board_gotafirst"));
        if (const rt::Value legend = GSLeaderboardItem::legendTitleOf(winner()->origin); legend.isObject())
            write("message", localized(legend["title"].text()));
    }

    void showSubscriberFrame() {
        part(*_sprite, "vipCrown")
            .setVisible(winner() && GSLeaderboardItem::wearsTheSubscribersFrame(*winner()));
    }
    void write(std::string_view name, const std::string& text) {
        part<rt::TextField>(*_sprite, name).setText(text);
    }
};

class DizzyOffLegendsLeaderboardPanel : public DizzyOffLeaderboardPanel {
public:
    explicit DizzyOffLegendsLeaderboardPanel(const EventDef& event)
        : DizzyOffLeaderboardPanel(event, "event_dizzyOff_leaderboard_legends") {}

private:
    GSUsers getUsers() const override {
        GSUsers legends;
        for (const EventDef& category : _event.subEvents())
            if (category.leaderboard && category.leaderboard->topUser())
                legends.push_back(*category.leaderboard->topUser());
        return legends;
    }
};

bool isAmongTownsfolk(const EventDef& event) {
    return (!event.leaderboard || LeaderboardList::isAllTownsfolk(event.leaderboard->users)) &&
           std::ranges::all_of(event.subEvents(), isAmongTownsfolk);
}

class DizzyOffLeaderboardBasePopup : public EventPopup {
public:
    static constexpr rt::Name NAME = "DizzyOffLeaderboardBasePopup";
    static constexpr std::string_view FIRST = "FIRST", CURRENT = "current", LEGENDS = "legends";

    DizzyOffLeaderboardBasePopup(const EventDef& event, std::string mode)
        : EventPopup(NAME, "event_dizzyOff_leaderboard_base_popup", event, BackKey::Closes),
          _mode(std::move(mode)) {}

    void setPanel(std::string mode) {
        _mode = std::move(mode);
        const EventDef* latest = Singleton::eventManager().getConfiguredEvent(_event.id);
        const EventDef& cup = latest ? *latest : _event;
        const auto partOfType = [&cup](EventTypes::Code type) {
            return cup.composite ? cup.composite->getEventByType(type) : nullptr;
        };
        const EventDef* race =
            _mode == FIRST ? partOfType(EventTypes::EVENT_TYPE_LEADERBOARD_FIRST) : nullptr;
        const EventDef* legends =
            _mode == LEGENDS ? partOfType(EventTypes::EVENT_TYPE_LEADERBOARD_LEGEND) : nullptr;

        _panelContainer->removeChildren();
        if (race) _panelContainer->add<DizzyOffFirstLeaderboardPanel>(*race);
        if (legends) _panelContainer->add<DizzyOffLegendsLeaderboardPanel>(*legends);
        if (!race && !legends)
            _panelContainer->add<DizzyOffLeaderboardPanel>(cup, "event_dizzyOff_leaderboard_current");
        _hud->turnOnOffHighLight(race ? 0 : legends ? 2 : 1);
        _townsfolkNote->setVisible(isAmongTownsfolk(cup));
    }

private:
    void bind(rt::Binder& b) override {
        EventPopup::bind(b);
        b.need("hudContainer", _hudContainer);
        b.need("panelContainer", _panelContainer);
        b.need("townsfolkNote", _townsfolkNote);
    }

    void init() override {
        EventPopup::init();
        const auto tab = [this](std::string_view mode) -> std::function<void()> {
            return [this, mode] {
                if (mode != _mode) setPanel(std::string(mode));
            };
        };
        _hud = &_hudContainer->add<LeaderboardHudElement>(std::array{tab(FIRST), tab(CURRENT), tab(LEGENDS)});
        _hud->alignPivot();
        buttonEvent("closeButton", [this] { closePopUp(); });
        buttonEvent("helpButton", [this] { showHelp(); });
        setPanel(_mode);
        exitWhenItExpires();
    }

    std::string _mode;
    rt::Container *_hudContainer = nullptr, *_panelContainer = nullptr;
    rt::DisplayObject* _townsfolkNote = nullptr;
    LeaderboardHudElement* _hud = nullptr;
};

const PopupClasses::Entry ENTRY{
    DizzyOffLeaderboardBasePopup::NAME, [](const PopupContext& context) -> rt::Ref<BaseUIBuilderPopup> {
        const EventDef* event = EventPopup::eventOf(context);
        return event ? rt::make<DizzyOffLeaderboardBasePopup>(*event, context.subject) : nullptr;
    }};

}  // namespace
}  // namespace game
