#pragma once
#include "ui/popups/UIBuilderPopup.h"

namespace game {

// Explains the sticker album on two pages.
class AlbumStickerFTUEPopup : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "AlbumStickerFTUEPopup";
    AlbumStickerFTUEPopup() : UIBuilderPopup(NAME, "album_sticker_ftue_popup", BackKey::Closes) {}

    void onExit() override;  // also continues the tutorial
    void closePopUpFromBackButton() override;

private:
    void init() override;
    void onOkButton();
};

// Shows the chances of one pack.
class HighChancesHelpPopup : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "HighChancesHelpPopup";
    explicit HighChancesHelpPopup(std::string packName)
        : UIBuilderPopup(NAME, "high_chances_help", BackKey::Closes), _packName(std::move(packName)) {}

private:
    void init() override;
    std::string _packName;
};

class AlbumSnapshotFTUEPopup : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "AlbumSnapshotFTUEPopup";
    AlbumSnapshotFTUEPopup() : UIBuilderPopup(NAME, "album_snapshot_ftue_popup", BackKey::Closes) {}

private:
    void init() override;
};

}  // namespace game
