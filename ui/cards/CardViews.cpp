/*
 * Fills the plain card for food, avatars and items of any category. Food and avatar cards keep
 * their model; an item card resolves its face on each Setup and keeps none.
 */
#include "ui/cards/CardViews.h"

#include "ui/cards/CardModelBuilder.h"

namespace Tovanel::UI {

COMPONENT(FoodCardViewBase);
COMPONENT(AvatarCardView);
COMPONENT(ItemCardView);

void FoodCardViewBase::SetupCardModel(int32_t masterFoodId) {
    // An ID without a model clears the one held, so ShowIcon hides the icon. The overload below
    // ignores null instead.
    _cardModel = Need(CardModelBuilder::Get()).GetFoodCardModel(masterFoodId);
    UpdateView();
    ShowIcon();
}

void FoodCardViewBase::SetupCardModel(std::shared_ptr<FoodCardModel> model) {
    if (!model) return;
    _cardModel = std::move(model);
    UpdateView();
    ShowIcon();
}

void FoodCardViewBase::ShowIcon() {
    if (!_cardModel) return HideIcon();
    SetIcon(_cardModel->FoodIconPath());
}

void FoodCardViewBase::UpdateView() {
    if (!_cardModel) return;
    const FoodCardModel::CardVisualData& visual = _cardModel->Visual;
    SetVisual({visual.Background, visual.CardFrame, visual.TransparentCategory});
}

void AvatarCardView::Setup(std::shared_ptr<AvatarCardModel> data) {
    _model = std::move(data);
    // Reads _model, since data has been moved from.
    SetFace({Need(_model).Visual(), _model->IconPath()});
}

bool ItemCardView::Setup(Types::ItemCategory category, int32_t masterId, int64_t amount, Types::Race race) {
    const std::optional<CardFace> face = CardFace::Of(category, masterId, race);
    if (face) {
        SetFace(*face);
    } else if (const CardModelBuilder* builder = CardModelBuilder::Get()) {
        const UnknownCardSprite& unknown = builder->GetUnknownCardSprite();
        // With no path and no sprite, the icon is cleared too.
        SetFace({{unknown.Background.Shared(), unknown.Frame.Shared(), nullptr}, {}});
    }
    // An amount of 1 writes nothing, 3 writes ×3.
    _amountText->SetText(amount > 1 ? Format("×{0:N0}", amount) : "");
    return face.has_value();
}

}
