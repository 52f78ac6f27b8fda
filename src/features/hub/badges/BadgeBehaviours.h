// The effects of a badge, as objects that BadgesScheduler can play later. If the badge is gone, they do
// nothing.
#pragma once
#include "features/hub/badges/BadgesAnimator.h"
#include "features/hub/badges/BadgesScheduler.h"

namespace game {

class BadgeBehaviour : public IBadgeBehaviour {
public:
    std::string_view getType() const override { return _type; }
    bool canBeRepeated() const override { return _repeat == Repeat::Allowed; }
    void trigger() final {
        _animator.with([this](BadgesAnimator& animator) { play(animator); });
    }

protected:
    enum class Repeat { Never, Allowed };
    BadgeBehaviour(std::string_view type, Repeat repeat, BadgesAnimator& animator)
        : _type(type), _repeat(repeat), _animator(animator) {}

private:
    virtual void play(BadgesAnimator&) = 0;  // only called while the badge and its parts exist

    std::string_view _type;
    Repeat _repeat;
    rt::Weak<BadgesAnimator> _animator;
};

class InAnimationBehaviour : public BadgeBehaviour {
public:
    InAnimationBehaviour(BadgesAnimator& animator, rt::DisplayObject& root, int side)
        : BadgeBehaviour(BadgesScheduler::BEHAVIOUR_IN, Repeat::Never, animator), _root(root), _side(side) {
        root.setVisible(false);
    }

private:
    void play(BadgesAnimator& animator) override { animator.inAnimation(_root, _side); }

    rt::DisplayObject& _root;
    int _side;
};

class PlacedBehaviour : public BadgeBehaviour {
public:
    PlacedBehaviour(BadgesAnimator& animator, rt::DisplayObject& root)
        : BadgeBehaviour(BadgesScheduler::BEHAVIOUR_PLACED, Repeat::Allowed, animator), _root(root) {
        root.setVisible(false);
    }

private:
    void play(BadgesAnimator&) override { _root.setVisible(true); }

    rt::DisplayObject& _root;
};

class NotificationsAnimationBehaviour : public BadgeBehaviour {
public:
    // Does not show the mark if `mattersMore` is visible.
    NotificationsAnimationBehaviour(BadgesAnimator& animator, rt::DisplayObject& mark, bool wiggles,
                                    const rt::DisplayObject* mattersMore = nullptr)
        : BadgeBehaviour(BadgesScheduler::BEHAVIOUR_NOTIFICATION, Repeat::Allowed, animator), _mark(mark),
          _mattersMore(mattersMore), _wiggles(wiggles) {}

private:
    void play(BadgesAnimator& animator) override {
        if (_mattersMore && _mattersMore->visible()) return;
        _mark.setVisible(true);
        if (_wiggles) animator.wiggle(_mark, {.duration = 3, .rotation = 0.21f, .repeatLoop = 15});
    }

    rt::DisplayObject& _mark;
    const rt::DisplayObject* _mattersMore;
    bool _wiggles;
};

using CheckMarkAnimationBehaviour = NotificationsAnimationBehaviour;

class FloatingParticlesAnimationBehaviour : public BadgeBehaviour {
public:
    FloatingParticlesAnimationBehaviour(BadgesAnimator& animator, int side, rt::Container& root,
                                        std::string_view imageName, int amount)
        : BadgeBehaviour(BadgesScheduler::BEHAVIOUR_FLOATING_PARTICLES, Repeat::Allowed, animator),
          _side(side), _root(root), _imageName(imageName), _amount(amount) {}

private:
    void play(BadgesAnimator& animator) override {
        animator.floatingParticles(_side, _root, _imageName, _amount);
    }

    int _side;
    rt::Container& _root;
    std::string _imageName;
    int _amount;
};

class HurryUpBehaviour : public BadgeBehaviour {
public:
    HurryUpBehaviour(BadgesAnimator& animator, rt::DisplayObject& redTimer, bool wiggles)
        : BadgeBehaviour(BadgesScheduler::BEHAVIOUR_HURRYUP, Repeat::Never, animator), _redTimer(redTimer),
          _wiggles(wiggles) {}

private:
    void play(BadgesAnimator& animator) override { animator.hurryAnimation(_redTimer, _wiggles); }

    rt::DisplayObject& _redTimer;
    bool _wiggles;
};

class OutAnimationBehaviour : public BadgeBehaviour {
public:
    OutAnimationBehaviour(BadgesAnimator& animator, int side, rt::Action callback)
        : BadgeBehaviour(BadgesScheduler::BEHAVIOUR_OUT, Repeat::Never, animator), _side(side),
          _callback(std::move(callback)) {}

private:
    void play(BadgesAnimator& animator) override { animator.outAnimation(_side, std::move(_callback)); }

    int _side;
    rt::Action _callback;
};

}  // namespace game
