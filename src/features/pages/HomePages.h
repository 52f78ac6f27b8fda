// The pages of home
//
// This folder has what they share: their base class, the bars above and below them, and this list.
// "MainMapConfig" says which pages there are, and in which order. Each page registers itself and its tab of
// the bottom bar in its feature's folder, except the dioramas' page, which the hub makes itself.
#pragma once
#include "data/NamedRecords.h"
#include "features/pages/IMainMapScreen.h"
#include "features/pages/bars/MainMapBottomButton.h"

namespace game {

class IAlbumDioramaController;

struct HomePage {
    using Dioramas = rt::Ref<IAlbumDioramaController>;

    rt::Ref<IMainMapScreen> (*make)(const Dioramas&);
    rt::Ref<MainMapBottomButton> (*makeTab)(std::string_view screenId, const Dioramas&);
};

using HomePages = rt::NamedRecords<HomePage>;

}  // namespace game
