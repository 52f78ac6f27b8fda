#pragma once
#include "services/bus/NotificationType.h"

namespace game::NotificationType {

constexpr rt::Message<rt::Value> STICKER_UNLOCKED{"stickerUnlocked"};
constexpr rt::Message<rt::Value> STICKER_PLACED{"stickerPlaced"};
constexpr rt::Message<rt::Value> STICKER_HOLO_CONVERTED{"stickerHoloConverted"};
constexpr rt::Message<bool> STICKER_PAGE_SWAP{"stickerPageSwap"};
constexpr rt::Message<> STICKER_PACK_BOUGHT{"stickerPackBought"};
constexpr rt::Message<> REFRESH_STICKERS{"refreshStickers"};
constexpr rt::Message<> EXPAND_STICKER_FILTER_BAR{"expandFilterBar"};
constexpr rt::Message<> SHOW_ALBUM_FTUE_POPUP{"showAlbumFTUEPopup"};
constexpr rt::Message<> GIVE_ALBUM_FTUE_REWARD{"giveAlbumFTUEReward"};
constexpr rt::Message<> ALBUM_FTUE_STEP1{"albumFTUEStep1"};
constexpr rt::Message<> ALBUM_FTUE_STEP2{"albumFTUEStep2"};
constexpr rt::Message<> ALBUM_FTUE_STEP3{"albumFTUEStep3"};
constexpr rt::Message<> ALBUM_FTUE_STEP4{"albumFTUEStep4"};
constexpr rt::Message<> ALBUM_FTUE_5_FORCED{"albumFTUEStep5Forced"};
constexpr rt::Message<> ALBUM_FTUE_STEP6{"albumFTUEStep6"};

}  // namespace game::NotificationType
