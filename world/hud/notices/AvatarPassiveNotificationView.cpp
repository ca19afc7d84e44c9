/*
 * Announces avatar passives one after another, each with its name and the jobs, weapon classes and
 * elements it applies to. Show awaits Notify for each passive, and Notify looks up the records,
 * sets the texts and waits for the animation to end. A passive with a missing record is logged and
 * skipped, and the next one follows.
 */
#include "world/hud/notices/AvatarPassiveNotificationView.h"

#include "data/masterdata/Enchantments.h"
#include "data/masterdata/Jobs.h"
#include "data/masterdata/MasterDataTable.h"
#include "platform/core/Log.h"
#include "platform/scene/ComponentFields.h"
#include "ui/cards/ElementName.h"
#include "ui/cards/UiCommonText.h"
#include "ui/widgets/UIAnimation.h"

namespace Tovanel::UI {

COMPONENT(AvatarPassiveNotificationView);

namespace {

// The weapon class is added to this to get the text's id: class 3 reads text 10020003.
constexpr int32_t WeaponClassTexts = 10020000;

}

Routine<> AvatarPassiveNotificationView::Notify(Types::DisplayAvatarPassive displayAvatarPassive) {
    const Data::MasterDataTable& data = Data::Master();
    const auto id = int32_t(displayAvatarPassive.AvatarPassiveDuplicateId);
    const auto* const duplicate = data.AvatarPassiveTable->TryFindDuplicate(id);
    if (!duplicate)
        co_return Log::Error(Format("Error : AvatarPassiveEnchant ID : {0} が見つかりませんでした", id));
    const auto* const record = data.AvatarPassiveTable->TryFindDuplicateRecord(id);
    if (!record)
        co_return Log::Error(
            Format("Error : AvatarPassiveEnchant ID : {0} AvatarPassiveDuplicateが見つかりませんでした", id));
    const auto* const enchant = data.EnchantTable->TryFind(duplicate->PassiveEnchantId);
    if (!enchant)
        co_return Log::Error(
            Format("Error : EnchantTable ID : {0} が見つかりませんでした", duplicate->PassiveEnchantId));

    std::string condition;
    // The slash goes only between names, so two jobs and an element read "A/B/C", and no condition
    // at all leaves the text empty.
    const auto add = [&](const std::string& name) { condition += (condition.empty() ? "" : "/") + name; };
    for (const int64_t job : displayAvatarPassive.MasterJobIds)
        add(data.JobTable->FindOrDefault(int32_t(job)).Name);
    for (const auto kind : enchant->ApplyWeaponClasses)
        add(UiCommonText::Reference(WeaponClassTexts + int(kind)));
    for (const auto element : enchant->ApplyWeaponElements) add(ElementName(element));
    _passiveNameText->SetText(record->Name + "!");
    _passiveApplyConditionText->SetText(std::move(condition));

    UIAnimation& animation = Need(Object().Get<UIAnimation>());
    // Several passives use the same animation in turn, so it is started over for each.
    animation.Play("Notify", PlayMode::Replay);
    co_await animation.Played();
}

// The list is taken by value: the loop refers into it across waits that last longer than the
// caller's statement.
Routine<> AvatarPassiveNotificationView::Show(std::vector<Types::DisplayAvatarPassive> passives) {
    for (const Types::DisplayAvatarPassive& passive : passives) co_await Notify(passive);
}

bool AvatarPassiveNotificationView::IsPlayingAnimation() const {
    return Need(Object().Get<UIAnimation>()).IsPlaying();
}

}
