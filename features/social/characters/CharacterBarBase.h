#pragma once

#include "platform/text/TextElement.h"
#include "ui/cards/sorting/CharacterCatalog.h"
#include "ui/widgets/FaceIconView.h"
#include "ui/widgets/UIButton.h"

namespace Tovanel::UI {

// What every one-line card of another player has: face, name, job and level, and the comment's beginning.
class CharacterBarBase : public Component {
  public:
    Delegate<void(const SimpleProfilePlus&)> OnClickAction;

    const SimpleProfilePlus& Model() const { return _model; }
    // The face is still being made. Nothing uses it yet.
    bool IsWork() const { return _faceIcon->IsWork(); }

    void OnCreated() override;

    FIELDS(_button, _faceIcon, _jobImage, _nameText, _levelText, _commentText);

  protected:
    enum class JobIcon { Plain, WithBase };
    void Show(const SimpleProfilePlus& src, JobIcon jobIcon, std::string_view jobLevelPrefix);

  private:
    Ref<UIButton> _button;
    Ref<FaceIconView> _faceIcon;
    Ref<Image> _jobImage;
    Ref<TextElement> _nameText, _levelText, _commentText;
    SimpleProfilePlus _model;
};

// As much of a player's comment as one line of this text takes.
void ShowOnOneLine(TextElement& text, const std::string& comment);

}
