/*
 * Fills a modal window with one line for each condition it can describe, ticked where it is met.
 * The transition finds the order and passes it to Setup, and Fill then takes one of three ways by
 * the order's type. Acceptance conditions need only the order and the master data. The two release
 * ways collect quest ids and share AddQuests, which has to wait for the servers. The two functions
 * at the end build such orders from the conditions of a quest or its chapter.
 */
#include <map>

#include "app/session/ProcessingScreen.h"
#include "data/events/DialogEvents.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/MasterIdUtility.h"
#include "features/quest/information/QuestLookups.h"
#include "features/quest/information/QuestRules.h"
#include "platform/core/Log.h"
#include "platform/scene/ComponentFields.h"
#include "platform/scene/Template.h"
#include "ui/framework/UIBehaviourHooks.h"
#include "ui/framework/windows/ModalWindowTransition.h"
#include "ui/framework/windows/ModalWindowViewBase.h"
#include "ui/widgets/UIButton.h"
#include "ui/widgets/UITextReference.h"
#include "world/mediators/Asking.h"
#include "world/mediators/quests/QuestInformationMediator.h"

namespace Tovanel::UI {

namespace {

using QuestUtility::Text;
using ReleaseReason = Types::QuestReleaseConditionReason;

constexpr int32_t HiddenNameTextId = 1, AcceptTitleId = 30000001, AllTextId = 30000003, AnyTextId = 30000004,
                  JobCaptionId = 30010001, JobLevelCaptionId = 30010003, ReleaseTitleId = 40000001,
                  AllQuestsTextId = 40000003, AnyQuestTextId = 40000004, ClearQuestTextId = 40010001,
                  NoConditionTextId = 2;
constexpr int32_t NotReleasedDialogId = 110030001;

// As far as their rows are there.
void AddKnown(std::vector<int32_t>& quests, const std::vector<int32_t>& masterQuestIds) {
    // Stops at the first gap: of 5, 6 and 7 with no row for 6, only 5 is added. AddQuest relies on
    // this check, as it uses the quest and its chapter without testing for them again.
    for (const int32_t id : masterQuestIds) {
        const QuestRow* const quest = QuestUtility::FindQuest(id);
        if (!quest) return;
        if (!Data::Master().ExcelQuestGroupTable->Contains(quest->QuestGroupId)) {
            return Data::MasterIdUtility::LogMissing("クエストグループデータ", quest->QuestGroupId,
                                                     "QuestGroup");
        }
        quests.push_back(id);
    }
}

// One condition, ticked where it is met.
class QuestConditionItemView final : public Component {
  public:
    void Setup(const std::string& caption, const std::string& condition, bool isAchieved) {
        _captionText->SetText(caption);
        _conditionText->SetText(condition);
        _checkImage->SetActive(isAchieved);
    }

    // Without one it has no button.
    void SetButtonListener(Delegate<void()> onClick) {
        _button->Object().SetActive(true);
        Wire(_button, std::move(onClick));
    }

    FIELDS(_button, AS(_checkImage, "check"), _captionText, _conditionText);

  private:
    Ref<UIButton> _button;
    Ref<SceneObject> _checkImage;
    Ref<UITextReference> _captionText, _conditionText;
};

// The window that lists what opens a quest or a chapter, or who may take a quest.
class QuestConditionView final : public ModalWindowViewBase, public ICloseTriggerReceiver {
  public:
    void Setup(QuestConditionOrder order) {
        _order = std::move(order);
        // Comes before Fill, whose questions go through this receiver.
        _information.Register();
        Start(Fill());
    }

    // Turns true once the lines stand. It stays false when the servers fail to answer and the
    // window closes.
    bool IsInitialized() const override { return _isInitialized; }
    void OnCloseTriggered() override { CloseWindow(); }
    FIELDS_AFTER(ModalWindowViewBase, AS(_questConditionItemTemplate, "itemTemplate"),
                 AS(_questConditionItemParent, "items"), AS(_titleText, "title"), _conditionText);

