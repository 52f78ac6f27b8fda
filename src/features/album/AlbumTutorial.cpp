// When to introduce the album, which happens in two parts.
#include "features/album/StickerManager.h"
#include "features/tutorial/TutorialManager.h"
#include "features/tutorial/TutorialNeighbours.h"

namespace game {
namespace {

bool albumIsNew(const TutorialDef&) {
    return !Singleton::stickerManager().stickerAlbumFTUEShow();
}

bool hasSeenTheFirstPart(const TutorialDef&) {
    StickerManager& album = Singleton::stickerManager();
    return album.stickerAlbumFTUEShow() && !album.stickerAlbumPart2FTUEShow();
}

const FeatureTutorials::Entry FIRST{TutorialManager::FTUE_ALBUM, {.isWanted = albumIsNew}};
const FeatureTutorials::Entry SECOND{TutorialManager::FTUE_ALBUM_PART_2, {.isWanted = hasSeenTheFirstPart}};

}  // namespace
}  // namespace game
