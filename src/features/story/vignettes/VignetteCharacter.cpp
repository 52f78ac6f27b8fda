#include "features/story/vignettes/VignetteCharacter.h"

#include "features/story/vignettes/StoryActor.h"
#include "services/assets/AssetManager.h"
#include "ui/DisplayUtils.h"

namespace game {
namespace {

constexpr float SCALE = 0.75f;
constexpr std::string_view BEFORE_THE_MOOD = "head_";

}  // namespace

void VignetteCharacter::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("vignetteCharacter", vignetteCharacter);
    b.need("head", head);
    b.need("body", body);
}

void VignetteCharacter::build() {
    UIBuilderUIElement::build();
    setName(_layoutName);
    _sprite->setScale(SCALE);
    DisplayUtils::movePivotToCenter(*this);
    head->setVisible(false);
    body->setVisible(false);
    actor = vignetteCharacter->childByName<StoryActor>("actor");
    if (actor) everyFrame([this](double) { followTheHand(); });
}

void VignetteCharacter::changeHead(std::string_view name) {
    change(_head, *head, name);
    if (const std::size_t start = name.find(BEFORE_THE_MOOD); actor && start != name.npos)
        actor->setMood(name.substr(start + BEFORE_THE_MOOD.size()));
}

void VignetteCharacter::changeBody(std::string_view name) {
    change(_body, *body, name);
    if (!actor) return;
    body->alignPivot();
    followTheHand();
}

void VignetteCharacter::change(Limb& limb, rt::Image& plain, std::string_view name) {
    if (limb.posed) limb.posed->setAlpha(0);
    plain.setVisible(false);
    if (name.empty() || (actor && !Singleton::assetManager().hasTexture(name))) return;

    const std::string_view pose = name.substr(std::min(name.find(limb.word), name.size()));
    rt::Image* posed = pose.empty() ? nullptr : vignetteCharacter->childByName<rt::Image>(pose);
    if (posed == &plain) posed = nullptr;
    if (posed) limb.posed = posed;
    rt::Image& target = posed ? *posed : plain;
    target.setVisible(true);
    target.setAlpha(1);
    target.setTexture(texture(name));
    readjustPosition();
}

void VignetteCharacter::followTheHand() {
    if (const rt::DisplayObject* hand = body->visible() ? actor->hand() : nullptr)
        body->setPosition(hand->boundsIn(*vignetteCharacter).center());
}

void VignetteCharacter::readjustPosition() {
    _sprite->alignPivot(0, 1);
    _sprite->setPosition(0, 0);
}

float VignetteCharacter::restOffset() const {
    const rt::DisplayObject* mark = find("offsetX");
    return mark ? mark->x() : 0;
}

void VignetteCharacter::speak(Voice voice) {
    if (!actor) return;
    actor->talk();
    if (voice == Voice::Heard && !actor->voice().empty()) playSound(actor->voice());
}

}  // namespace game
