#include "ui/boardview/sprites/components/FrameReelComponent.h"

#include "ui/boardview/BoardGeometry.h"
#include "ui/boardview/EffectTools.h"
#include "ui/boardview/sprites/GameSprite.h"

namespace game {
namespace {

constexpr rt::Name LOOPING = "looping", EXPLODE = "explode", STAY = "stay", SPAWN = "spawn";

double numberOr(PieceData number, double usual) {
    return number.asNumber() != 0 ? number.asNumber() : usual;
}

}  // namespace

void FrameReelComponent::build() {
    ViewComponent::build();
    _style = _record["style"].asName(LOOPING);
    _pendingDelay = _record["delay"].asNumber();
    _skipStage = _record["ignoreFirstAnimation"].asBool() || piece().ignoreFirstAnimation;
    _reels = rt::make<rt::Container>();
    _reels->setTouchable(_record["touchable"].asBool(true));
    _view.ornaments().addChild(_reels);

    if (!_record["prefix"].asName().empty()) {
        const auto reel = makeCentredReel(_record);
        reel->setRotation(rt::radians(float(_record["rotation"].asNumber())));
        if (_style == LOOPING) reel->setLoopDelay(_pendingDelay);
        setMainReel(reel);
    }
    for (const PieceData layer : _record["layered"].items()) {
        rt::FrameClip& reel = *_layerReels.emplace_back(makeCentredReel(layer));
        reel.setRotation(float(layer["rotation"].asNumber()));
        reel.setCurrentFrame(std::max(0, layer["start_frame"].asInt()) % reel.numFrames());
        if (layer["style"].asName() == SPAWN) hideWhenComplete(reel);
    }
}

void FrameReelComponent::ending() {
    _reels->removeFromParent();
}

rt::Point FrameReelComponent::offset() const {
    return {float(_record["xOffset"].asNumber()), float(_record["yOffset"].asNumber())};
}

rt::Ref<rt::FrameClip> FrameReelComponent::makeReel(PieceData record, double usualFps) const {
    auto reel = clipOf(record["prefix"].asName(), float(numberOr(record["fps"], usualFps)));
    reel->setScale(float(numberOr(record["scaleX"], 1)), float(numberOr(record["scaleY"], 1)));
    reel->setLoop(false);
    return reel;
}

rt::Ref<rt::FrameClip> FrameReelComponent::makeCentredReel(PieceData record) {
    auto reel = makeReel(record, 30);
    reel->alignPivot();
    reel->setPosition(CELL_CENTRE + offset());
    reel->setTint(rt::Color(record["color"].asInt(int(rt::WHITE))));
    reel->setLoop(_style == LOOPING);
    return reel;
}

void FrameReelComponent::hideWhenComplete(rt::FrameClip& reel) {
    on(reel, rt::COMPLETE, [done = rt::Weak(reel)] {
        done.get()->stop();
        done.get()->setVisible(false);
    });
}

void FrameReelComponent::setMainReel(rt::Ref<rt::FrameClip> reel) {
    if (_mainReel) _mainReel->removeFromParent();
    _mainReel = std::move(reel);
    _reels->addChildAt(_mainReel, 0);
    if (_style != LOOPING && _style != STAY) hideWhenComplete(*_mainReel);
    activeChanged();
}

void FrameReelComponent::initForBreaker(PieceData data, rt::Name style) {
    _style = style;
    const auto reel = makeCentredReel(data);
    reel->setPosition(CELL_CENTRE);
    reel->setScale(float(data["scale"].asNumber(1)));
    reel->setVisible(false);
    setMainReel(reel);
}

void FrameReelComponent::activeChanged() {
    if (!_mainReel) return;
    _waiting.end();
    if (!active()) return _mainReel->stop();
    if (_style == EXPLODE) return;
    if (_pendingDelay <= 0) return _mainReel->play();
    _waiting.after(std::exchange(_pendingDelay, 0), [this] { _mainReel->play(); });
}

void FrameReelComponent::initView() {
    for (int i = 0; i < std::ssize(_layerReels); ++i) {
        rt::FrameClip& reel = *_layerReels[i];
        if (i >= piece().explodeCount) {
            reel.pause();
            reel.removeFromParent();
        } else if (!reel.parent()) {
            _reels->addChild(reel);
            reel.play();
        }
    }
    if (!std::exchange(_skipStage, false)) playStage();
    _stagesShown.insert(piece().explodeCount);
}

void FrameReelComponent::playStage() {
    const PieceData stage = entryFor(_record["stages"], piece().explodeCount);
    if (!stage.given() || _stagesShown.contains(piece().explodeCount)) return;
    rt::FrameClip& reel = _reels->addChild(makeReel(stage, 12));
    reel.play();
    after(stage["duration"].asNumber(), removalOf(reel));
}

void FrameReelComponent::explode(int) {
    if (!_mainReel || _style != EXPLODE) return;
    _mainReel->setVisible(true);
    _mainReel->stop();
    _mainReel->play();
}

void FrameReelComponent::cloneView(rt::Container& into) const {
    if (!_mainReel || _style != STAY) return;
    rt::Image& still = into.add<rt::Image>(_mainReel->texture());
    still.setName(GameSprite::ORNAMENT);
    still.setMatrix(_mainReel->matrix());
}

}  // namespace game
