#include "app/startup/ClockMender.h"

#include "data/Log.h"
#include "runtime/clock/TimeSource.h"
#include "services/Singleton.h"
#include "services/bus/NotificationType.h"
#include "services/gs/GS.h"
#include "services/player/SavedMembers.h"
#include "services/player/UserCleanUp.h"

#include <span>

namespace game {
namespace {

using rt::Value;

constexpr rt::Milliseconds MOST_DRIFT = 120'000;

using Path = std::span<const std::string_view>;

// Passes every moment at that path to `change`, in milliseconds. The saves hold some moments in seconds.
void changeMoments(Value& record, Path path,
                   const std::function<rt::Milliseconds(rt::Milliseconds)>& change) {
    constexpr double FIRST_IN_MILLISECONDS = 1e11;  // as seconds, that would be the year 5138
    const std::string_view name = path.front();
    const Path rest = path.subspan(1);
    const auto changed = [&](Value member) {
        if (!rest.empty()) changeMoments(member, rest, change);
        if (!rest.empty() || !member.isNumber()) return member;
        const int unit = member.toDouble() < FIRST_IN_MILLISECONDS ? 1000 : 1;
        const rt::Milliseconds before = Value(member.toDouble() * unit).toInt64(), after = change(before);
        return after == before ? member : Value(double(after) / unit);
    };
    const Value all = record;
    for (const auto& [key, member] : all.members())
        if (isNamed(key, name)) record.set(key, changed(member));
    for (std::size_t i = 0; name == "*" && i < all.elements().size(); ++i)
        record.setElement(i, changed(all[i]));
}

Value recordNamed(std::string_view key) {
    return key.empty() ? Singleton::gs().state() : Singleton::gs().recover(key);
}

void keep(std::string_view record, const Value& before, const Value& after) {
    if (!record.empty()) return Singleton::gs().persist(record, 0, after);
    for (const auto& [key, member] : after.members())
        if (member != before[key]) Singleton::gs().edit({key}, member);
}

// Corrects the stored moments if the clock is behind `latest`, or behind a time at which, according to the
// saves, something has already happened.
void putRight(rt::Milliseconds latest) {
    const rt::Milliseconds now = rt::now();
    for (const MemberLine& line : savedMembers()) {
        if (line.when != When::Done) continue;
        Value stored = recordNamed(line.deviceRecord);
        changeMoments(stored, line.path, [&](rt::Milliseconds past) {
            latest = std::max(latest, past);
            return past;
        });
    }
    const rt::Milliseconds ahead = latest - now;
    if (ahead <= MOST_DRIFT) return;

    rt::getLogger("Startup").warn("The clock was %.1f hours ahead; what the player waits for moves back",
                                  double(ahead) / 3'600'000);
    UserCleanUp::takeBackIfItWasEarly();
    for (const MemberLine& line : savedMembers()) {
        if (line.when != When::Done && line.when != When::Due) continue;
        const Value before = recordNamed(line.deviceRecord);
        Value after = before;
        changeMoments(after, line.path,
                      [&](rt::Milliseconds stored) { return stored > now ? stored - ahead : stored; });
        if (after != before) keep(line.deviceRecord, before, after);
    }
}

}  // namespace

void putStoredMomentsRight() {
    putRight(rt::now());
}

void watchTheClock(rt::Scope& scope) {
    const auto startOfRun = [] { return rt::now() - rt::sinceStart(); };
    scope.everyMs(1000, [startOfRun, before = startOfRun()]() mutable {
        const rt::Milliseconds now = startOfRun(), setBack = std::exchange(before, now) - now;
        if (setBack <= MOST_DRIFT) return;
        putRight(rt::now() + setBack);
        bus().send(NotificationType::STATE_RECOVER_COMPLETED);
    });
}

}  // namespace game
