#pragma once

#include "ui/widgets/AssetImage.h"
#include "ui/widgets/UIButton.h"
#include "ui/widgets/input/EditBoxes.h"

namespace Tovanel::UI {

// Icon, name and comment of a party or a group. What is typed counts only once its window has set it.
class CircleSheet final : public Component {
  public:
    Delegate<void(const std::string&)> OnNameTyped;
    // For a text that differs from the one that counts; a comment is cut to its three lines.
    Delegate<void(const std::string&)> OnNameEntered, OnCommentEntered;
    Delegate<void()> OnClickIcon;

    const std::string& Name() const { return _name; }
    const std::string& TypedName() const { return _editName->String(); }
    const std::string& Comment() const { return _comment; }
    int32_t Icon() const { return _icon; }
    void SetName(std::string name);
    // What was typed stays to be corrected.
    void RefuseName() { _name.clear(); }
    void SetComment(std::string comment);
    // Another member has changed it. What the player has written and not sent stays.
    void RenewComment(std::string comment);
    void SetIcon(int32_t icon);

    struct Editable {
        bool Name = false, Comment = false, Icon = false;
    };
    void SetEditable(Editable editable);

    void OnCreated() override;

    FIELDS(_iconButton, _groupIconView, _iconMark, _editName, _editComment, _nameCounter, _commentCounter,
           _noComment);

  private:
    Ref<UIButton> _iconButton;
    Ref<AssetImage> _groupIconView;
    Ref<SceneObject> _iconMark;
    Ref<UIEditBox> _editName, _editComment;
    Ref<TextElement> _nameCounter, _commentCounter;
    // Says that nobody has written one, to those who can't.
    Ref<SceneObject> _noComment;

    std::string _name, _comment;
    int32_t _icon = 0;
    bool _isCommentRenewed = false;  // since the player last left its field
};

}
