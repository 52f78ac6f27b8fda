#include "features/loading/LoadOverlay.h"

#include "features/loading/LoadingGameScreenBackground.h"
#include "runtime/Runtime.h"
#include "runtime/display/Stage.h"
#include "services/assets/BaseAssetLoader.h"
#include "services/config/BootstrapConfig.h"
#include "services/config/ThemeManager.h"
#include "services/sound/SoundIds.h"
#include "services/sound/SoundNotification.h"
#include "services/texts/TextManager.h"
#include "services/worlds/EpisodeDef.h"
#include "ui/FLTextField.h"
#include "ui/popups/FLPopUpManager.h"

namespace game {
namespace {

using rt::Property;

constexpr const char* PICTURES = "worldTransition";  // the scene with this overlay's pictures
constexpr int sideTreeCount = 12, sideTreeVariance = 6, fenceCount = 5, cloudCount = 6;
constexpr double treeTime = 2.5;
constexpr float FAR_SCALE = 0.12f;
constexpr double SECONDS_PER_WORD = 0.27, POPUP_POLL_SECONDS = 0.3;

rt::Stage& theStage() {
    return rt::runtime().stage();
}

std::string seasonalSuffix() {
    const std::string season = Singleton::themeManager().currentSeasonalName();
    const bool loaded =
        !season.empty() && Singleton::assetManager().getTextureAtlas("seasonal_" + season + "-0");
    return loaded ? "_" + season : "";
}

class RoadScene : public rt::Container {
private:
    void build() override {
        Container::build();
        setName("loadOverlay");
        LoadingGameScreenBackground::createBackground(*this);
        // In a wide window the strip stays in the middle, over the loading screen's background.
        _size = {std::min(theStage().stageWidth(), 0.8f * theStage().stageHeight()),
                 theStage().stageHeight()};
        _strip = &add<rt::Container>();
        _strip->setX((theStage().stageWidth() - _size.width) / 2);
        _strip->setClipRect(rt::Rect::of(_size));

        _backdropHeight = addLayer(pictureOf("transition_bg")).height();
        addTrees();
        addFence();
        addLayer(pictureOf("transition_road"));
        addCurtains(addTruck());
    }

    // A season's picture if there is one, else the usual one.
    rt::Texture pictureOf(const std::string& name, const std::string& otherwise = {}) const {
        AssetManager& assets = Singleton::assetManager();
        if (!_suffix.empty() && assets.hasTexture(name + _suffix)) return assets.getTexture(name + _suffix);
        return assets.getTexture(otherwise.empty() ? name : otherwise);
    }

    rt::Image& addLayer(rt::Texture picture) {
        auto& layer = _strip->add<rt::Image>(std::move(picture));
        layer.setScale(_size.width / layer.width());
        layer.setY((_size.height - layer.height()) / 2);
        return layer;
    }

    void addTrees() {
        rt::Random& chance = rt::runtime().random();
        for (int index = 0; index < sideTreeCount; ++index) {
            for (const float side : {1.f, -1.f}) {
                const int variant = 1 + chance.below(sideTreeVariance);
                rt::Image& tree = addRoadside(pictureOf("load_tree", "load_tree_0" + std::to_string(variant)),
                                              0.8f + float(chance.uniform()) * 0.5f);
                tree.setY(_size.height / 2 + 0.05f * tree.height());
                stream(tree, side, 0.19f, index * treeTime / sideTreeCount);
            }
        }
    }

    void addFence() {
        for (int index = 0; index < fenceCount; ++index) {
            for (const float side : {1.f, -1.f}) {
                rt::Image& post = addRoadside(pictureOf("transition_fence"), 0.3f);
                post.setScaleX(post.scaleX() * side);
                post.setY(_size.height / 2 + 1.5f * post.height());
                stream(post, side, 0.25f, index * treeTime / fenceCount);
            }
        }
    }

    rt::Image& addRoadside(rt::Texture picture, float shareOfBackdrop) {
        auto& thing = _strip->add<rt::Image>(std::move(picture));
        thing.alignPivot();
        thing.setScale(_backdropHeight * shareOfBackdrop / thing.height());
        return thing;
    }

    // Moves a picture from outside the edge towards a point beside the middle; `side` is 1 on the right.
    void stream(rt::Image& thing, float side, float depth, double delay) {
        thing.setX(_size.width / 2 + side * (_size.width / 2 + thing.width()));
        tween(thing, treeTime)
            .position({_size.width * (0.5f + 0.1f * side), _size.height / 2 + depth * _backdropHeight})
            .scale(thing.scaleX() * FAR_SCALE, thing.scaleY() * FAR_SCALE)
            .delay(delay)
            .endless();
        tween(thing, treeTime).alpha(0).ease(rt::ease::QuadIn).delay(delay).endless();
    }

