// tools/build fuzz fuzz && build/fuzz/tests/fuzz SECONDS [READER...]
//
// Feeds each reader spoilt input for SECONDS. An input that takes a reader along a new way is spoilt
// further. The current input lies in build/fuzz/suspects/<reader>, and stays there if it crashes the reader
// or takes too long. Copied to tests/fuzz/cases/<reader>, it becomes a test of ./check.
#include "fuzz/Coverage.h"
#include "fuzz/Mutator.h"
#include "services/Singleton.h"
#include "services/config/BootstrapConfig.h"
#include "support/Ground.h"

#include <chrono>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <unistd.h>

namespace {

using Clock = std::chrono::steady_clock;
constexpr unsigned SECONDS_FOR_ONE_INPUT = 10;

void fuzzFor(const fuzz::Reader& reader, std::chrono::duration<double> duration) {
    test::Ground ground;
    game::Singleton::bootstrapConfig().init();
    const auto seed = std::uint64_t(Clock::now().time_since_epoch().count());
    const auto suspect = std::filesystem::path("build/fuzz/suspects") / reader.name / std::to_string(seed);
    std::filesystem::create_directories(suspect.parent_path());

    fuzz::Mutator mutator(reader, seed);
    fuzz::Coverage coverage;
    long tried = 0, accepted = 0;
    for (const auto start = Clock::now(); Clock::now() - start < duration; ++tried) {
        const std::string bytes = mutator.next();
        std::ofstream(suspect, std::ios::binary) << bytes;
        alarm(SECONDS_FOR_ONE_INPUT);
        if (coverage.growsBy([&] { accepted += reader.accepts(bytes); })) mutator.keep(bytes);
    }
    alarm(0);
    std::filesystem::remove(suspect);
    std::cout << reader.name << ": " << tried << " inputs, " << accepted << " accepted, "
              << mutator.examples() << " kept, " << coverage.ways() << " ways" << std::endl;
}

}  // namespace

int main(int count, char** arguments) {
    if (count < 2) {
        std::cerr << "usage: fuzz SECONDS [READER...]\n";
        return EXIT_FAILURE;
    }
    rt::onBrokenPromise(rt::BrokenPromisePolicy::Abort);
    const std::set<std::string> chosen(arguments + 2, arguments + count);
    for (const fuzz::Reader& reader : fuzz::readers())
        if (chosen.empty() || chosen.contains(reader.name))
            fuzzFor(reader, std::chrono::duration<double>(std::atof(arguments[1])));
}
