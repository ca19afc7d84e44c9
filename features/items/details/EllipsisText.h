#pragma once

#include "platform/text/TextElement.h"
#include "ui/cards/ItemOrders.h"

namespace Tovanel::UI {

// Beside a text: cuts what doesn't fit into its box, and offers all of it by a button.
class EllipsisText final : public Component, public ITextDescriptionOrderGet {
  public:
    void SetTextWithEllipsis(std::string text);
    TextDescriptionOrder GetTextDescriptionOrder() override;

    void OnCreated() override;
    void OnLateUpdate() override;

    FIELDS(_buttonAllTextView);

  private:
    TextElement& Text() const { return Need(Object().Get<TextElement>()); }
    void OnTextChanged();
    void DoEllipsis();
    Routine<> OnClickAllTextButton();

    Ref<UIButton> _buttonAllTextView;
    std::string _whole, _shown;
    glm::vec2 _fittedSize{};
};

}
