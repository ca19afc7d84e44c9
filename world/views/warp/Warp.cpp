/*
 * Connects a warp in the field to its view, a line or a button, and explains with a dialog why it
 * cannot be used. SetView has to come before SetLine or SetButton, which otherwise log an error
 * and change nothing. Both store the destination and its availability through SetDestination, and
 * WarpProhibitionDialog later looks up that destination in the master data.
 */
#include "world/views/warp/Warp.h"

#include "app/session/ErrorHandler.h"
#include "data/events/DialogEvents.h"
#include "data/masterdata/Areas.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Quests.h"
#include "data/masterdata/Texts.h"
#include "platform/core/Format.h"
#include "platform/core/Log.h"
#include "platform/scene/ComponentFields.h"

namespace World {

COMPONENT(Warp);

namespace {

constexpr float LineHeight = 0.5f;

// Returns false so that a caller can report and leave in one statement.
bool ReportMissing(std::string_view message, int64_t id) {
    App::ErrorHandler::AddError(message, {id});
    return false;
}

}

void Warp::SetView(WarpLine& view) {
    _warpLineView = view;
    view.Object().AttachAt(*viewHolder);
}

void Warp::SetView(WarpButton& view) {
    _warpButtonView = view;
    view.Object().AttachAt(*viewHolder);
}

void Warp::SetDestination(int64_t warpDestinationArea, bool available) {
    _warpDestinationAreaId = warpDestinationArea;
    _isAvailable = available;
    // Hands the stored wish back in, so the new availability shows at once and the wish stays as
    // it was.
    DisplayNoEntry(_displaysNoEntry);
}

void Warp::SetLine(int64_t warpDestinationArea, const glm::vec3& position, const glm::vec2& size,
                   bool available) {
    if (!_warpLineView) return Log::Error("warpLineView == null");
    SetDestination(warpDestinationArea, available);
    // Lifts the line above the given point: a height of 2 becomes 2.5.
    _warpLineView->SetPositionAndSize(position + glm::vec3(0, LineHeight, 0), size);
}

void Warp::SetButton(int64_t warpDestinationArea, const glm::vec3& buttonPosition, Camera* hudCamera,
                     Types::WarpPointType type, bool available) {
    if (!_warpButtonView) return Log::Error("warpButtonView == null");
    // Comes before the lookups, so the destination and the mark are set even when a missing row
    // keeps the button from being set up.
    SetDestination(warpDestinationArea, available);
    const auto* const area = Data::Master().ExcelAreaTable->Find(int32_t(warpDestinationArea));
    if (!area) {
        return Log::Error(Format(
            "warpLayoutに設定されているwarpDestinationArea : {0} , がArea.xlsxから見つかりませんでした。",
            warpDestinationArea));
    }
    const auto* const look = Data::Master().AreaTable->Find(area->VisualKitId);
    if (!look) {
        return Log::Error(
            Format("Area.xlsxに設定されているVisualKitId : {0} , がAreaTableから見つかりませんでした。",
                   area->VisualKitId));
    }
    // Only a warning, since a button without an icon still gets its name, place and type.
    if (look->IconPath.empty()) {
        Log::Warning(
            Format("AreaTableのVisualKitId : "
                   "{0}のIcon設定がありません。ワープボタンのスプライト読み込みをスキップします。",
                   area->VisualKitId));
    }
    _warpButtonView->Setup(look->IconPath, buttonPosition, area->Name, hudCamera, type);
}

void Warp::DisplayNoEntry(bool display) {
    _displaysNoEntry = display;
    if (_warpButtonView) {
        // Either reason is enough for the mark: passing false does not remove it while the warp is
        // unavailable. With both views set, only the button is changed.
        _warpButtonView->DisplayNoEntryMark(display || !_isAvailable);
    } else if (_warpLineView) {
        _warpLineView->DisplayNoEntry(display || !_isAvailable);
    }
}

// True only when the dialog was shown. False stands both for a destination without precondition
// quests and for missing data, which is reported. All rows are looked up before the dialog opens,
// so it does not appear half filled. It lists each precondition quest without asking whether it is
// done.
bool Warp::WarpProhibitionDialog() const {
    const auto* const area = Data::Master().ExcelAreaTable->Find(int32_t(_warpDestinationAreaId));
    if (!area) return ReportMissing("Missing ExcelAreaData Id<{0}>!", _warpDestinationAreaId);
    if (area->PreconditionQuestIds.empty()) return false;

    // An id below 1 means that the area has no message of its own, so a row that is not found is
    // no error then.
    const bool hasMessage = area->CannotWarpMessage >= 1;
    const auto* const message = Data::Master().ExcelUiAreaTextTable->Find(area->CannotWarpMessage);
    if (hasMessage && !message)
        return ReportMissing("Missing ExcelUiAreaTextData Id<{0}>!", area->CannotWarpMessage);

    std::string quests;
    for (const int32_t id : area->PreconditionQuestIds) {
        const auto* const quest = Data::Master().QuestTable->Find(id);
        if (!quest) return ReportMissing("Missing ExcelQuest Id<{0}>!", id);
        quests += quest->Name + '\n';
    }
    // The quest names, each with a line break, are the first value and the area's message the
    // second. The default dialog gets an empty second value.
    Tovanel::Events::DialogEvent::Show(
        {.MasterDialogNotificationId = hasMessage ? dialogMessageId : dialogDefaultId,
         .CommentFormatParameter = {quests, hasMessage ? message->Text : ""},
         .MasterButtonIds = {dialogOKButtonId},
         .DefaultButton = dialogOKButtonId});
    return true;
}

}
