#pragma once
#include "features/quests/Quest.h"
#include "ui/UIBuilderUIElement.h"

namespace game {

// One quest of the panel, with the button that fits its state.
class QuestRow : public UIBuilderUIElement {
public:
    static constexpr rt::Name NAME = "QuestRow";
    // Bubbles up when the player wants to play a level for the quest.
    static constexpr rt::Message<rt::Ref<Quest>> LINKED_LEVEL{"onLinkedLevel"};

    explicit QuestRow(rt::Ref<Quest> quest, rt::Action onClaimCB = nullptr)
        : UIBuilderUIElement(NAME, "quest_row_progress", Scaling::ToParent), _quest(std::move(quest)),
          _onClaimCB(std::move(onClaimCB)) {}

    void init(rt::Ref<Quest>);
    void refresh();

private:
    void bind(rt::Binder&) override;
    void build() override;
    std::string description() const;
    void showProgress();
    void showTag();
    void showIcon();
    bool asksForVideo() const;

    void onGoButton();
    void onWatchButton();
    void onClaim();
    void showGranted(const Rewards&) const;

    rt::Ref<Quest> _quest;
    rt::Action _onClaimCB;
    rt::Container* _container = nullptr;
    rt::DisplayObject* _readyGround = nullptr;
    rt::DisplayObject* _progressBG = nullptr;
    rt::DisplayObject* _progressFill = nullptr;
    rt::TextField* _progressTF = nullptr;
    rt::TextField* _descriptionTF = nullptr;
    rt::DisplayObject* _icon = nullptr;  // hidden; marks the place of _iconImage
    rt::Image* _iconImage = nullptr;
    rt::Container *_tagEasy = nullptr, *_tagMedium = nullptr, *_tagHard = nullptr, *_tagEpic = nullptr;
    rt::TextField* _rewardAmount = nullptr;
    ContainerButton* _goBtn = nullptr;
    rt::TextField* _buttonText = nullptr;
    ContainerButton* _claimBtn = nullptr;
    rt::DisplayObject* _checkImg = nullptr;
    rt::TextField* _claimedTF = nullptr;
    rt::DisplayObject* _expiredOverlay = nullptr;
};

}  // namespace game
