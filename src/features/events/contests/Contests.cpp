#include "features/events/contests/Contests.h"

#include "features/events/EventClock.h"
#include "features/events/EventManager.h"
#include "features/events/EventRewardManager.h"
#include "features/events/contests/EventLeaderboard.h"
#include "features/events/contests/PVPManager.h"
#include "features/events/contests/TeamVsTeamFlowManager.h"
#include "runtime/clock/TimeSource.h"
#include "services/analytics/TrackingManager.h"
#include "services/bus/CollectionNotifications.h"
#include "services/bus/NotificationRecords.h"
#include "services/gs/GS.h"
#include "services/gs/contests/LeaderboardManager.h"
#include "services/gs/contests/PVPEventManager.h"

namespace game {

using Progress = UserEventProgressVO;
using rt::Value;

// The requests about one event's group.
class Contests::Versus : public rt::Object {
public:
    enum Request { Score, Group, Calculate, Acknowledge, Claim };  // pending requests are sent in this order

    explicit Versus(std::string eventId) : _eventId(std::move(eventId)) {}

    void ask(Request request) {
        constexpr rt::Milliseconds TURN = 1000;
        if (!isWanted(request)) return;
        const rt::Milliseconds now = rt::sinceStart();
        if (!_lastCall || now >= *_lastCall + TURN) _lastCall = now;
        if (now == *_lastCall) return send(request);
        if (_waiting.empty()) afterMs(*_lastCall + TURN - now, [this] { askForWhatWaits(); });
        _waiting.insert(request);
    }

private:
    EventDef* event() const { return Singleton::eventManager().editEvent(_eventId); }

    bool isWanted(Request request) const {
        const EventPvpModule* module = event() ? event()->versus() : nullptr;
        if (!module || _isInvalid || !Singleton::gs().isInitialized()) return false;
        if (request == Score || request == Group) return EventClock::now() <= event()->endTime;
        if (request == Acknowledge && EventClock::now() >= event()->endTime) return true;
        return request == Claim || module->finalRewards.has_value() == (request == Acknowledge);
    }

    void askForWhatWaits() {
        for (const Request request : std::exchange(_waiting, {})) ask(request);
    }

    void send(Request request) {
        using Client = gs::PVPEventManager;
        constexpr Value (Client::*OPERATIONS[])(Client::Id, gs::Success, gs::Failure) = {
            &Client::updateScore, &Client::getGroup, &Client::calculateReward, &Client::ackReward,
            &Client::claimReward};
        _waiting.erase(request);
        if (request == Calculate && versusClient().getCachedInfo(_eventId)["group"].empty() &&
            !std::exchange(_isGroupFetched, true))
            return fetchTheGroup();
        const Value lastKnown = (versusClient().*OPERATIONS[request])(
            _eventId, guarded([this, request](const Value& answer) { onAnswer(request, answer); }),
            guarded([this, request](const APIError& error) { onFailure(request, error); }));
        parse(lastKnown, Source::Device);
    }

    // Calculate also sends the player's score, for which the client needs the group. Two weeks after an
    // event, the client has dropped its group, so this fetches it again.
    void fetchTheGroup() {
        versusClient().fetchGroupInfo(_eventId, guarded([this](const Value&) { ask(Calculate); }),
                                      guarded([this](const APIError& error) {
                                          _isGroupFetched = false;
                                          onFailure(Calculate, error);
                                      }));
    }

    // If the server does not know the latest wins, it may wrongly show the player as eliminated, so the score
    // is sent first.
    void onAnswer(Request request, const Value& answer) {
        _failures = 0;
        if (request == Group && lacksWins(answer)) return ask(Score);
        parse(answer, Source::Server);
        if (request == Acknowledge || request == Claim) tell(NotificationType::GROUP_CLAIM_REWARD);
    }

    bool lacksWins(const Value& answer) const {
        const GSUsers members = GSUtils::readUsers(answer["group"]["users"], _eventId);
        const auto own = std::ranges::find_if(members, &GSUserInfo::isMe);
        return event() && own != members.end() &&
               event()->progress().getScoreForEvent(event()->type) > own->currentVal;
    }

    // Only the requests at an event's end are retried here; groups and scores are requested regularly in any
    // case.
    void onFailure(Request request, const APIError& error) {
        if (!event() || !event()->versus()) return;
        event()->versus()->realResponse = false;
        if (error.name == "InvalidEventError") {
            _isInvalid = event()->expired = true;
            event()->enabled = false;
        } else if (EventClock::now() >= event()->endTime && error.name != "UserNotInGroupError" &&
                   error.name != "FinalRewardAlreadyAckedError" &&
                   (request == Calculate || request == Acknowledge)) {
            _retry.cancel();
            _retry = afterMs(pauseAfter(++_failures), [this, request] { ask(request); });
        }
    }

    enum class Source { Device, Server };
    void parse(const Value& answer, Source source) {
        EventDef* contest = event();
        EventPvpModule* module = contest ? contest->versus() : nullptr;
        if (!module) return;
        if (contest->tvt && module->user && answer["group"].has("id") &&
            answer["group"]["id"] != module->groupId)
            TeamVsTeamFlowManager::beforeTheGroupChanges(*contest);
        if (!module->parse(*contest, answer)) return;
        module->realResponse |= source == Source::Server;
        if (contest->questBoostEnabled) module->boostBots(*contest);
        noteMilestones(*contest);
        tell(NotificationType::GROUP_UPDATED);
    }

    static void noteMilestones(const EventDef& contest) {
        Progress progress = contest.progress();
        if (EventRewardManager::note(contest, progress)) progress.save();
    }

