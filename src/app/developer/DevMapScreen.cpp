#include "app/developer/DevMapScreen.h"

#include "app/developer/DeveloperPages.h"
#include "services/GameConfig.h"
#include "services/assets/AssetLoaderCallersId.h"
#include "services/bus/NotificationType.h"
#include "services/bus/StartGameDef.h"
#include "services/player/LifeManager.h"
#include "services/player/User.h"
#include "services/worlds/LevelDictionary.h"
#include "services/worlds/UserUtil.h"
#include "ui/developer/PlumageUIUtil.h"

namespace game {
namespace {

constexpr float MARGIN = 12, LIVES_HEIGHT = 35, WIDEST = 650, LEVEL_HEIGHT = 50;
constexpr rt::Size WORLD_BUTTON{100, 70};
constexpr float WORLD_BUTTON_SCALE = 0.6f;

std::string_view abbreviationOf(std::string_view mode) {
    constexpr std::pair<std::string_view, std::string_view> MODES[]{
        {"order_fulfillment", "OF"},   {"boss_battle", "BOSS"}, {"clear_tiles", "CLEAR"},
        {"collect_target", "COLLECT"}, {"dig", "DIG"},          {"path", "PATH"},
        {"kitchen_fire", "FIRE"}};
    for (const auto& [name, abbreviation] : MODES)
        if (name == mode) return abbreviation;
    return "NULL";
}

void play(int levelId) {
    UserUtil::standBefore(levelId);
    bus().send(NotificationType::REQUEST_START_GAME);
}

}  // namespace

void DevMapScreen::initialize() {
    _lives = &add<rt::Label>(Singleton::lifeManager().desc());
    on(Singleton::lifeManager(), LifeManager::CHANGE,
       [this] { _lives->setText(Singleton::lifeManager().desc()); });
    _worldButtons = &add<rt::Group>(
        rt::Arrangement{.kind = rt::Arrangement::Flow, .gap = 1, .hAlign = rt::HAlign::Center});
    _levels = &add<rt::ScrollContainer>(rt::Arrangement{rt::Arrangement::Vertical, 1});
    _levels->setName("levelButtons");
    _levels->setOptions({.horizontal = false});
    loadAllLevels(AssetLoaderCallersId::DEV_MAP_SCREEN_LOAD_COMPLETE, guarded([this] { addWorlds(); }));
}

void DevMapScreen::addWorlds() {
    for (int world = 1; world <= Singleton::gameConfig().maxEpisodes(); ++world) {
        rt::Button& button = _worldButtons->addChild(PlumageUIUtil::buttonWithLabelAndCallback(
            scope(), std::to_string(world), [this, world] { showWorld(world); }));
        button.setSize(WORLD_BUTTON.width, WORLD_BUTTON.height);
        button.setScale(WORLD_BUTTON_SCALE);
    }
    showWorld(1);
}

void DevMapScreen::showWorld(int world) {
    for (const auto& button : _worldButtons->children())
        button.as<rt::Button>()->setSelected(button->name() == std::to_string(world));
    _shownWorld.end();
    _levels->content().removeChildren();
    const Config<EpisodesConfigVO> worlds = BootstrapConfig::getEpisodeConfig();
    std::set<int> ids;
    if (const EpisodeDef* episode = worlds->find(world))
        for (const auto& [place, id] : episode->levelMap) ids.insert(id);
    for (const int id : ids) {
        const LevelDef* level = BootstrapConfig::getLevelDictionary().find(id);
        if (!level) continue;
        const std::string label = level->name().append(" ").append(abbreviationOf(level->mode));
        const auto button = PlumageUIUtil::buttonWithLabelAndCallback(
            _shownWorld, label, [id] { play(id); }, _levels);
        button->setHeight(LEVEL_HEIGHT);
        button->setEnabled(Singleton::user().isLevelUnlocked(id));
    }
    _levels->scrollTo({});
    invalidate();
}

void DevMapScreen::layout(rt::Size box) {
    const float width = std::min(box.width - 2 * MARGIN, WIDEST), left = (box.width - width) / 2;
    stretch(*_lives, {left, MARGIN, width, LIVES_HEIGHT});
    _worldButtons->setWidth(width);
    _worldButtons->setPosition(left, LIVES_HEIGHT + 2 * MARGIN);
    stretch(*_levels,
            rt::Rect::between(left, _worldButtons->bounds().bottom() + MARGIN, left + width, box.height));
    for (const auto& button : _levels->content().children()) button->setWidth(width);
    bus().send(NotificationType::SCREEN_INVALIDATED);
}

}  // namespace game
