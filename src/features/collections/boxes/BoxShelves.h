// Which boxes are for sale, in the list of boxes and in the store alike.
#pragma once
#include "features/collections/BoxStoreItemVO.h"

namespace game::BoxShelves {

std::vector<BoxStoreItemVO> all();  // in the document's order
// True if the box is for sale now. Also starts the slot's timer, rotates it, and schedules a sold-out box's
// reset.
bool dataFilter(const BoxStoreItemVO&);
void storeSort(std::vector<BoxStoreItemVO>&);  // boxes that only wait to be free come last
std::vector<BoxStoreItemVO> onOffer();         // filtered and sorted, after the resets that are due

}  // namespace game::BoxShelves
