// The rules and the customers on screen
//
// The rules count a piece the moment it breaks. When a move ends, they give the place of each customer whose
// order is complete to the next one. They do not wait for the customers on screen, who are one to three
// seconds behind. So each customer keeps a separate count of the pieces that have landed in the glass, and
// drinks, cheers and leaves by that count. The next customer walks in when the place looks free; pieces
// collected for them meanwhile wait on the counter.
//
// The rules wait only after a win: the fanfare starts when all served customers have left. If that takes too
// long, the fanfare starts anyway, and the counter is cleared here.
#include "ui/cast/LevelCast.h"

#include "board/definitions/LevelPlan.h"
#include "board/model/BoardUtils.h"
#include "board/model/GameObjectUtil.h"
#include "board/objectives/fire/KitchenFireObjectiveManager.h"
#include "board/objectives/orders/OrderFulfillmentManager.h"
#include "board/pieces/components/CollectionTargetComponent.h"
#include "board/session/Board.h"
#include "services/GameConfig.h"
#include "services/Singleton.h"
#include "services/assets/BaseAssetLoader.h"
#include "services/bus/NotificationType.h"
#include "services/player/User.h"
#include "ui/boardview/GameView.h"
#include "ui/cast/boss/BossView.h"
#include "ui/cast/customers/CollectFlights.h"
#include "ui/cast/customers/CustomerStage.h"
#include "ui/cast/customers/KitchenFireView.h"
#include "ui/cast/customers/PathCustomerView.h"
#include "ui/cast/customers/SimplifiedCustomerView.h"
#include "ui/cast/customers/SpeechBubble.h"
#include "ui/cast/fanfare/AbstractFanfareView.h"
#include "ui/cast/runner/KRZDView.h"
#include "ui/effects/armatures/SkeletonAnimationManager.h"
#include "ui/effects/armatures/SkeletonAnimationName.h"

