#pragma once

#include <array>

#include "platform/text/PlainText.h"
#include "platform/ui/Rectangle.h"
#include "ui/cards/CardViewBase.h"
#include "world/mediators/currency/PlayerExperienceMaterialBagMediator.h"

namespace Tovanel::UI {

// A stack of the material that levels weapons.
class ExperienceCardView final : public CardViewBase {
  public:
    // Writes in place of the plain amount.
    Delegate<void(PlainText&, const Types::ExperienceMaterial&)> AmountTextAction;

    // None hides the card.
    void Setup(std::optional<Types::ExperienceMaterial> stack);
    void UpdateAmountView();
    const std::optional<Types::ExperienceMaterial>& Model() const { return _model; }

    FIELDS_AFTER(CardViewBase, AS(_textAmount, "amountText"));

  private:
    Ref<PlainText> _textAmount;
    std::optional<Types::ExperienceMaterial> _model;
};

// A level, and how far it is to the next.
class LvExpView final : public Component {
  public:
    using Prediction = World::PredictConsumeExperienceResult;

    void SetupAsMaxLevel(int32_t level);
    void Setup(int32_t level, int64_t experience, int64_t required);
    // What one more piece makes of `before`; a level above the current one has colours of its own.
    void Setup(int32_t currentLevel, const Prediction& before, const Prediction& after);

    FIELDS(_textLv, _textExp, _expRoot, _expDueLabel, _expMaxLabel, _layers);

  private:
    // How far each is filled; none is hidden.
    using Fills = std::array<std::optional<float>, 4>;
    void Show(int32_t level, std::optional<int64_t> remaining, const Fills& fills);

    Ref<TextElement> _textLv, _textExp;
    Ref<SceneObject> _expRoot, _expDueLabel, _expMaxLabel;
    // From the back: the experience, what there was of it before, a level that is passed, the level reached.
    std::vector<Ref<Rectangle>> _layers;
};

}
