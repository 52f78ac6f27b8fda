// Does it cost players anything to close the window at the wrong moment? Tries all wins, moments to close it,
// and ways to return later (see support/Homecomings.h).
//
//     homecomings                              all of them, which takes half an hour
//     homecomings pie celebration "45 days"    only the win, moment and return that these words name
#include "support/Homecomings.h"

#include <gtest/gtest.h>
#include <iostream>

int main(int argc, char** argv) {
    testing::InitGoogleTest();
    const auto word = [&](int place) { return std::string_view(argc > place ? argv[place] : ""); };
    const bool isWhole = std::ranges::count(test::wins(), word(1), &test::Win::name) > 0;

    bool isWell = true;
    for (const test::Win& win : test::wins()) {
        const std::string_view name = win.name;
        if (isWhole ? name != word(1) : name.find(word(1)) == name.npos) continue;
        try {
            const std::vector<std::string> lost = test::losses(win, test::returns(word(3)), word(2));
            for (const std::string& line : lost) std::cout << line << "\n";
            std::cout << name << ": " << lost.size() << " differ" << std::endl;
            isWell &= lost.empty();
        } catch (const std::runtime_error& error) {
            std::cout << name << ": " << error.what() << std::endl;
            isWell = false;
        }
    }
    return !isWell || testing::UnitTest::GetInstance()->ad_hoc_test_result().Failed();
}
