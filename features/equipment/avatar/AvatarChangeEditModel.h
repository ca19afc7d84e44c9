#pragma once

#include "ui/cards/AvatarCardModel.h"
#include "world/ecs/components/CharacterAvatarInformation.h"

namespace Tovanel::UI {

// The player's outfits while they are being changed, each beside its saved state.
class AvatarChangeEditModel {
  public:
    using Avatar = World::CharacterAvatarInformation;

    struct AvatarSet {
        Avatar Editing, Master;
        bool IsCommitting = false;  // nothing asks for it yet
    };

    // Outfits have no weapon of their own: all are shown with this one.
    AvatarChangeEditModel(size_t currentIndex, const std::vector<Avatar>& sets,
                          World::AvatarPartId mainWeapon);

    size_t CurrentIndex() const { return _currentIndex; }
    const Avatar& CurrentAvatarSet() const { return _avatarSets.at(_currentIndex).Editing; }
    Types::Race CurrentRace() const { return CurrentAvatarSet().Race; }
    // The one that is left keeps its edits. Nothing uses it yet.
    void SelectAvatarSet(size_t index);

    void SetParts(const AvatarCardModel& card);
    // Hair and colours can't be taken off.
    void UnsetParts(const AvatarCardModel& card);
    bool IsSelectedCard(const AvatarCardModel& card) const;

    // Whether the latest change of a part did anything.
    bool IsChanged() const { return _isChanged; }
    // True also after a change that did nothing.
    bool NeedsCommit() const;
    void ResetCurrentAvatarSet();

    void BeginCommit(size_t index) { _avatarSets.at(index).IsCommitting = true; }
    void EndCommit(size_t index);

  private:
    void SetPart(const AvatarCategoryInfo& category, World::AvatarPartId part);

    std::vector<AvatarSet> _avatarSets;
    size_t _currentIndex;
    bool _isChanged = false;
};

// A card of the dressing screen. It shows its item for the race of whichever outfit is being changed.
class AvatarChangeCardModel final : public AvatarCardModel {
  public:
    template <class Model>
    AvatarChangeCardModel(std::shared_ptr<const AvatarChangeEditModel> editModel,
                          std::shared_ptr<Model> model, int64_t obtainedAt = 0)
        : AvatarCardModel(std::move(model), editModel->CurrentRace()),
          EditModel(std::move(editModel)),
          ObtainedAt(obtainedAt) {}

    Types::Race Race() const override { return EditModel->CurrentRace(); }

    const std::shared_ptr<const AvatarChangeEditModel> EditModel;
    const int64_t ObtainedAt;
};

// A screen makes each of its cards once, so the same card is the same object.
using AvatarChangeCard = std::shared_ptr<AvatarChangeCardModel>;
using AvatarChangeCards = std::vector<AvatarChangeCard>;

}
