/*
 * Builds a dialog from the event its root was opened with and closes it with the id of one answer.
 * The edge's OnStart calls Initialize, which sets the title, the buttons, the body and the
 * priority, in that order, since the body's room is what the title and buttons leave. Every way
 * out goes through Close: a button gives its own id, while the cross, an outside tap and the end
 * of a quest give the default one. The edge then lets its base class show the window, or leave it
 * unseen where Initialize has failed.
 */
#include "ui/framework/windows/DialogWindow.h"

#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Texts.h"
#include "foundation/EventBus.h"
#include "platform/core/Log.h"
#include "platform/core/Text.h"
#include "platform/scene/Template.h"
#include "platform/ui/Canvas.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/UIRoot.h"
#include "ui/framework/UISound.h"
#include "ui/framework/overlays/HandsRest.h"
#include "ui/framework/overlays/UIBlocker.h"
#include "ui/framework/windows/DialogBody.h"
#include "ui/framework/windows/ReturnAnswers.h"

namespace Tovanel::UI {

using namespace Events;

COMPONENT(DialogButton);
COMPONENT(DialogWindow);
COMPONENT(TransitionToDialogWindow);

namespace {

// Row of the common UI texts that is formatted with the dialog's id, for events that ask to show
// it.
constexpr int32_t DialogIdText = 10000070;
constexpr int32_t MainAnswer = 1;  // among the kinds of buttons
// As long as it takes to come in.
constexpr double EntranceSeconds = 0.35;

}

// Call it once for each instance: the width is added to what the layout element already prefers,
// so a second call would widen the button again.
void DialogButton::Setup(int32_t id, const std::string& captionText,
                         Delegate<void(int32_t)> onClickCallback) {
    _buttonId = id;
    _caption->SetText(captionText);
    if (auto* size = Object().Get<LayoutElement>()) {
        // Captions of up to four UTF-16 units keep the template's width. Five give 5 - 4 = 1 and 6
        // more, six or longer give 2 and 12 more.
        const int beyondFour = std::clamp(Utf16Length(captionText), 4, 6) - 4;
        size->SetPreferred(size->Preferred() + glm::vec2(beyondFour * 6, 0));
    }
    Wire(_button, [id, onClickCallback] { onClickCallback(id); });
}

void TransitionToDialogWindow::OnStart() {
    // The window must be filled before the base class starts, because that asks at once whether it
    // is initialized or closing. A window closed here is kept unseen by it.
    DialogWindow& window = Need(ISet<DialogWindow>());
    if (const auto* info = TrySourceValue<DialogEvent>()) {
        window.Initialize(*info);
    } else if (const auto* own = TrySourceValue<DialogEvent_CBT>()) {
        window.Initialize(*own);
    } else {
        Log::Error("logic error.");
    }
    // Or touches would stay blocked.
    if (!window.IsInitialized()) window.OnCloseTriggered();
    ModalWindowTransition::OnStart();
}

void DialogWindow::OnStart() {
    Foundation::EventBus::Subscribe<QuestDialogCloseEvent>(Bind<&DialogWindow::OnQuestDialogClose>(this));
    Start(WaitForOtherTouches());
}

// A dialog may come by itself, below a finger that walks or fights. The system's lie above the block, and
// have a cover of their own.
Routine<> DialogWindow::WaitForOtherTouches() {
    co_await BlockUntilHandsRest(EntranceSeconds);
    _cover->SetActive(false);
}

void DialogWindow::OnEnd() {
    // Takes the same binding as OnStart, so that it names the same subscription.
    Foundation::EventBus::Unsubscribe<QuestDialogCloseEvent>(Bind<&DialogWindow::OnQuestDialogClose>(this));
}

bool DialogWindow::OnQuestDialogClose(QuestDialogCloseEvent&) {
    // The flag is set only from a DialogEvent; a dialog made from a DialogEvent_CBT stays open
    // when the quest ends.
    if (_autoCloseWhenQuestEnd) Close(_defaultButtonId);
    return true;
}

void DialogWindow::Initialize(const DialogEvent& info) {
    // Set before the lookup can fail, so that a window closed for want of its row still gives the
    // event's default answer.
    _defaultButtonId = info.DefaultButton;
    _autoCloseWhenQuestEnd = info.AutoCloseWhenQuestEnd;
    const int32_t id = info.MasterDialogNotificationId;
    const auto* const masterData = Data::MasterDataTable::Get();
    const auto* const row = masterData ? masterData->ExcelDialogNotificationTable->Find(id) : nullptr;
    if (!row) return Log::Error(Format("Not found such Dialog Notification ID : {0}", id));

    // A title without parameters skips Format and is shown just as it is written.
    SetTitle(info.TitleFormatParameter.empty() ? row->Title : Format(row->Title, info.TitleFormatParameter));

    std::vector<ButtonInfo> entries;
    for (const int32_t buttonId : info.MasterButtonIds) {
        // For the id 10010003, the division gives 1001 and the remainder 1, which is the main
        // answer.
        const int32_t kind = buttonId / 10'000 % 1'000;
        const auto* const button = masterData->ExcelDialogButtonTable->Find(buttonId);
        // An unknown button is left out and the dialog still opens. If it was the default one,
        // SetButtons shows the cross in its place.
        if (button && size_t(kind) < _buttonTemplates.size()) {
            entries.push_back({buttonId, kind, button->Caption});
        } else {
            Log::Error(Format("not found button : master id : {0}", buttonId));
        }
    }
    SetButtons(entries, std::ranges::find(_graveDialogs, id) != _graveDialogs.end());

    std::string comment = row->Comment;
    if (const auto* line =
            info.ShowDialogId ? masterData->ExcelUiCommonTextTable->Find(DialogIdText) : nullptr)
        comment += '\n' + Format(line->Text, id);
    SetBody(info.DialogBody.Get(), id, comment, info.CommentFormatParameter);
    SetDisplayPriority(info.DisplayPriority);
    PlayUISound("WindowOpen");
    // Not reached where the row is missing; the edge reads that as a failure and closes the
    // window.
    _isInitialized = true;
}

// Needs no master data and so has no lookup that can fail. The body gets the id 0 and no format
// parameters, no button is grave, and no opening sound is played.
void DialogWindow::Initialize(const DialogEvent_CBT& info) {
    _defaultButtonId = info.DefaultButton;
    SetTitle(info.Title);
    SetButtons(info.ButtonInfos);
    SetBody(info.DialogBody.Get(), 0, info.Comment, {});
    SetDisplayPriority(info.DisplayPriority);
    _isInitialized = true;
}

DialogButton* DialogWindow::GetButton(int32_t buttonId) const {
    for (const Ref<DialogButton>& button : _buttons)
        if (button && button->ButtonId() == buttonId) return button.Get();
    return nullptr;
}

void DialogWindow::SetTitle(const std::string& title) {
    _title->Object().SetActive(!title.empty());
    _title->SetText(title);
}

void DialogWindow::SetButtons(const std::vector<ButtonInfo>& entries, bool isGrave) {
    // Both places are hidden first, and only the one that is used comes back below, if it has got
    // a button.
    _buttonParent->Object().SetActive(false);
    _buttonColumn->Object().SetActive(false);
    SceneObject& place = (entries.size() > 2 ? _buttonColumn : _buttonParent)->Object();
    // Return needs an answer that is beyond doubt: the sole button, or the one main answer among
    // several. Kinds 0 and 1 give it the second button, 1 and 1 give it none. A grave dialog gives
    // it none either, so it takes a deliberate tap.
    const bool hasOneMain = std::ranges::count(entries, MainAnswer, &ButtonInfo::Type) == 1;
    for (const ButtonInfo& entry : entries) {
        // The kinds of a DialogEvent_CBT arrive here unchecked. A negative one turns into a huge
        // size_t and is caught by the same comparison.
        if (size_t(entry.Type) >= _buttonTemplates.size()) {
            Log::Error(Format("Unsupported button type : {0}", entry.Type));
            continue;
        }
        const auto& look =
            isGrave && entry.Type == MainAnswer ? _graveButton : _buttonTemplates[size_t(entry.Type)];
        DialogButton& button = *Instantiate(look, &place);
        button.Setup(entry.Id, entry.Caption, Bind<&DialogWindow::Close>(this));
        _buttons.emplace_back(button);
        if (!isGrave && (entries.size() == 1 || (hasOneMain && entry.Type == MainAnswer)))
            Need(FindUIBehaviour<ReturnAnswers>()).answer = button.Object();
    }
    place.SetActive(!_buttons.empty());
    // Must follow the loop, since GetButton searches what that has made. With the default 0 and a
    // single button there is no cross; with the default 0 and two buttons, neither of them 0, the
    // cross appears and closes with 0.
    const bool isMereNotice = _defaultButtonId == 0 && _buttons.size() == 1;
    _dismissButton->Object().SetActive(!isMereNotice && !GetButton(_defaultButtonId));
    Wire(_dismissButton, Bind<&DialogWindow::OnCloseTriggered>(this));
}

void DialogWindow::SetBody(SceneObject* body, int32_t id, const std::string& comment,
                           const std::vector<FormatArgument>& parameters) {
    if (!body) return;
    // With the body's place at zero, the panel's height is that of everything else. If that is 400
    // and the limit 1500, the body may take 1100. This is why the title and the buttons must be in
    // place before.
    _bodyParent->SetPreferred({0, 0});
    LayoutNow(_panel->Object());
    body->SetParent(&_bodyParent->Object(), Keep::Local);
    if (auto* known = body->GetBelow<IDialogBody>(Inactive::Include)) {
        known->Setup(id, comment, parameters, _dialogHeightMax - _panel->Height());
        // The spaces count towards the place but not the body: 20 above, 300 of body and 10 below
        // make 330, and the body is set 20 from the top with a height of 300.
        _bodyParent->SetPreferred({0, known->UpperSpace() + known->BodySize().y + known->LowerSpace()});
        if (auto* area = body->Get<Rectangle>())
            area->SetInset(Edge::Top, known->UpperSpace(), known->BodySize().y);
    } else if (auto* area = body->Get<Rectangle>()) {
        // A body that is no IDialogBody is not told of any limit; it is laid out by itself and
        // gets the height it comes to.
        LayoutNow(*body);
        _bodyParent->SetPreferred({0, area->Height()});
    }
    LayoutNow(_panel->Object());
}

void DialogWindow::SetDisplayPriority(DisplayPriority priority) {
    // Other priorities leave the window under the root and in the order it was opened with.
    if (priority != DisplayPriority::System) return;
    // It leaves the other windows for the root that was made for it, and that is drawn after every camera:
    // a story has one of its own, in front of those of the screens.
    UIRoot& root = Need(GetUIParent().Root());
    GetUIParent().Object().SetParent(&root.ChildrenRoot(), Keep::Local);
    root.Canvas().SetMode(CanvasMode::Overlay);
    Need(UIManager::Get()).ResetSortOrder(root, SortOrderLevel::SystemDialog);
}

}
