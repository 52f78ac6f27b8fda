// Whether a window that stays open for 15 days shows each new day as a fresh start does, in five time zones
// and for each way to leave it at night. Prints what is missing, and fails if anything is.
#include "support/Mornings.h"

#include <gtest/gtest.h>
#include <iostream>
#include <sys/wait.h>
#include <unistd.h>

namespace {

using test::Night;

struct Zone {
    const char* town;
    int utcOffsetMinutes;
};
constexpr Zone ZONES[] = {
    {"New York", -300}, {"London", 0}, {"Berlin", 60}, {"Kathmandu", 345}, {"Tokyo", 540}};

struct Habit {
    const char* name;
    std::vector<Night> nights;
};
const Habit HABITS[] = {
    {"at home", {Night::AtHome}},
    {"minimised", {Night::Minimised}},
    {"each way in turn", {Night::InAPopup, Night::OnAPage, Night::AtHome, Night::Minimised}}};

int compareIn(const Zone& zone, int days) {
    const test::Mornings life{.utcOffsetMinutes = zone.utcOffsetMinutes, .days = days};
    const test::Stay afresh = test::live(life, {Night::Closed});
    int missing = 0;
    for (const auto& [name, nights] : HABITS)
        for (const std::string& line : test::differences(afresh, test::live(life, nights))) {
            std::cout << std::string(zone.town).append(", ").append(name).append(", ").append(line) + "\n"
                      << std::flush;
            ++missing;
        }
    return missing > 0 || testing::Test::HasFailure();
}

}  // namespace

int main(int argc, char** argv) {
    testing::InitGoogleTest();
    const int days = argc > 1 ? std::atoi(argv[1]) : 15;
    for (const Zone& zone : ZONES)  // each zone gets a process of its own, as the game's services are global
        if ((argc < 3 || std::string_view(argv[2]) == zone.town) && fork() == 0) _exit(compareIn(zone, days));
    bool differs = false;
    for (int status = 0; wait(&status) > 0;) differs |= status != 0;
    return differs;
}
