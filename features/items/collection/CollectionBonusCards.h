#pragma once

#include "features/items/collection/CollectionLists.h"
#include "platform/ui/touch/PointerEvent.h"
#include "ui/cards/WeaponCardView.h"
#include "ui/widgets/lists/ListViewItem.h"

namespace Tovanel::UI {

// What the cards of the collection share: the mark of what is new, and the tap.
template <class Model>
class CollectionBonusListViewItem : public ListViewItem<std::shared_ptr<Model>>, public TakesPointerClick {
  public:
    Delegate<void(const CollectionBonusCardModel&)> ActionOnClick;

    void Setup(const std::shared_ptr<Model>& model) final {
        ListViewItem<std::shared_ptr<Model>>::Setup(model);
        _notificationMark->SetActive(model->IsUpdate);
        Draw(*model);
    }
    void OnPointerClick(PointerEvent&) final { ActionOnClick(*this->Data()); }

    FIELDS(_notificationMark);

  private:
    virtual void Draw(const Model& model) = 0;

    Ref<SceneObject> _notificationMark;
};

// ui/items/collection/WeaponItem.
class CollectionBonusWeaponListViewItem final
    : public CollectionBonusListViewItem<CollectionBonusWeaponCardModel> {
    void Draw(const CollectionBonusWeaponCardModel& model) override;
};

// An armor, an accessory or a relic: ui/items/collection/AvatarItem.
class CollectionBonusAvatarListViewItem final : public CollectionBonusListViewItem<CollectionBonusCardModel> {
    void Draw(const CollectionBonusCardModel& model) override;
};

}
