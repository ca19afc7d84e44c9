#pragma once

#include <string>

#include "platform/scene/Component.h"
#include "platform/ui/Rectangle.h"
#include "ui/widgets/input/InputField.h"
#include "world/mediators/talk/ChatSubstance.h"

namespace Tovanel::UI {

using namespace Platform;

// One row of a chat stream.
class ChatListItemViewBase : public Component {
  public:
    // In the order of a list's templates.
    enum class ItemType { OwnChat, OthersChat, OwnStamp, OthersStamp, Date, Unread, Overflow, System };
    static ItemType ItemTypeOf(const World::ChatSubstance& substance);

    virtual void Setup(const World::ChatSubstance& data) = 0;
    // A tap on the row; only those of other players take any.
    Delegate<void(const World::ChatSubstance&)> OnClickAction;

  protected:
    static std::string TimeHHMM(int64_t time);
    // For a text that fills its balloon but for an inset.
    static glm::vec2 CalcBalloonSize(TextElement& textSpeech, const std::string& str);
    static void ApplyTextToChat(Rectangle& background, TextElement& textSpeech, const std::string& str,
                                float minHeight);
    // As high as these are together.
    void FitRowAround(std::initializer_list<const Rectangle*> parts);
};

// A balloon of the player's that can be written in.
class ChatListItemViewBarInputField final : public ChatListItemViewBase {
  public:
    static std::string ToRestrictRowCount(const std::string& text, int lineMax);

    void Setup(const World::ChatSubstance& data) override;
    const std::string& Message() const { return _inputField->Text(); }
    Event<const std::string&>& OnChangedInputText() const { return _inputField->OnValueChanged; }

    void OnCreated() override;
    FIELDS(_balloon, _inputField, _timeText, _restrictRowCount, _minSize, _tint);

  private:
    void OnChangedText(const std::string& text);

    Ref<Graphic> _balloon;
    Ref<Utility::InputField> _inputField;
    Ref<TextElement> _timeText;
    int32_t _restrictRowCount = 5;
    glm::vec2 _minSize{};
    float _tint = 0;
    std::string _former;
};

}
