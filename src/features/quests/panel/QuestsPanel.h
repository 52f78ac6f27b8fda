#pragma once
#include "features/quests/Quest.h"
#include "features/store/AbstractStoreObject.h"
#include "ui/UIBuilderUIElement.h"

#include <array>

namespace game {

class QuestLog;
class QuestRow;

// The three timed quests. Starts a new set if there is none, or if the old one is done or has expired.
// In the last hours it offers more time.
class QuestsPanel : public UIBuilderUIElement {
public:
    static constexpr rt::Name NAME = "quest_panel";
    QuestsPanel();

    void onVisible();

private:
    void bind(rt::Binder&) override;
    void build() override;
    void seeToASet();
    void showRows();
    void onTick();
    void reset();
    void onQuestClaimed();
    void onPlay(Quest&);

    void setUpOffer();
    void offerTimeOnceItIsLate();
    void showOffer(bool);
    void onPurchase();
    void onVideo();
    void onVideoFailed(const rt::Value& error);
    void onExtended();
    rt::Milliseconds timeLeft() const;

    QuestLog& _log;
    AbstractStoreObject _extension;
    std::array<rt::DisplayObject*, 3> _places{};
    std::array<QuestRow*, 3> _rows{};
    rt::DisplayObject* _host = nullptr;  // hidden while the offer is shown
    rt::Container* _buyMoreTimer = nullptr;
    ContainerButton* _purchaseBtn = nullptr;
    ContainerButton* _watchVideoBtn = nullptr;
    ContainerButton* _cancelBtn = nullptr;
    rt::TextField* _extendCostTF = nullptr;
    rt::TextField* _timeExtensionTF = nullptr;
    rt::TextField* _timeLeftTF = nullptr;
    rt::TextField* _adButtonTF = nullptr;
    bool _isLate = false;
    rt::Scope _video{*this};
};

}  // namespace game
