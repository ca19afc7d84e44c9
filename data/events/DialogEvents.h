#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "platform/core/Delegate.h"
#include "platform/core/Enum.h"
#include "platform/core/Format.h"
#include "platform/core/Ref.h"
#include "platform/core/Routine.h"

namespace Platform {
class SceneObject;
}

// Dialogs and short notifications are asked for by posting a record; the texts are the master data's.
namespace Tovanel::Events {

using namespace Platform;

// Gets the id of the button that closed the dialog.
using OnDialogButtonClickHandler = Delegate<void(int32_t)>;

ENUM(DisplayPriority, (Contents, 0), (System, 1));  // with the scene, or above everything

// The buttons that many dialogs have. Those of one feature have their ids there.
struct CommonButton {
    enum Id : int32_t {
        Cancel = 800000000,
        Close = 800000001,
        Decide = 800010000,
        ToTitle = 800010001,
        Ok = 800010002,
        Quit = 800010003,
        Reconnect = 800010004,
    };
};

// DialogEvent::Show({.MasterDialogNotificationId = SaveDialogId,
//                    .MasterButtonIds = {CommonButton::Cancel, CommonButton::Decide},
//                    .DefaultButton = CommonButton::Cancel, .OnClick = Bind<&Editor::OnAnswered>(this)});
struct DialogEvent {
    ENUM(DialogType, (Text, 0), (RichText, 1));

    Events::DisplayPriority DisplayPriority{};
    int32_t MasterDialogNotificationId = 0;
    std::vector<FormatArgument> TitleFormatParameter;
    std::vector<FormatArgument> CommentFormatParameter;
    std::vector<int32_t> MasterButtonIds;  // in the order in which they stand
    int32_t DefaultButton = 0;    // reported when the dialog closes without a button or can't be shown
    Ref<SceneObject> DialogBody;  // in place of the text
    OnDialogButtonClickHandler OnClick;
    bool AutoCloseWhenQuestEnd = false;
    DialogType Type{};
    bool ShowDialogId = false;  // below the comment, for reports to the support

    static void Show(DialogEvent dialog);
    static void ShowRich(DialogEvent dialog);
    static void ShowWithDialogId(DialogEvent dialog);

    // const int32_t button = co_await DialogEvent::ShowAsync({...}); A dialog that is gone without an answer,
    // or that nobody shows, answers with the default button.
    static Routine<int32_t> ShowAsync(DialogEvent dialog);
    static Routine<int32_t> ShowRichAsync(DialogEvent dialog);
    static Routine<int32_t> ShowWithDialogIdAsync(DialogEvent dialog);
};

// Asks whether to end the game.
Routine<bool> AskWhetherToQuit();

// A dialog with texts of its own, not those of master data.
struct DialogEvent_CBT {
    struct ButtonInfo {
        int32_t Id = 0;
        int32_t Type = 0;  // the look of the button
        std::string Caption;
    };

    Events::DisplayPriority DisplayPriority{};
    std::string Title;
    std::string Comment;
    std::vector<ButtonInfo> ButtonInfos;
    int32_t DefaultButton = 0;
    Ref<SceneObject> DialogBody;
    OnDialogButtonClickHandler OnClick;
    DialogEvent::DialogType Type{};

    static Routine<int32_t> ShowAsync(DialogEvent_CBT dialog);
};

// A short notification; several are shown one after another.
struct SimpleNotificationEvent {
    int32_t MasterNotificationId = 0;
    std::vector<FormatArgument> FormatParameter;

    static void Post(int32_t masterNotificationId, std::vector<FormatArgument> formatParameter = {});
    // Any text, for developers.
    static void DebugPost(std::string plainText);
};

}
