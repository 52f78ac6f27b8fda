#include "app/developer/DevMapScreen.h"

#include "app/developer/LevelPicture.h"
#include "features/level/StartGameDef.h"
#include "runtime/controls/Button.h"
#include "services/GameConfig.h"
#include "services/SessionFlagsVO.h"
#include "services/bus/NotificationType.h"
#include "services/worlds/LevelDictionary.h"

namespace game {
namespace {

constexpr float MARGIN = 16;
constexpr float FACTS_HEIGHT = 112;

rt::Value listAllLevels() {
    LevelDictionary& dictionary = BootstrapConfig::getLevelDictionary();
    for (int world = 1; world <= Singleton::gameConfig().maxEpisodes(); ++world)
        dictionary.loadLevelFilesToLevelDict(dictionary.getLevelFiles(world));

    rt::Value items = rt::Value::array();
    for (const auto& [id, level] : dictionary.levels())
        items.add(rt::Value::object({{"id", id}, {"label", std::to_string(id) + "  " + level.title}}));
    return items;
}

std::string describe(const LevelDef& level) {
    std::string facts = level.mode + ", " + std::to_string(level.moves()) + " moves";
    for (const rt::Value& goal : level.goals) {
        const std::string wanted = goal["color"].toString("any") == "any" ? goal["object_type"].toString()
                                                                          : goal["color"].toString();
        facts += (&goal == level.goals.data() ? "\n" : ", ") + goal["value"].toString() + " " + wanted;
    }
    return facts;
}

}  // namespace

void DevMapScreen::initialize() {
    _picture = &add<rt::Container>();
    _facts = &add<rt::Label>();
    _playButton = &add<rt::Button>("Play");
    _playButton->setName("playLevelButton");
    tap(_playButton, [this] { playChosenLevel(); });

    _list = &add<rt::List>(rt::Arrangement{.kind = rt::Arrangement::Vertical, .gap = 4});
    _list->setName("levelList");
    _list->setItems(listAllLevels());
    _list->setSelectedIndex(0);
    on(*_list, rt::CHANGE, [this] { invalidate(); });
}

void DevMapScreen::layout(rt::Size box) {
    const bool isWide = box.width > box.height;
    const rt::Rect list = isWide ? rt::Rect{0, 0, box.width * 0.35f, box.height}
                                 : rt::Rect{0, box.height * 0.68f, box.width, box.height * 0.32f};
    const rt::Rect sheet =
        rt::Rect::between(isWide ? list.right() : 0, 0, box.width, isWide ? box.height : list.y)
            .inflated(-MARGIN);
    stretch(*_list, list.inflated(-MARGIN));

    const LevelDef* level = chosenLevel();
    _playButton->setEnabled(level);
    _playButton->setPosition(sheet.right() - _playButton->width(), sheet.y + MARGIN);
    _facts->setText(level ? describe(*level) : "No level is chosen");
    stretch(*_facts, {sheet.x, sheet.y, _playButton->x() - sheet.x - MARGIN, FACTS_HEIGHT});

    _picture->removeChildren();
    if (!level) return;
    _picture->add<LevelPicture>(*level).fitInto(
        {sheet.x, sheet.y + FACTS_HEIGHT, sheet.width, sheet.height - FACTS_HEIGHT});
}

const LevelDef* DevMapScreen::chosenLevel() const {
    return BootstrapConfig::getLevelDictionary().find(_list->selectedItem()["id"].toInt());
}

void DevMapScreen::playChosenLevel() {
    const LevelDef& level = *chosenLevel();
    Singleton::sessionFlags().levelFastTest = true;
    Singleton::sessionFlags().testLevel = level.numericId;
    Singleton::notificationDispatcher().send(NotificationType::START_GAME, {level});
}

}  // namespace game
