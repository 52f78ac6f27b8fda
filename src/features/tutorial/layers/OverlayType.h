// The types of overlay that "showOverlay" can show. The packer reads this table too.
#pragma once
#include <string_view>

namespace game {

struct OverlayType {
    static constexpr std::string_view HOLE = "hole", RECTANGLE = "rectangle", BOARD = "board";
    static constexpr std::string_view PORTAL = "portal", PORTAL_INLET = "portal_inlet",
                                      PORTAL_OUTLET = "portal_outlet";
    static constexpr std::string_view BOOSTERS = "boosters", COMBINED = "combined", MAP = "map";
    static constexpr std::string_view SCORE_ELEMENT = "score_element", SETTINGS = "settings";
    static constexpr std::string_view LEVEL_START_POPUP = "levelStartPopup",
                                      LEVEL_COMPLETE_POPUP = "levelCompletePopup";
    static constexpr std::string_view POPUP_REVAMP = "popupRevamp", INVISIBLE = "invisible";
    static constexpr std::string_view FULL_SCREEN = "fullScreen", ABOVE_COUNTER = "aboveCounter";
    static constexpr std::string_view SPEECH_BUBBLE_1 = "speechBubble1", SPEECH_BUBBLE_2 = "speechBubble2";
    static constexpr std::string_view CUSTOMER = "customer", BOSS_METER = "bossMeter",
                                      ROUND_BELL = "roundBell";
    enum Button { NONE, CONTINUE };

    std::string_view name;
    Button button = NONE;
    float alpha = 0.7f;
};

inline constexpr OverlayType OVERLAY_TYPES[] = {
    {OverlayType::BOARD, OverlayType::CONTINUE},
    {OverlayType::COMBINED},
    {OverlayType::BOOSTERS, OverlayType::CONTINUE},
    {OverlayType::CUSTOMER, OverlayType::CONTINUE},
    {OverlayType::MAP, OverlayType::CONTINUE},
    {OverlayType::POPUP_REVAMP, OverlayType::NONE, 0.9f},
    {OverlayType::SCORE_ELEMENT, OverlayType::CONTINUE},
    {OverlayType::ABOVE_COUNTER, OverlayType::CONTINUE},
    {OverlayType::BOSS_METER, OverlayType::CONTINUE},
    {OverlayType::ROUND_BELL, OverlayType::CONTINUE},
    {OverlayType::SPEECH_BUBBLE_1, OverlayType::CONTINUE},
    {OverlayType::SPEECH_BUBBLE_2, OverlayType::CONTINUE},
    {OverlayType::LEVEL_START_POPUP, OverlayType::NONE, 0},
    {OverlayType::LEVEL_COMPLETE_POPUP, OverlayType::NONE, 0},
    {OverlayType::FULL_SCREEN, OverlayType::CONTINUE},
    {OverlayType::INVISIBLE, OverlayType::NONE, 0},
};

}  // namespace game
