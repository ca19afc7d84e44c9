#pragma once

#include "platform/text/TextElement.h"
#include "platform/ui/Layout.h"
#include "platform/ui/Rectangle.h"
#include "ui/cards/sorting/SortFilter.h"
#include "ui/widgets/UIButton.h"

namespace Tovanel::UI {

// Puts the item of this index into a grid that fills the width of `content`, and gives the height down to it.
float PlaceInGrid(Rectangle& item, const Rectangle& content, size_t index, const FilterGroup& grid);

// One element in the filter editor. It holds a copy of the choice until the player applies it.
class FilterItemViewBase : public Component {
  public:
    virtual void Setup(const std::string& displayText, FilterValue::Item value) = 0;
    virtual void SetValueDisable(bool disable) = 0;
    const FilterValue::Item& ValueItem() const { return _valueItem; }

    Delegate<void()> NotifyClickHandler;

  protected:
    FilterValue::Item _valueItem;
};

// A group in the filter editor, which folds.
class FilterGroupView final : public Component {
  public:
    void Setup(const FilterGroup& group, const FilterValue& value);
    // As the player has set it.
    FilterValue Value() const;

    void OnCreated() override;

    FIELDS(_normalItemTemplate, _checkItemTemplate, _gateButton, _showAllButton, _hideAllButton, _groupName,
           _arrow, _situationMarks, _panel, _elements);

  private:
    enum class Situation { AllFilter, SomeFilter, NoFilter };

    Situation AnalyzeSituation() const;
    void SwitchButtonSetup();
    void OnClickGate();
    void OnClickShowAll() { SetAllDisabled(false); }
    void OnClickHideAll() { SetAllDisabled(true); }
    void SetAllDisabled(bool disable);

    // An element as a picture, and as a check box.
    Asset<SceneObject> _normalItemTemplate, _checkItemTemplate;
    Ref<UIButton> _gateButton, _showAllButton, _hideAllButton;
    Ref<TextElement> _groupName;
    Ref<SceneObject> _arrow;
    // One for each Situation.
    std::vector<Ref<SceneObject>> _situationMarks;
    Ref<LayoutElement> _panel;
    Ref<Rectangle> _elements;

    int32_t _id = 0;
    std::vector<Ref<FilterItemViewBase>> _itemViews;
    float _openHeight = 0;
    bool _isOpen = true;
    Animation _fold;
};

}
