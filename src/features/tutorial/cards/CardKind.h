// All kinds of cards. The scene of each is registered under the same name. The packer reads this table too.
#pragma once
#include <string_view>

namespace game {

struct CardKind {
    std::string_view name;  // in "FTUEConfig" and in the analytics
    int width, height;      // of the smallest board that holds its scene
    std::string_view title, body;
    std::string_view secondPage = {};
};

inline constexpr std::string_view AWARD_CARD = "AwardBoostersFtue";

// clang-format off
inline constexpr CardKind CARD_KINDS[] = {
    {"simpleMatchFtue", 5, 3, "FTUE_animated_title_match3", "FTUE_animated_body_match3"},
    {"lineMatchFtue", 5, 4, "FTUE_animated_title_match4", "FTUE_animated_body_match4"},
    {"squareMatchFtue", 6, 4, "FTUE_animated_title_match4", "FTUE_animated_body_rocket"},
    {"xMatchFtue", 6, 4, "FTUE_animated_title_matchX", "FTUE_animated_body_matchX"},
    {"rainbowMatchFtue", 6, 3, "FTUE_animated_title_rainbow", "FTUE_animated_body_rainbow"},
    {"CombinePowerupsFTUE", 5, 3, "FTUE_animated_title_powerups", "FTUE_animated_body_powerups"},

    {"Layer1BlockerFtue", 5, 4, "FTUE_animated_title_layer1blocker", "FTUE_animated_body_layer1blocker"},
    {"layer2PieTinsFtue", 6, 4, "FTUE_animated_title_pietins", "FTUE_animated_body_pietins"},
    {"Layer3BlockerFtue", 5, 4, "FTUE_animated_title_layer3blocker", "FTUE_animated_body_layer3blocker"},
    {"muffinObstacleFtue", 5, 4, "FTUE_animated_title_brownie", "FTUE_animated_body_brownie"},
    {"MuffinLayer2Ftue", 5, 4, "FTUE_animated_title_brownie2", "FTUE_animated_body_brownie2"},
    {"Ice2Ftue", 4, 3, "FTUE_animated_title_icelayer2", "FTUE_animated_body_icelayer2"},
    {"Ice3Ftue", 4, 3, "FTUE_animated_title_icelayer3", "FTUE_animated_body_icelayer3"},
    {"IceCubeFtue", 6, 4, "FTUE_animated_title_icecube", "FTUE_animated_body_icecube"},
    {"crackerFtue", 4, 4, "FTUE_animated_title_cracker", "FTUE_animated_body_cracker"},
    {"cracker2Ftue", 4, 4, "FTUE_animated_title_cracker", "FTUE_animated_body_cracker"},
    {"cracker3Ftue", 4, 4, "FTUE_animated_title_cracker", "FTUE_animated_body_cracker"},

    {"ThinWallFtue", 5, 4, "FTUE_animated_title_thinWall", "FTUE_animated_body_thinWall"},
    {"VineFtue", 5, 5, "FTUE_animated_title_vine", "FTUE_animated_body_vine"},
    {"DirtFTUE", 4, 4, "FTUE_941_title", "FTUE_941_body"},
    {"GutFtue", 4, 4, "FTUE_animated_title_gut", "FTUE_animated_body_gut"},
    {"beeHoneyObstacleFtue", 6, 4, "FTUE_781_1", "FTUE_781_2"},
    {"netObstacleFtue", 6, 3, "FTUE_animated_title_net", "FTUE_animated_body_net"},
    {"TimelockFtue", 5, 4, "FTUE_1461_title", "FTUE_1461_timelocks"},
    {"cowObstacleFtue", 6, 4, "FTUE_animated_title_cow", "FTUE_animated_body_cow"},
    {"CoolerFtue", 6, 4, "FTUE_animated_title_cooler", "FTUE_animated_body_cooler"},
    {"SplasherObstacleFtue", 6, 4, "FTUE_animated_title_splasher", "FTUE_animated_body_splasher"},
    {"JamFtue", 6, 3, "FTUE_animated_title_ice_cream", "FTUE_animated_body_ice_cream"},

    {"popsicleFtue", 4, 4, "FTUE_animated_title_target", "FTUE_animated_body_target"},
    {"BiscuitFTUE", 4, 4, "ftue_rasko_collectx_title", "ftue_rasko_collectx_desc"},
    {"NachoPlateFtue", 5, 4, "ftue_animated_title_nachoplate", "ftue_animated_desc_nachoplate"},
    {"BloodOrangeFtue", 6, 4, "FTUE_animated_title_blood_orange", "FTUE_animated_body_blood_orange"},
    {"dragonfruitFtue", 6, 3, "FTUE_animated_title_dragonfruit", "FTUE_animated_body_dragonfruit"},
    {"MatchDoublerFtue", 4, 3, "FTUE_animated_title_doubler", "FTUE_animated_body_doubler"},
    {"BatterySpawnerFTUE", 6, 4, "FTUE_1101_title", "FTUE_1101_body"},
    {"PeanutButterFtue", 7, 5, "FTUE_animated_title_peanut", "FTUE_animated_body_peanut"},
    {"SeedFruitFtue", 5, 4, "FTUE_animated_title_watermelon", "FTUE_animated_body_watermelon"},
    {"DonutFTUE", 6, 4, "FTUE_animated_title_donut", "FTUE_animated_body_donut"},

    {"CherryBombFTUE", 5, 4, "FTUE_441_title", "FTUE_441_1", "FTUE_441_2"},
    {"TransMachineFtue", 6, 4, "tm_title", "tm_description"},
    {"colorPieFtue", 5, 4, "FTUE_animated_title_colorPie", "FTUE_animated_body_colorPie"},
    {"colorChangerFtue", 4, 3, "FTUE_animated_title_colorChanger", "FTUE_animated_body_colorChanger"},
    {"SpinnerFtue", 5, 4, "FTUE_animated_title_spinner", "FTUE_animated_body_spinner"},
    {"LauncherFtue", 6, 4, "FTUE_animated_title_launcher", "FTUE_animated_body_launcher"},

    {"bossFtue", 5, 4, "FTUE_animated_title_boss", "FTUE_animated_body_boss"},
    {"PrizeBoxFTUE", 5, 4, "FTUE_animated_title_prizeBox", "FTUE_animated_body_prizeBox"},
    {"SurpriseBoxFtue", 5, 4, "ftue_581_1_title", "FTUE_581_1"},
    {"PieceSwapperFTUE", 6, 3, "FTUE_animated_title_piece_swapper", "FTUE_animated_body_piece_swapper"},
    {"SpinachCannonFtue", 7, 5, "FTUE_animated_title_spinach_cannon", "FTUE_animated_body_spinach_cannon"},
    {"ChocolateFountainFtue", 5, 4, "FTUE_animated_title_chocolate_fountain", "FTUE_animated_body_chocolate_fountain"},
    {"CaptainTidalFTUE", 6, 4, "last_resort_tilte", "last_resort_help"},
};
// clang-format on

}  // namespace game
