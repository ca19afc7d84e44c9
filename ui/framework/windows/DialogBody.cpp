/*
 * Fills in a dialog's comment and works out how much room the body takes. An empty comment leaves
 * the text as it was and the height at 0.
 */
#include "ui/framework/windows/DialogBody.h"

#include "platform/scene/ComponentFields.h"
#include "platform/text/RichText.h"

namespace Tovanel::UI {

COMPONENT(DefaultDialogBody);

void DefaultDialogBody::Setup(int32_t, const std::string& comment,
                              const std::vector<FormatArgument>& commentFormatParameter,
                              float maxWindowSize) {
    _size = {_comment->GetRectangle().Width(), 0};
    if (comment.empty()) return;
    _comment->SetText(commentFormatParameter.empty() ? comment : Format(comment, commentFormatParameter));
    // Rich text has an outline that reaches beyond its lines.
    const float height = _comment->PreferredHeight() + (_comment.IsExactly<RichText>() ? 4 : 0);
    _comment->GetRectangle().SetHeight(height);
    // With a maximum of 300, a text of 500 gives 300 and scrolls elastically; one of 200 gives 200
    // and is clamped.
    _size.y = std::min(height, maxWindowSize);
    _scrollRect->movement = height <= maxWindowSize ? ScrollMovement::Clamped : ScrollMovement::Elastic;
}

}
