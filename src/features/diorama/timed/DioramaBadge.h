#pragma once
#include "features/hub/badges/BaseBadge.h"

namespace game {

struct DioramaDef;

// The badge of the timed form: how long its diorama still runs, and whether all its stickers are placed.
class DioramaBadge : public TimeBadge {
public:
    DioramaBadge(const DioramaDef& currentDiorama, rt::Ref<BadgesScheduler>);

    double getTimeLeft() const override;
    void onBadgeClicked() override;

private:
    void initListeners() override;
    void setImage() override;
    void setTimer() override;
    void onTimesUp() override {}
    void onTimeExpires() override { clearTimer(); }
    double getBadgeTotalTime() const override;
    double getTimeToHurry() const override { return -1; }

    const DioramaDef* diorama() const;
    void showWhetherComplete();
    void followCurrentDiorama();

    int _dioramaId;
    bool _timeIsUp = false;
};

}  // namespace game
