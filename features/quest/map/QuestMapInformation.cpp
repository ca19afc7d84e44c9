/*
 * Fills the panel that lies over the quest map. Loading a quest stores its two ids first, then
 * finds the row to show and sets the parts of the panel from it. The details button and later
 * refreshes of the offer work from those stored ids. A quest without a row leaves the panel
 * hidden, and hiding it also stops the description that is being typed out.
 */
#include "features/quest/map/QuestMapInformation.h"

#include "app/session/AccountAgent.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Races.h"
#include "features/quest/map/QuestMapUtility.h"
#include "platform/core/Log.h"
#include "platform/motion/ObjectAnimations.h"
#include "platform/scene/ComponentFields.h"
#include "ui/cards/UiItem.h"
#include "ui/widgets/Wire.h"

namespace Tovanel::UI {

COMPONENT(QuestMapInformation);

constexpr float SecondsPerCharacter = 0.02f;

void QuestMapInformation::OnCreated() {
    // The tutorial's world has no purse, and the map no way out.
    for (const Ref<SceneObject>& part : {_currencies, _waysOut})
        part->SetActive(App::AccountAgent::Get().IsTutorialCompleted());
    // Wired once: the handler reads the ids when the button is pressed, so it reports the quest
    // that was loaded last.
    Wire(_detailsButton, WhileAlive(*this, [this] { OnDetails.Raise(_masterQuestId, _lottedQuestId); }));
}

void QuestMapInformation::Startup(const QuestGroupRow& questGroup) {
    _chapterNumberText->SetText(questGroup.ChapterNumber);
    _chapterTitleText->SetText(questGroup.ChapterTitle);
    HideQuestInformation();
}

void QuestMapInformation::SetAchivementRate(float rate) {
    _achivementRateText->SetText(QuestMapUtility::AchievementText(rate));
}

void QuestMapInformation::HideQuestInformation() {
    _typing.Stop();
    _panel->SetActive(false);
}

void QuestMapInformation::LoadQuestInformation(int32_t masterQuestId, int32_t lottedQuestId) {
    _masterQuestId = masterQuestId;
    _lottedQuestId = lottedQuestId;
    // Both ids decide which row is shown, but the rewards are still looked up by the master id.
    const int32_t shownId = QuestUtility::ShownQuestId(masterQuestId, lottedQuestId);
    const QuestRow* const quest = Data::Master().QuestTable->Find(shownId);
    if (!quest) {
        Log::Error(Format("Error : Don't Found questData from masterQuestId<{0}>", shownId));
        return HideQuestInformation();
    }
    _panel->SetActive(true);
    ShowPayMark(*quest);
    ShowCharacterIcon(quest->CharacterIconId);
    _detailsButton->Object().SetActive(quest->QuestKind == Types::QuestKind::Quest ||
                                       quest->QuestKind == Types::QuestKind::Search);
    // Has to come after the panel and the details button are set: it gives up on a hidden panel
    // and reads whether the button is active.
    UpdateOffer();

    KillAllOf(*_balloon);
    // A pulse cut off halfway could leave the balloon at 1.05, say, and the next would swing from
    // there. So the scale returns to 1 before the new pulse goes to 1.1 and back.
    _balloon->SetLocalScale(glm::vec3(1));
    AnimateScale(*_balloon, glm::vec3(1.1f), 0.1).Loops(2, LoopMode::BackAndForth);
    _questDescriptionText->SetText("");
    _typing.Start(*this, _questCharacterFeedPlayer.CharacterFeedAnime(
                             quest->QuestDescriptor, SecondsPerCharacter, _questDescriptionText));
}

void QuestMapInformation::UpdateOffer() {
    if (!_panel->IsActive()) return;
    _offer->SetActive(true);
    _rewardList->Show(_masterQuestId);
    // The offer stays up only for a reward entry or an active details button.
    _offer->SetActive(_rewardList->Object().ChildCount() > 0 || _detailsButton->Object().IsActive());
}

void QuestMapInformation::ShowPayMark(const QuestRow& quest) {
    const std::optional<ItemValue> payment = QuestUtility::AcceptanceItem(quest);
    _payMarkParent->SetActive(payment.has_value());
    if (!payment) return;
    UiItem::Setup(*_payMarkIcon, UiItem::SmallIconPathOrSprite(payment->Category, payment->Id));
    _payMarkText->SetText(
        Format("{0}×{1}", UiItem::ToName(payment->Category, payment->Id), quest.QuestAcceptanceCost));
}

void QuestMapInformation::ShowCharacterIcon(int32_t characterIconId) {
    const auto* const icon = Data::Master().CharacterIconTable->Find(characterIconId);
    if (!icon) {
        Log::Error(
            Format("Error : Don't Found characterIcon from questData.CharacterIconId<{0}>", characterIconId));
    } else if (icon->IconPath.empty()) {
        Log::Error("Error : Don't Found characterIconPath from character.IconPath<>");
    }
    _characterIconImage->Setup(icon ? icon->IconPath : "");
}

}
