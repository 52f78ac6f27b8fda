// Tools for what the player collects and reads: stickers, quests, the story and the dioramas.
#include "app/developer/settings/SettingScreen.h"
#include "app/developer/settings/SettingTool.h"
#include "features/album/StickerManager.h"
#include "features/diorama/progression/DioramaProgressionConfigVO.h"
#include "features/diorama/timed/DioramaManager.h"
#include "features/diorama/timed/DioramaStickersDEVPopUp.h"
#include "features/diorama/timed/DioramaTimeDEVPopUp.h"
#include "features/quests/GenericQuestManager.h"
#include "features/story/AssetLoaderController.h"
#include "features/story/NarrativeManager.h"
#include "features/story/Vignettes.h"
#include "runtime/controls/PickerList.h"
#include "services/bus/QuestNotifications.h"
#include "services/player/LocalPersist.h"
#include "services/player/User.h"
#include "services/player/UserData.h"
#include "ui/developer/AutoCompleteInput.h"

namespace game {
namespace {

class StickersTools : public SettingTool {
    static constexpr const char* ALL = "ALL";

    void build() override {
        SettingTool::build();
        Stickers stickers = Singleton::stickerManager().getStickersDefs();
        std::ranges::sort(stickers, {}, &StickerDef::id);
        std::vector<std::string> choices{ALL};
        for (const StickerDef* sticker : stickers)
            if (sticker->enabled()) choices.push_back(sticker->id());

        createAndAddLabel("Sticker Id: ");
        _input = &createAndAddAutoCompleteTextInput(250, choices, [this] {
            if (const int typed = _picker->indexOf(_input->text()); typed >= 0)
                _picker->setSelectedIndex(typed);
        });
        newLine();
        createAndAddLabel("Select Sticker by Id: ");
        _picker = &createAndAddPicker(std::move(choices));
        on(*_picker, rt::CHANGE, [this] { _input->setText(_picker->selectedItem()); });
        newLine();
        createAndAddButton("Unlock", [this] { unlock(); });
    }

    void unlock() {
        StickerManager& album = Singleton::stickerManager();
        if (_picker->selectedItem() == ALL) {
            for (StickerDef* sticker : album.getStickersDefs()) sticker->awardSticker();
        } else if (StickerDef* sticker = album.getStickerDef(_picker->selectedItem())) {
            sticker->awardSticker();
        }
    }

    AutoCompleteInput* _input = nullptr;
    rt::PickerList* _picker = nullptr;
};

class VignetteInputs : public SettingTool {
    void build() override {
        SettingTool::build();
        std::vector<std::string> keys;
        const rt::Value rows = VignetteManager::vignetteConfig();
        for (const rt::Value& row : rows.elements())
            if (const std::string key = row["vignettekey"].toString(); !std::ranges::count(keys, key))
                keys.push_back(key);
        createAndAddLabel("Select Vignette");
        _vignette = &createAndAddPicker(std::move(keys));
        createAndAddButton("View", [this] { onTestVignette(); });
    }

    void onTestVignette() {
        if (_vignette->selectedIndex() < 0) return;
        AssetLoaderController::instance().loadScenesForVignettesOnDemand(
            [key = _vignette->selectedItem()] { rt::make<VignettePopup>(key, nullptr)->displayPopUp(); },
            _vignette->selectedItem());
    }

    rt::PickerList* _vignette = nullptr;
};

// Moves the player to any place in the story. Each picker fills those below it.
class NarrativeTools : public SettingTool {
    static constexpr float BUTTON_WIDTH = 160;

    static NarrativeManager& story() { return Singleton::narrativeManager(); }

    void build() override {
        SettingTool::build();
        std::vector<std::string> seasons;
        for (const SeasonRef& season : story().seasons())
            if (season->enabled()) seasons.push_back(std::to_string(season->id));
        _season = &addPicker("Season: ");
        _episode = &addPicker("Episode: ");
        _scene = &addPicker("Scene: ");
        _part = &addPicker("Part: ");
        _season->setItems(std::move(seasons));
        reset();
        on(*_season, rt::PickerList::PICKED, [this] { fillEpisodes(); });
        on(*_episode, rt::PickerList::PICKED, [this] { fillScenes(); });
        on(*_scene, rt::PickerList::PICKED, [this] { fillParts(); });

        newLine();
        createAndAddButton("Save", [this] { save(); }).setWidth(BUTTON_WIDTH);
        createAndAddButton("Reset", [this] { reset(); }).setWidth(BUTTON_WIDTH);
        createAndAddButton("Clear All Data", [this] { clearAllData(); });
    }

    rt::PickerList& addPicker(Text label) {
        newLine();
        createAndAddLabel(label).setWidth(120);
        return createAndAddPicker({});
    }

