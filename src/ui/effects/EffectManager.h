#pragma once
#include "runtime/clock/Tween.h"
#include "runtime/paint/Texture.h"

namespace rt {
class Container;
class Image;
class TextField;
}  // namespace rt

namespace game {

// Ready-made motions for the interface:
//
//     EffectManager::instance().fadeAlpha(*_star, 0, 1, 0.4, guarded([this] { showReward(); }));
//
// Every function returns at once. Positions are in the target's parent, scales are points, times seconds,
// angles radians unless named `degrees`. An effect stops, without calling back, when its target ends. If the
// object that a callback needs may end earlier, pass the callback through that object's `guarded`.
class EffectManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "EffectManager";
    static EffectManager& instance();

    using Target = rt::DisplayObject;
    using Point = rt::Point;
    using Done = rt::Action;

    void fadeAlpha(Target&, float from, float to, double seconds = 1, Done = {});
    void flashTarget(Target&, float intensity = 1, double seconds = 1, rt::Color = rt::WHITE, Done = {});

    // Moves
    void moveFromTo(Target&, Point from, Point to, double seconds = 1, Done = {});
    void moveTo(Target&, Point to, double seconds = 1, Done = {});
    void moveFromToWithBounce(Target&, Point from, Point to, Point bounce, double seconds = 1, Done = {});
    void moveAndReturn(Target&, Point home, Point away, double seconds = 1, Done = {});
    void softCurvedAnimation(Target&, std::vector<Point> points, double seconds = 1, Done = {});
    void softCurvedAnimationWithRotation(Target&, std::vector<Point> points, float degrees,
                                         double seconds = 1, Done = {});
    enum class Axis { Horizontal, Vertical };  // direction of travel; the path bulges sideways by `curve`
    void moveToCurved(Target&, Point from, Point to, float curve = 0, Axis = Axis::Horizontal,
                      double seconds = 1, Done = {});
    void jumpAndBounce(Target&, Point offset, int bounces = 1, float resistance = 3, double seconds = 1,
                       Done = {});
    void shakeMoveSimple(Target&, float intensity, double seconds = 1, Done = {});
    void shakeMoveMultiple(Target&, float intensity, int count, double seconds, Done = {});

    // Turns
    static constexpr int WITHOUT_END = -1;
    void shakeRotation(Target&, float intensity, double seconds = 1, int repeat = 0, Done = {});
    void rotateAndBackToOriginalRotation(Target&, float rotation, double seconds = 1, Done = {});
    enum class Repeat { No, WithoutEnd };
    void rotate(Target&, float rotation, float velocity = 1, Repeat = Repeat::No, double seconds = 1,
                Done = {});

    // Scales
    void scaleFromTo(Target&, Point from, Point to, double seconds = 1, Done = {});
    void scaleAndBackToOriginalScale(Target&, Point base, Point factor, double seconds = 1, Done = {});
    void showUpScale(Target&, Point from, Point to, Point factor, double seconds = 1, Done = {});
    void scaleUpWithElastic(Target&, Point from, Point to, Point factor, double seconds = 1, Done = {});
    void scaleDownAndBounce(Target&, Point from, Point to, Point bounce, int bounces = 1, double seconds = 1,
                            Done = {});
    void flipEffect(Target&, double seconds = 1, Done edgeOn = {}, Done = {});

    // Pictures and numbers
    void transformImageScaleEffect(rt::Image&, std::string_view newTexture, Point factor, double seconds = 1,
                                   Done = {});
    void counterNumber(rt::TextField&, int endValue, double seconds = 1, Done = {});
    void animateFireworks(rt::Container&, rt::Color, float imageScale, double seconds, int frames = 26);
    void spriteAnimation(rt::Image&, const std::vector<rt::Texture>&, double seconds = 1);  // then removes it

    struct TimedTween {
        double start;
        rt::Object& target;
        double seconds;
        std::function<void(rt::Tween&)> describe;
    };
    void addAnimationsInTimeLine(const std::vector<TimedTween>&, Done = {});
    static void killTweens(const std::vector<const rt::Object*>&);  // null entries are skipped
    static std::vector<rt::Ref<Target>> getAllChildren(const rt::Container&);

private:
    rt::Tween& softCurve(Target&, std::vector<Point> points, double seconds);
};

}  // namespace game
