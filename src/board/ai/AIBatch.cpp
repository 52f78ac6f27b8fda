#include "board/ai/AIBatch.h"

#include "board/session/GameController.h"

#include <atomic>
#include <future>

namespace game {

std::vector<AIGameResult> AIBatch::play() const {
    std::vector<AIGameResult> results(std::size_t(std::max(games, 0)));
    std::atomic<std::size_t> next = 0;
    const auto playWhatIsLeft = [&] {
        const auto game = std::make_unique<GameController>();
        game->loadLevel(level);
        for (std::size_t n = next++; n < results.size(); n = next++) {
            game->resetForReplay(firstSeed + n);
            results[n] = AIPlayer(*game, style).aiPlayOneGame();
        }
    };

    std::vector<std::future<void>> helpers;
    for (int i = 1; i < threads; ++i) helpers.push_back(std::async(std::launch::async, playWhatIsLeft));
    playWhatIsLeft();
    for (std::future<void>& helper : helpers) helper.get();
    return results;
}

}  // namespace game
