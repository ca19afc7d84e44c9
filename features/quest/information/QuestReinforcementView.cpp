/*
 * Calls for help with a quest by posting to the recruitment chat, once the player has a party to
 * recruit for. The button opens a message window filled with a proposed text; confirming there
 * starts a routine that prepares the party, sends the message and reports a failure. Words are
 * kept in s_unsent until a send succeeds, so reopening the window for the same quest brings them
 * back. Separately, GuardButton follows the world chat's restriction time, and each new time
 * starts the wait that keeps the button off.
 */
#include "features/quest/information/QuestReinforcementView.h"

#include <algorithm>

#include "app/session/ProcessingScreen.h"
#include "data/events/DialogEvents.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/MasterIdUtility.h"
#include "data/masterdata/Parameters.h"
#include "data/savedata/SaveData.h"
#include "features/chat/input/ConfirmTimeRestriction.h"
#include "features/chat/input/ConfirmTimeRestrictionInputField.h"
#include "features/quest/information/QuestTargetModel.h"
#include "features/social/GroupUtility.h"
#include "foundation/Reset.h"
#include "network/ServerTime.h"
#include "platform/core/Log.h"
#include "platform/core/Text.h"
#include "platform/scene/ComponentFields.h"
#include "platform/scene/Template.h"
#include "ui/framework/windows/DialogBody.h"
#include "ui/framework/windows/OpenWindow.h"
#include "world/mediators/Asking.h"

namespace Tovanel::UI {

COMPONENT(QuestReinforcementView);

namespace {

using Events::SimpleNotificationEvent;
using QuestUtility::Text;
using World::TalkType;

constexpr int32_t CallTextId = 110010001, QuestTextId = 110010002, TargetTextId = 110010003,
                  MoreTargetsTextId = 110010004, QuestionTextId = 100082010;
constexpr int32_t AlreadyClearedNotificationId = 110000001;
constexpr int32_t IntervalDialogId = 110030000;
constexpr int PartyNameLength = 16, PartyCommentLength = 90;

// The words of a call that was not sent wait for the next try.
struct Unsent {
    // Compared with the quest for which the window opens, so that words written for one quest are
    // not offered for another.
    int32_t QuestId = 0;
    std::string Words;
};
Data::OfCharacter<Unsent> s_unsent;
const Foundation::OnReset s_reset([] { s_unsent = {}; });

// Tells until when the world's chat is shut, now and whenever that changes.
void FollowRestriction(World::Receiver<World::TalkAgencyMediator>& talk, Delegate<void(int64_t)> onChanged) {
    // The listener is in place before the current time is requested, so a change that arrives in
    // between is not missed. The answer goes straight to the callback, as the request already
    // names the world's chat.
    talk.Register();
    talk.Hear(&World::TalkAgencyMediator::NotifyChangedRestriction,
              [onChanged](TalkType type, int64_t until) {
                  // The notification carries the chat that it concerns, and a restriction on
                  // another one must not touch the button or the countdown.
                  if (type == TalkType::World) onChanged(until);
              });
    talk->RequestTalkRestrictionTime(TalkType::World, onChanged);
}

// Those whose call for help gives a party this name.
std::vector<const QuestRow*> QuestsThatName(const Types::PartyGroup& party) {
    // The party does not record which quest it was founded for, so the name is built again for
    // each quest and compared. Names are cut short and several quests may share one, hence a list.
    const auto& groups = *Data::Master().ExcelQuestGroupTable;
    std::vector<const QuestRow*> quests;
    for (const QuestRow& quest : Data::Master().QuestTable->items) {
        const auto isNamedIn = [&](const QuestGroupRow& group) {
            return QuestReinforcementView::PartyName(quest, group) == party.Name;
        };
        const auto* const group = groups.Find(quest.QuestGroupId);
        // One that is drawn has no chapter of its own: it is played in that of the quest for which it stands.
        if (group ? isNamedIn(*group) : std::ranges::any_of(groups.items, isNamedIn))
            quests.push_back(&quest);
    }
    return quests;
}

// The body of the dialog that counts the waiting time down.
class QuestReinforcementIntervalCounter final : public Component, public IDialogBody {
  public:
    void Setup(int32_t, const std::string&, const std::vector<FormatArgument>&, float) override {}
    glm::vec2 BodySize() const override { return Need(Object().Get<Rectangle>()).Size(); }