namespace game {
namespace {

namespace names = SkeletonAnimationName;

constexpr double WALK_IN_DELAY = 0.5;
constexpr double WIN_DANCE_DELAY = 1;
constexpr rt::Name BOSSES[] = {names::BOSS_TEBBIN, names::BOSS_OSTRICH, names::BOSS_VOSSBERG,
                               names::BOSS_REAPER};

// The position of a suitcase is that of its top left cell, so this offset leads to its middle.
rt::Point towardsTheMiddleOf(const GameObject& piece) {
    if (!CollectionTargetComponent::coversSeveralCells(piece)) return {};
    const Cell size = CollectionTargetComponent::sizeOf(piece);
    return rt::Point{float(size.x - 1), float(size.y - 1)} * (GameConfig::BLOCK_SIZE / 2.f);
}

bool isAmong(const auto& list, rt::Name name) {
    return std::ranges::count(list, name) > 0;
}

// Uses the costume that the player has chosen. Each mode has a character that replaces unknown ones.
rt::Name armatureFor(const LevelRequirementDef& goal, rt::Name mode) {
    const rt::Name costume = rt::Name::of(Singleton::user().getCostumeForCharacter(goal.armature));
    if (mode == ObjectiveType::BOSS_BATTLE) return isAmong(BOSSES, costume) ? costume : names::BOSS_TEBBIN;
    if (mode == ObjectiveType::KRZD)
        return isAmong(names::KRZD_Rigs, costume) ? costume : names::KRZD_AND_PIMBLE;
    return isAmong(names::CHARACTER_RIGS, costume) ? costume : names::ORLO;
}

GameView* boardViewOf(rt::DisplayObject* part) {
    while (part && !dynamic_cast<GameView*>(part)) part = part->parent();
    return static_cast<GameView*>(part);
}

rt::Ref<CustomerView> makeCustomerView(Board& board, int number, rt::Name mode) {
    const LevelRequirementDef& goal = board.goals[number - 1];
    const rt::Name armature = armatureFor(goal, mode);
    if (mode == ObjectiveType::KITCHEN_FIRE) return rt::make<KitchenFireView>(goal, number, armature, board);
    if (isAmong(names::SIMPLIFIED_RIGS, goal.armature))
        return rt::make<SimplifiedCustomerView>(goal, number, armature, mode);
    if (isAmong(names::PATH_RIGS, goal.armature)) return rt::make<PathCustomerView>(goal, number, armature);
    return rt::make<CustomerView>(goal, number, armature);
}

}  // namespace

LevelCast::LevelCast(std::shared_ptr<const LevelPlan> level)
    : _level(std::move(level)), _fanfareKind(drawFanfare(_level->mode)) {}

LevelCast::~LevelCast() = default;

std::vector<rt::Name> LevelCast::armatures() const {
    const rt::Name mode = _level->mode;
    const bool isDuel = mode == ObjectiveType::BOSS_BATTLE;
    std::vector<rt::Name> list;
    if (mode == ObjectiveType::PATH)
        list.push_back(names::PATH_MODE_GENERATOR);
    else if (mode == ObjectiveType::KRZD)
        list.push_back(names::KRZD_SIGN);
    else if (!isDuel)
        list.push_back(names::ALL_GLASSES);
    if (_fanfareKind != FanfareKind::None) list.push_back(armatureOf(_fanfareKind));
    for (const LevelRequirementDef& goal : _level->goals) {
        const rt::Name character = armatureFor(goal, mode);
        if (isAmong(list, character)) continue;
        list.push_back(character);
        if (!isDuel) list.push_back(names::frontOf(character));
    }
    return list;
}

void LevelCast::enqueueAssets() const {
    Singleton::skeletonAnimationManager().queueSkeletons(armatures());
    Singleton::assetLoader().enqueueXMLLayout({SpeechBubble::LAYOUT_NAME.text()});
}

void LevelCast::show(Board& board, rt::DisplayObject& boardSpace, const CastLayers& layers,
                     const CounterPlaces& places) {
    hide();
    _board = &board;
    _boardSpace = boardSpace;
    _customerLayer = layers.customers;
    _topLayer = layers.topUI;
    _places = places;
    listenTo(board.context().bus);

    const bool choosesByRig = _level->mode == "collect_target" && !board.goals.empty();
    _flights = rt::make<CollectFlights>(choosesByRig ? board.goals.front().armature : rt::Name());
    layers.effects.addChild(_flights);
    const bool hasRival = _level->mode == ObjectiveType::BOSS_BATTLE || _level->mode == ObjectiveType::KRZD;
    hasRival ? showRival(layers) : showCustomers(layers);
}

void LevelCast::showRival(const CastLayers& layers) {
    if (_board->goals.empty()) return;
    const rt::Name armature = armatureFor(_board->goals.front(), _level->mode);
    GameView* boardView = boardViewOf(_boardSpace.get());
    if (auto* duel = dynamic_cast<BossBattleManager*>(&_board->objectiveManager())) {
        const auto boss = rt::make<BossView>(armature, *duel, boardView);
        boss->setPosition(_places.middle());
        boss->addUI(layers.topUI);
        _rival = boss;
    } else {
        const auto runner =
            rt::make<KRZDView>(armature, *_board, static_cast<KRZDManager&>(_board->objectiveManager()),
                               boardView ? &boardView->layer(Layer::TARGETS) : nullptr);
        runner->setPosition(_places.middle());
        runner->addParts(layers.topUI);
        _rival = runner;
    }
    layers.customers.addChild(_rival);
}

void LevelCast::showCustomers(const CastLayers& layers) {
    _customers = rt::make<CustomerStage>(layers, _places);
    layers.customers.addChild(_customers);
    for (int number = 1; number <= std::ssize(_board->goals); ++number) addCustomer(number);
    for (const Customer& customer :
         static_cast<OrderFulfillmentManager&>(_board->objectiveManager()).customers())
        if (customer.active()) onCustomerActivated(customer);

    _showing.on(*_customers, CustomerStage::CUSTOMER_REMOVED, [this] {
        static_cast<OrderFulfillmentManager&>(_board->objectiveManager()).customerRemoved();
    });
    _showing.once(bus(), NotificationType::START_GAME_SLIDER_END,
                  [this] { _showing.after(WALK_IN_DELAY, [this] { _customers->open(); }); });
}

void LevelCast::addCustomer(int number) {
    const rt::Ref<CustomerView> view = makeCustomerView(*_board, number, _level->mode);
    _showing.on(*view, CustomerView::POINTS_AT_ORDER,
                [this, number] { BoardUtils::highlightCustomerOrder(*_board, _board->goals[number - 1]); });
    _showing.on(*view, PathCustomerView::CLEARED,
                [this] { _board->matchManager().setObjectiveViewCleared(); });
    _customers->addCustomer(view);
}

void LevelCast::sendCustomersHome() {
    if (_customers) _customers->sendEveryoneHome();
}

void LevelCast::hide() {
    stopListening();
    _showing.end();
    _board = nullptr;
    if (_customers) _customers->clear();
    discard(_customers);
    discard(_rival);
    discard(_fanfare);
    discard(_flights);
}

std::optional<rt::Point> LevelCast::getObjectiveGlobalPoint(int goalIndex) const {
    if (_rival) return _rival->getObjectiveGlobalPoint(nullptr);
    const CustomerView* view = _customers ? _customers->customer(goalIndex + 1) : nullptr;
    if (!view || !view->hasArrived()) return std::nullopt;
    return view->getObjectiveGlobalPoint(nullptr);
}

// ---- following the game ----

void LevelCast::onCustomerActivated(const Customer& customer) {
    if (_customers) _customers->call(customer.number(), customer.slot());
}

void LevelCast::onCustomerReaction(const Customer& customer, rt::Name trigger) {
    if (_customers) _customers->react(customer.number(), trigger);
}

void LevelCast::onCollectGoal(const GameObject& piece, const LevelRequirementDef& goal) {
    CustomerView* customer =
        _customers ? _customers->customer(int(&goal - _board->goals.data()) + 1) : nullptr;
    ObjectiveView* view = customer ? customer : _rival.get();
    if (!view || !_boardSpace) return;
    if (customer && goal.isComplete()) customer->expectLastPieces();

    const auto onStage = [this](Cell cell, rt::Point aside = {}) {
        const rt::Point centre{float(GameObjectUtil::fromXGridToX(cell.x)),
                               float(GameObjectUtil::fromYGridToY(cell.y, *_board))};
        return _boardSpace.get()->localToGlobal(centre + aside);
    };
    CollectFlights::Collected collected{piece.look(), piece.getCollectGoalTarget(),
                                        onStage(piece.cell(), towardsTheMiddleOf(piece)),
                                        piece.animationOffset()};
    const auto* kitchen = dynamic_cast<const KitchenFireObjectiveManager*>(&_board->objectiveManager());
    if (kitchen && kitchen->destination()) {
        collected.mark = onStage(*kitchen->destination());
        collected.secondsToMark = KitchenFireObjectiveManager::FLIGHT_SECONDS;
    }
    _flights->collectObject(collected, *view);
}

void LevelCast::onUndoMove() {
    for (int number = 1; _customers && number <= std::ssize(_board->goals); ++number) {
        const LevelRequirementDef& goal = _board->goals[number - 1];
        CustomerView* customer = _customers->customer(number);
        if (!customer || goal.isComplete()) continue;
        _flights->callOff(*customer);
        customer->takeBack(goal.current);
    }
}

void LevelCast::onPlayFanfare() {
    if (_customers && _level->mode != "path") _customers->clear();
    _showing.after(WIN_DANCE_DELAY, [this] { playWinDance(); });
}

void LevelCast::playWinDance() {
    discard(_fanfare);
    _fanfare = AbstractFanfareView::of(_fanfareKind);
    if (!_fanfare) return;

    _fanfare->init(_places.middle());
    (_fanfare->displayOnTopLayer() ? _topLayer : _customerLayer).with([this](rt::Container& layer) {
        layer.addChildAt(_fanfare, 0);
    });
    _fanfare->startAnimation(_flights->particleField());
}

}  // namespace game
