#pragma once

#include <array>

#include "features/equipment/deck/WeaponDeckEditCardView.h"
#include "ui/widgets/UIButton.h"

namespace Tovanel::UI {

// Explains the card in hand: what to do with it, its skill, and how it compares with the main weapon.
class WeaponDeckOperationNavigator final : public Component {
  public:
    ENUM(OperationType, (Click, 0), (DragAndDrop, 1));

    // Without a main weapon it says that the card can't be one; without an action it has no detail button.
    void Show(const DeckCard::Ptr& card, const WeaponPtr& mainWeaponInfo,
              Delegate<void()> onClickWeaponInformationDetail, OperationType operationType);
    void Hide();

    void OnCreated() override;

    FIELDS(AS(_topNavigationAnimation, "topNavigation"), AS(_weaponInformationAnimation, "weaponInformation"),
           AS(_buttonMountAnimation, "buttonMount"), AS(_stockItemMaskAnimation, "stockItemMask"),
           _topNavigationText, _cardView, _weaponName, _weaponClass, _skillName, _skillNameKana, _skillSchool,
           _skillElement, _skillDescription, _equippedWeaponCounter, _cantEquipForMainWeapon, _detailButton,
           _statusRoot, _statusValues, _visualSettings);

  private:
    struct StatusVisualSettings {
        Color UpColor, DownColor, NormalColor;
        FIELDS(UpColor, DownColor, NormalColor);
    };

    void OnClickWeaponInformationDetail() { _onClickWeaponInformationDetail(); }
    void ShowWeapon(const DeckCard& card);
    void ShowComparison(const World::WeaponInfo& weapon, const WeaponPtr& mainWeaponInfo);
    std::string ParameterText(int64_t before, int64_t after) const;

    Ref<UIAnimation> _topNavigationAnimation, _weaponInformationAnimation, _buttonMountAnimation,
        _stockItemMaskAnimation;
    Ref<TextElement> _topNavigationText, _weaponName, _skillName, _skillNameKana, _skillSchool,
        _skillDescription, _equippedWeaponCounter;
    Ref<DeckCardView> _cardView;
    Ref<Image> _weaponClass, _skillElement;
    Ref<SceneObject> _cantEquipForMainWeapon, _statusRoot;
    Ref<UIButton> _detailButton;
    // In the order of StatusParamType.
    std::array<Ref<TextElement>, 6> _statusValues;
    StatusVisualSettings _visualSettings;

    Delegate<void()> _onClickWeaponInformationDetail;
};

}