  private:
    Routine<> Fill() {
        // Jumping to the map belongs to the release of a quest alone. Without the jump AddQuest
        // gives its lines no button.
        if (_order.ConditionType != QuestConditionType::Release) _order.QuestMapJump = nullptr;
        // The window closes when a jump is announced, and WhileAlive keeps the handler from
        // reaching a window that is gone.
        if (_order.QuestMapJump)
            _order.QuestMapJump->NotifyJumpQuestMap += WhileAlive(*this, [this](int32_t) { CloseWindow(); });

        // Lives until the routine ends and so spans all the waits below.
        const BusyIfSlow slow;
        bool isKnown = true;
        if (_order.ConditionType == QuestConditionType::Accept) {
            SetupAcceptCondition(_order.QuestAcceptanceCondition);
        } else if (_order.ConditionType == QuestConditionType::ReleaseGroup) {
            isKnown = co_await SetupGroupReleaseCondition();
        } else {
            isKnown = co_await SetupReleaseCondition();
        }
        if (!isKnown) {
            QuestUtility::NotifyRequestFailed();
            co_return CloseWindow();
        }
        // No line at all means that no requirement was given or none could be described, so this
        // text replaces the one about all or any. The count works only if the parent has no
        // children of its own.
        if (_questConditionItemParent->ChildCount() == 0) _conditionText->SetText(Text(NoConditionTextId));
        _isInitialized = true;
    }

    void SetHeader(int32_t titleId, int32_t conditionId) {
        _titleText->SetText(Text(titleId));
        _conditionText->SetText(Text(conditionId));
    }

    QuestConditionItemView& AddLine(const std::string& caption, const std::string& condition,
                                    bool isAchieved) {
        QuestConditionItemView& line =
            *Instantiate(_questConditionItemTemplate, _questConditionItemParent.Get());
        line.Setup(caption, condition, isAchieved);
        return line;
    }

    void SetupAcceptCondition(const Types::QuestAcceptanceCondition& condition) {
        // A condition without an id is looked up as -1. Where no row is found, the header says
        // that all are needed.
        const auto* const row = Data::Master().QuestAcceptanceConditionTable->Find(
            int32_t(condition.MasterQuestAcceptanceConditionId.value_or(-1)));
        SetHeader(AcceptTitleId, row && row->Operator == Types::QuestAcceptanceConditionOperator::Or
                                     ? AnyTextId
                                     : AllTextId);
        for (const Types::QuestAcceptanceRequirement& requirement : condition.QuestAcceptanceRequirements) {
            const int64_t id = requirement.MasterQuestAcceptanceConditionTargetId;
            const auto* const target = Data::Master().QuestAcceptanceConditionTargetTable->Find(int32_t(id));
            // A missing row is logged and costs only its own line. The other requirements are
            // still listed.
            if (!target) {
                Log::Error(
                    Format("クエスト出発条件データ<{0}>が見つかりません。QuestAcceptanceCondition."
                           "xlsxを確認してください。",
                           id));
            } else if (const std::optional<std::string> words = QuestRules::Describe(*target)) {
                using enum Types::QuestAcceptanceConditionReason;
                // Reached only when QuestRules has words for the target. Reasons other than job
                // and job level leave the caption empty.
                const std::string caption = target->Reason == JobLevel ? Text(JobLevelCaptionId)
                                            : target->Reason == Job    ? Text(JobCaptionId)
                                                                       : "";
                AddLine(caption, *words, requirement.IsAchieved);
            }
        }
    }

    Routine<bool> SetupReleaseCondition() {
        bool needsAll = false;
        std::vector<int32_t> quests;
        for (const auto& requirement : _order.QuestReleaseCondition.QuestReleaseRequirements) {
            const auto* const row = QuestUtility::FindReleaseCondition(requirement);
            if (!row) continue;
            // The quests of all requirements end up in one list under one header, so a single
            // QuestAnd among them is enough for the wording that asks for all.
            needsAll |= row->Reason == ReleaseReason::QuestAnd;
            AddKnown(quests, row->TargetIds);
        }
        SetHeader(ReleaseTitleId, needsAll ? AllQuestsTextId : AnyQuestTextId);
        return AddQuests(std::move(quests));
    }

