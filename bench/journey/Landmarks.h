// The features that a player meets in a month, each with the sign by which the traveller knows it: the name
// of an object on the screen, the id of a tutorial that runs, or the title of a campaign.
#pragma once
#include <string_view>

namespace journey {

struct Landmark {
    std::string_view feature, sign;
};

constexpr Landmark LANDMARKS[] = {
    {"the first swap", "FTUE_SWAP"},
    {"a card", "miniBoard"},
    {"stickers for the home", "claimButton"},
    {"more moves", "FTUE_EXTRA_MOVES"},
    {"first-try stars", "FTUERevampPopup"},
    {"a booster's fanfare", "AwardBoosterFanfare"},
    {"boosters in the level", "FTUE_MALLET"},
    {"the row breaker", "FTUE_TUGBOAT"},
    {"the column breaker", "FTUE_LIGHTHOUSE"},
    {"the wheel", "DailyWheelPopup"},
    {"the welcome gift", "One of us!"},
    {"the story", "NarrativeVignettesTVPopup"},
    {"an episode's prize", "NarrativeCompleteRewardsPopup"},
    {"quests", "FTUE_QUEST"},
    {"a Hard level's wheel", "HardLevelSpinner"},
    {"the store's tour", "FTUE_EXPANDED_STORE"},
    {"the free box", "free_box"},
    {"the Sunday basket", "Grumwald's basket"},
    {"the album", "FTUE_ALBUM"},
    {"the album's pages", "FTUE_ALBUM_PART_2"},
    {"a pack of stickers", "StickerPackClaimV2Popup"},
    {"collections", "FTUE_COLLECTIONS"},
    {"a box of components", "MysteryBoxRewardPopup"},
    {"videos", "AdvertPoster"},
    {"friends", "SocialScreen"},
    {"a friend who is passed", "PassedFriendPopup"},
    {"the starter pack", "Starter pack"},
    {"avatars", "FTUE_AVATARS"},
    {"the savings jar", "Vessa's savings"},
    {"the home's chest", "DioramaChestRewardPopup"},
    {"the heist", "HeistPlayPopup"},
    {"the rating", "new_rating_popup_stars_button_popup"},
    {"boosters without limit", "unlimitedText"},
    {"the helicopter", "zivuzodeduButton"},
    {"the offer before a level", "FTWBottomOfferElement"},
    {"coins in the sofa", "Found it!"},
    {"Solomir's tea", "Tea time"},
    {"toys", "FTUE_TOYS_SWAP"},
    {"toy bombs", "FTUE_TOYS_BOMB"},
    {"the way back", "FTUE_TOYS_UNDO"},
    {"the streak", "EventWinStreakPopup"},
    {"the harvest", "COEBadge"},
    {"the pie contest", "PVPBadge"},
    {"the showboat", "HREBadge"},
    {"the seasonal story", "NarrativeSeasonBadge"},
    {"the river trail", "WNWBadge"},
    {"the hill of gates", "BNBBadge"},
    {"the cart chase", "MinimapTerritoryPopup"},
    {"market day", "TerritoryDisplayPopup"},
    {"the tug of war", "TVTBadge"},
    {"the falls", "CascadeSalesMainPopupHM"},
    {"the regatta", "race_event_main_popoup"},
    {"the league", "WeekendLeaguePreEventPopup"},
    {"a contest's prize", "EventEndRewardsPopup"},
    {"the end of the map", "EndOfContentPopup"},
    {"the town's thanks", "This one's on us"},
    {"the lantern party", "EocPlayLevelPopup"},
    {"the fizz cup", "DizzyOffPlayLevelPopup"},
};

}  // namespace journey
