#pragma once

#include "data/masterdata/Weapons.h"
#include "platform/motion/Animation.h"
#include "platform/scene/ComponentFields.h"
#include "platform/text/RichText.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Rectangle.h"
#include "ui/widgets/AssetImage.h"
#include "world/mediators/talk/ChatSubstance.h"

namespace World {

using namespace Platform;

// What floats over a unit for a while and then fades. Shown again meanwhile, it begins anew. Over one who
// stands at the edge of the screen it moves aside, so that all of it can be read.
class BalloonView : public Component {
  public:
    // Once, when it has faded.
    Delegate<void()> OnShowCompleted;

    void OnLateUpdate() override;
    void OnDisabled() override { _animation.Kill(); }

    // From where it hangs, and as if it had already come to rest. Empty until it is shown.
    Rect Place() const;

    FIELDS(_canvasGroup);

  protected:
    void ShowFor(double seconds, Rectangle& body, const Animation& entrance = {});

  private:
    Ref<CanvasGroup> _canvasGroup;
    Ref<Rectangle> _body;
    Animation _animation;
};

// The name of the skill that a unit begins, below its reading.
class HeadUpDisplaySkillBalloonView final : public BalloonView {
  public:
    using Style = Data::SkillBalloonTable::SkillBalloon;

    void Show(const Style& style, const std::string& skillName, const std::string& skillNameKana,
              int32_t skillLevel);

    FIELDS_AFTER(BalloonView, _background, _nameText, _kanaText);

  private:
    void SetStyle(const Style& style);

    Ref<Image> _background;
    Ref<RichText> _nameText, _kanaText;
    int32_t _lastStyleId = -1;
};

// The beginning of what a character has just said, or its stamp, in the colour of the room.
class HeadUpDisplayChatBalloonView final : public BalloonView {
  public:
    static constexpr int MaxMessageLength = 12;
    // On one line, and cut.
    static std::string Shortened(std::string message);

    void Show(TalkType type, const std::string& message, bool isPlayer);
    void Show(TalkType type, int32_t stampId, bool isPlayer);

    FIELDS_AFTER(BalloonView, _background, _arrow, _text, _stamp, _offsetMessage, _offsetStamp);

  private:
    void ShowAround(glm::vec2 size, TalkType type, bool isPlayer);

    Ref<Graphic> _background, _arrow;
    Ref<TextElement> _text;
    Ref<Tovanel::UI::AssetImage> _stamp;
    // How much larger than its contents the balloon is.
    glm::vec2 _offsetMessage{}, _offsetStamp{};
};

}
