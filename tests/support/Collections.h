// Small collections and albums in the place of the packaged ones.
#pragma once
#include <functional>
#include <string>
#include <vector>

namespace test {

class Game;

struct Component {
    std::string id, rarity, collectible;
};

// Replaces all components, collectibles and categories. The collectibles are those that the components name.
// They get the ids 1, 2, 3 and so on, and form the only category, "shelf".
// `collectibles` is JSON with further members for the collectibles: {"teapot": {"featured": true}}. It can
// also switch off a component, by the component's id: {"lid": {"enabled": false}}.
void collectionOf(const std::vector<Component>&, std::string_view collectibles = "{}");
void obtain(const std::vector<std::string>& componentIds);
void startBoxEvent();  // runs the event "catch" for a day; its box costs 25 coal

// From now on, packs contain only these stickers, and no holos. Call it before the album is first used.
void albumOf(const std::vector<std::string>& stickerIds);
int copiesOf(std::string_view stickerId);
void stickIn(const std::vector<std::string>& stickerIds);  // gives a copy of each, placed in the album

void toTheAlbums(Game&, const std::function<void()>& atHome = nullptr);  // the albums' page, at level 30
void scrollTo(Game&, const std::string& button);                         // scrolls down to that button

}  // namespace test
