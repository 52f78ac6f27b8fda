#pragma once

#include "features/diorama/progression/ChestController.h"
#include "features/diorama/progression/DioramaContentUnlockController.h"
#include "features/diorama/progression/DioramaController.h"
#include "features/diorama/progression/DioramaDEVController.h"
#include "features/diorama/progression/DioramaDLCHelper.h"
#include "features/diorama/progression/DioramaTutorialController.h"

namespace game {

// The game logic of the town whose stickers cost stars, created anew from the save each time the hub is
// built.
struct DioramaControllers {
    static DioramaControllers make();

    bool isTownDone() const { return diorama->isLastDiorama() && diorama->currentDiorama().isCompleted(); }
    bool starsFillTheChest() const;  // true if there is no sticker to buy

    rt::Ref<DioramasInMemory> model;
    rt::Ref<DioramaController> diorama;
    rt::Ref<ChestController> chest;
    rt::Ref<DioramaContentUnlockController> contentUnlock;
    rt::Ref<DioramaDEVController> dev;
    DioramaTracker tracker;
    rt::Ref<DioramaDLCHelper> dlc;
    rt::Ref<DioramaTutorialController> tutorial;
};

}  // namespace game
