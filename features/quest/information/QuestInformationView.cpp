/*
 * Fills the description of a quest from the master tables, adds live progress for the quest under
 * way, and leads from its buttons to further views. The node's Describe comes first: it stores the
 * ids and the map jump, then fills caption and rewards, and the row that it returns feeds the
 * separate calls for targets, place and rules. Targets and rules are added to what is already
 * there, so a second call would show them twice. The views that open read the player's choice from
 * the node, so each handler stores it before its transition.
 */
#include "features/quest/information/QuestInformationView.h"

#include "app/session/AccountAgent.h"
#include "app/session/ProcessingScreen.h"
#include "data/events/DialogEvents.h"
#include "data/masterdata/Areas.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/MasterIdUtility.h"
#include "features/quest/information/QuestRules.h"
#include "platform/core/Log.h"
#include "platform/scene/ComponentFields.h"
#include "platform/scene/Template.h"
#include "platform/text/TextElement.h"
#include "world/mediators/Asking.h"

namespace Tovanel::UI {

COMPONENT(QuestRegulationView);
COMPONENT(QuestInformationView);

namespace {

using Data::MasterIdUtility::LogMissing;

constexpr int32_t ChannelTextId = 60050001, NotDepartedNotificationId = 110000002;

}

void QuestRegulationView::AddItem(const std::string& regulation) {
    Instantiate(_itemTemplate, _itemParent.Get())->SetText(regulation);
}

// Both rows are looked up before any text is set, so a missing one leaves the caption untouched.
// Name and description come from the shown row, but the chapter comes from the group of the quest
// on the map.
const QuestRow* QuestInformationView::SetupQuestCaption(int32_t masterQuestId, int32_t lottedQuestId) {
    const QuestRow* const shown =
        QuestUtility::FindQuest(QuestUtility::ShownQuestId(masterQuestId, lottedQuestId));
    const QuestRow* const onMap = shown ? QuestUtility::FindQuest(masterQuestId) : nullptr;
    if (!onMap) return nullptr;
    const QuestGroupRow& group = Data::Master().ExcelQuestGroupTable->FindOrDefault(onMap->QuestGroupId);
    _questNameText->SetText(shown->Name);
    _chapterText->SetText(group.ChapterNumber + "　" + group.ChapterTitle);
    _descriptionText->SetText(shown->QuestDescriptor);
    return shown;
}

// With a limit of 5, a sixth event logs an error and ends the set-up with five icons in place. An
// event without a row also ends it, so the events after it get no icon.
void QuestInformationView::SetupClearCondition(const QuestRow& quest, bool isAcceptedQuest) {
    for (const int32_t eventId : quest.SuccessQuestEventIds) {
        if (_targetIconList.size() == MaxTargetCount) {
            return Log::Error(
                Format("クエスト詳細画面でのクリア条件を{0}個以上表示しようとしています。QuestEvent."
                       "xlsxを確認してください。",
                       MaxTargetCount));
        }
        if (!Data::Master().ExcelQuestEventTable->Contains(eventId))
            return LogMissing("クエストイベントデータ", eventId, "QuestEvent");
        QuestTargetIconView& icon =
            *_targetIconList.emplace_back(Instantiate(_targetIconTemplate, _targetListParent.Get()));
        icon.OnClick += WhileAlive(*this, [this](int32_t tapped) { OnClickTarget.Raise(tapped); });
        // -1 stands for no progress to show, either because the player is not on this quest or
        // because none is known for the event.
        icon.Setup(eventId, isAcceptedQuest
                                ? _inprogress->TryGetAcceptedQuestEventProgress(eventId).value_or(-1)
                                : -1);
    }
    // With its heading, for a quest that only ends with its time.
    _targetListParent->SetActive(!_targetIconList.empty());
}

// An icon without known progress keeps what it last showed.
void QuestInformationView::UpdateProgresses() {
    for (const Ref<QuestTargetIconView>& icon : _targetIconList) {
        if (const auto progress = _inprogress->TryGetAcceptedQuestEventProgress(icon->MasterQuestEventId()))
            icon->ShowProgress(*progress);
    }
}

// The quest names only its start area, and the area leads to the field whose name is shown. A gap
// in either table leaves both texts as they were.
void QuestInformationView::SetupRoomInformation(const QuestRow& quest, bool isAcceptedQuest) {
    const auto* const area = Data::Master().ExcelAreaTable->Find(quest.StartAreaId);
    if (!area) return LogMissing("エリアデータ", quest.StartAreaId, "Area");
    const auto* const field = Data::Master().ExcelFieldTable->Find(area->FieldId);
    if (!field) return LogMissing("フィールドデータ", area->FieldId, "Area");
    _fieldNameText->SetText(field->Name);
    // Without the text entry the bare number is shown: channel 7 becomes "7".
    const std::string channel = UiText::Reference(UiTextType::UiQuestText, ChannelTextId).value_or("{0}");
    _roomNameText->SetText(isAcceptedQuest ? Format(channel, App::AccountAgent::CurrentChannelNumber()) : "");
}

// The continues used are counted only with isUnderWay set; otherwise the rule is written as if
// none had been used.
void QuestInformationView::SetupBasicRule(const QuestRow& quest, int32_t timeLimitSeconds, bool isUnderWay) {
    // The map tells of the next go, also to whoever is on a quest.
    const int32_t used = isUnderWay ? _inprogress->TryGetContinueCount().value_or(0) : 0;
    _basicRuleTimeLimitText->SetText(QuestRules::TimeLimitText(timeLimitSeconds, isUnderWay));
    _basicRuleContinueText->SetText(QuestRules::ContinueText(quest, used));
}

void QuestInformationView::SetupSpecialRule(const QuestRow& quest) {
    for (const QuestRules::Block& rule : QuestRules::SpecialRules(quest)) {
        QuestRegulationView& block =
            *Instantiate(_specialRuleRegulationTemplate, _specialRuleRegulationParent.Get());
        block.SetCaption(rule.Caption);
        for (const std::string& line : rule.Lines) block.AddItem(line);
    }
}

bool QuestInformationView::ClearedQuest() const {
    // all_of holds for an empty list, so without the first test a quest with no targets would
    // count as cleared.
    return !_targetIconList.empty() &&
           std::ranges::all_of(_targetIconList, [](const auto& icon) { return icon->Cleared(); });
}

void QuestDescriptionNode::OnCreated() {
    _information.Register();
    _view->RewardList->OnClick += WhileAlive(*this, [this](const std::shared_ptr<ItemModel>& item) {
        _itemModel = item;
        Transition(_toItemDetailPopup);
    });
    _view->OnClickTarget += WhileAlive(*this, [this](int32_t masterQuestEventId) {
        _masterQuestEventId = masterQuestEventId;
        Transition(_toQuestTargetInformation);
    });
    WireRoutine(_view->OpenReleaseConditionButton,
                Bind<&QuestDescriptionNode::OnClickReleaseCondition>(this));
    Wire(_view->ChangeRoomButton, WhileAlive(*this, [this] { Transition(_toRoomChange); }));
    // The button is disabled unless the player is on this quest, and a press on it then gives this
    // notice instead of the list of channels.
    _view->ChangeRoomButton->OnDisableButtonClick +=
        [] { Events::SimpleNotificationEvent::Post(NotDepartedNotificationId); };
}

// The ids and the map jump are stored before the rows are looked up, so they are set even when
// this returns null. A null jump is what makes IsAcceptedQuest true.
const QuestRow* QuestDescriptionNode::Describe(int32_t masterQuestId, int32_t lottedQuestId,
                                               Ref<IQuestMapJump> questMapJump) {
    _masterQuestId = masterQuestId;
    _lottedQuestId = lottedQuestId;
    _questMapJump = std::move(questMapJump);
    const QuestRow* const shown = _view->SetupQuestCaption(masterQuestId, lottedQuestId);
    if (!shown) return nullptr;
    _masterQuestGroupId = Data::Master().QuestTable->FindOrDefault(masterQuestId).QuestGroupId;
    // Rewards go by the quest on the map, not by the drawn one, and so does the group id above.
    _view->RewardList->Show(masterQuestId);
    return shown;
}

// LeaveButton is not among these, so whoever offers it has to switch it, using the result.
bool QuestDescriptionNode::ShowButtons() {
    const bool areShown = App::AccountAgent::Get().IsTutorialCompleted();
    for (const auto& button :
         {_view->OpenReleaseConditionButton, _view->ChangeRoomButton, _view->DecideButton})
        button->Object().SetActive(areShown);
    _view->ChangeRoomButton->SetInteractable(IsAcceptedQuest());
    return areShown;
}

// The answer is kept, so later clicks open the condition without asking again. A failure is not
// kept, and the next click asks anew. The inner block ends the busy state before the transition.
Routine<> QuestDescriptionNode::OnClickReleaseCondition() {
    if (!_releaseCondition) {
        const Busy busy;
        auto condition = co_await Ask(_information->RequestQuestReleaseCondition, _masterQuestId)
                             .Within(World::AnswerSeconds);
        if (!condition) co_return QuestUtility::NotifyRequestFailed();
        _releaseCondition = std::move(*condition);
    }
    ShowReleaseCondition(*_releaseCondition);
}

// Condition is what the next view reads, so it has to be complete, map jump included, before the
// transition.
void QuestDescriptionNode::ShowReleaseCondition(const Types::QuestReleaseCondition& condition) {
    Condition = ReleaseCondition(condition, _masterQuestGroupId);
    Condition.QuestMapJump = _questMapJump;
    Transition(_toCondition);
}

void QuestDescriptionNode::ShowAcceptanceCondition(const Types::QuestAcceptanceCondition& condition) {
    // Replaces the whole value, so nothing of a release condition shown earlier remains, its map
    // jump included.
    Condition = {.ConditionType = QuestConditionType::Accept, .QuestAcceptanceCondition = condition};
    Transition(_toCondition);
}

}
