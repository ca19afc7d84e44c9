#pragma once

#include "features/equipment/deck/WeaponDeckEditCardView.h"
#include "features/equipment/deck/WeaponDeckModel.h"

namespace Tovanel::UI {

// Says what the slots take: the classes for the main weapon, and a caption over each lead slot.
class WeaponDeckSlotNameView final : public Component {
  public:
    void Setup(const std::vector<Types::WeaponClass>& equippableMainWeaponClasses, size_t leadSlotCount);
    void Cleanup() { _mainWeaponClassRoot->DestroyChildren(); }

    FIELDS(_weaponClassIconTemplate, _mainWeaponClassRoot, _leadSlots);

  private:
    Asset<SceneObject> _weaponClassIconTemplate;
    Ref<SceneObject> _mainWeaponClassRoot;
    // Its children are the captions.
    Ref<SceneObject> _leadSlots;
};

// Icon, name and level of the job whose deck is edited.
class WeaponDeckJobInfoView final : public Component {
  public:
    void Setup(int32_t masterJobId, int32_t level);

    FIELDS(_jobIcon, _jobLevelText, _jobNameText);

  private:
    Ref<Image> _jobIcon;
    Ref<TextElement> _jobLevelText, _jobNameText;
};

// The cards of one deck, whose events it passes on: ui/equipment/deck/Deck.
class WeaponDeckView final : public Component, public DeckCardEvents {
  public:
    void ApplyDeckModel(std::shared_ptr<WeaponDeckModel> editDeckModel, bool playAnimation);
    const std::shared_ptr<WeaponDeckModel>& EditDeckModel() const { return _editDeckModel; }
    // Nothing uses it yet.
    DeckCardView& MainWeaponView() const { return *_mainWeaponView; }
    // Null for a card that is not of this deck.
    DeckCardView* FindView(const DeckCard& card) const;

    void OnCreated() override { Adopt(*_mainWeaponView); }

    FIELDS(_deckScrollRect, _mainWeaponView, _leadHolder, _subHolder, _frameHolder, _weaponCardViewTemplate,
           _leadWeaponFrameTemplate, _slotNameView, _cardPerRow);

  private:
    static constexpr float RefreshCardRowSpeed = 0.05f, RefreshCardColumnSpeed = 0.02f;

    void Adopt(DeckCardView& view);
    void ShowCards(const DeckCards& cards, std::vector<Ref<DeckCardView>>& views, SceneObject& holder);
    std::vector<Ref<DeckCardView>> Views() const;
    float RefreshDelay(int32_t index) const;
    Routine<> PlayRefreshAnimation();

    Ref<ScrollView> _deckScrollRect;
    Ref<DeckCardView> _mainWeaponView;
    Ref<SceneObject> _leadHolder, _subHolder, _frameHolder;
    Asset<DeckCardView> _weaponCardViewTemplate;
    Asset<Rectangle> _leadWeaponFrameTemplate;
    Ref<WeaponDeckSlotNameView> _slotNameView;
    int32_t _cardPerRow = 5;

    std::shared_ptr<WeaponDeckModel> _editDeckModel;
    std::vector<Ref<DeckCardView>> _leadWeaponViews, _subWeaponViews;
    std::vector<Ref<Rectangle>> _leadWeaponFrames;
    RoutineSlot _refresh;
};

// Null where the job lacks a master row.
const Data::JobVisualTable::JobVisualRecord* FindJobVisual(int32_t masterJobId);

}
