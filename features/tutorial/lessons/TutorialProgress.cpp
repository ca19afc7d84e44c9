/*
 * Gives the tutorial stages their shared tools: following a mention until it ends, and keeping one
 * hand on a unit. Requests go out through the parent progressor and its cursor events, and answers
 * come back through callbacks that hold only while the receiver is alive.
 */
#include "features/tutorial/lessons/TutorialProgress.h"

#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Parameters.h"

namespace World {

ShowCursorResponse TutorialProgress::Cursor::Replace() {
    Hide();
    return WhileAlive(*this, [this](int64_t cursorInstanceId) { _id = cursorInstanceId; });
}

// The id is taken out before the event is raised, so a second Hide, such as the destructor's, does
// nothing.
void TutorialProgress::Cursor::Hide() {
    if (const auto id = std::exchange(_id, std::nullopt)) _parent.Cursors().NotifyHideCursor.RaiseSafely(*id);
}

TutorialProgress::TutorialProgress(ITutorialProgressor& parent) : Parent(parent) {
    parent.NotifyShowMentionWord += WhileAlive(*this, [this](int32_t wordId) { OnShowMentionWord(wordId); });
    parent.NotifyShowMentionFinished += WhileAlive(*this, [this](int32_t id) {
        // Only the awaited id counts: while 12 is awaited, the end of 11 changes nothing.
        if (id == _awaitedMentionId) _awaitedMentionId.reset();
    });
    parent.NotifyPlayerPositionChanged += WhileAlive(*this, [this] { OnPlayerPositionChanged(); });
}

const Data::TutorialParameterTable& TutorialProgress::Parameter() {
    return *Data::Master().TutorialParameterTable;
}

void TutorialProgress::ShowMention(int32_t masterMentionId) {
    // Noted before the request, so that an end reported during the call is not missed. An id of 0
    // or less awaits nothing.
    _awaitedMentionId = masterMentionId > 0 ? std::optional(masterMentionId) : std::nullopt;
    Parent.ShowMention(masterMentionId);
}

void TutorialProgress::EndMention() {
    if (IsShowingMention()) Parent.EndMention();
}

void TutorialProgress::TargetNearestEnemy(const std::string& cursorText) {
    if (const auto enemy = Parent.GetNearestEnemy()) TargetUnit(*enemy, cursorText);
}

void TutorialProgress::TargetUnit(int64_t unitId, const std::string& cursorText) {
    // The unit already targeted, or one without a cursor root, leaves the hand as it is.
    SceneObject* const root = unitId != _targetingUnitId ? Parent.CursorRootOf(unitId) : nullptr;
    if (!root) return;
    _targetingUnitId = unitId;
    const TutorialCursorMediator& cursors = Parent.Cursors();
    if (_targetCursor.Id()) return cursors.NotifyMoveCursorToUnit.Raise(*_targetCursor.Id(), *root);
    cursors.NotifyShowCursorAtUnit.Raise(*root, cursorText, CursorType::BottomLeft, _targetCursor.Replace());
}

void TutorialProgress::HideTargetCursor() {
    _targetCursor.Hide();
    _targetingUnitId.reset();
}

}
