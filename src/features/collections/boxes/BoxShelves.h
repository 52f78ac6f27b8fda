// Which boxes are for sale, in the list of boxes and in the store alike.
#pragma once
#include "features/collections/BoxStoreItemVO.h"

namespace game::BoxShelves {

std::vector<BoxStoreItemVO> all();             // in the document's order
std::optional<BoxStoreItemVO> unopenedGift();  // the box that the collections' lesson gives
// True if the box is for sale now. Also starts the slot's timer, moves the slot on to its next box when the
// timer has run out, and schedules the return of a sold-out box.
bool dataFilter(const BoxStoreItemVO&);
void storeSort(std::vector<BoxStoreItemVO>&);  // boxes that cannot be opened yet come last
std::vector<BoxStoreItemVO> onOffer();         // filtered and sorted, after the resets that are due

}  // namespace game::BoxShelves