    template <class Chapter>
    static void fill(rt::PickerList& picker, const std::vector<Chapter>& chapters, int current) {
        std::vector<std::string> ids;
        for (const Chapter& chapter : chapters) ids.push_back(std::to_string(chapter.id));
        picker.setItems(std::move(ids));
        picker.setSelectedIndex(current);
    }

    SeasonRef season() const { return story().getSeason(rt::Value(_season->selectedItem()).toInt()); }

    void fillEpisodes() {
        const SeasonRef chosen = season();
        if (!chosen) return;
        fill(*_episode, chosen->episodes, chosen->currentEpisodeId());
        fillScenes();
    }

    void fillScenes() {
        const SeasonRef chosen = season();
        if (!chosen || _episode->selectedIndex() < 0) return;
        const NarrativeEpisode& episode = chosen->episodes[std::size_t(_episode->selectedIndex())];
        fill(*_scene, episode.scenes, episode.currentSceneId());
        fillParts();
    }

    void fillParts() {
        const SeasonRef chosen = season();
        if (!chosen || _episode->selectedIndex() < 0 || _scene->selectedIndex() < 0) return;
        const NarrativeScene& scene = chosen->episodes[std::size_t(_episode->selectedIndex())]
                                          .scenes[std::size_t(_scene->selectedIndex())];
        fill(*_part, scene.parts, scene.currentPartId());
    }

    void reset() {
        _season->setSelectedItem(std::to_string(story().currentSeasonId()));
        fillEpisodes();
    }

    // A season stays closed until all earlier ones are read, so this marks them as read.
    void save() {
        const SeasonRef chosen = season();
        if (!chosen) return;
        for (const SeasonRef& earlier : story().getActiveSeasons())
            if (earlier->id < chosen->id && earlier->timesCompleted() == 0) earlier->setTimesCompleted(1);
        story().setCurrentSeasonId(chosen->id);
        chosen->reset();
        chosen->moveTo({_episode->selectedIndex(), _scene->selectedIndex(), _part->selectedIndex()});
        story().save();
    }

    void clearAllData() {
        using namespace UserData;
        for (const SeasonRef& read : story().seasons()) {
            read->reset();
            read->setTimesCompleted(0);
            read->setLastEpisodeClaimed(0);
        }
        for (const auto& [member, value] :
             std::initializer_list<std::pair<Text, rt::Value>>{{DM_CURRENT_SEASON, 0},
                                                               {DM_LAST_SEASON, 0},
                                                               {DM_REWARDS_CLAIMED, false},
                                                               {DM_SEASONS, rt::Value::object()}})
            Singleton::user().setFeatureData(F_NARRATIVE, member, value);
        story().load();
        reset();
    }

    rt::PickerList *_season = nullptr, *_episode = nullptr, *_scene = nullptr, *_part = nullptr;
};

class DioramaTools : public SettingTool {
    void build() override {
        SettingTool::build();
        createAndAddLabel("Diorama Tools: ");
        const bool on = Singleton::localPersist().localData().dioramaTools;
        createAndAddToggleSwitch(on, [this](bool selected) {
            Singleton::localPersist().edit([selected](LocalData& data) { data.dioramaTools = selected; });
            showButtons(selected);
        });
        _buttons = &newLine();
        createAndAddButton("Reset current Diorama Stickers",
                           [] { Singleton::dioramaManager().clearAllUnlockedStickers(); });
        createAndAddButton("Diorama Time", [] { rt::make<DioramaTimeDEVPopUp>()->addPopUp(); });
        createAndAddButton("Stickers", [] { rt::make<DioramaStickersDEVPopUp>()->addPopUp(); });
        showButtons(on);
    }

    void showButtons(bool shown) {
        _buttons->setVisible(shown);
        invalidate();
    }

    rt::Group* _buttons = nullptr;
};

}  // namespace

void SettingScreen::createAndAddStickersTools() {
    addTool<StickersTools>();
}

void SettingScreen::onWipeQuestProgress() {
    Singleton::questManager().questLog().wipeAllQuestProgress();
    Singleton::user().updateQuests();
}

void SettingScreen::onCompleteQuest() {
    for (const auto& quest : Quests(Singleton::questManager().questLog().activeQuests))
        quest->forceComplete();
    Singleton::user().updateQuests();
    bus().send(NotificationType::QUESTS_UPDATED);
}

void SettingScreen::createAndAddVignetteInputs() {
    addTool<VignetteInputs>();
}

void SettingScreen::createAndAddNarrativeTools() {
    if (Singleton::narrativeManager().enabled()) addTool<NarrativeTools>();
}

void SettingScreen::onDioramaTools() {
    if (!DioramaProgressionSettings::get().enabled) addTool<DioramaTools>();
}

}  // namespace game
