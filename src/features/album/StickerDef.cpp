#include "features/album/StickerDef.h"

#include "features/album/StickerManager.h"
#include "runtime/clock/TimeSource.h"
#include "services/bus/AlbumNotifications.h"

namespace game {
StickerDef::StickerDef(Text id, const rt::Value& configured)
    : _id(id), _category(configured["category"].toString()),
      _componentName(configured["componentName"].toString()),
      _stickerRarity(configured["stickerRarity"].toString()), _enabled(configured["enabled"].toBool()) {}

bool StickerDef::twinIsOwned() const {
    const StickerDef* twin = Singleton::stickerManager().getStickerDef(isHolo() ? atlas() : holoIdOf(_id));
    return twin && twin->isOwned();
}

int StickerDef::mostCopies() const {
    const auto conversion = StickersCollectionExtraConfigVO::conversionOf(_stickerRarity);
    return conversion ? conversion->duplicatesNeeded : 0;
}

// Never more than the maximum, even if the save contains more: merging the saves of two devices adds up their
// copies, and the server may lower the maximum.
int StickerDef::duplicatedAmount() const {
    return std::min(_saved.duplicatedAmount, mostCopies());
}

// Spare copies are for making the holo: a player who owns the holo needs only one of the plain sticker.
int StickerDef::copiesWanted() const {
    const int room = std::max(mostCopies() - duplicatedAmount(), 0);
    if (isHolo() == twinIsOwned()) return room;
    const bool hasOne = isHolo() ? duplicatedAmount() > 0 : isOwned();
    return hasOne ? 0 : std::min(room, 1);
}

void StickerDef::awardSticker(int amount) {
    if (amount <= 0 || capReached()) return;
    const int most = mostCopies();
    change([&](Saved& saved) {
        saved.duplicatedAmount += std::min(amount, most);
        if (capReached()) saved.duplicatedAmount = most;
        if (!isOwned()) saved.unlockedAt = rt::now();
    });
}

void StickerDef::unlock() {
    if (!isOwned()) change([](Saved& saved) { saved.unlockedAt = rt::now(); });
}

void StickerDef::place() {
    change([](Saved& saved) { saved.isPlaced = true; });
}

void StickerDef::setFavourite(bool favourite) {
    change([=](Saved& saved) { saved.isFavourite = favourite; });
}

void StickerDef::change(const std::function<void(Saved&)>& apply) {
    const Saved before = _saved;
    apply(_saved);
    if (_saved == before) return;
    StickerManager::save(*this);

    const bool unlocked = before.unlockedAt != unlockedAt(), placed = before.isPlaced != isPlaced();
    const rt::Value which = rt::Value::object({{"id", _id}});
    if (unlocked) bus().send(NotificationType::STICKER_UNLOCKED, which);
    if (placed) bus().send(NotificationType::STICKER_PLACED, which);
}

rt::Value StickerDef::toJSONObject() const {
    rt::Value record = rt::Value::object();
    if (isOwned()) record.set("unlockedAt", unlockedAt());
    if (isPlaced()) record.set("isPlaced", true);
    if (isFavourite()) record.set("isFavourite", true);
    if (_saved.duplicatedAmount != 0) record.set("duplicatedAmount", _saved.duplicatedAmount);
    return record;
}

void StickerDef::fromJSONObject(const rt::Value& saved) {
    const double time = saved["unlockedAt"].toDouble();
    _saved = {time > 0 ? time : NOT_OWNED, saved["isPlaced"].toBool(), saved["isFavourite"].toBool(),
              std::max(saved["duplicatedAmount"].toInt(), 0)};
}

}  // namespace game
