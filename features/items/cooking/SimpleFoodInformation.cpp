/*
 * Fills a panel with the name and card of a food or material and, for food, its effects, and
 * animates it in and out; two buttons pass taps on to the actions for description and unsetting.
 */
#include "features/items/cooking/SimpleFoodInformation.h"

#include "data/masterdata/Weapons.h"
#include "features/items/details/DescriptionTextReference.h"
#include "platform/scene/ComponentFields.h"
#include "ui/widgets/Wire.h"

namespace Tovanel::UI {

COMPONENT(SimpleFoodInformation);

void SimpleFoodInformation::OnCreated() {
    Wire(_descriptionButton, WhileAlive(*this, [this] { OnClickDescriptionAction(); }));
    Wire(_unsetButton, WhileAlive(*this, [this] { OnClickUnsetAction(); }));
}

void SimpleFoodInformation::Show(const FoodInformationModel::Ptr& model, bool isEquip) {
    // Without a model the panel stays as it was, shown or hidden.
    if (!model) return;
    Object().SetActive(true);
    _unsetButton->Object().SetActive(isEquip);
    _textName->SetText(model->Name);
    _forFood->SetActive(model->MasterFood != nullptr);
    // For anything but food these texts keep their old values, but _forFood has been switched off
    // above.
    if (const FoodInformationModel::FoodRow* const food = model->MasterFood) {
        _textExposition->SetText(model->MasterSkill ? model->MasterSkill->Description : "");
        _textHpValue->SetText(std::to_string(food->HealAmount));
        _textEpValue->SetText(std::to_string(food->MpHealAmount));
        _textUsableValue->SetText(DescriptionTextReference::UsageCount(food->AvailableCount));
    }
    _viewCard->Setup(model);
    _uiAnimation->Show();
}

void SimpleFoodInformation::Hide() {
    // An inactive panel has nothing to animate away.
    if (Object().IsActive()) _uiAnimation->Hide();
}

}
