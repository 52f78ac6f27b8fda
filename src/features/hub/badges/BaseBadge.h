#pragma once
#include "features/hub/badges/BadgesAnimator.h"
#include "features/hub/badges/BadgesScheduler.h"
#include "features/hub/badges/IBadge.h"
#include "services/config/BootstrapConfig.h"

namespace game {

// The document "BadgesConfig".
struct BadgesConfigVO {
    static Config<BadgesConfigVO> get();

    rt::Color colorOf(std::string_view colorType) const;  // written as a number or as "0xRRGGBB"
    bool wiggles(std::string_view what) const { return badges["wiggle"][what].toBool(); }

    rt::Value badges;

    static const rt::FieldList& fields();
};

// A badge's tile: its colour, picture and marks, and how it enters and leaves. A badge that has left stays in
// its column, hidden and without taking room, until the column is filled again.
class BaseBadge : public IBadge {
public:
    static constexpr int LEFT_POSITIONING = 1, RIGHT_POSITIONING = -1;

    void init() override;
    std::string_view getId() const override { return _id; }
    using IBadge::setPosition;
    void setPosition(int column) override;
    void placeBadge(bool animateIn) override;
    void onBadgeClicked() override { turnOffMarks(); }
    double getTimeLeft() const override { return 0; }
    bool hasLeft() const override { return _hasLeft; }

protected:
    enum class When { Scheduled, Direct };
    BaseBadge(std::string_view id, rt::Ref<BadgesScheduler>);  // without a scheduler, effects play at once

    void bind(rt::Binder&) override;
    void build() override;
    virtual void initListeners();
    virtual void setImage();  // hides every picture; an override calls it, then shows its own
    virtual void onBadgeOut();

    rt::DisplayObject& showImage(std::string_view child);
    void replacePlaceholder(rt::Ref<rt::DisplayObject> picture);
    void hideImages();  // hides only the sparkles of a sale, not the pictures
    void turnOffMarks();
    // True if the badge has a check mark, or will soon get one.
    bool isTicked() const { return _willUseCheckMark || _checkMark->visible(); }
    void useNotificationMark(When = When::Scheduled);
    void useCheckMark(When = When::Scheduled);
    void floatGain(std::string_view imageName, int amount);
    void outAnimation();
    void trackTap(std::string_view eventId, int sideMapLevel = -1) const;

    std::string_view _colorType = "default";
    rt::Ref<BadgesAnimator> _badgeAnimator;

    ContainerButton* _fullBadge = nullptr;
    rt::Container *_timerContainer = nullptr, *_redTimer = nullptr, *_completedLayout = nullptr;
    rt::Container *_specialBackBurst = nullptr, *_specialParticlesAnim = nullptr;
    rt::TextField* _timerText = nullptr;

private:
    void tintBackground();
    void initMarks();
    void play(std::unique_ptr<IBadgeBehaviour>, When);

    std::string _id;
    rt::Ref<BadgesScheduler> _badgesScheduler;
    int _positionDirection = LEFT_POSITIONING;
    bool _willUseCheckMark = false, _hasLeft = false;

    rt::Container *_badgeImages = nullptr, *_notification = nullptr, *_checkMark = nullptr;
    rt::Image *_tinteableBackground = nullptr, *_tinteableBackgroundBase = nullptr;
};

// A badge that counts down to the end of its feature, and hurries the player when that is near.
class TimeBadge : public BaseBadge {
public:
    void init() override;

protected:
    using BaseBadge::BaseBadge;

    void initListeners() override;
    void onBadgeOut() override;
    virtual void setTimer();
    void clearTimer();

    virtual void onTimesUp() { useCheckMark(When::Direct); }  // its time is over before the countdown starts
    virtual void onTimeExpires() { outAnimation(); }          // its time ends while the badge is shown
    virtual double secondsLeft() const { return getTimeLeft() / 1000; }
    virtual double getBadgeTotalTime() const { return 0; }  // milliseconds
    virtual double getTimeToHurry() const;                  // seconds
    virtual std::string timeText(double secondsLeft) const;

private:
    void startTicking();
    void onTimerUpdate();
    void useHurryUp();

    rt::Handle _timer;
    bool _counting = false;
    double _timeLeft = 0, _timeToHurry = 0;  // seconds
};

}  // namespace game
