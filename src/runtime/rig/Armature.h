#pragma once
#include "runtime/display/Container.h"
#include "runtime/paint/Texture.h"
#include "runtime/rig/Posture.h"

namespace rt {

class Image;

// An armature sends this for each label that its state passes, and COMPLETE after the state's last play.
inline constexpr Message<Name> ANIMATION_FRAME_EVENT{"animationFrameEvent"};

using TextureSource = std::function<Texture(std::string_view name)>;

// What a caller may override when a state is played.
struct Playback {
    static constexpr double OWN = -1;

    double fadeIn = OWN;
    double duration = OWN;
    std::optional<int> playTimes;  // 0: forever, and so without COMPLETE
};

class Bone {
public:
    Point origin() const { return _origin; }     // its joint at rest, in the armature's space
    Image* display() const { return _picture; }  // null for a bone without a picture
    bool visible() const { return _visible; }
    void setVisible(bool);

private:
    friend class Armature;
    void place(bool shown);

    Point _origin;
    Image* _picture = nullptr;
    Image* _tinted = nullptr;
    Point _pictureCorner, _tintedCorner;
    Matrix _matrix;
    float _alpha = 1;
    bool _shown = true, _visible = true;
};

// A character or prop made of pictures on bones, which plays named states. It moves only while it is
// advanced, usually by a WorldClock.
class Armature : public Container {
public:
    Armature(std::shared_ptr<const ArmatureData>, const TextureSource&);

    // `standIn` replaces missing art. It shows nothing, but completes every state and sends the given labels,
    // so that the game never waits for it.
    struct StateLabel {
        Name state, label;
    };
    static Ref<Armature> standIn(std::initializer_list<StateLabel> = {});

    // If the armature lacks the state, its pose does not change, and COMPLETE comes a moment later.
    void gotoAndPlay(Name state, Playback = {});
    void gotoAndStop(Name state, double time = 0);
    void stop() { _playing = false; }
    void advance(double seconds);

    bool hasState(Name state) const { return _data->findState(state); }
    Name lastStateName() const { return _stateName; }
    bool isPlaying() const { return _playing; }
    double timeScale() const { return _timeScale; }
    void setTimeScale(double scale) { _timeScale = std::max(scale, 0.0); }

    // The colour of the parts that can be coloured, such as the juice in a glass. A state may set it.
    Color paintColor() const { return _paintColor; }
    void setPaintColor(Color);

    Bone* getBone(Name);  // null when it has no such bone
    Name armatureName() const { return _data->name; }

private:
    Image* addPicture(const Texture&, const BoneData&, Point& corner);
    Matrix drawingToOwnSpace() const;
    double stateSeconds() const;
    double timeInState() const;
    void pose();
    void sendLabels(double from, double to);

    std::shared_ptr<const ArmatureData> _data;
    std::vector<Bone> _bones;
    Posture _posture, _fadingFrom;
    Color _paintColor = WHITE;

    Name _stateName;
    const StateData* _state = nullptr;
    int _playTimes = 1;
    double _speed = 1, _timeScale = 1;
    double _time = 0;  // how many seconds of the state were played, repeats included
    double _fadeSeconds = 0, _fadeLeft = 0;
    unsigned _starts = 0;  // counts calls of gotoAndPlay, so that `advance` notices if a listener made one
    bool _playing = false;
};

}  // namespace rt
