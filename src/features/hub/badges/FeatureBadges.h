// The badges of features that are not live events. BadgesOrder.cpp decides when each is shown.
#pragma once
#include "features/events/cascade/CascadeSalesConfig.h"
#include "features/events/race/RaceConfig.h"
#include "features/hub/badges/BaseBadge.h"
#include "runtime/clock/TimeSource.h"

namespace game {

// Counts down to the next free heist, then shows a check mark.
class HeistBadge : public TimeBadge {
public:
    explicit HeistBadge(rt::Ref<BadgesScheduler> scheduler = nullptr)
        : TimeBadge(BadgesTypes::BADGE_TYPE_HEIST, std::move(scheduler)) {}

    double getTimeLeft() const override;  // seconds
    void onBadgeClicked() override;

private:
    void setImage() override;
    double secondsLeft() const override { return getTimeLeft(); }
    void onTimeExpires() override { setTimer(); }
};

class SaleBadge : public TimeBadge {
public:
    explicit SaleBadge(rt::Ref<BadgesScheduler> scheduler)
        : TimeBadge(BadgesTypes::BADGE_TYPE_SALE, std::move(scheduler)) {}

    void init() override;
    double getTimeLeft() const override;
    void onBadgeClicked() override;

private:
    void setImage() override;
    double getTimeToHurry() const override;
};

class CascadeSalesBadgeElement : public UIBuilderUIElement {
public:
    CascadeSalesBadgeElement()
        : UIBuilderUIElement("CascadeSalesBadgeElement", "cascade_sales_badge_element", Scaling::ToParent) {}

private:
    void bind(rt::Binder&) override;
    void build() override;

    rt::Container *_lightingLeft = nullptr, *_lightingRight = nullptr;
    rt::Image *_glow1 = nullptr, *_glow2 = nullptr, *_bundle = nullptr, *_saleImage = nullptr;
};

class CascadeSalesBadge : public TimeBadge {
public:
    CascadeSalesBadge(CascadeSalesInstanceVO instance, rt::Ref<BadgesScheduler> scheduler)
        : TimeBadge(BadgesTypes::BADGE_TYPE_CASCADE_SALES, std::move(scheduler)),
          _instance(std::move(instance)) {}

    void init() override;
    double getTimeLeft() const override;
    void onBadgeClicked() override;

private:
    void setImage() override;
    void onTimesUp() override { outAnimation(); }
    double getBadgeTotalTime() const override { return double(*_instance.endTime - *_instance.startTime); }

    CascadeSalesInstanceVO _instance;  // a running sale, so its start and end are known
};

class DailyWheelBadge : public BaseBadge {
public:
    explicit DailyWheelBadge(rt::Ref<BadgesScheduler> scheduler)
        : BaseBadge(BadgesTypes::BADGE_TYPE_DAILY_WHEEL, std::move(scheduler)) {}

    void onBadgeClicked() override;

private:
    void setImage() override;
    void initListeners() override;
};

// This badge stays after the race's time is up, because the player must still be shown how the race ended.
class RaceEventBadge : public TimeBadge {
public:
    RaceEventBadge(RaceEventInstanceVO instance, rt::Ref<BadgesScheduler> scheduler)
        : TimeBadge(BadgesTypes::BADGE_TYPE_RACE_EVENT, std::move(scheduler)),
          _instance(std::move(instance)) {}

    void init() override;
    double getTimeLeft() const override;
    void onBadgeClicked() override;

private:
    void build() override;
    void setImage() override;
    double secondsLeft() const override { return _instance.countsDown(rt::now()) ? getTimeLeft() / 1000 : 0; }
    void onTimesUp() override {}
    void onTimeExpires() override { clearTimer(); }
    double getBadgeTotalTime() const override { return _instance.endTime - _instance.startTime; }

    RaceEventInstanceVO _instance;
};

class QuestBadge : public BaseBadge {
public:
    explicit QuestBadge(rt::Ref<BadgesScheduler> scheduler)
        : BaseBadge(BadgesTypes::BADGE_TYPE_QUEST, std::move(scheduler)) {}

    void init() override;
    void onBadgeClicked() override;

private:
    void setImage() override;
};

class NarrativeSeasonBadge : public TimeBadge {
public:
    explicit NarrativeSeasonBadge(rt::Ref<BadgesScheduler> scheduler)
        : TimeBadge(BadgesTypes::BADGE_TYPE_NARRATIVE_SEASON, std::move(scheduler)) {}

    void init() override;
    void placeBadge(bool animateIn) override;
    double getTimeLeft() const override;
    void onBadgeClicked() override;

private:
    void setImage() override;
};

}  // namespace game
