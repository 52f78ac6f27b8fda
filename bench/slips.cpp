// Whether the game survives a slip in its configuration. One at a time, each member of each document is set
// to false, to a text or to an empty object, or is left out. Home must still load for a player in the middle
// of the game, and offer the next level. Prints each slip that prevents this, and fails if there is one.
#include "data/formats/Json.h"
#include "services/ScreenID.h"
#include "services/Singleton.h"
#include "support/Player.h"
#include "support/TestServer.h"

#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <iostream>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

namespace {

using game::Singleton;
using rt::Value;

constexpr int LEVEL = 60;

struct Slip {
    std::string document, member, what;
    Value sent;

    std::string name() const { return document + "." + member + " " + what; }
};

std::vector<Slip> allSlips(const std::string& only) {
    std::vector<Slip> slips;
    for (const auto& file : std::filesystem::recursive_directory_iterator("content/config")) {
        const std::string name = file.path().stem().string();
        if (file.path().extension() != ".json" || (!only.empty() && name != only)) continue;
        std::ifstream stream(file.path());
        const Value document = rt::parseJson(std::string(std::istreambuf_iterator<char>(stream), {}), name);
        for (const auto& [member, value] : document.members()) {
            slips.push_back({name, member, "is false", false});
            slips.push_back({name, member, "is a text", "off"});
            slips.push_back({name, member, "is empty", Value::object({{"__tuning", Value::object()}})});
            slips.push_back({name, member, "is left out", "__del"});
        }
    }
    std::ranges::sort(slips, {}, &Slip::name);
    return slips;
}

// One of the slips turns on the privacy notice, which the player has to accept first.
bool homeComes(test::Player& player) {
    player.waitUntil([&player] {
        return player.waitFor("playNotLoginButton", 0) || player.waitFor("PrivacyPolicyPopup/okButton", 0);
    });
    if (player.shows("PrivacyPolicyPopup")) player.tap("PrivacyPolicyPopup/okButton");
    player.toHub(LEVEL);
    return player.screen() == game::ScreenID::MAIN_MAP_SCREEN && player.shows("nextLevelButton");
}

// The server sends the slip to a running game, which keeps it for its next start.
bool homeComesWith(const Slip& slip) {
    test::Player player({.ground = {.live = true}});
    player.server().command("config " + slip.document + " " +
                            rt::toJson(Value::object({{slip.member, slip.sent}}), rt::JsonLayout::Compact));
    if (!homeComes(player)) return false;
    player.restart();
    return homeComes(player);
}

// Tries each slip in a process of its own, as the game may crash.
int tryEach(const std::vector<Slip>& slips, std::size_t first, std::size_t step) {
    int bad = 0;
    for (std::size_t at = first; at < slips.size(); at += step) {
        const pid_t child = fork();
        if (child == 0) {
            if (!freopen("/dev/null", "w", stdout) || !freopen("/dev/null", "w", stderr)) _exit(2);
            bool comes = false;
            try {
                comes = homeComesWith(slips[at]);
            } catch (const std::exception&) {
            }
            _exit(comes && !testing::Test::HasFailure() ? 0 : 1);
        }
        int status = 0;
        waitpid(child, &status, 0);
        if (status == 0) continue;
        ++bad;
        std::cout << slips[at].name() << (WIFSIGNALED(status) ? ": the game crashes" : ": home does not come")
                  << std::endl;
    }
    return bad;
}

}  // namespace

int main(int argc, char** argv) {
    testing::InitGoogleTest();
    const std::vector<Slip> slips = allSlips(argc > 1 ? argv[1] : "");
    const std::size_t workers = std::max(1u, std::thread::hardware_concurrency());
    std::vector<pid_t> children;
    for (std::size_t worker = 0; worker < workers; ++worker) {
        const pid_t child = fork();
        if (child == 0) _exit(std::min(tryEach(slips, worker, workers), 100));
        children.push_back(child);
    }
    int bad = 0;
    for (const pid_t child : children) {
        int status = 0;
        waitpid(child, &status, 0);
        bad += WIFEXITED(status) ? WEXITSTATUS(status) : 1;
    }
    std::cout << slips.size() << " slips, " << bad << " of them cost more than their own feature"
              << std::endl;
    return bad > 0;
}
