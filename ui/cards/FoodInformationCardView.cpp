/*
 * Draws one card from its model. Setup swaps the model and its subscription, runs the callback,
 * and leaves the face and the amount to two helpers. The model's NotifyUpdate leads back into
 * Setup with the same model, so its steps have to bear being repeated.
 */
#include "ui/cards/FoodInformationCardView.h"

#include "ui/cards/CardModelBuilder.h"

namespace Tovanel::UI {

COMPONENT(FoodInformationCardView);

void FoodInformationCardView::Setup(FoodInformationModel::Ptr model) {
    // Compared before _model is replaced. UpdateView comes back here with the same model, also
    // from within its event, and must leave the running subscription alone.
    if (model != _model)
        _updates = model ? model->NotifyUpdate.Add(Bind<&FoodInformationCardView::UpdateView>(this))
                         : Subscription();
    _model = std::move(model);
    // Runs for a null model too, so the callback has to check Model().
    ActionOnSetup(*this);
    _alphaGroup->SetAlpha(_model ? 1 : 0);
    if (!_model) return;
    Object().SetActive(true);
    ShowFace();
    _equippedMark->SetActive(DeckType == Deck::Stock && _model->Equipped);
    _notificationMark->SetActive(_model->IsUpdate);
    UpdateAmountView();
}

void FoodInformationCardView::ShowFace() {
    const CardModelBuilder& builder = Need(CardModelBuilder::Get());
    const bool isFood = _model->Type == Types::RecipeType::Food;
    // For a recipe, MasterId is the id of what it makes, so the card shows the product's face.
    if (const auto face = CardFace::Of(isFood ? Types::ItemCategory::Food : Types::ItemCategory::FoodMaterial,
                                       _model->MasterId))
        SetFace(*face);
    if (IsSilhouette) {
        const UnknownCardSprite& unknown = builder.GetUnknownCardSprite();
        SetBackground((_model->ShowAsRecipe ? unknown.RecipeBackground : unknown.FoodBackground).Shared());
        SetFrame((_model->ShowAsRecipe ? unknown.RecipeFrame : unknown.Frame).Shared());
    } else if (isFood && _model->ShowAsRecipe) {
        const CardRaritySprite& rarity = builder.GetCardRaritySprite(_model->Rarity);
        SetBackground(rarity.FoodRecipeBackground.Shared());
        SetFrame(rarity.FoodRecipeFrame.Shared());
    }
    SetSilhouette(IsSilhouette);
    _category->SetEnabled(!IsSilhouette);
    _unknownMark->SetEnabled(IsSilhouette);
}

void FoodInformationCardView::UpdateAmountView() {
    if (!_model) return;
    // The callback takes over the visibility of the text as well as its content.
    if (AmountTextAction) return AmountTextAction(*_amountText, *_model);
    // An amount of 0 is still shown; a negative one hides the text.
    _amountText->SetEnabled(_model->Amount >= 0 && !IsSilhouette);
    _amountText->SetText(std::to_string(_model->Amount));
}

}
