// Whether what a player owns depends on when he closes the window: the whole table of support/Homecomings.h.
//
//     homecomings                              all of it, in some minutes; it fails if anything is lost
//     homecomings "pie" "celebration" "45 days"  one row: of the names of a win, a step and a return, a part
//     is enough
#include "support/Homecomings.h"

#include <gtest/gtest.h>
#include <iostream>

int main(int argc, char** argv) {
    testing::InitGoogleTest();
    const auto word = [&](int place) { return std::string_view(argc > place ? argv[place] : ""); };
    const auto isNamed = [](std::string_view name, std::string_view part) {
        return name.find(part) != name.npos;
    };

    std::vector<test::Return> returns = test::returns();
    std::erase_if(returns, [&](const test::Return& back) { return !isNamed(back.name, word(3)); });
    int lost = 0;
    const bool isWhole = std::ranges::count(test::wins(), word(1), &test::Win::name) > 0;
    for (const test::Win& win : test::wins()) {
        if (isWhole ? win.name != word(1) : !isNamed(win.name, word(1))) continue;
        std::cerr << win.name << std::endl;
        try {
            for (const std::string& line : test::losses(win, returns, word(2))) {
                std::cout << line << std::endl;
                ++lost;
            }
        } catch (const std::runtime_error& error) {
            std::cout << win.name << ": " << error.what() << std::endl;
            ++lost;
        }
    }
    return lost > 0 || testing::UnitTest::GetInstance()->ad_hoc_test_result().Failed();
}
