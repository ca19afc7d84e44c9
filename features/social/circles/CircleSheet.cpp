/*
 * Keeps the name, comment and icon that count apart from what stands in the edit boxes. The
 * setters change both; typing moves only the counters and tells the window of the name. When a
 * field is left with a different text, the sheet reports it and keeps its own value until the
 * window calls a setter.
 */
#include "features/social/circles/CircleSheet.h"

#include "features/social/GroupUtility.h"
#include "platform/core/Text.h"
#include "platform/scene/ComponentFields.h"
#include "ui/widgets/Wire.h"
#include "ui/widgets/helpers/UsualUtility.h"

namespace Tovanel::UI {

COMPONENT(CircleSheet);

namespace {

constexpr int NameLimit = 16, CommentLimit = 90, CommentLines = 3;

// Counts UTF-16 units, so an emoji outside the basic plane counts as two: alone in the name field
// it reads 2/16.
void Count(const UIEditBox& box, TextElement& counter) {
    counter.SetText(Format("{0}/{1}", Utf16Length(box.String()), box.InputField().CharacterLimit()));
}

void Show(UIEditBox& box, TextElement& counter, const std::string& text) {
    box.SetString(text);
    Count(box, counter);
}

// Who can't edit sees only the text, with neither placeholder nor counter.
void Allow(UIEditBox& box, TextElement& counter, bool editable) {
    box.SetInteractable(editable);
    Need(box.InputField().Placeholder()).Object().SetActive(editable);
    counter.Object().SetActive(editable);
}

}

void CircleSheet::OnCreated() {
    Wire(_iconButton, [this] { OnClickIcon(); });
    // The counters show these limits, so they are set before any text is.
    _editName->InputField().SetCharacterLimit(NameLimit);
    _editComment->InputField().SetCharacterLimit(CommentLimit);
    _editComment->InputField().SetLineLimit(CommentLines);
    _editName->OnValueChangeAction = [this](const std::string& text) {
        Count(*_editName, *_nameCounter);
        if (OnNameTyped) OnNameTyped(text);
    };
    _editComment->OnValueChangeAction = [this](const std::string&) {
        Count(*_editComment, *_commentCounter);
    };
    // RefuseName empties `_name`, so a refused name left unchanged in the field still differs and
    // is reported again.
    _editName->OnEndEditAction = [this](const std::string& text, bool wasCancel) {
        if (!wasCancel && text != _name) OnNameEntered(text);
    };
    // Each end of editing clears the renewal mark, whether it was cancelled or not.
    _editComment->OnEndEditAction = [this](const std::string& text, bool wasCancel) {
        // A cancelled field goes back to the words with which it began: sent with the next edit, they would
        // undo the other member's.
        if (std::exchange(_isCommentRenewed, false) && wasCancel) return SetComment(_comment);
        if (wasCancel || text == _comment) return;
        PlainText& lines = Need(_editComment->InputField().TextComponent());
        OnCommentEntered(UsualUtility::TrimStringByLinage(lines, text, CommentLines));
    };
}

void CircleSheet::SetName(std::string name) { Show(*_editName, *_nameCounter, _name = std::move(name)); }

void CircleSheet::SetComment(std::string comment) {
    Show(*_editComment, *_commentCounter, _comment = std::move(comment));
    // Shown only for an empty comment that the player can't write himself. SetEditable works it
    // out too, so the two may be called in either order.
    _noComment->SetActive(_comment.empty() && !_editComment->Interactable());
}

void CircleSheet::RenewComment(std::string comment) {
    if (comment == _comment) return;
    // The former comment tells whether the player has typed. If "Hi" becomes "Hello", a box that
    // still reads "Hi" takes the new text, while "Hi all" stays. `_comment` is "Hello" in both
    // cases, so later edits are compared with that.
    const std::string former = std::exchange(_comment, std::move(comment));
    _isCommentRenewed = true;
    if (_editComment->String() == former) SetComment(_comment);
}

void CircleSheet::SetIcon(int32_t icon) { _groupIconView->Setup(GroupUtility::IconAddress(_icon = icon)); }

void CircleSheet::SetEditable(Editable editable) {
    Allow(*_editName, *_nameCounter, editable.Name);
    Allow(*_editComment, *_commentCounter, editable.Comment);
    _noComment->SetActive(_comment.empty() && !editable.Comment);
    _iconButton->SetInteractable(editable.Icon);
    _iconMark->SetActive(editable.Icon);
}

}