    void OnCreated() override {
        // Asks for the time itself instead of being handed it, so a restriction that changes while
        // the dialog is open moves the countdown too.
        FollowRestriction(_talk, WhileAlive(*this, [this](int64_t until) { _until = until; }));
        OnUpdate();
    }

    void OnUpdate() override {
        // Times are in milliseconds: 125'000 left gives 2 minutes and "05" seconds. At 0 or below
        // the text is left as it was.
        const int64_t left = _until - App::ServerNow();
        if (left > 0) _intervalText->Format(left / 60'000 % 60, Format("{0:D2}", left / 1000 % 60));
    }

    FIELDS(_intervalText);

  private:
    Ref<UITextReferenceBind> _intervalText;
    World::Receiver<World::TalkAgencyMediator> _talk;
    int64_t _until = 0;
};
COMPONENT(QuestReinforcementIntervalCounter);

}

// Names only the first target and adds a general phrase if there are more. Without targets the
// result is empty, which makes CreateReinforcementText leave out the third line together with its
// line break.
std::string QuestReinforcementView::CreateReinforcementTextLine3(const QuestRow& quest) {
    const std::vector<int32_t>& targets = quest.SuccessQuestEventIds;
    if (targets.empty()) return {};
    const auto first = Need(QuestTargetModelBuilder::Get(true)).GetQuestTargetModel(targets.front());
    return Text(TargetTextId, first->GetTargetText()) + (targets.size() > 1 ? Text(MoreTargetsTextId) : "");
}

std::string QuestReinforcementView::CreateReinforcementText(const QuestRow& quest,
                                                            const QuestGroupRow& group) {
    const std::string target = CreateReinforcementTextLine3(quest);
    return Text(CallTextId) + "\n" + Text(QuestTextId, group.ChapterNumber, quest.Name) +
           (target.empty() ? "" : "\n" + target);
}

// Used both to write a party's name and to recognise it later in QuestsThatName. If the text or
// the length changes, parties named before the change no longer match and keep their old name.
std::string QuestReinforcementView::PartyName(const QuestRow& quest, const QuestGroupRow& group) {
    return std::string(CutUtf16(Text(QuestTextId, group.ChapterNumber, quest.Name), PartyNameLength));
}

std::string QuestReinforcementView::PartyComment(const QuestRow& quest) {
    return std::string(CutUtf16(CreateReinforcementTextLine3(quest), PartyCommentLength));
}

void QuestReinforcementView::GuardButton() {
    FollowRestriction(_talk, Bind<&QuestReinforcementView::OnChangedRestriction>(this));
}

// The wait is held in a slot, so that OnOpenInterval can tell from it whether there is still
// something to wait for.
void QuestReinforcementView::OnChangedRestriction(int64_t until) {
    _waitReuseButton.Start(*this, WaitForReuse(until));
}

// With a time 30 seconds ahead the button goes off at once and comes back when the server's clock
// reaches it. A time already past leaves it on, and the wait ends immediately.
Routine<> QuestReinforcementView::WaitForReuse(int64_t until) {
    _button->SetInteractable(until <= App::ServerNow());
    co_await Until([until] { return until <= App::ServerNow(); });
    _button->SetInteractable(true);
}

void QuestReinforcementView::OnOpenInterval() {
    if (!_waitReuseButton.Running()) return;
    Events::DialogEvent::Show({.MasterDialogNotificationId = IntervalDialogId,
                               .MasterButtonIds = {Events::CommonButton::Ok},
                               .DefaultButton = Events::CommonButton::Ok,
                               .DialogBody = Instantiate(*_intervalDialogBodyTemplate),
                               .AutoCloseWhenQuestEnd = true});
}

Routine<> QuestReinforcementView::OnOpenReinforcementWindowButtonClicked(int32_t masterQuestId,
                                                                         int32_t masterQuestGroupId) {
    const QuestRow* const quest = QuestUtility::FindQuest(masterQuestId);
    const QuestGroupRow* const group = Data::Master().ExcelQuestGroupTable->Find(masterQuestGroupId);
    if (quest && !group)
        Data::MasterIdUtility::LogMissing("クエストグループデータ", masterQuestGroupId, "Quest");
    // The rows are copied into the callback, with empty ones standing in for missing data. It runs
    // as a routine of this view, and WhileAlive below keeps it from being called once the view is
    // gone.
    const auto post = [this, quest = quest ? *quest : QuestRow(), group = group ? *group : QuestGroupRow()](
                          const std::string& message, bool allowsDirectJoin) {
        Start(StartReinforcementTalkRoutine(quest, group, message, allowsDirectJoin));
    };
    // Unsent words for this quest come first, then the generated text. If the quest or its chapter
    // has no row, the field starts empty.
    const bool isSecondTry = s_unsent->QuestId == masterQuestId;
    co_await OpenWindow(_messageWindow, this,
                        ConfirmTimeRestrictionInputFieldOrder{
                            .Detail = UiText::Format(UiTextType::UiCommunicationText, QuestionTextId),
                            .DefaultText = isSecondTry      ? s_unsent->Words
                                           : quest && group ? CreateReinforcementText(*quest, *group)
                                                            : "",
                            .OnTalkButton = WhileAlive(*this, post)});
}

// Quest, group and message are taken by value because the routine outlives the call that starts
// it; references could dangle after the first wait.
Routine<> QuestReinforcementView::StartReinforcementTalkRoutine(QuestRow quest, QuestGroupRow group,
                                                                std::string message, bool allowsDirectJoin) {
    // The quest may have been cleared while the player was still writing, so this is checked again
    // before anything is requested.
    if (_questInformationView->ClearedQuest())
        co_return SimpleNotificationEvent::Post(AlreadyClearedNotificationId);
    // The words are stored before the first wait and emptied only after a success, so any failure
    // on the way leaves them for the next try.
    const Busy busy;
    *s_unsent = {quest.ID, message};
    using State = Types::PartyGroupRecruitmentState;
    const auto party =
        co_await PrepareParty(quest, group, allowsDirectJoin ? State::DirectJoin : State::None);
    // Stays like this if no party could be prepared or the send got no answer, so both cases take
    // the failure branch below.
    auto result = Types::ChatResult::InvalidState;
    if (party) {
        const auto sent = co_await Ask(_talk->RequestTalkSendRecruitment, message, party->RecruitmentState);
        if (sent) result = *sent;
    }
    if (result == Types::ChatResult::Success) {
        *s_unsent = {};
    } else {
        TellWhyNotSent(result);
    }
}

Routine<std::optional<Types::PartyGroup>> QuestReinforcementView::PrepareParty(
    QuestRow quest, QuestGroupRow group, Types::PartyGroupRecruitmentState state) {
    World::Receiver<World::PartyCacheMediator> parties;
    parties.Register();
    // Two levels of none: an empty answer means that the request failed and ends the attempt,
    // while an answer holding no party means that one has to be founded.
    const auto own = co_await Ask(parties->RequestPartyMyAffiliation).Within(World::AnswerSeconds);
    if (!own) co_return std::nullopt;
    const std::string name = PartyName(quest, group), comment = PartyComment(quest);
    if (const std::optional<Types::PartyGroup>& party = *own) {
        // What an earlier call has written is about its own quest. What a player has written stays.
        std::optional<std::string> newName, newComment;
        // The name is replaced only if some quest would have produced it, and the comment only if
        // that same quest would have produced it too. For a party with a generated name and a
        // comment typed by the player, only the name changes.
        for (const QuestRow* former : QuestsThatName(*party)) {
            newName = name;
            if (PartyComment(*former) == party->Comment) newComment = comment;
        }
        // Sent even if name and comment both stay, because it also carries the recruitment state
        // chosen for this call.
        const auto updated =
            co_await Ask(parties->RequestPartyUpdate, party->Id, newName, newComment, std::nullopt, state);
        co_return updated ? std::optional(*updated) : std::nullopt;
    }
    const int32_t iconId = GroupUtility::DefaultGroupIconId();
    auto made =
        co_await Ask(parties->RequestPartyCreate, name, comment, iconId, std::vector<int64_t>(), state);
    co_return made ? std::optional(made.Value<0>()) : std::nullopt;
}

}