    void tell(const rt::Message<AboutEvent>& news) const { bus().send(news, {_eventId}); }

    const std::string _eventId;
    std::optional<rt::Milliseconds> _lastCall;
    std::set<Request> _waiting;
    bool _isInvalid = false, _isGroupFetched = false;
    int _failures = 0;
    rt::Handle _retry;
};

gs::PVPEventManager& Contests::versusClient() {
    return Singleton::gs().pvp();
}

gs::LeaderboardManager& Contests::boardsClient() {
    return Singleton::gs().leaderboard();
}

rt::Milliseconds Contests::pauseAfter(int failures) {
    return std::min(5000 << std::clamp(failures - 1, 0, 6), 300'000);
}

void Contests::getEvents(Answer success) {
    if (Singleton::gs().isInitialized()) versusClient().getEvents(std::move(success), [](const APIError&) {});
}

void Contests::getLeaderboards(Answer success) {
    if (Singleton::gs().isInitialized())
        boardsClient().getLeaderboards(std::move(success), [](const APIError&) {});
}

// ---- versus and teams ----

Contests::Versus& Contests::versusOf(const EventDef& event) {
    rt::Ref<Versus>& versus = _groups[event.id];
    if (!versus) versus = rt::make<Versus>(event.id);
    return *versus;
}

void Contests::getGroup(const EventDef& event) {
    versusOf(event).ask(Versus::Group);
}

void Contests::updateScore(const EventDef& event) {
    event.fakePvp ? PVPManager::instance().updatePvpScore(event) : versusOf(event).ask(Versus::Score);
}

void Contests::calculateRewards(const EventDef& event) {
    versusOf(event).ask(Versus::Calculate);
}

void Contests::ackReward(const EventDef& event) {
    if (event.leaderboard) return boardOf(event).ackReward();
    event.fakePvp ? PVPManager::instance().ackReward(event) : versusOf(event).ask(Versus::Acknowledge);
}

void Contests::claimReward(const EventDef& event) {
    versusOf(event).ask(Versus::Claim);
}

// ---- leaderboards ----

EventLeaderboard& Contests::boardOf(const EventDef& event) {
    rt::Ref<EventLeaderboard>& board = _boards[event.id];
    if (!board) board = rt::make<EventLeaderboard>(event.id);
    return *board;
}

void Contests::fetchTopUsers(const EventDef& event) {
    boardOf(event).fetchTopUsers();
}

void Contests::updateUser(const EventDef& event) {
    boardOf(event).updateUser();
}

void Contests::getRewards(const EventDef& event) {
    boardOf(event).getRewards();
}

// ---- collection events ----

void Contests::initPVP(const EventDef& event) {
    PVPManager::instance().initPVP(event);
}

GSUsers Contests::processUsers(const EventDef& event) {
    if (!event.fakePvp) return {};
    const std::string player = versusClient().userId();
    return event.fakePvp->processUsers(event, versusClient().getCachedInfo(event.id)["group"]["users"],
                                       player.empty() ? "me" : player);
}

// Fetches the group first, for the rivals' latest scores, and because calculateReward can only send the
// player's score if the client has the group. Without a server, the last known scores are used.
void Contests::calculateFinalRewards(const EventDef& event) {
    if (!event.fakePvp || event.fakePvp->finalRewards) return;
    const auto rank = [this, id = event.id] {
        EventDef* contest = Singleton::eventManager().editEvent(id);
        if (!contest || !contest->fakePvp) return;
        contest->fakePvp->calculateFinalRewards(processUsers(*contest));
        Singleton::eventRewardManager().settle(*contest);
    };
    const auto onResult = guarded([rank](const Value&) { rank(); });
    const auto onFailure = guarded([this, rank, id = event.id](const APIError& error) {
        if (error.name != "EventNotOverError") return rank();
        afterMs(pauseAfter(5), [this, id] {  // the event was extended, or the device's clock is ahead
            if (const EventDef* contest = Singleton::eventManager().getConfiguredEvent(id))
                calculateFinalRewards(*contest);
        });
    });
    versusClient().fetchGroupInfo(event.id, guarded([=, id = event.id](const Value&) {
                                      versusClient().calculateReward(id, onResult, onFailure);
                                  }),
                                  onFailure);
}

// ---- the end ----

std::string Contests::markOfTheEnd(const EventDef& event) {
    return event.leaderboard ? std::string(event.id).append("_final")
           : event.fakePvp   ? std::string(EventFakePvpDef::FINAL_REWARD)
                             : std::string(EventPvpModule::FINAL_REWARD);
}

void Contests::forgetResult(const EventDef& event) {
    EventDef* contest = Singleton::eventManager().editEvent(event.id);
    if (!contest) return;
    const auto forget = [](auto& module) {
        if (module) module->finalRewards.reset();
    };
    forget(contest->pvp);
    forget(contest->tvt);
    forget(contest->fakePvp);
    forget(contest->leaderboard);
    if (contest->leaderboard) boardOf(event).forgetReward();
}

void Contests::processFinalRewards(const EventDef& event) {
    const std::string mark = markOfTheEnd(event);
    if (event.progress().hasClaimed(mark)) return;
    Singleton::eventRewardManager().settle(event);
    Progress::edit(event.id, [&mark](Progress& progress) { progress.claimedGoals.push_back(mark); });
    if (event.leaderboard) boardOf(event).onPaid(mark);
    if (event.versus() || event.fakePvp) ackReward(event);
}

}  // namespace game
