#include "Turns.h"

#include "data/formats/Json.h"
#include "features/events/EventManager.h"
#include "support/TestServer.h"

#include <iostream>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

namespace journey {
namespace {

using rt::Value;

// Sends one line of JSON.
bool say(int line, const Value& words) {
    const std::string text = rt::toJson(words) + "\n";
    for (std::string_view left = text; !left.empty();) {
        const ssize_t sent = send(line, left.data(), left.size(), MSG_NOSIGNAL);
        if (sent <= 0) return false;
        left.remove_prefix(std::size_t(sent));
    }
    return true;
}

std::optional<Value> hear(int line) {
    std::string text, part(1 << 16, ' ');
    while (!text.ends_with('\n')) {
        const ssize_t length = recv(line, part.data(), part.size(), 0);
        if (length <= 0) return {};
        text.append(part, 0, std::size_t(length));
    }
    return rt::parseJson(text);
}

}  // namespace

Turns::Turns(int travellers) {
    for (int number = 1; travellers > 1 && number <= travellers; ++number) {
        int ends[2];
        const bool isConnected = socketpair(AF_UNIX, SOCK_STREAM, 0, ends) == 0;
        const int process = isConnected ? fork() : -1;
        if (process < 0) throw std::runtime_error("the machine has no room for so many");
        close(ends[process == 0 ? 0 : 1]);
        if (process > 0) {
            _travellers.push_back({process, ends[0]});
            continue;
        }
        for (const Traveller& other : std::exchange(_travellers, {})) close(other.line);
        _number = number;
        _leader = ends[1];
        return;
    }
}

int Turns::lead(const std::string& folder) {
    Value records = Value::array();
    std::size_t underway = _travellers.size();
    while (underway > 0)
        for (int number = 1; Traveller & traveller : _travellers) {
            const auto told =
                traveller.line >= 0 && say(traveller.line, records) ? hear(traveller.line) : std::nullopt;
            if (told) {
                records = (*told)["records"];
                compare(number, (*told)["contests"]);
            } else if (traveller.line >= 0) {
                close(std::exchange(traveller.line, -1));
                --underway;
            }
            ++number;
        }
    if (!folder.empty()) {
        test::TestServer server("", false);
        server.restore(rt::readRecord<test::TestServer::Snapshot>(records));
        server.keepIn(folder);
    }
    bool allArrived = true;
    for (const Traveller& traveller : _travellers) {
        int status = 0;
        waitpid(traveller.process, &status, 0);
        allArrived &= status == 0;
    }
    for (const auto& [contest, places] : _told) {
        std::cerr << contest << ":";
        for (const auto& [place, account] : places)
            std::cerr << " traveller " << account.traveller << " was " << place + 1 << ".";
        std::cerr << "\n";
    }
    return !(allArrived && _agrees);
}

void Turns::compare(int traveller, const Value& endedContests) {
    const auto complain = [&](const std::string& contest, const std::string& what) {
        std::cerr << "journey: " << contest << ", " << what << "\n";
        _agrees = false;
    };
    for (const auto& [contest, told] : endedContests.members()) {
        std::map<int, Account>& places = _told[contest];
        const auto [known, isNew] = places.try_emplace(told["place"].toInt(), traveller, told["standings"]);
        if (known->second.traveller != traveller)
            complain(contest, "travellers " + std::to_string(known->second.traveller) + " and " +
                                  std::to_string(traveller) + " have both place " +
                                  std::to_string(known->first + 1));
        const Account& first = places.begin()->second;
        if (isNew && first.standings != told["standings"])
            complain(contest, "traveller " + std::to_string(first.traveller) + " was told " +
                                  rt::toJson(first.standings) + ", and " + std::to_string(traveller) + " " +
                                  rt::toJson(told["standings"]));
    }
}

void Turns::await(test::TestServer& server) {
    if (_leader < 0) return;
    const auto records = hear(_leader);
    if (!records) throw std::runtime_error("nobody leads the travellers any more");
    if (!records->empty()) server.restore(rt::readRecord<test::TestServer::Snapshot>(*records));
}

void Turns::pass(test::TestServer& server, const Value& endedContests) {
    if (_leader >= 0)
        say(_leader,
            Value::object({{"records", rt::writeRecord(server.snapshot())}, {"contests", endedContests}}));
}

Value endedContests() {
    Value contests = Value::object();
    for (const game::EventDef& event : game::Singleton::eventManager().getConfiguredEvents()) {
        const game::Standings* known = event.standings();
        if (!known || !known->finalRewards || !known->user) continue;
        Value standings = Value::array();
        // In the harvest, each game invents names for players who have none. So players' names are left out.
        for (const game::GSUserInfo& user : known->users)
            standings.add((event.fakePvp && !user.isBot() ? "" : user.display.name + " ") +
                          std::to_string(user.score()));
        const game::EventPvpModule* group = event.versus();
        contests.set(group ? group->groupId : event.id,
                     Value::object({{"place", known->user->rank}, {"standings", standings}}));
    }
    return contests;
}

}  // namespace journey
