#include "features/level/keepplaying/ExtraMoves.h"

#include "board/definitions/LevelDef.h"
#include "features/level/config/LevelFlowConfigs.h"
#include "features/level/keepplaying/DBAdditionPersistence.h"
#include "features/level/keepplaying/OutOfMovesHelper.h"
#include "features/rewards/RewardElement.h"
#include "features/store/StoreManager.h"

namespace game {

namespace {

std::optional<AbstractStoreObject> itemNamed(std::string_view key) {
    return Singleton::storeManager().getStoreItem(StoreManager::POSTGAME_BOOSTER, key);
}

class ExtraMovesDefaultController : public IExtraMovesController {
public:
    static constexpr int ADS_EXTRA_MOVES = 3, NORMAL_EXTRA_MOVES = 5;  // one icon stands for this many

    std::optional<AbstractStoreObject> getStoreObject(std::string_view key) const override {
        return itemNamed(key);
    }
    void addBuyTier() override {}

    rt::Ref<UIBuilderUIElement> getDisplayObject(std::string_view key, bool videoAds) const override {
        const int moves = itemNamed(key).value_or(AbstractStoreObject{}).rewards["moves"].toInt();
        const int icons = moves == 0 ? 1 : moves / (videoAds ? ADS_EXTRA_MOVES : NORMAL_EXTRA_MOVES);
        const RewardDef reward{"pregame_booster", "plus_extra_moves",
                               videoAds ? "add_moves_booster_icon_3" : "plus_extra_moves_booster_reward",
                               double(icons)};
        return rt::make<RewardElement>(reward, RewardElement::LEVEL_LAYOUT);
    }
};

// Shows "+5", which then turns into "+7".
class DBAdditionExtraMovesElement : public UIBuilderUIElement {
public:
    static constexpr rt::Name NAME = "DBAdditionExtraMovesElement";
    DBAdditionExtraMovesElement(int previous, int current)
        : UIBuilderUIElement(NAME, "reward_element_extramoves", Scaling::ToParent), _previous(previous),
          _current(current) {}

private:
    static constexpr double INITIAL_DELAY = 1, BOUNCE_TIME = 0.4, CHANGE_TEXT_TIME = 0.38,
                            EXPLOSION_TIME = 0.6;

    void bind(rt::Binder& b) override {
        b.need("textTween", _textTween);
        b.need("amount", _amount);
        b.need("backgroundImage", _backgroundImage);
        b.need("explosion1", _explosion1);
        b.need("explosion2", _explosion2);
        b.need("explosion3", _explosion3);
    }
    void build() override {
        UIBuilderUIElement::build();
        show(_previous);
        if (_previous != _current) after(INITIAL_DELAY, [this] { grow(); });
    }
    void show(int moves) { _amount->setText("+" + std::to_string(moves)); }

    void grow() {
        for (rt::DisplayObject* part : {_textTween, _backgroundImage}) {
            tween(*part, 0.1).scale(part->scale() * 1.5f).delay(0.2).ease(rt::ease::Linear);
            tween(*part, BOUNCE_TIME).scale(part->scale()).delay(0.3).ease(rt::ease::Linear);
        }
        after(CHANGE_TEXT_TIME, [this] { show(_current); });
        explode(*_explosion1, 0.27, 0.4f, 1);
        explode(*_explosion2, 0.2, 1, 1.2f);
        explode(*_explosion3, 0.2, 0.4f, 1.2f);
    }
    void explode(rt::DisplayObject& burst, double delay, float rotation, float scale) {
        burst.setScale(0);
        burst.setAlpha(1);
        tween(burst, EXPLOSION_TIME).alpha(0).delay(delay).ease(rt::ease::CubicIn);
        tween(burst, EXPLOSION_TIME).scale(scale).rotation(rotation).delay(delay).ease(rt::ease::Linear);
    }

    int _previous, _current;
    rt::TextField* _amount = nullptr;
    rt::DisplayObject *_textTween = nullptr, *_backgroundImage = nullptr;
    rt::DisplayObject *_explosion1 = nullptr, *_explosion2 = nullptr, *_explosion3 = nullptr;
};

class ExtraMovesDBAdditionController : public IExtraMovesController {
public:
    ExtraMovesDBAdditionController(IDBAdditionPersistence& store, const LevelDef& level)
        : _store(store), _levelId(level.numericId), _sourceType(level.sourceType) {}

    void addBuyTier() override { _store.addBuyTier(); }

    std::optional<AbstractStoreObject> getStoreObject(std::string_view key) const override {
        std::optional<AbstractStoreObject> item = itemNamed(key);
        if (!item) return {};
        item->source = KeepPlayingExtraMovesModes::DBADDITION;
        item->rewards.set("moves", getMovesFromConfig(count()));
        return item;
    }

    rt::Ref<UIBuilderUIElement> getDisplayObject(std::string_view, bool videoAds) const override {
        if (videoAds)
            return rt::make<DBAdditionExtraMovesElement>(OutOfMovesHelper::movesForAVideo(),
                                                         OutOfMovesHelper::movesForAVideo());
        return rt::make<DBAdditionExtraMovesElement>(count() == 0 ? 0 : getMovesFromConfig(count() - 1),
                                                     getMovesFromConfig(count()));
    }

private:
    int count() const { return _store.getThreshold(_levelId, _sourceType); }
    static int getMovesFromConfig(int count) { return DBAdditionConfigVO::get()->movesFor(count); }

    IDBAdditionPersistence& _store;
    int _levelId;
    std::string _sourceType;
};

}  // namespace

rt::Ref<IExtraMovesController> ExtraMovesFactory::getController(std::string_view extraMovesMode,
                                                                const LevelDef& level) {
    if (extraMovesMode != KeepPlayingExtraMovesModes::DBADDITION)
        return rt::make<ExtraMovesDefaultController>();
    return rt::make<ExtraMovesDBAdditionController>(DBAdditionPersistence::getInstance(), level);
}

}  // namespace game
