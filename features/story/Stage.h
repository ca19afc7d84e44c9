#pragma once

#include <glm/vec3.hpp>

#include "features/story/Narrative.h"
#include "platform/drawing/Camera.h"
#include "platform/drawing/SpriteRenderer.h"
#include "platform/scene/OptionalRef.h"
#include "platform/ui/Image.h"
#include "ui/widgets/TypedText.h"
#include "ui/widgets/UITextReference.h"

// Who and what stands on the stage of a story scene. It is 540 units wide and at least 960 high.
namespace Tovanel::UI {

class Actor final : public NarrativeObject {
  public:
    OptionalRef<SpriteRenderer> faceRenderer;
    std::vector<Ref<SpriteRenderer>> bodyRenderers;
    std::vector<Asset<Sprite>> faces;
    int32_t defaultFace = 0;
    // Known by their names.
    std::vector<OptionalRef<SceneObject>> effects;
    FIELDS(faceRenderer, bodyRenderers, faces, defaultFace, effects);

    // What it doesn't have is ignored.
    void SetFace(int32_t index);
    void ResetFace() { SetFace(defaultFace); }
    int32_t GetFaceCount() const { return int32_t(faces.size()); }
    void SetEffectActive(const std::string& name, bool active);
    SceneObject* GetEffect(const std::string& name) const;

    void SetBrightness(float brightness);

    void OnCreated() override;
    void OnDestroyed() override;

  private:
    float _brightness = 0;
};

ENUM(AnchorSide, (Left, 0), (Right, 1));

// Moves to that edge of the view.
class ActorAnchor final : public Component {
  public:
    AnchorSide side = AnchorSide::Left;
    FIELDS(side);

    void OnStart() override;
};

struct DialogueArgs {
    glm::vec3 BubblePosition{0};
    Color BubbleColor{1, 1, 1, 1};
    int32_t TextId = 0;
    TextAnchor Alignment = TextAnchor::MiddleCenter;
    Color TextColor{0, 0, 0, 1};
    int32_t FontSize = 0;
    // Character by character, within Duration / TextSpeed.
    bool TextOverTime = false;
    float TextSpeed = 1;
    // The scene waits for a tap at the clip's start.
    bool Pause = false;
    // The other actors stay lit.
    bool DisableDucking = false;
    FIELDS(BubblePosition, BubbleColor, TextId, Alignment, TextColor, FontSize, TextOverTime, TextSpeed,
           Pause, DisableDucking);

    float Duration = 0;
    std::string Text;
};

// It goes on typing while its scene is paused.
class TextBubble final : public NarrativeObject {
  public:
    bool SkipAnimation = false;

    void Setup(const DialogueArgs& args);
    bool IsTyping() const { return _args.TextOverTime && !_done && !SkipAnimation; }
    void SetPosition(const glm::vec3& position) { Object().SetLocalPosition(position); }

    void OnEnabled() override;
    void OnUpdate() override;
    void OnDisabled() override;

    FIELDS(_image, _text, _more);

  private:
    OptionalRef<Graphic> _image;
    Ref<UITextReference> _text;
    // Says that a tap leads on: the line stands.
    OptionalRef<SceneObject> _more;

    DialogueArgs _args;
    TypedText _typed;
    double _startTime = 0;
    bool _done = false;
};

// The first one that is made is the stage's.
class NarrativeCamera final : public Component {
  public:
    static constexpr const char* Tag = "IntermezzoCamera";

    static NarrativeCamera* Get() { return s_instance.Get(); }
    Platform::Camera& Camera() const { return Need(Object().Get<Platform::Camera>()); }

    void OnCreated() override {
        if (!s_instance) s_instance = this;
    }

  private:
    static inline Ref<NarrativeCamera> s_instance;
};

// A sound, written as a picture.
class Onomatopoeia final : public Component {
  public:
    OptionalRef<SpriteRenderer> spriteRenderer;
    FIELDS(spriteRenderer);

    void SetPosition(const glm::vec3& position) { Object().SetLocalPosition(position); }
    void SetColor(const Color& color) {
        if (spriteRenderer) spriteRenderer->color = color;
    }
    void SetActive(bool active) { Object().SetActive(active); }
};

// A few pictures in turn, for as long as it is shown.
class Overlay final : public Component {
  public:
    struct FrameData {
        Asset<Platform::Sprite> Sprite;
        Platform::Color Color{1, 1, 1, 1};
        float Angle = 0;
        FIELDS(Sprite, Color, Angle);
    };

    Ref<SpriteRenderer> spriteRenderer;
    int32_t framePerSecond = 10;
    std::vector<FrameData> frames;
    FIELDS(spriteRenderer, framePerSecond, frames);

    void OnEnabled() override;
    void OnUpdate() override;

  private:
    int64_t _lastFrameIndex = -1;
    double _startTime = -1;
};

// Hands a number that clips can move to the shader of a picture.
class Vignette final : public Component {
  public:
    float alphaShift = 0;
    Ref<RawImage> rawImage;
    FIELDS(alphaShift, rawImage);

    void OnLateUpdate() override;
};

}