    float addTruck() {  // returns the truck's height
        rt::Image& truck = addLayer(pictureOf("transition_truck"));
        const float bob = truck.height() / 50;
        tween(truck, 0.2).by(Property::Y, bob).yoyo().endless();
        const rt::Texture frontPicture = pictureOf("transition_truck_front");
        if (Singleton::assetManager().isMarkedPlaceholder(frontPicture)) return truck.height();
        rt::Image& front = addLayer(frontPicture);
        front.setY(front.y() + bob);
        tween(front, 0.2).by(Property::Y, -bob).yoyo().endless();
        return truck.height();
    }

    void addCurtains(float gap) {
        const rt::Texture curtain = Singleton::assetManager().getTexture("transition_block");
        rt::Image& lower = addLayer(curtain);
        lower.setY((_size.height + gap) / 2);
        rt::Image& upper = addLayer(curtain);
        upper.setRotation(rt::PI);
        upper.setPosition(_size.width, (_size.height - gap) / 2);

        auto& text = _strip->add<FLTextField>(
            320.f, 60.f, Singleton::textManager().getLoadingText(),
            rt::TextFormat{.font = "contemp_white_86", .size = 36, .color = rt::WHITE});
        text.alignPivot(0.5f, 0);
        text.setPosition(_size.width / 2, lower.y() + 10);
    }

    const std::string _suffix = seasonalSuffix();
    rt::Container* _strip = nullptr;
    rt::Size _size;
    float _backdropHeight = 0;
};

}  // namespace

LoadOverlay& LoadOverlay::instance() {
    return Singleton::service<LoadOverlay>();
}

void LoadOverlay::loadActive(int episode) {
    if (_active) return;
    bus().send(NotificationType::MAP_LOADING);
    Singleton::assetLoader().loadSceneAtOnce(PICTURES);
    _episode = episode;
    _active = true;
    _scene = theStage().add<RoadScene>();
    SoundNotification::play(SoundIds::SOUND_WORLD_TRANSITION_CAR_DRIVING);
    _drive.lockInput();
    _drive.after(DRIVE_SECONDS, [this] { loadInactive(); });
}

void LoadOverlay::loadInactive() {
    if (!_active) return;
    _drive.end();
    prepareTitle();
    _scene.with([](rt::DisplayObject& scene) { scene.dispose(); });
    partClouds();
    showTitleWhenClear();
    SoundNotification::play(SoundIds::SOUND_WORLD_TRANSITION_CLOUDS);
    _active = false;
    bus().send(NotificationType::MAP_LOADED);
}

// Three clouds on each half of the stage, large enough to cover it.
void LoadOverlay::partClouds() {
    constexpr int ROWS = cloudCount / 2;
    Singleton::assetLoader().loadSceneAtOnce(PICTURES);  // a new screen may have freed the pictures
    const rt::Size stage = theStage().size();
    auto& clouds = theStage().add<rt::Container>();
    clouds.setName("loadOverlayClouds");
    clouds.setTouchable(false);
    for (int index = 0; index < cloudCount; ++index) {
        const bool onTheLeft = index < ROWS;
        auto& cloud = clouds.add<rt::Image>(Singleton::assetManager().getTexture("transition_cloud"));
        cloud.setScale(std::max(stage.width * 0.85f / cloud.width(), stage.height * 0.7f / cloud.height()));
        cloud.setPosition(stage.width * (onTheLeft ? 0.22f : 0.78f) - cloud.width() / 2,
                          stage.height * (0.1f + 0.4f * float(index % ROWS)) - cloud.height() / 2);
        tween(cloud, 1).x(onTheLeft ? -cloud.width() : stage.width).delay(0.5);
    }
    after(1.5,
          [gone = rt::Weak<rt::Container>(clouds)] { gone.with([](rt::Container& all) { all.dispose(); }); });
}

void LoadOverlay::prepareTitle() {
    forceRemoveText();
    const Config<EpisodesConfigVO> worlds = BootstrapConfig::getEpisodeConfig();
    const EpisodeDef* world = worlds->find(_episode);
    _title = rt::make<MapNameElement>();
    _title->episodeText().setText(world ? Singleton::textManager().getText(world->title) : "");
    _title->setAlpha(0);
    _title->setTouchable(false);
    _title->alignPivot();
    _title->setPosition(theStage().stageWidth() / 2, theStage().stageHeight() / 2);
    if (std::exchange(displayMapName, true) && world) theStage().addChild(*_title);
}

void LoadOverlay::showTitleWhenClear() {
    if (FLPopUpManager::getCurrentPopUp())
        return void(_titleSequence.after(POPUP_POLL_SECONDS, [this] { showTitleWhenClear(); }));

    const auto words = double(1 + std::ranges::count(_title->episodeText().text(), ' '));
    rt::Timeline& sequence = _titleSequence.timeline().wait(0.5);
    sequence.append(*_title, 1).alpha(1);
    sequence.wait(words * SECONDS_PER_WORD);
    sequence.append(*_title, 1).alpha(0);
    sequence.then([this] {
        forceRemoveText();
        bus().send(NotificationType::LOAD_OVERLAY_COMPLETED);
    });
}

void LoadOverlay::forceRemoveText() {
    _titleSequence.end();
    if (_title) std::exchange(_title, nullptr)->dispose();
}

}  // namespace game
