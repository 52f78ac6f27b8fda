// Which boxes are for sale, in the list of boxes and in the store alike.
#pragma once
#include "features/collections/BoxStoreItemVO.h"

namespace game::BoxShelves {

std::vector<BoxStoreItemVO> all();  // in the document's order
// Also keeps the slot in step: it starts its timer, rotates it, and has a sold-out box brought back in time.
bool dataFilter(const BoxStoreItemVO&);
void storeSort(std::vector<BoxStoreItemVO>&);  // those that only wait for their free box come last
std::vector<BoxStoreItemVO> onOffer();         // filtered and sorted, after the resets that are due

}  // namespace game::BoxShelves
