#include "features/store/page/StorePanel.h"

#include "features/pages/MainMapConfigVO.h"
#include "features/store/PurchaseFlowManager.h"
#include "features/store/StoreManager.h"
#include "features/store/StoreScreenController.h"
#include "features/store/rows/FreeBoxElement.h"
#include "features/store/rows/StoreHeaderElement.h"
#include "features/store/rows/UraniumOffers.h"
#include "features/store/rows/UraniumStoreRowElement.h"
#include "services/bus/StoreNotifications.h"
#include "services/bus/TutorialNotifications.h"
#include "services/config/FeaturesConfigVO.h"
#include "ui/screens/LayoutUtils.h"

namespace game {
namespace {

using rt::Value;
using Store = StoreManager;
using namespace NotificationType;

constexpr float ROW_SHARE = 0.85f;  // of the list's width
constexpr double QUICK_SCROLL_SECONDS = 0.1;
constexpr double REST_SECONDS = 0.15;  // after this time without movement, the scroll is over

rt::Ref<StoreUIBuilderUIElement> guestRow(std::string_view kind, const StoreShelf& shelf,
                                          std::string_view name) {
    const auto row = GuestRows::contains(kind) ? GuestRows::create(kind, shelf) : nullptr;
    if (row) row->setName(name);
    return row;
}

}  // namespace

void StorePanel::build() {
    Object::build();
    on(_list, rt::SCROLL, [this] { onScroll(); });
    on(bus(), STORE_COIN_SCROLL_TO_OBJECT, [this](const Value& request) { scrollToObject(request); });
    on(bus(), STORE_FTUE_ACTIVE, [this](const Value& state) { onTutorial(state); });
}

// ---- the rows ----

void StorePanel::setElements(int minValue) {
    removeAllElements();
    makeRows(minValue);
    _pendingHeader = nullptr;
    _pendingPack = {};
}

void StorePanel::enabled(bool on, int minValue) {
    if (!on) return Singleton::purchaseFlowManager().leave(PurchaseFlowManager::Store::Page);
    for (const Shelf& shelf : _shelves) _list.content().addChild(*shelf.row);
    scrollTo(minValue);
}

void StorePanel::reloadPanel() {
    setElements();
    enabled(true);
}

void StorePanel::removeAllElements() {
    for (const Shelf& shelf : std::exchange(_shelves, {})) shelf.row->dispose();
}

void StorePanel::append(Row row, std::optional<AbstractStoreObject> item) {
    if (!row) return;
    if (_pendingHeader) append(std::exchange(_pendingHeader, nullptr));
    if (item) row->setName(item->name);
    row->scaleToWidth(_list.width() * ROW_SHARE);
    applyTutorialRule(*row);
    _shelves.push_back({std::move(row), std::move(item)});
}

StorePanel::Row StorePanel::rowFor(const AbstractStoreObject& item) const {
    const std::string suffix = getLayoutSuffix();
    if (item.type == Store::URANIUM || item.name == Store::URANIUM_AD)
        return rt::make<UraniumStoreRowElement>(item, suffix);

    rt::Ref<StoreRowElement> row;
    if (item.type == Store::BUNDLE) row = rt::make<BundleStoreRowElement>(CurrencyStoreObject{item}, suffix);
    if (item.type == Store::CURRENCY)
        row = rt::make<CurrencyStoreRowElement>(CurrencyStoreObject{item}, suffix);
    if (item.type == Store::CRM) row = rt::make<CRMStoreRowElement>(CurrencyStoreObject{item}, suffix);
    if (row) suffix.empty() ? row->setColorConfig() : row->setExpandedColorConfig();
    return row;
}

StorePanel::Row StorePanel::pairStickerPack(const Value& entry) {
    if (_pendingPack["sticker_pack_id"] == entry["sticker_pack_id"])
        return guestRow(StoreShelf::STICKER_PACKS,
                        {std::exchange(_pendingPack, {}), entry, getLayoutSuffix()}, "stickerPackBundle");
    _pendingPack = entry;
    return nullptr;
}

// ---- coins ----

std::vector<AbstractStoreObject> StorePanel::candidatesOf(std::string_view kind) {
    if (kind == Store::CRM) {
        const std::optional<AbstractStoreObject> sale = StoreVariantDataBuilder::saleEntry();
        return sale ? std::vector{*sale} : std::vector<AbstractStoreObject>();
    }
    if (kind != Store::BUNDLE && kind != Store::CURRENCY) return {};  // a subscription has no row
    std::vector<AbstractStoreObject> items = Singleton::storeManager().getStoreItems(kind);
    if (kind == Store::CURRENCY) return items;

    const Value chosen = BootstrapConfig::getFeaturesConfig()->bundleInStore;
    std::erase_if(items, [&](const AbstractStoreObject& bundle) {
        return (chosen["enabled"].toBool() &&
                !std::ranges::count(chosen["bundleNames"].elements(), Value(bundle.name))) ||
               StoreVariantDataBuilder::isHiddenByFilter(bundle);
    });
    return items;
}

void StorePanel::makeRows(int minValue) {
    const Config<MainMapConfigVO> config = MainMapConfigVO::get();
    for (const std::string& kind : config->storeItemsPriorities) {
        std::vector<AbstractStoreObject> items = candidatesOf(kind);
        const int direction =
            (kind == Store::BUNDLE ? config->bundleSort : config->coinSort) == "higher" ? -1 : 1;
        std::ranges::stable_sort(items, {},
                                 [=](const AbstractStoreObject& item) { return direction * item.amount; });
        for (const AbstractStoreObject& item : items)
            if (item.enabled() && item.amount >= minValue) append(rowFor(item), item);
    }
}

// ---- gems ----

void UraniumPanel::build() {
    StorePanel::build();
    on(bus(), STORE_URANIUM_SCROLL_TO_OBJECT, [this](const Value& request) { scrollToObject(request); });
}

void UraniumPanel::makeRows(int) {
    enum Section { StickerPacks, Boxes, Gems, WaitingBoxes };
    struct Candidate {
        std::tuple<Section, double, int> place;
        Value entry;
        const AbstractStoreObject* pack = nullptr;
    };
    std::vector<Candidate> candidates;
    const Config<LootConfigVO> loot = LootConfigVO::get();
    for (const Value& entry : loot->store.elements()) {
        const double order = entry["sort_order"].toDouble();
        if (entry.has("sticker_pack_id")) {
            if (entry["enabled"].toBool()) candidates.push_back({{StickerPacks, order, 0}, entry});
        } else if (const std::optional<BoxPlace> box = placeOfBox(entry)) {
            candidates.push_back({{box->onlyWaits ? WaitingBoxes : Boxes, order, box->position}, entry});
        }
    }
    for (const AbstractStoreObject& pack : Singleton::storeManager().getStoreItems(Store::URANIUM))
        if (pack.visible) candidates.push_back({{Gems, pack.cost(), 0}, {}, &pack});
    std::ranges::stable_sort(candidates, {}, &Candidate::place);

    if (const std::optional<AbstractStoreObject> video = UraniumOffers::videoEntry())
        append(rowFor(*video), video);
    for (const auto& [place, entry, pack] : candidates) {
        if (pack)
            append(rowFor(*pack), *pack);
        else
            append(std::get<Section>(place) == StickerPacks ? pairStickerPack(entry)
                                                            : guestRow(StoreShelf::BOX, {entry}, "box"));
    }
    const std::optional<LootTable> freeBox = StoreScreenController::getFreeBoxDefinition();
    if (freeBox && StoreScreenController::shouldShowFreeBox()) append(rt::make<FreeBoxElement>(*freeBox));
}

// ---- everything ----

void StoreExpandedPanel::makeRows(int minValue) {
    for (const StoreEntry& entry : StoreVariantDataBuilder().getStoreItems(_place)) {
        if (const auto* header = std::get_if<StoreVariantRow>(&entry)) {
            _pendingHeader = rt::make<StoreHeaderElement>(*header);
        } else if (const auto* pack = std::get_if<StickerPackEntry>(&entry)) {
            append(pairStickerPack(pack->record));
        } else if (const auto* box = std::get_if<LootTable>(&entry)) {
            if (StoreScreenController::shouldShowFreeBox()) append(rt::make<FreeBoxElement>(*box));
        } else {
            const auto& item = std::get<AbstractStoreObject>(entry);
            if (item.type == Store::URANIUM || (item.enabled() && item.amount >= minValue))
                append(rowFor(item), item);
        }
    }
}

// ---- scrolling ----

// The position of the first wanted row. If a header is right above that row, returns the header's position,
// so that both are in sight.
float StorePanel::positionOfFirst(const std::function<bool(const Shelf&)>& isWanted) const {
    float position = 0, sign = 0;
    for (const Shelf& shelf : _shelves) {
        if (isWanted(shelf)) return position - sign;
        const float height = shelf.row->height() + GAP;
        sign = dynamic_cast<const StoreHeaderElement*>(&*shelf.row) ? height : 0;
        position += height;
    }
    return position;
}

float StorePanel::getHeaderElementPosition(std::string_view headerName) const {
    return positionOfFirst([&](const Shelf& shelf) { return shelf.row->name() == headerName; });
}

void StorePanel::scrollTo(int minValue, Target target, double seconds) {
    const bool forGems = target == Target::Uranium;
    const auto isEnough = [&](const Shelf& shelf) {
        return shelf.item && shelf.item->amount >= minValue &&
               (!forGems || shelf.item->type == Store::URANIUM);
    };
    const float position = minValue == TOP ? 0
                           : std::ranges::any_of(_shelves, isEnough)
                               ? positionOfFirst(isEnough)
                               : getHeaderElementPosition(forGems ? "uranium_header" : "bundles_header");
    _list.scrollTo({0, position}, seconds);
}

void StorePanel::scrollToObject(const Value& request) {
    if (_shelves.empty()) return;  // the other tab is shown
    bool isPassed = false;
    const float position = positionOfFirst([&](const Shelf& shelf) {
        return std::exchange(isPassed, shelf.row->name() == request["name"].text());
    });
    const double seconds =
        request["duration"].toBool() ? request["duration"].toDouble() : QUICK_SCROLL_SECONDS;
    _list.scrollTo({0, position}, seconds);
    _tutorialScroll.cancel();
    _tutorialScroll = after(seconds, [] { bus().send(STORE_FTUE_DELAY); });
}

void StorePanel::onScroll() {
    if (!_comingToRest.active())
        for (const Shelf& shelf : _shelves) shelf.row->stopAllTweens();
    _comingToRest.cancel();
    _comingToRest = after(REST_SECONDS, [this] {
        for (const Shelf& shelf : _shelves)
            if (const float top = shelf.row->localToGlobal().y; top > 0 && top < LayoutUtils::stageHeight())
                shelf.row->resumeAllTweens();
    });
}

// ---- the tutorial ----

void StorePanel::onTutorial(const Value& state) {
    _ftueActive = state["ftueActive"].toBool();
    _ftueObjects = state["objects"];
    if (_ftueActive) onTutorialBegins();
    for (const Shelf& shelf : _shelves) applyTutorialRule(*shelf.row);
}

void StorePanel::applyTutorialRule(StoreUIBuilderUIElement& row) const {
    row.setButtonsEnabled(!_ftueActive || std::ranges::count(_ftueObjects.elements(), Value(row.name())) > 0);
}

}  // namespace game
