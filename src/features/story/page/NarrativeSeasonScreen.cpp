#include "features/story/page/NarrativeSeasonScreen.h"

#include "data/StringUtil.h"
#include "features/story/Narrative.h"
#include "features/story/NarrativePersistence.h"
#include "features/story/StoryAssets.h"
#include "features/story/page/NarrativeSeasonElement.h"
#include "runtime/controls/ScrollContainer.h"
#include "services/bus/StoryNotifications.h"
#include "services/device/PlatformUtil.h"
#include "services/player/User.h"
#include "ui/popups/NamedPopups.h"

namespace game {
namespace {

using namespace NotificationType;
using Completed = SeasonalNarrativeManager::Completed;

constexpr float GAP = 40;

NarrativeManager& story() {
    return Singleton::narrativeManager();
}

SeasonalNarrativeManager& specials() {
    return Singleton::seasonalNarrativeManager();
}

bool isInProgress(const NarrativeSeason& season) {
    return NarrativeManager::getNarrativeSeasonState(season) == NarrativeManager::STATE_IN_PROGRESS;
}

}  // namespace

void NarrativeSeasonScreen::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("popupContainer", _popupContainer);
    b.need("normalContainer", _normal.container);
    b.need("normalButton", _normal.button);
    b.need("normalChosen", _normal.chosen);
    b.need("normalScrollContainer", _normal.list);
    b.need("buttonHelp", _normal.help);
    b.need("specialContainer", _special.container);
    b.need("specialButton", _special.button);
    b.need("specialChosen", _special.chosen);
    b.need("specialScrollContainer", _special.list);
    b.need("buttonHelpSpecials", _special.help);
    b.need("comingSoon", _comingSoon);
    b.need("comingSoonContainer", _comingSoonContainer);
    b.need("comingSoonMessage", _comingSoonMessage);
    b.need("popupPosition", _popupPosition);
}

void NarrativeSeasonScreen::init() {
    _popupPosition->setVisible(false);
    for (Tab* tab : {&_normal, &_special}) {
        tab->list->setOptions({.horizontal = false, .scrollBar = false});
        tab->list->content().setArrangement({.kind = rt::Arrangement::Flow, .gap = GAP});
    }
    listen();
    showTab(_normal);
    _comingSoonContainer->setVisible(!story().enabled());
    if (!story().enabled()) return showComingSoon();

    on(bus(), NARRATIVE_FTUE_FORCE_LOAD, [this] {
        if (!story().seasons().empty())
            rt::make<NarrativeSeasonElement>(story().seasons().front(), _page)->forceCover();
    });
    buildRegularList();
    buildSeasonalList();
}

void NarrativeSeasonScreen::listen() {
    const auto lockSpecialsWhileEmpty = [this] {
        _special.button->setEnabled(specials().hasAnySeasonalAvailable(Completed::LeftOut));
    };
    lockSpecialsWhileEmpty();
    tap(_normal.button, [this] { showTab(_normal); });
    tap(_special.button, [this] { showTab(_special); });
    tap(_normal.help, [] { NamedPopups::queueOnce("NarrativeFTUEPopup"); });
    tap(_special.help, [] {
        const bool isOn = specials().isCurrentSeasonalSeasonActive();
        NamedPopups::queueOnce(isOn ? "NarrativeSeasonalFTUEPopup" : "NarrativeFTUEPopup");
    });
    on(bus(), NARRATIVE_SEASON_SCREEN_CHANGE_TAB, [this, lockSpecialsWhileEmpty](const std::string& tab) {
        lockSpecialsWhileEmpty();
        showTab(tab == "special" ? _special : _normal);
    });
    on(bus(), NARRATIVE_SEASON_SCREEN_OPEN_SPECIAL, [this] {
        if (NarrativeSeasonElement* entry = currentSeasonalEntry()) entry->onSeasonButton();
    });
}

void NarrativeSeasonScreen::showTab(Tab& front) {
    // Tries again to fill an empty list, because a season may have begun since the page was built.
    if (&front == &_special && _special.entries.empty()) buildSeasonalList();
    Tab& back = &front == &_normal ? _special : _normal;
    _popupContainer->setChildIndex(*back.container, 0);
    front.chosen->setVisible(true);
    back.chosen->setVisible(false);
    if (&front == &_special &&
        Singleton::user().unlockedLevelId() < NarrativeSettings::get().seasonalMinLevel)
        return;
    front.help->setVisible(true);
    back.help->setVisible(false);
}

void NarrativeSeasonScreen::showComingSoon() {
    _popupContainer->setVisible(false);
    const int minLevel = NarrativeSettings::get().minLevel;
    const bool waitsForALevel = story().switchedOn() && Singleton::user().unlockedLevelId() < minLevel;
    _comingSoonMessage->setText(waitsForALevel ? rt::StringUtil::replace(_comingSoonMessage->text(), minLevel)
                                               : localized("narrative_rehearsing"));
}

void NarrativeSeasonScreen::add(Tab& tab, rt::Ref<NarrativeSeasonElement> entry) {
    entry->scaleToWidth((tab.list->width() - GAP) / 2);
    tab.entries.push_back(&tab.list->content().addChild(std::move(entry)));
}

void NarrativeSeasonScreen::buildRegularList() {
    const NarrativeManager::Seasons seasons = story().seasons();
    std::size_t lastEnabled = 0;
    for (std::size_t index = 0; index < seasons.size(); ++index) {
        if (!seasons[index]->enabled()) continue;
        add(_normal, rt::make<NarrativeSeasonElement>(seasons[index], _page,
                                                      index > 0 ? seasons[index - 1] : nullptr));
        lastEnabled = index;
    }
    if (lastEnabled + 1 < seasons.size()) {
        add(_normal, rt::make<NarrativeSeasonFakeElement>(seasons[lastEnabled + 1], _page));
        _normal.entries.pop_back();  // the card stays on the screen, but cannot be opened
    }

    const SeasonRef current = story().currentSeason();
    if (current && isInProgress(*current) && !PlatformUtil::isAndroid() &&
        story().narrativePersistence().lastSeasonOpened() == NarrativePersistence::NORMAL)
        openRegularSeason(current->id);
}

void NarrativeSeasonScreen::openRegularSeason(int id) {
    for (NarrativeSeasonElement* entry : _normal.entries)
        if (entry->narrativeSeason().id == id) return entry->forceCover();
}

void NarrativeSeasonScreen::buildSeasonalList() {
    SeasonRef previous;
    for (const SeasonalRef& season : specials().getAvailableSeasonalNarratives(Completed::LeftOut)) {
        StoryAssets::need(StoryAssets::SEASONAL_COVERS);
        add(_special,
            rt::make<NarrativeSeasonalSeasonElement>(season, _page, std::exchange(previous, season)));
    }
    _comingSoon->setVisible(_special.entries.empty());

    NarrativeSeasonElement* current = currentSeasonalEntry();
    if (current && story().narrativePersistence().lastSeasonOpened() == NarrativePersistence::SEASONAL)
        current->forceCover();
}

NarrativeSeasonElement* NarrativeSeasonScreen::currentSeasonalEntry() const {
    const SeasonalRef current = specials().currentSeasonalSeason();
    for (NarrativeSeasonElement* entry : _special.entries)
        if (current && entry->narrativeSeason().id == current->id && isInProgress(*current)) return entry;
    return nullptr;
}

}  // namespace game
