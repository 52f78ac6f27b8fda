#include "fuzz/Mutator.h"
#include "services/Singleton.h"
#include "services/config/BootstrapConfig.h"
#include "support/Ground.h"

namespace {

struct BadInput : testing::TestWithParam<fuzz::Reader> {
    BadInput() { game::Singleton::bootstrapConfig().init(); }
    test::Ground ground;
};

TEST_P(BadInput, what_once_broke_a_reader_no_longer_does) {
    for (const std::string& bytes : fuzz::filesIn(std::string("tests/fuzz/cases/") + GetParam().name))
        EXPECT_NO_THROW(GetParam().accepts(bytes));
}

TEST_P(BadInput, the_games_own_files_are_accepted) {
    for (const std::string& bytes : GetParam().examples()) EXPECT_NO_THROW(GetParam().use(bytes));
}

TEST_P(BadInput, spoilt_examples_are_read_or_refused) {
    fuzz::Mutator mutator(GetParam(), 1);
    for (int i = 0; i < 40; ++i) EXPECT_NO_THROW(GetParam().accepts(mutator.next()));
}

INSTANTIATE_TEST_SUITE_P(, BadInput, testing::ValuesIn(fuzz::readers().begin(), fuzz::readers().end()),
                         [](const auto& info) { return info.param.name; });

}  // namespace
