/*
 * Fills the panel that explains one deck card. Show picks the hint, starts the animations, writes
 * the weapon's name, class and skill, then compares its status values with those of the weapon
 * passed as the main one. The detail callback given to Show is kept until the next call, and the
 * button runs whichever one is held. Hide plays out the parts that are showing.
 */
#include "features/equipment/deck/WeaponDeckOperationNavigator.h"

#include "features/items/details/DescriptionTextReference.h"
#include "ui/cards/CardModelBuilder.h"
#include "ui/cards/UiCommonText.h"
#include "ui/widgets/Wire.h"
#include "ui/widgets/helpers/UsualUtility.h"

namespace Tovanel::UI {

COMPONENT(WeaponDeckOperationNavigator);

namespace {

using Text = UiTextOf<UiTextType::UiWeaponDeckText>;

constexpr int32_t ClickHint = 10010000, DragAndDropHint = 10010001, EquippedWeaponCountFormat = 10021002;
// The first takes a colour and the new value; the other two take a colour and the size of the
// change, and are appended to it.
constexpr int32_t NormalParameterFormat = 10021003, UpParameterFormat = 10021004,
                  DownParameterFormat = 10021005;

}

void WeaponDeckOperationNavigator::OnCreated() {
    // Wired once; the handler reads the stored delegate at each click, so Show can replace the
    // action without wiring the button again.
    Wire(_detailButton, Bind<&WeaponDeckOperationNavigator::OnClickWeaponInformationDetail>(this));
}

void WeaponDeckOperationNavigator::Show(const DeckCard::Ptr& card, const WeaponPtr& mainWeaponInfo,
                                        Delegate<void()> onClickWeaponInformationDetail,
                                        OperationType operationType) {
    _topNavigationText->SetText(
        Text::Reference(operationType == OperationType::DragAndDrop ? DragAndDropHint : ClickHint));
    if (card->DeckType() != DeckCard::Deck::Floating) _topNavigationAnimation->Show();
    if (card->DeckType() == DeckCard::Deck::Stock) _stockItemMaskAnimation->Show();
    _weaponInformationAnimation->Show();
    _buttonMountAnimation->Show();

    _cardView->SetupCard(card, true);
    ShowWeapon(*card);
    ShowComparison(*card->WeaponInfo(), mainWeaponInfo);
    // The parameter is moved from here, so the next line has to test the member. An empty delegate
    // leaves the button inactive, which keeps a click from calling it.
    _onClickWeaponInformationDetail = std::move(onClickWeaponInformationDetail);
    _detailButton->Object().SetActive(bool(_onClickWeaponInformationDetail));
}

void WeaponDeckOperationNavigator::Hide() {
    // Show starts the hint and the stock mask for some decks only, so a part that isn't active is
    // left alone.
    for (const auto& part : {_topNavigationAnimation, _weaponInformationAnimation, _stockItemMaskAnimation,
                             _buttonMountAnimation})
        if (part->Object().IsActive()) part->Hide();
}

void WeaponDeckOperationNavigator::ShowWeapon(const DeckCard& card) {
    const WeaponCardModel& model = *card.Model();
    const World::WeaponInfo& weapon = *card.WeaponInfo();
    _weaponName->SetText(model.Name());
    _weaponClass->SetSprite(model.Visual.WeaponClassIcon);
    _skillName->SetText(UsualUtility::GetSkillName(model.FatalSkillName(), weapon.FatalSkillLevel()));
    _skillNameKana->SetText(model.FatalSkillNameKana());
    _skillSchool->SetText(DescriptionTextReference::SkillSchool(model.FatalSkill));
    _skillElement->SetSprite(
        Need(CardModelBuilder::Get()).GetElementVisualInfo(model.Element()).SmallSymbol.Shared());
    _skillDescription->SetText(model.FatalSkillDescription());
    _equippedWeaponCounter->SetText(
        Text::Format(EquippedWeaponCountFormat, card.EquippedCount(), weapon.MaxCountPerDeck()));
}

void WeaponDeckOperationNavigator::ShowComparison(const World::WeaponInfo& weapon,
                                                  const WeaponPtr& mainWeaponInfo) {
    // Exactly one of the two is active: the status table, or the message that this card can't be
    // the main weapon.
    _statusRoot->SetActive(bool(mainWeaponInfo));
    _cantEquipForMainWeapon->SetActive(!mainWeaponInfo);
    if (!mainWeaponInfo) return;
    // "Before" is the main weapon and "after" the card in hand, so a rise means that the card is
    // better. Both lists are read by the index of the text elements and must share their order.
    const auto before = StatusValues(mainWeaponInfo->CurrentWeaponParameter());
    const auto after = StatusValues(weapon.CurrentWeaponParameter());
    for (size_t i = 0; i < _statusValues.size(); ++i)
        _statusValues[i]->SetText(ParameterText(before[i], after[i]));
}

std::string WeaponDeckOperationNavigator::ParameterText(int64_t before, int64_t after) const {
    // From 120 to 150 this gives 150 followed by the up format with 30; from 150 to 120 it gives
    // 120 and the down format with 30, as the difference is passed without a sign. Equal values
    // get no second part.
    const std::string value = Text::Format(NormalParameterFormat, Hex(_visualSettings.NormalColor), after);
    if (after > before)
        return value + Text::Format(UpParameterFormat, Hex(_visualSettings.UpColor), after - before);
    if (after < before)
        return value + Text::Format(DownParameterFormat, Hex(_visualSettings.DownColor), before - after);
    return value;
}

}
