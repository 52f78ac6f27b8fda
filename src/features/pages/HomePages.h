// The pages of home
//
// This folder has what they share: their base class, the bars above and below them, and this list.
// "MainMapConfig" says which pages there are, and in which order. Each registers in the .cpp of its screen,
// with its tab of the bottom bar; the dioramas' page always exists.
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
