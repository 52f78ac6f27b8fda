#pragma once
#include "data/Name.h"

namespace game {

// The ids of the callers that wait for scenes to load.
struct AssetLoaderCallersId {
    static constexpr rt::Name MATCH_FINISH_DLC_LOAD = "match_FinishDLCLoad";
    static constexpr rt::Name GAME_LOAD_SCENE_COMPLETE = "game_LoadSceneComplete";
    static constexpr rt::Name WEB_GAME_LOAD_SCENE_COMPLETE = "game_LoadSceneComplete";
    static constexpr rt::Name MAP_SCREEN_LOAD_ASSETS = "mapScreen_LoadAssets";
    static constexpr rt::Name EOC_LOAD_ASSETS = "eoc_LoadAssets";
    static constexpr rt::Name GAME_MAIN_SCREEN_LOAD_ASSETS = "gameMainScreen_LoadAssets";
    static constexpr rt::Name DEV_MAP_SCREEN_LOAD_COMPLETE = "devMapScreen_LoadComplete";
    static constexpr rt::Name VIGNETTE_POPUP_AFTER_LOAD_SCENES = "vignettePopup_AfterLoadScenes";
    static constexpr rt::Name VIGNETTE_OVERVIEW_ON_CLICK = "vignetteOverview_OnClick";
    static constexpr rt::Name INVENTORY_SQUARE_ROW_ITEM_RENDERER_ON_WORLD_TRIGGERED =
        "inventorySquareRowItemRenderer_OnWorldTriggered";
    static constexpr rt::Name WORLD_MAP_UNLOAD_RELOAD_CURRENT = "worldMap_UnloadReloadCurrent";
    static constexpr rt::Name WORLD_MAP_FINISH_QUEUE = "worldMap_FinishQueue";
    static constexpr rt::Name MAP_EDITOR_SCREEN_LOAD_ASSETS = "mapEditorScreen_LoadAssets";
    static constexpr rt::Name MYSTERY_BOX_LOADER_CONTROLLER_FINISH_LOADING =
        "mysteryBoxLoaderController_FinishLoading";
    static constexpr rt::Name COLLECTIONS_ASSET_LOADER_ON_LOAD_NEW_ASSETS_COMPLETE =
        "collectionsAssetLoader_OnLoadNewAssetsComplete";
    static constexpr rt::Name COLLECTIONS_ASSET_LOADER_ON_LOAD_TODO_NEW_ASSETS_COMPLETE =
        "collectionsAssetLoader_OnLoadToDoNewAssetsComplete";
    static constexpr rt::Name COLLECTIONS_ASSET_LOADER_ON_LOAD_DONE_NEW_ASSETS_COMPLETE =
        "collectionsAssetLoader_OnLoadDoneNewAssetsComplete";
    static constexpr rt::Name ASSET_LOADER_CONTROLLER_LOAD_SCENES_ON_DEMAND =
        "assetLoaderController_LoadScenesOnDemand";
    static constexpr rt::Name SUBSCRIPTION_ASSET_LOADER = "subscriptionAssetLoader";
    static constexpr rt::Name AVATARS_ASSET_LOADER = "avatarsAssetLoader";
    static constexpr rt::Name LOADING_ASSET_LOADER = "loadingAssetLoader";
    static constexpr rt::Name STARTING_APP = "startingApp";
    static constexpr rt::Name LOAD_CONFIGS = "loadConfigs";
    static constexpr rt::Name NETWORK_LEVELS_ASSET_LOADER = "NetworkLevelsAssetLoader";
    static constexpr rt::Name NARRATIVE_SEASON_COVER_ASSET_LOADER = "narrativeSeasonCoverAssetLoader";
    static constexpr rt::Name NARRATIVE_SCREEN_ASSET_LOADER = "narrativeScreenAssetLoader";
    static constexpr rt::Name DEV_MEMORY_ALLOCATION_TOOL_ASSET_LOADER = "DEVMemoryAllocationToolAssetLoader";
};

}  // namespace game
