/*
 * Runs what stands on a story stage: actors with faces and effects, the bubble that types a line,
 * and pictures that change by the clock. Actors report to NarrativeManager from creation to
 * destruction and bubbles while they are enabled, and both do without it when there is none.
 * Typing and picture changes are worked out in OnUpdate from the time since a stored start.
 */
#include "features/story/Stage.h"

#include <algorithm>
#include <cmath>

#include "features/story/NarrativeManager.h"
#include "platform/core/Id.h"
#include "platform/core/Log.h"
#include "platform/frame/Clock.h"
#include "platform/scene/ComponentFields.h"
#include "platform/scene/Search.h"
#include "platform/ui/Rectangle.h"

namespace Tovanel::UI {

COMPONENT(Actor);
COMPONENT(ActorAnchor);
COMPONENT(TextBubble);
COMPONENT(NarrativeCamera);
COMPONENT(Onomatopoeia);
COMPONENT(Overlay);
COMPONENT(Vignette);

void Actor::SetFace(int32_t index) {
    // An index outside the list leaves the face as it is; with 3 faces, 0 to 2 are valid.
    if (faceRenderer && index >= 0 && index < GetFaceCount()) faceRenderer->sprite = faces[size_t(index)];
}

SceneObject* Actor::GetEffect(const std::string& name) const {
    for (const Ref<SceneObject>& effect : effects)
        if (effect && effect->Name() == name) return effect.Get();
    return nullptr;
}

void Actor::SetEffectActive(const std::string& name, bool active) {
    if (SceneObject* effect = GetEffect(name)) effect->SetActive(active);
}

void Actor::SetBrightness(float brightness) {
    if (std::exchange(_brightness, brightness) == brightness) return;
    // Only the colour is clamped: 1.5 is remembered as 1.5 and drawn as white.
    const Color grey(glm::vec3(std::clamp(brightness, 0.0f, 1.0f)), 1);
    if (faceRenderer) faceRenderer->color = grey;
    for (const Ref<SpriteRenderer>& body : bodyRenderers)
        if (body) body->color = grey;
}

void Actor::OnCreated() {
    ResetFace();
    if (NarrativeManager* manager = NarrativeManager::Get()) manager->RegisterActorExtension(*this);
}

void Actor::OnDestroyed() {
    if (NarrativeManager* manager = NarrativeManager::Get()) manager->UnregisterActorExtension(*this);
}

void ActorAnchor::OnStart() {
    const SceneObject* const tagged = FindByTag(NarrativeCamera::Tag);
    const Camera* const camera = tagged ? tagged->Get<Camera>() : nullptr;
    if (!camera) return Log::Error("[" + Object().Name() + "] Narrative camera not found");
    glm::vec3 place = Object().LocalPosition();
    // Half the view's width: at 9 to 16 with a halfHeight of 480 it is 270, so Left stands at
    // -270. This counts on a parent in the middle of the view.
    place.x = camera->Aspect() * camera->halfHeight * (side == AnchorSide::Left ? -1 : 1);
    Object().SetLocalPosition(place);
}

void TextBubble::Setup(const DialogueArgs& args) {
    _args = args;
    _done = SkipAnimation = false;
    // A bubble that goes from line to line is not shown anew.
    _startTime = Clock::GameTime();
    if (_image) _image->SetColor(args.BubbleColor);
    _text->Graphic()->SetAnchor(args.Alignment);
    _text->SetColor(args.TextColor);
    _text->SetFontSize(float(args.FontSize));
    _typed = TypedText(_text->Graphic(), args.Text);
    _text->SetText(args.TextOverTime ? "" : args.Text);
    if (_more) _more->SetActive(!args.TextOverTime);
    Need(Object().Get<Rectangle>()).SetAnchoredPlace(args.BubblePosition);
}

void TextBubble::OnEnabled() {
    // Setup comes before a hidden bubble is shown, so the clock starts again when it appears.
    _startTime = Clock::GameTime();
    if (NarrativeManager* manager = NarrativeManager::Get()) manager->RegisterTextBubble(*this);
}

void TextBubble::OnDisabled() {
    if (NarrativeManager* manager = NarrativeManager::Get()) manager->UnregisterTextBubble(*this);
}

void TextBubble::OnUpdate() {
    if (!_args.TextOverTime || _done) return;
    // A tap that was to complete the line may come just after its last letter, and must not turn the page.
    constexpr double LateTapSeconds = 0.3;
    const double seconds = std::abs(Clock::GameTime() - _startTime),
                 needed = _args.Duration / _args.TextSpeed;
    // With Duration 3 and TextSpeed 2, needed is 1.5: half the letters stand at 0.75 s, all of
    // them at 1.5 s, and _done follows at 1.8 s. The negated comparison also ends a line whose
    // needed is 0 / 0, since a comparison with NaN is false.
    _done = SkipAnimation || !(seconds < needed + LateTapSeconds);
    const double written = seconds < needed && !_done ? seconds / needed : 1;
    _text->SetText(_typed.First(int(written * _typed.Length())));
    if (_more) _more->SetActive(_done);
}

void Overlay::OnEnabled() { _startTime = Clock::GameTime(); }

void Overlay::OnUpdate() {
    // With an empty list the remainder below would divide by zero.
    if (frames.empty()) return;
    const auto passed = int64_t(std::abs((Clock::GameTime() - _startTime) * framePerSecond));
    // At 10 frames a second and 3 frames, 0.75 s gives 7 % 3 = 1.
    const int64_t index = passed % std::ssize(frames);
    if (std::exchange(_lastFrameIndex, index) == index) return;
    const FrameData& frame = frames[size_t(index)];
    spriteRenderer->sprite = frame.Sprite;
    spriteRenderer->color = frame.Color;
    spriteRenderer->Object().SetLocalEuler({0, 0, frame.Angle});
}

void Vignette::OnLateUpdate() { rawImage->OwnMaterial()->SetFloat(Id("_AlphaShift"), alphaShift); }

}
