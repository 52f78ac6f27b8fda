#pragma once
#include <string>

namespace rt {
class DisplayObject;
class TextField;
}  // namespace rt

namespace game {

class ContainerButton;

namespace BottomHUDConstants {
using Id = std::string_view;
constexpr Id COLLECTIONS_BUTTON_ID = "collectionsBtn", QUESTS_BUTTON_ID = "questsBtn";
constexpr Id MYSTERY_BOXES_BUTTON_ID = "mysteryBoxBtn", HEIST_BUTTON_ID = "heistBtn";
constexpr Id COLLECTIONS = "collections", QUESTS = "quests", MYSTERY_BOX = "mystery_box", HEIST = "heist";
}  // namespace BottomHUDConstants

// The frame that the sections of the bottom popup share. Its parts belong to the popup's layout.
struct BottomHUDPopupInterfaceElements {
    rt::TextField* popupTitle = nullptr;
    rt::DisplayObject* holder = nullptr;  // marks where a panel goes
    rt::TextField* collectionTitle = nullptr;
    rt::TextField* collectionPieces = nullptr;
    ContainerButton* collectionsBackButton = nullptr;
    ContainerButton* helpButton = nullptr;  // `setUp` removes this button and sets it to null
    ContainerButton* closeButton = nullptr;
    ContainerButton* returnButton = nullptr;
    ContainerButton* debugQuest = nullptr;
    ContainerButton* debugStore = nullptr;
    std::string sectionSelected;  // the id of the section that is shown

    void setUp();
    void setTitle(std::string_view textKey);
    void setCloseButtonUpState();
    void showCloseButton();  // in place of the return button
    void hideCollectionItems();
};

}  // namespace game
