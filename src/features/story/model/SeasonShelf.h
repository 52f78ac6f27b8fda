#pragma once
#include "features/story/model/NarrativeSeason.h"

#include <algorithm>

namespace game {

// The reader's own copies of a document's seasons. When the backend changes the document, each copy takes
// over the new text and keeps its position, so a season can change while it is being played.
template <class Season> class SeasonShelf {
public:
    using Seasons = std::vector<std::shared_ptr<Season>>;

    const Seasons& seasons() const { return _seasons; }

    // `written` is a part of `document`. Returns false if that document was already read.
    bool restock(std::shared_ptr<const void> document, const std::vector<Season>& written) {
        if (document == _document) return false;
        _document = std::move(document);
        const Seasons before = std::exchange(_seasons, {});
        for (const Season& season : written) {
            const auto kept = std::ranges::find(before, season.identity(), &Season::identity);
            _seasons.push_back(kept == before.end() ? std::make_shared<Season>(season) : *kept);
            if (kept != before.end()) rewrite(**kept, season);
        }
        return true;
    }

private:
    static void rewrite(Season& copy, const Season& written) {
        const Season old = std::exchange(copy, written);
        copy.moveTo(old.position());
        copy.startedAt = old.startedAt;
        copy.rewardsClaimed = old.rewardsClaimed;
        copy.setTimesCompleted(old.timesCompleted());
        copy.setLastEpisodeClaimed(old.lastEpisodeClaimed());
    }

    std::shared_ptr<const void> _document;
    Seasons _seasons;
};

}  // namespace game
