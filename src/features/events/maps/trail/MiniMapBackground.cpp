#include "features/events/maps/trail/MiniMapBackground.h"

#include "features/events/EventKind.h"
#include "runtime/controls/ScrollContainer.h"
#include "runtime/display/SlicedImages.h"
#include "services/assets/AssetManager.h"

namespace game {

using Progress = UserEventProgressVO;
using Look = MiniMapNodeObject::Look;

struct MiniMapBackground::Template {
    struct Picture {
        rt::Texture texture;
        rt::Rect place;
    };
    std::optional<Picture> background, permanentBackground;
    std::vector<Picture> decorations;
    std::vector<rt::Point> levels;
    float height = 0;

    explicit Template(const rt::Container& screen) : height(screen.localBounds().bottom()) {
        for (const auto& child : screen.children()) {
            if (child->name() == "level") levels.push_back(child->position());
            const auto image = child.as<rt::Image>();
            if (!image) continue;
            const Picture picture{image->texture(), image->bounds()};
            if (child->name() == "background") background = picture;
            if (child->name() == "permanentBackground") permanentBackground = picture;
            if (child->name() == "decoration") decorations.push_back(picture);
        }
        if (background) height = background->place.height;
    }

    static void paint(rt::Container& screen, const Picture& picture) {
        auto& image = screen.add<rt::Image>(picture.texture);
        image.setSize(picture.place.width, picture.place.height);
        image.setPosition(picture.place.origin());
        image.setTouchable(false);
    }
};

MiniMapBackground::MiniMapBackground(const EventDef& event, rt::ScrollContainer& scrollContainer,
                                     MiniMapUnlockableNode::KeyRing keys)
    : _event(event), _scrollContainer(scrollContainer), _keys(keys) {
    _scrollContainer.setOptions({.horizontal = false, .elasticEdges = false, .scrollBar = false});
    buildBaseLayout();
}

void MiniMapBackground::buildBaseLayout() {
    rt::Container& content = _scrollContainer.content();
    const auto shown = content.numChildren() > 0 ? content.children().front().as<rt::Container>() : nullptr;
    if (!shown || !shown->childByName("level")) throw rt::LoadError("Its map has no place for a level");
    Template screen(*shown);
    content.removeChild(*shown);

    const EventMiniMapDef& map = *_event.minimap;
    if (_event.kind().isForTeams() && !map.replayableNodes.empty())
        Progress::edit(_event.id, [](Progress& progress) { progress.currentProgress = 0; });
    const Progress progress = _event.progress();
    const int offset = map.rerunOffset(progress), goalsLeft = int(map.goals.size()) - offset;
    if (offset > 0 && screen.background && !map.mapAssetRerun.empty())
        screen.background->texture = Singleton::assetManager().getTexture(map.mapAssetRerun);

    const int nodeCount = map.rerunLevel > 0 ? std::min(map.rerunLevel, goalsLeft) : goalsLeft;
    const int places = int(screen.levels.size()),
              screenCount = std::max((nodeCount + places - 1) / places, 1);
    auto& trail = content.add<rt::Container>();
    if (const auto& behind = screen.permanentBackground)
        trail.add<rt::Tiled>(behind->texture)
            .setSize(behind->place.width, screen.height * float(screenCount));
    trail.setClipRect(rt::Rect{0, 0, _scrollContainer.box().width, screen.height * float(screenCount)});
    for (int s = 0; s < screenCount; ++s) {
        auto& stretch = trail.addChildAt(rt::make<rt::Container>(), screen.permanentBackground ? 1 : 0);
        stretch.setY(screen.height * float(screenCount - 1 - s));
        instanceMap(stretch, screen, nodeCount);
    }
    turnPrizesOutwards();

    if (progress.currentProgress < progress.previousProgress) return;
    for (int i = 0; i < std::min(int(progress.previousProgress) - offset, nodeCount); ++i)
        _nodes[std::size_t(i)]->alreadyComplete();
}

void MiniMapBackground::instanceMap(rt::Container& stretch, const Template& screen, int nodeCount) {
    if (screen.background) Template::paint(stretch, *screen.background);
    for (const Template::Picture& decoration : screen.decorations) Template::paint(stretch, decoration);
    const int firstNode = stretch.numChildren();
    for (const rt::Point place : screen.levels) {
        if (std::ssize(_nodes) >= nodeCount) return;
        auto& node =
            stretch.addChildAt(makeNode(int(_nodes.size())), firstNode);  // nearer nodes cover farther ones
        node.alignPivot();
        node.setPosition(place.x - 50, place.y + 30);
        node.setScale(0.9f);
        _nodes.push_back(&node);
    }
}

// Puts each prize on the side away from the nearest node, whose pin would cover it.
void MiniMapBackground::turnPrizesOutwards() const {
    const auto placeOf = [](const MiniMapNodeObject& node) {
        return node.position() + node.parent()->position();
    };
    for (std::size_t i = 0; i < _nodes.size(); ++i) {
        const rt::Point own = placeOf(*_nodes[i]);
        rt::Point nearest{0, std::numeric_limits<float>::max()};
        for (const std::size_t other : {i - 1, i + 1})
            if (other < _nodes.size())
                if (const rt::Point way = placeOf(*_nodes[other]) - own; way.length() < nearest.length())
                    nearest = way;
        if (nearest.x > 0) _nodes[i]->turnRound();
    }
}

rt::Ref<MiniMapNodeObject> MiniMapBackground::makeNode(int index) const {
    const EventMiniMapDef& map = *_event.minimap;
    const Progress progress = _event.progress();
    const Look look =
        progress.currentProgress - map.rerunOffset(progress) < index ? Look::Locked : Look::Playable;
    if (_event.kind().isForTeams()) {
        const auto node = rt::make<MiniMapCounterNode>(_event, look, index);
        if (index == progress.currentProgress && progress.currentProgress != progress.previousProgress)
            node->cutGrass();
        return node;
    }
    if (!map.unlockAnimation.empty()) return rt::make<MiniMapUnlockableNode>(_event, look, index, _keys);
    if (!map.nodeCovering.empty()) return rt::make<MiniMapCleanableNode>(_event, look, index);
    return rt::make<MiniMapNodeObject>(_event, look, index);
}

void MiniMapBackground::unlockEffect() {
    Progress progress = _event.progress();
    const int offset = _event.minimap->rerunOffset(progress);
    const int current = int(progress.currentProgress), shown = int(progress.previousProgress);
    if (current > shown) {
        if (const int node = shown - offset; node >= 0 && node < std::ssize(_nodes))
            _nodes[std::size_t(node)]->toggleComplete();
        ++progress.previousProgress;
    } else if (current < shown) {
        if (!_event.kind().isForTeams())
            for (std::size_t i = 0; i < std::min(std::size_t(shown), _nodes.size()); ++i)
                progress.goalsReset ? _nodes[i]->resetNode() : _nodes[i]->returnCovering();
        progress.previousProgress = 0;
        progress.goalsReset = false;
    }
    progress.save();
}

void MiniMapBackground::scrollTo(int currentLevel) {
    if (_nodes.empty()) return;
    const MiniMapNodeObject& node = *_nodes[std::size_t(std::max(currentLevel, 0)) % _nodes.size()];
    const float y = node.parent()->y() + node.y() - _scrollContainer.box().height / 2;
    _scrollContainer.scrollTo({0, std::clamp(y, 0.f, _scrollContainer.maxScrollPosition().y)},
                              _event.tvt ? 0.1 : 0.5);
}

}  // namespace game