    Routine<bool> SetupGroupReleaseCondition() {
        const QuestGroupReleaseConditionData& data = _order.QuestGroupReleaseConditionData;
        // A chapter has one reason for all its quests. Anything but QuestOr is worded as needing
        // all of them.
        SetHeader(ReleaseTitleId, data.Reason == ReleaseReason::QuestOr ? AnyTextId : AllTextId);
        std::vector<int32_t> quests;
        AddKnown(quests, data.QuestGroupReleaseConditionList);
        return AddQuests(std::move(quests));
    }

    // False where the servers have not told of each how far the player is with it.
    Routine<bool> AddQuests(std::vector<int32_t> masterQuestIds) {
        // All at once: touches are blocked until the list stands.
        const auto askForRelease = [this](int32_t id) {
            return Ask(_information->RequestQuestReleaseCondition, id);
        };
        const auto askForRecords = [this](int32_t chapter) {
            return Ask(_information->RequestQuestRecords, chapter);
        };
        // These hold the questions already asked, so that the waiting below starts only after the
        // last one has gone out.
        std::vector<decltype(askForRelease(0))> releases;
        std::map<int32_t, decltype(askForRecords(0))> chapters;
        for (const int32_t id : masterQuestIds) {
            releases.push_back(askForRelease(id));
            const int32_t chapter = Data::Master().QuestTable->FindOrDefault(id).QuestGroupId;
            // Records come by chapter, so quests that share one share the question. Two quests of
            // one chapter and one of another make three release questions but two for records.
            if (!chapters.contains(chapter)) chapters.emplace(chapter, askForRecords(chapter));
        }

        // All answers share this one deadline. Time spent on the records is taken from what is
        // left for the releases, so the whole wait doesn't grow with the number of quests.
        const double deadline = Clock::RealTime() + World::AnswerSeconds;
        std::vector<World::QuestRecord> records;
        for (auto& [chapter, question] : chapters) {
            const auto told = co_await std::move(question).Within(deadline - Clock::RealTime());
            if (!told) co_return false;
            records.insert(records.end(), told->begin(), told->end());
        }
        // Answers are taken in the order of the ids, so releases[i] belongs to masterQuestIds[i]
        // and the lines keep that order however the answers arrive.
        for (size_t i = 0; i < releases.size(); ++i) {
            const auto release = co_await std::move(releases[i]).Within(deadline - Clock::RealTime());
            // Lines added before this one may already stand. Fill closes the whole window on
            // false, so they don't remain as half a list.
            if (!release) co_return false;
            const auto* const record =
                FirstWith(records, &World::QuestRecord::MasterQuestId, masterQuestIds[i]);
            // A quest that the records don't mention gets a default record.
            AddQuest(masterQuestIds[i], release->IsAchieved, record ? *record : World::QuestRecord());
        }
        co_return true;
    }

    bool IsMet(int32_t masterQuestId) const {
        const auto& requirements = _order.QuestReleaseCondition.QuestReleaseRequirements;
        // One requirement that lists the quest as achieved is enough, even if another lists it as
        // open.
        return std::ranges::any_of(requirements, [&](const Types::QuestReleaseRequirement& requirement) {
            const auto* const target = FirstWith(
                requirement.Targets, &Types::QuestReleaseRequirementTarget::TargetId, masterQuestId);
            return target && target->IsAchieved;
        });
    }

