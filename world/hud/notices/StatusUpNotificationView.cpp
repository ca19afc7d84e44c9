/*
 * Fills the lines of the status notification from flags that have gathered, then plays its
 * animation and sound. The master parameter gives each line its flag, text and material, and so
 * also the order of the lines. Showing uses the flags up.
 */
#include "world/hud/notices/StatusUpNotificationView.h"

#include "platform/core/Log.h"
#include "platform/scene/ComponentFields.h"
#include "ui/framework/UISound.h"
#include "ui/widgets/UIPreloadResources.h"
#include "ui/widgets/UiText.h"

namespace Tovanel::UI {

COMPONENT(StatusUpNotificationView);

namespace {

const StatusUpNotificationViewParam& Param() {
    return Need(UIPreloadResources::Get()).StatusUpNotificationViewParam;
}

std::string QuestText(int32_t id) { return UiText::Reference(UiTextType::UiQuestText, id).value_or(""); }

}

void StatusUpNotificationView::UpdateFlags(bool hpUp, bool physicalAttackUp, bool magicAttackUp,
                                           bool criticalUp, bool damageLimitUp, bool healLimitUp) {
    // A false argument clears nothing, as SetUpdateFlag only adds bits. Hp raised by one call
    // stays raised through a later call with false.
    SetUpdateFlag(Hp, hpUp);
    SetUpdateFlag(PhysicalAttack, physicalAttackUp);
    SetUpdateFlag(MagicAttack, magicAttackUp);
    SetUpdateFlag(Critical, criticalUp);
    SetUpdateFlag(DamageLimit, damageLimitUp);
    SetUpdateFlag(HealLimit, healLimitUp);
}

std::string StatusUpNotificationView::CollectionStatusUpText() {
    return QuestText(Param().CollectionStatusUpTextId);
}

void StatusUpNotificationView::Show() {
    // The texts are chosen by the flags, so they must be filled before the flags are cleared.
    SetupStatusUpTexts();
    ClearFlags();
    Animator().Play("Notify", PlayMode::Replay);
    PlayUISound("CollectionLevelUp");
}

void StatusUpNotificationView::ShowAsCollectionLevelUp() {
    if (!IsActiveAndEnabled()) return ClearFlags();
    if (!AnyStatusUp()) return;
    _reasonText->SetText(CollectionStatusUpText());
    Show();
}

void StatusUpNotificationView::SetupStatusUpTexts() {
    size_t filled = 0;
    for (const auto& line : Param().StatusUp) {
        // Lines that have not risen leave no gap: flags of 5, Hp and MagicAttack, fill the first
        // two texts.
        if (!(_updateFlags & line.flag)) continue;
        // With more risen lines than texts, the rest are dropped and an error is logged.
        if (filled == _statusUpTexts.size()) {
            Log::Error("[IndexOutOfRange] statusUpTexts");
            break;
        }
        TextElement& text = *_statusUpTexts[filled++];
        text.SetText(QuestText(line.textId));
        text.SetMaterial(line.material.Shared());
    }
    // Texts beyond the filled ones are switched off, since they may still hold lines from an
    // earlier show.
    for (size_t i = 0; i < _statusUpTexts.size(); ++i) _statusUpTexts[i]->Object().SetActive(i < filled);
}

}
