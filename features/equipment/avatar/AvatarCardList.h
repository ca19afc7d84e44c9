/*
 * Declares a grid of avatar cards whose clicks reach the outside as one event on the list. An item
 * joins a clickable card view to a select frame, and the list drives both: it passes on the clicks
 * of the views it builds and switches the frames by the worn cards it was last given.
 */
#pragma once

#include "features/equipment/avatar/AvatarChangeEditModel.h"
#include "ui/cards/CardViews.h"
#include "ui/widgets/lists/GridLayoutListViewController.h"

namespace Tovanel::UI {

class AvatarChangeCardView final : public AvatarCardView {
  public:
    Event<const AvatarChangeCard&> NotifyClickAvatarChangeCardView;

    void OnCreated() override;
};

class AvatarChangeCardViewItem final : public ListViewItem<AvatarChangeCard> {
  public:
    void Setup(const AvatarChangeCard& card) override;
    void SetSelected(bool isSelected) { _selectFrame->SetActive(isSelected); }
    AvatarChangeCardView& CardView() const { return *_cardView; }

    FIELDS(_cardView, _selectFrame);

  private:
    Ref<AvatarChangeCardView> _cardView;
    Ref<SceneObject> _selectFrame;
};

// The cards to choose from, with a frame around those that are worn.
class AvatarCardList final : public GridLayoutListViewController<AvatarChangeCard, AvatarChangeCardViewItem> {
  public:
    Event<const AvatarChangeCard&> NotifyClickAvatarChangeCardView;

    void SelectCard(AvatarChangeCards worn);

  private:
    AvatarChangeCardViewItem* BuildItem(const AvatarChangeCardViewItem& original,
                                        SceneObject& parent) override;
    void UpdateItem(AvatarChangeCardViewItem& item, int32_t dataIndex) override;
    void Frame(AvatarChangeCardViewItem& item) const;

    // Kept after SelectCard returns, since UpdateItem needs it whenever an item takes another
    // card.
    AvatarChangeCards _selectedModels;
};

}
