#pragma once

#include "network/records/Groups.h"
#include "platform/text/TextElement.h"
#include "ui/widgets/AssetImage.h"
#include "ui/widgets/UIButton.h"

namespace Tovanel::UI {

// A party or a group on one line: icon, name, and the comment's beginning.
template <class Record>
class CircleBar : public Component {
  public:
    Delegate<void(const Record&)> OnClickAction;

    void Setup(const Record& src);
    void OnCreated() override;

    FIELDS(_button, _iconView, _nameText, _commentText);

  protected:
    Record _model{.Id = -1};

  private:
    Ref<UIButton> _button;
    Ref<AssetImage> _iconView;
    Ref<TextElement> _nameText, _commentText;
};

// A bar with a mark for what is new.
template <class Record>
class CircleListItem : public CircleBar<Record> {
  public:
    void SetVisiblePlusMark(bool visible) { _plusImage->SetActive(visible); }
    // Nothing uses these yet.
    bool VisiblePlusMark() const { return _plusImage->IsActive(); }
    void VisibleNewArrival(int64_t id) { SetVisiblePlusMark(id == this->_model.Id); }

    FIELDS_AFTER(CircleBar<Record>, _plusImage);

  private:
    Ref<SceneObject> _plusImage;
};

// Each has a template of its name in ui/social.
// Nothing uses it yet.
class GroupBarMiniView final : public CircleBar<Types::Group> {};
class GroupListItem final : public CircleListItem<Types::Group> {};
class PartyListItem final : public CircleListItem<Types::PartyGroup> {};

extern template class CircleBar<Types::Group>;
extern template class CircleBar<Types::PartyGroup>;

}
