/*
 * Fills an information window with either the active enchants and their remaining time or the
 * descriptions of area passives. The setters rebuild their list from nothing, and ShowBody picks
 * which of the two is visible. While the window is showing, OnUpdate renews the times about once a
 * second.
 */
#include "world/hud/panel/EnchantInformationView.h"

#include "data/masterdata/Icons.h"
#include "data/masterdata/MasterDataTable.h"
#include "platform/core/Waits.h"
#include "platform/scene/Template.h"
#include "ui/widgets/ScheduleTexts.h"
#include "world/hud/panel/RecastOverlay.h"

namespace World {

COMPONENT(EnchantInformationListItem);
COMPONENT(EnchantInformationView);

// Less than a minute is given in whole seconds, rounded down: 59,999 gives 59, and 60,000 goes to
// TimeLeft. A time already past gives an empty text.
std::string RemainingTimeText(int64_t milliseconds) {
    constexpr int32_t daysTextId = 10070000, secondsTextId = 10070003;
    using namespace Tovanel::UI;
    if (milliseconds < 0) return {};
    return milliseconds < 60'000
               ? UiText::Format(UiTextType::UiCommonText, secondsTextId, milliseconds / 1000)
               : ScheduleTexts::TimeLeft(milliseconds, UiTextType::UiCommonText, daysTextId);
}

void EnchantInformationListItem::Setup(std::string enchantName, const std::string& enchantIconPath,
                                       std::optional<int64_t> enchantEndTime) {
    _icon->Setup(enchantIconPath);
    _text->SetText(std::move(enchantName));
    _enchantEndTime = enchantEndTime;
    UpdateText();
}

void EnchantInformationListItem::UpdateText() {
    // An enchant without an end time shows no time at all.
    _timeText->SetText(_enchantEndTime ? RemainingTimeText(*_enchantEndTime - ServerTime()) : std::string());
}

void EnchantInformationView::SetActiveEnchants(const EnchantsByIcon& activeEnchants) {
    const auto& master = Data::Master();
    _activeEnchantBody->DestroyChildren();
    // The items were children of the body just emptied, so they must be dropped before UpdateText
    // goes through them again.
    _items.clear();
    bool isFirst = true;
    for (const auto& [iconId, enchants] : activeEnchants) {
        // Puts a line between icon groups: the exchange yields true for the first group alone, so
        // three groups get two lines.
        if (!std::exchange(isFirst, false)) Instantiate(*_linePrefab, _activeEnchantBody.Get());
        for (const EnchantInfo& enchant : enchants) {
            const auto* const row =
                enchant.MasterEnchantId ? master.EnchantTable->TryFind(*enchant.MasterEnchantId) : nullptr;
            const auto* const icon = row ? master.EnchantIconTable->Find(row->IconId) : nullptr;
            // Enchants without an id, a table row or an icon are left out of the list.
            if (!icon) continue;
            _items.emplace_back(Instantiate(_itemPrefab, _activeEnchantBody.Get()))
                ->Setup(row->Name, icon->IconPath, enchant.EnchantEndTime);
        }
    }
}

void EnchantInformationView::SetActiveAreaPassives(const AreaPassives& activeAreaPassives) {
    _activeAreaEnchantBody->DestroyChildren();
    for (const auto* const passive : activeAreaPassives)
        Instantiate(_descriptionPrefab, _activeAreaEnchantBody.Get())->SetText(passive->Description);
}

void EnchantInformationView::ShowBody(bool ofArea) {
    _activeEnchantBody->SetActive(!ofArea);
    _activeAreaEnchantBody->SetActive(ofArea);
    // OnUpdate skips a hidden window, so the times may be old by the time a body is shown.
    UpdateText();
}

void EnchantInformationView::SetCursorPosition(const glm::vec3& pressed) {
    glm::vec3 place = Object().WorldPosition();
    // The window follows the finger in height only and keeps its own x and z.
    place.y = pressed.y;
    Object().SetWorldPosition(place);
    InformationWindow::SetCursorPosition(pressed);
}

void EnchantInformationView::OnUpdate() {
    if (IsShowing() && Clock::RealTime() >= _nextRefresh) UpdateText();
}

void EnchantInformationView::UpdateText() {
    for (const Ref<EnchantInformationListItem>& item : _items) item->UpdateText();
    // Counted from this refresh, whoever asked for it: one at 12.3 seconds puts the next at 13.3
    // or later.
    _nextRefresh = Clock::RealTime() + 1;
}

}
