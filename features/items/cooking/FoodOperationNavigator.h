#pragma once

#include "features/items/cooking/SimpleFoodInformation.h"
#include "ui/cards/SelectFrame.h"

namespace Tovanel::UI {

// Goes with the card in hand on a page of slots: the frames on it and on the card below it, a banner that
// tells what can be done, and the panel that tells of its food.
class FoodOperationNavigator final : public Component {
  public:
    enum class OperationType { Click, DragAndDrop };

    void Select(const FoodInformationCardView& card) { Attach(*_selectFrame, card); }
    void HideSelection() { _selectFrame->Hide(); }
    void Hover(const FoodInformationCardView& card) { Attach(*_hoveredFrame, card); }
    void HideHover() { _hoveredFrame->Hide(); }

    void Show(const FoodInformationCardView& card, OperationType operation);
    // The frames too.
    void Hide();

    const Ref<UIButton>& Banner() const { return _topNavigation; }
    SimpleFoodInformation& Information() const { return *_information; }

    FIELDS(_information, _topNavigation, _topNavigationText, _selectFrame, _hoveredFrame, _listFrames);

  private:
    void Attach(SelectFrame& frame, const FoodInformationCardView& card) const;

    Ref<SimpleFoodInformation> _information;
    Ref<UIButton> _topNavigation;
    Ref<TextElement> _topNavigationText;
    Ref<SelectFrame> _selectFrame, _hoveredFrame;
    // Where the frames lie over the list.
    Ref<Rectangle> _listFrames;
};

}
