#pragma once

#include "platform/text/TextElement.h"
#include "platform/ui/CanvasGroup.h"
#include "ui/cards/CardViewBase.h"
#include "ui/cards/DragAndDropObject.h"
#include "ui/cards/FoodInformationModel.h"

namespace Tovanel::UI {

// A food, a material or a recipe; ui/cards/FoodInformationCard is one. It follows its model's NotifyUpdate.
class FoodInformationCardView : public CardViewBase, public IDraggableItem {
  public:
    // What the card is on the page of the food deck.
    ENUM(Deck, (None, 0), (Equip, 1), (Stock, 2), (Floating, 3));

    // Without a model the card can't be seen.
    void Setup(FoodInformationModel::Ptr model);
    void UpdateView() { Setup(_model); }
    void UpdateAmountView();
    const FoodInformationModel::Ptr& Model() const { return _model; }

    // Nothing uses it yet.
    bool RaycastTarget() const { return _alphaGroup->TakesHits(); }
    void SetRaycastTarget(bool takesHits) { _alphaGroup->SetTakesHits(takesHits); }

    bool IsDraggable() const override { return _isDraggable && _model; }
    void SetIsDraggable(bool isDraggable) { _isDraggable = isDraggable; }
    bool IsClickable() const override { return true; }
    ScrollView* ScrollRect() const override { return _scrollRect.Get(); }
    void SetScrollRect(ScrollView* scrollRect) { _scrollRect = scrollRect; }

    // Called with the new model in place, before anything is drawn.
    Delegate<void(FoodInformationCardView&)> ActionOnSetup;
    // Writes the amount in the card's stead.
    Delegate<void(TextElement&, const FoodInformationModel&)> AmountTextAction;
    bool IsSilhouette = false;
    Deck DeckType = Deck::None;

    FIELDS_AFTER(CardViewBase, _alphaGroup, _amountText, _unknownMark, _equippedMark, _notificationMark);

  private:
    void ShowFace();

    Ref<CanvasGroup> _alphaGroup;
    Ref<TextElement> _amountText;
    Ref<Graphic> _unknownMark;
    Ref<SceneObject> _equippedMark, _notificationMark;
    FoodInformationModel::Ptr _model;
    Subscription _updates;
    bool _isDraggable = false;
    Ref<ScrollView> _scrollRect;
};

}
