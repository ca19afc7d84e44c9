/*
 * Draws the cards of the collection and gives its grids types that a scene can hold. A list item
 * receives its model through Setup in the shared base, which calls Draw here, and Draw hands the
 * data to the card view on the same object. Items that are not owned are drawn as silhouettes.
 */
#include "features/items/collection/CollectionBonusCards.h"

#include "platform/scene/ComponentFields.h"
#include "ui/cards/CardModelBuilder.h"
#include "ui/widgets/lists/GridLayoutListViewController.h"
#include "world/ecs/components/WeaponInfo.h"

namespace Tovanel::UI {

namespace {

// With its level if it is owned, and else as a silhouette.
class CollectionBonusAvatarCardView final : public CardViewBase {
  public:
    void Setup(const CollectionBonusCardModel& model) {
        const bool silhouette = !model.IsContained;
        SetFace(model.Face);
        if (silhouette) {
            const UnknownCardSprite& unknown = Need(CardModelBuilder::Get()).GetUnknownCardSprite();
            // Done after SetFace, so that the unknown background and frame are the last ones set.
            SetBackground(unknown.Background.Shared());
            SetFrame(unknown.Frame.Shared());
        }
        SetSilhouette(silhouette);
        _unknownMark->SetEnabled(silhouette);
        _category->SetEnabled(!silhouette);
        // A level of 0 hides the whole level part, so the "0" that the next line writes is not
        // seen.
        _levelParent->SetActive(model.Level > 0);
        _levelText->SetText(std::to_string(model.Level));
    }

    FIELDS_AFTER(CardViewBase, _unknownMark, _levelParent, _levelText);

  private:
    Ref<Graphic> _unknownMark;
    Ref<SceneObject> _levelParent;
    Ref<TextElement> _levelText;
};

// Adds no behaviour. A template can't be registered as it is, so each list gets a named type, here
// and below.
class CollectionBonusWeaponListViewController final
    : public KeepPositionGridLayoutViewController<std::shared_ptr<CollectionBonusWeaponCardModel>,
                                                  CollectionBonusWeaponListViewItem> {};

class CollectionBonusAvatarListViewController final
    : public KeepPositionGridLayoutViewController<std::shared_ptr<CollectionBonusCardModel>,
                                                  CollectionBonusAvatarListViewItem> {};

COMPONENT(CollectionBonusAvatarCardView);
COMPONENT(CollectionBonusWeaponListViewController);
COMPONENT(CollectionBonusAvatarListViewController);

}

COMPONENT(CollectionBonusWeaponListViewItem);
COMPONENT(CollectionBonusAvatarListViewItem);

void CollectionBonusWeaponListViewItem::Draw(const CollectionBonusWeaponCardModel& model) {
    // The weapon's own level, which may have been raised in its description since the list was made.
    const int32_t level = model.WeaponInfo ? model.WeaponInfo->Level() : 0;
    // Ownership is passed apart from the level, so the card need not read a level of 0 as not
    // owned.
    Need(Object().Get<WeaponCardView>()).SetupCard(model.WeaponModelData, level, model.IsContained);
}

void CollectionBonusAvatarListViewItem::Draw(const CollectionBonusCardModel& model) {
    Need(Object().Get<CollectionBonusAvatarCardView>()).Setup(model);
}

}
