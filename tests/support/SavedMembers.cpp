/*
 * Walks the player's state and the stored records down to their leaves, and fails the test for
 * each leaf that game::savedMembers() leaves unexplained. expectSavedMembersToBeNamed starts the
 * walks, collect recurses, and complaintAbout judges a leaf by the line that lineFor picks. The
 * player's state goes by the empty record name, and there each leaf needs a line; in a named
 * record only moments do. The walks share one path, which collect hands back as it got it, and one
 * set of complaints.
 */
#include "support/SavedMembers.h"

#include "runtime/Runtime.h"
#include "runtime/files/Folder.h"
#include "services/Singleton.h"
#include "services/gs/GS.h"
#include "services/player/SavedMembers.h"

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <gtest/gtest.h>
#include <ranges>
#include <set>

namespace test {
namespace {

using game::MemberLine, game::When;
using rt::Value;
using Path = std::vector<std::string>;

bool holdsFor(const MemberLine& line, std::string_view deviceRecord, const Path& path) {
    // A line for the whole of "features" would cover whatever is added below it, so it counts for
    // nothing.
    const bool isOfAllFeatures = line.path.size() == 1 && line.path.front() == "features";
    const auto isCalled = [](std::string_view name, const std::string& key) {
        return game::isNamed(key, name);
    };
    // A line covers its member and what lies below: a line for a.b holds for a.b.c, but not for a.
    // The lengths are compared first, because std::equal would read past the end of a shorter
    // path.
    return !isOfAllFeatures && line.deviceRecord == deviceRecord && line.path.size() <= path.size() &&
           std::equal(line.path.begin(), line.path.end(), path.begin(), isCalled);
}

const MemberLine* lineFor(std::string_view deviceRecord, const Path& path) {
    const MemberLine* nearest = nullptr;
    // The longest path wins, and among equals the later line, because of >=.
    for (const MemberLine& line : game::savedMembers())
        if (holdsFor(line, deviceRecord, path) && (!nearest || line.path.size() >= nearest->path.size()))
            nearest = &line;
    return nearest;
}

// True if the value is a time within some years of today, in seconds or milliseconds.
bool isMoment(const Value& value) {
    // Five years are 157,680,000,000 ms. A plain count such as 90 is far from now in either unit.
    constexpr double YEARS = 5 * 365 * 86'400'000.0;
    const double now = double(rt::now());
    return value.isNumber() &&
           (std::abs(value.toDouble() - now) < YEARS || std::abs(value.toDouble() * 1000 - now) < YEARS);
}

std::string complaintAbout(std::string_view deviceRecord, const Path& path, const Value& value) {
    const MemberLine* line = lineFor(deviceRecord, path);
    if (deviceRecord.empty() && !line) return "nobody has said what becomes of it";
    if (!isMoment(value) || (line && line->when == When::Noted)) return "";
    // Noted covers moments at any depth below its line. Any other line must name the moment
    // itself, hence the equal lengths.
    const bool isMended = line && line->when != When::Never && line->path.size() == path.size();
    return isMended ? "" : "it is a moment, and nobody has said whether the player waits for it";
}

// Adds a complaint for each saved member that is not declared. It names the member, but not its value.
void collect(std::string_view deviceRecord, Path& path, const Value& value,
             std::set<std::string>& complaints) {
    const auto goOn = [&](std::string_view key, const Value& member) {
        path.emplace_back(key);
        collect(deviceRecord, path, member, complaints);
        path.pop_back();
    };
    for (const auto& [key, member] : value.members()) goOn(key, member);
    // Elements share the key "*", so a long list gives the same path again and again, not one for
    // each index.
    for (const Value& element : value.elements()) goOn("*", element);
    // An empty object or array also ends here, without a complaint.
    if (value.isObject() || value.isArray()) return;
    const std::string complaint = complaintAbout(deviceRecord, path, value);
    if (complaint.empty()) return;
    std::string name(deviceRecord);
    // Names stop after three keys, so a.b.c.d and a.b.c.e merge into one complaint in the set.
    for (const std::string& key : path | std::views::take(3))
        name.append(name.empty() ? "" : ".").append(key);
    complaints.insert(name + " is saved, but " + complaint);
}

}  // namespace

void expectSavedMembersToBeNamed() {
    Path path;
    std::set<std::string> complaints;
    collect("", path, game::Singleton::gs().state(), complaints);
    // With an error code, a missing folder gives an empty loop instead of an exception.
    std::error_code none;
    for (const auto& file : std::filesystem::directory_iterator(
             std::filesystem::path(rt::runtime().storage().root()) / "store", none)) {
        const std::string key = file.path().stem();
        // The other files belong to the code that talks to the server.
        if (file.path().extension() == ".dat" && key.starts_with("com.fernlight."))
            collect(key, path, game::Singleton::gs().recover(key), complaints);
    }
    for (const std::string& complaint : complaints)
        ADD_FAILURE() << complaint << ": see services/player/SavedMembers.h";
}

}  // namespace test
