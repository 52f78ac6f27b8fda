#pragma once
#include "board/stage/BoardListener.h"
#include "ui/cast/customers/Counter.h"
#include "ui/cast/fanfare/AbstractFanfareView.h"
#include "ui/cast/fanfare/FanfareKind.h"

#include <memory>

namespace game {

class Board;
class CollectFlights;
class CustomerStage;
class ObjectiveView;
struct LevelPlan;

// All the characters of one level on screen: its customers or its rival, what flies to them, and the dance
// after a win.
//
//     _cast = rt::make<LevelCast>(plan);
//     _cast->enqueueAssets();
//     Singleton::assetLoader().loadScenes(...);                        // loads what was enqueued
//     Singleton::skeletonAnimationManager().processLoadedSkeletons();  // once the files are loaded
//     gameController.loadLevel(plan);
//     _cast->show(gameController.board(), boardSpace, layers, places);
//
// From then on it follows the game by itself. It leaves the layers when it ends or the board is reset.
class LevelCast : public rt::Object, private BoardListener {
public:
    explicit LevelCast(std::shared_ptr<const LevelPlan>);
    ~LevelCast() override;

    std::vector<rt::Name> armatures() const;
    void enqueueAssets() const;  // the armatures, and the layout of the orders

    // `boardSpace` has its origin at the top left corner of the cells. Customers walk in after
    // "startGameSliderEnd". The board must exist until `hide`.
    void show(Board&, rt::DisplayObject& boardSpace, const CastLayers&, const CounterPlaces&);
    void sendCustomersHome();  // the level is lost for good
    void hide();

    // Where pieces for that goal land, on the stage; empty while its customer is not at the counter.
    std::optional<rt::Point> getObjectiveGlobalPoint(int goalIndex) const;
    // Null before the win, and in a mode without a fanfare.
    AbstractFanfareView* fanfareView() const { return _fanfare.get(); }

private:
    void ending() override { hide(); }

    void onBoardReset() override { hide(); }
    void onCustomerActivated(const Customer&) override;
    void onCustomerReaction(const Customer&, rt::Name) override;
    void onCollectGoal(const GameObject&, const LevelRequirementDef&) override;
    void onUndoMove() override;
    void onPlayFanfare() override;

    void showCustomers(const CastLayers&);
    void showRival(const CastLayers&);
    void addCustomer(int number);
    void playWinDance();

    std::shared_ptr<const LevelPlan> _level;
    Board* _board = nullptr;
    rt::Weak<rt::DisplayObject> _boardSpace;
    rt::Weak<rt::Container> _customerLayer, _topLayer;
    CounterPlaces _places;
    rt::Ref<CustomerStage> _customers;
    rt::Ref<ObjectiveView> _rival;  // the boss or the runner, in place of the customers
    rt::Ref<CollectFlights> _flights;
    rt::Ref<AbstractFanfareView> _fanfare;
    FanfareKind _fanfareKind;
    rt::Scope _showing{*this};
};

}  // namespace game
