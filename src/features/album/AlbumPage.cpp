// The albums' page at home, and its tab in the bottom bar.
#include "features/album/CollectionsScreen.h"
#include "features/album/StickerManager.h"
#include "features/pages/HomePages.h"
#include "features/pages/MainMapConfigVO.h"
#include "services/bus/AlbumNotifications.h"
#include "services/bus/DioramaNotifications.h"
#include "services/config/FeaturesConfigVO.h"
#include "services/player/User.h"

namespace game {

using namespace NotificationType;

// Shows a mark while the player has not looked at a completed diorama, or can place a sticker.
class MainMapAlbumButton : public MainMapBottomButton {
public:
    MainMapAlbumButton(std::string_view screenId, rt::Ref<IAlbumDioramaController> albumController)
        : MainMapBottomButton(screenId, "main_map_album_button"),
          _albumController(std::move(albumController)) {}

private:
    void bind(rt::Binder&) override;
    void init() override;
    void setNotificationIcon() override;

    rt::Ref<IAlbumDioramaController> _albumController;
    rt::Image* _lockImage = nullptr;
};

void MainMapAlbumButton::bind(rt::Binder& b) {
    MainMapBottomButton::bind(b);
    b.need("lockImage", _lockImage);
}

void MainMapAlbumButton::init() {
    const int minLevel = BootstrapConfig::getFeaturesConfig()->album["minLevel"].toInt();
    _lockImage->setVisible(minLevel > Singleton::user().unlockedLevelId());
    MainMapBottomButton::init();
    _pearlText->setVisible(false);
    const auto applyRule = [this] { setNotificationIcon(); };
    on(bus(), STICKER_UNLOCKED, applyRule);
    on(bus(), NEW_NOTIFICATION_SNAPSHOT_ELEMENT, applyRule);
    on(bus(), STICKER_PLACED, applyRule);
    on(bus(), DIORAMA_COMPLETED, applyRule);
}

void MainMapAlbumButton::setNotificationIcon() {
    const StickerManager& album = Singleton::stickerManager();
    const auto waits = [&album](const StickerDef* sticker) {
        return !sticker->isPlaced() && album.stickerPages().contains(sticker->atlas());
    };
    const bool hasNews =
        _albumController->hasNewCompletedDiorama() || std::ranges::any_of(album.getStickersUnlocked(), waits);
    _notificationContainer->setVisible(hasNews && !_lockImage->visible());
}

static const HomePages::Entry PAGE{
    MainMapScreenTypes::COLLECTIONS_SCREEN,
    {[](const HomePage::Dioramas& dioramas) -> rt::Ref<IMainMapScreen> {
         return rt::make<CollectionsScreen>(dioramas);
     },
     [](std::string_view id, const HomePage::Dioramas& dioramas) -> rt::Ref<MainMapBottomButton> {
         return rt::make<MainMapAlbumButton>(id, dioramas);
     }}};

}  // namespace game
