#pragma once

#include "platform/core/Format.h"
#include "platform/text/TextElement.h"
#include "platform/ui/controls/ScrollView.h"

namespace Tovanel::UI {

using namespace Platform;

// What stands between a dialog's title and its buttons. It is as wide as the dialog has room when it is set
// up.
class IDialogBody {
  public:
    virtual void Setup(int32_t dialogId, const std::string& comment,
                       const std::vector<FormatArgument>& commentFormatParameter, float maxWindowSize) = 0;
    virtual glm::vec2 BodySize() const = 0;
    // More room than usual above and below it.
    virtual float UpperSpace() const { return 0; }
    virtual float LowerSpace() const { return 0; }

  protected:
    ~IDialogBody() = default;
};

// The comment, plain or rich as its label is; it scrolls where it is too long.
class DefaultDialogBody final : public Component, public IDialogBody {
  public:
    void Setup(int32_t dialogId, const std::string& comment,
               const std::vector<FormatArgument>& commentFormatParameter, float maxWindowSize) override;
    glm::vec2 BodySize() const override { return _size; }

    FIELDS(_comment, _scrollRect);

  private:
    Ref<TextElement> _comment;
    Ref<ScrollView> _scrollRect;

    glm::vec2 _size{0};
};

}
