// Sticker album.
#pragma once
#include "services/bus/NotificationType.h"

namespace game::NotificationType {

constexpr rt::Message<rt::Value> STICKER_UNLOCKED{"stickerUnlocked"};
constexpr rt::Message<rt::Value> STICKER_PLACED{"stickerPlaced"};
constexpr rt::Message<rt::Value> STICKER_HOLO_CONVERTED{"stickerHoloConverted"};
constexpr rt::Message<rt::Value> STICKER_PAGE_SWAP{"stickerPageSwap"};
constexpr rt::Message<rt::Value> STICKER_PACK_BOUGHT{"stickerPackBought"};
constexpr rt::Message<rt::Value> REFRESH_STICKERS{"refreshStickers"};
constexpr rt::Message<rt::Value> EXPAND_STICKER_FILTER_BAR{"expandFilterBar"};
constexpr rt::Message<rt::Value> SHOW_ALBUM_FTUE_POPUP{"showAlbumFTUEPopup"};
constexpr rt::Message<rt::Value> GIVE_ALBUM_FTUE_REWARD{"giveAlbumFTUEReward"};
constexpr rt::Message<rt::Value> ALBUM_FTUE_STEP1{"albumFTUEStep1"};
constexpr rt::Message<rt::Value> ALBUM_FTUE_STEP2{"albumFTUEStep2"};
constexpr rt::Message<rt::Value> ALBUM_FTUE_STEP3{"albumFTUEStep3"};
constexpr rt::Message<rt::Value> ALBUM_FTUE_STEP4{"albumFTUEStep4"};
constexpr rt::Message<rt::Value> ALBUM_FTUE_5_FORCED{"albumFTUEStep5Forced"};
constexpr rt::Message<rt::Value> ALBUM_FTUE_STEP6{"albumFTUEStep6"};

}  // namespace game::NotificationType
