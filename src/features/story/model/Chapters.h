// Functions for the lists of episodes, scenes and parts. `current` is the reader's index in the list.
#pragma once
#include "features/story/model/NarrativeScene.h"

namespace game::Chapters {

inline int clamped(int index, const auto& list) {
    return std::max(0, std::min(index, int(list.size()) - 1));
}

inline auto* at(auto& list, int index) {
    return index >= 0 && index < std::ssize(list) ? &list[std::size_t(index)] : nullptr;
}

inline bool isStarted(const auto& list, int current) {
    return current != 0 || (!list.empty() && list.front().isStarted());
}

inline bool isComplete(const auto& list, int current) {
    return list.empty() || (current + 1 == std::ssize(list) && list.back().isComplete());
}

inline double completePercent(const auto& list, int current) {
    return list.empty() ? 0 : (100.0 * current + at(list, current)->completePercent()) / double(list.size());
}

NarrativePart::Text searchBackwards(const auto& list, int current, NarrativeScene::Property property,
                                    Search search) {
    const int last = int(list.size()) - 1;
    for (int index = search == Search::Full ? last : std::min(current, last); index >= 0; --index) {
        const Search within = index == current ? Search::FromTheReader : Search::Full;
        if (auto found = at(list, index)->searchAndReturnFirstMatchByProperty(property, within)) return found;
    }
    return std::nullopt;
}

}  // namespace game::Chapters