    void AddQuest(int32_t masterQuestId, bool isReleased, const World::QuestRecord& record) {
        const QuestRow* quest = Data::Master().QuestTable->Find(masterQuestId);
        // Taken before the quest may be swapped below, so the caption names the chapter of the
        // quest in the condition and not of the one drawn for it.
        const QuestGroupRow& group = Need(Data::Master().ExcelQuestGroupTable->Find(quest->QuestGroupId));
        // It was another when it was won, and still counts.
        const bool wasDrawnAnew = record.ClearCount == 0 && IsMet(masterQuestId);
        // With quest 7 drawn and the condition still open, the line shows the name of 7. If the
        // condition is met although the record has no clear, the quest keeps its own name and the
        // line is ticked.
        if (record.LottedMasterQuestId > 0 && !wasDrawnAnew &&
            _order.ConditionType == QuestConditionType::Release) {
            quest = Data::Master().QuestTable->Find(record.LottedMasterQuestId);
            // Without a row for the drawn quest there is no name to show, so this line is left out
            // and the rest go on.
            if (!quest) {
                return Data::MasterIdUtility::LogMissing("選出先のランダムクエストデータ",
                                                         record.LottedMasterQuestId, "Quest");
            }
        }
        // Goes by the id in the condition, not by the drawn quest. A name on the hidden list shows
        // as soon as its quest is released.
        const bool isHidden = !isReleased && std::ranges::count(_order.HideQuestNameIds, masterQuestId) > 0;
        QuestConditionItemView& line =
            AddLine(group.ChapterNumber + " " + group.ChapterTitle,
                    Text(ClearQuestTextId, isHidden ? Text(HiddenNameTextId) : quest->Name),
                    record.ClearCount > 0 || wasDrawnAnew);
        // The button also passes on the id in the condition, whichever name the line shows.
        if (_order.QuestMapJump)
            line.SetButtonListener(
                [this, masterQuestId, isReleased] { OnClickQuestButton(masterQuestId, isReleased); });
    }

    void OnClickQuestButton(int32_t masterQuestId, bool isReleased) {
        // A quest that isn't released yet can't be jumped to, so a tap on it brings up a dialog
        // with a single button.
        if (isReleased && _order.QuestMapJump) return _order.QuestMapJump->JumpQuestMap(masterQuestId);
        Events::DialogEvent::Show({.MasterDialogNotificationId = NotReleasedDialogId,
                                   .MasterButtonIds = {Events::CommonButton::Ok},
                                   .DefaultButton = Events::CommonButton::Ok});
    }

    Asset<QuestConditionItemView> _questConditionItemTemplate;
    Ref<SceneObject> _questConditionItemParent;
    Ref<UITextReference> _titleText, _conditionText;

    World::Receiver<World::QuestInformationMediator> _information;
    QuestConditionOrder _order;
    bool _isInitialized = false;
};

class QuestConditionTransition final : public ModalWindowWithArgTransition {
  public:
    void OnStart() override {
        ModalWindowTransition::OnStart();
        const auto* const given = TrySourceValue<QuestConditionOrder>();
        // An order handed over by the source comes first. Without one the lookup has to be there
        // to supply it.
        QuestConditionOrder order = given ? *given : Need(IGet<IQuestConditionLookup>()).Condition;
        // Has to be settled before Setup. Fill would treat the open type as a release but drop the
        // map jump, which it keeps for Release alone.
        if (order.ConditionType == QuestConditionType::EntrustToTransition)
            order.ConditionType = _conditionType;
        Need(ISet<QuestConditionView>()).Setup(std::move(order));
    }

    FIELDS_AFTER(ModalWindowTransition, _conditionType);

  private:
    QuestConditionType _conditionType = QuestConditionType::Release;
};

COMPONENT(QuestConditionItemView);
COMPONENT(QuestConditionView);
COMPONENT(QuestConditionTransition);

}

std::optional<QuestConditionOrder> GroupReleaseCondition(int32_t masterQuestGroupId) {
    const auto rows = Data::Master().QuestGroupReleaseConditionsTable->TryFindQuestGroupReleaseCondition(
        masterQuestGroupId);
    // None tells the caller that the chapter has no condition of its own.
    if (rows.empty()) return {};
    // Of several rows only the last counts, with both its quests and its reason.
    const auto& last = rows[rows.size() - 1];
    return QuestConditionOrder{.ConditionType = QuestConditionType::ReleaseGroup,
                               .QuestGroupReleaseConditionData = {last.TargetIds, last.Reason}};
}

QuestConditionOrder ReleaseCondition(const Types::QuestReleaseCondition& own, int32_t masterQuestGroupId) {
    // The quest's own requirements come first, and the chapter is asked only when there are none.
    // If it has none either, the order below carries an empty list and the window shows the text
    // for no condition.
    if (own.QuestReleaseRequirements.empty())
        if (auto ofGroup = GroupReleaseCondition(masterQuestGroupId)) return std::move(*ofGroup);
    return {.ConditionType = QuestConditionType::Release, .QuestReleaseCondition = own};
}

}
