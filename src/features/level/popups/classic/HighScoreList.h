#pragma once
#include "features/level/popups/LevelResult.h"
#include "ui/UIBuilderUIElement.h"
#include "ui/lists/ScrollingContainer.h"

namespace game {

struct HighScoreEntry {
    std::string id = "-1", name = "unknown";
    std::optional<int> score;
    std::string photoUrl, asset;  // if `asset` is set, this texture replaces the photo
    bool vip = false;
};

class HighScoreItem : public UIBuilderUIElement {
public:
    static constexpr rt::Name NAME = "HighScoreItem";
    HighScoreItem() : UIBuilderUIElement(NAME, "highscore_item", Scaling::ToParent) {}

    void init(const HighScoreEntry&, int rank);

private:
    void bind(rt::Binder&) override;

    rt::Image *_portrait = nullptr, *_portraitBackground = nullptr, *_crownVip = nullptr,
              *_pinthing = nullptr;
    rt::TextField *_friend_name = nullptr, *_friend_score = nullptr, *_scorerank = nullptr;
    ContainerButton* _heart_send = nullptr;
};

// The best scores of a level: the player's, and those of friends or else of four made-up rivals.
class HighScoreList : public ScrollingContainer {
public:
    static constexpr int LAST_RANK = 11;
    HighScoreList(const LevelDef&, int scoreJustMade);

private:
    void build() override;
    void show(std::vector<HighScoreEntry>);
    HighScoreEntry ownEntry() const;

    std::vector<HighScoreEntry> _rivals;
    int _level;
    int _scoreJustMade;
};

}  // namespace game
