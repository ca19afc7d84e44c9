/*
 * Draws one place of the map from its controller's state and moves the shared start button to it.
 * Setup comes first, since the rest goes through the controller it stores; it loads what depends
 * on the master rows alone. UpdateView then derives lock, colours, symbols and labels from the
 * state, and can run again after a change. The Play methods show a step of a performance on top of
 * that, while the state itself stays as it is. Taps end in Select, which either moves the
 * selection here or sets out.
 */
#include "features/quest/map/QuestMapNodeView.h"

#include "data/masterdata/Areas.h"
#include "data/masterdata/MasterDataTable.h"
#include "features/quest/map/QuestMapViewModel.h"
#include "foundation/numbers/ColorExtensions.h"
#include "platform/motion/ObjectAnimations.h"
#include "platform/scene/ComponentFields.h"
#include "platform/scene/StyleSheet.h"
#include "ui/framework/UISound.h"

namespace Tovanel::UI {

COMPONENT(QuestStartButton);
COMPONENT(QuestMapNodeView);

namespace {

// The size a selected node keeps until ResetScale.
constexpr float SelectedScale = 1.18f;
// Of the area's picture while the node's colour has something to say.
constexpr float VeiledAlpha = 0.16f;

const std::string& SymbolPath(int32_t symbolId) {
    return Data::Master().QuestMapIconSymbolTable->FindOrDefault(symbolId).IconImagePath;
}

// A shop is never done, and waits for nobody.
bool IsCalm(const QuestMapNodeController& node) { return node.IsCleared() || node.IsGeneral(); }

// An empty path hides the image even when it is wanted.
void Show(AssetImage& image, const std::string& path, bool isWanted) {
    image.Setup(path);
    image.Object().SetActive(isWanted && !path.empty());
}

}

// An empty label means that there is nothing to start, and Attach hides the button for it. General
// nodes are asked about before the quest kinds, because a model's QuestKind starts out as Quest
// and would give them a quest's label.
std::string QuestStartButton::LabelFor(const QuestMapNodeController& node) const {
    if (node.IsEmpty()) return {};
    if (node.IsGeneral()) return _generalStartText;
    if (node.IsQuest() || node.IsSearch()) return node.IsCleared() ? _questAgainText : _questStartText;
    if (node.IsReward() || node.IsGetJob()) return node.IsCleared() ? "" : _rewardStartText;
    if (!node.IsSkit()) return {};
    return node.IsCleared() ? _skitAgainText : _skitStartText;
}

void QuestStartButton::Attach(const QuestMapNodeController* node) {
    const std::string label = node ? LabelFor(*node) : "";
    Object().SetActive(!label.empty());
    // This also covers a null node, whose label is empty, so the lines below may dereference it.
    if (label.empty()) return;
    _caption->SetText(label);
    const bool isCalm = IsCalm(*node);
    _caption->SetColor(StyleSheet::ColorOf(isCalm ? "white" : "goldInk"));
    _plate->SetFill({StyleSheet::ShadesOf(isCalm ? "sea" : "gold")});
    _plate->SetFoot(StyleSheet::ColorOf(isCalm ? "seaFoot" : "goldFoot"));
    // Keeping the local placement puts the button at the same offset from whichever node it hangs
    // on.
    Object().SetParent(&node->View->Object(), Keep::Local);
}

void QuestStartButton::OnSingleTap() {
    PlayUISound("Tap");
    AnimateScale(Object(), glm::vec3(1), 0.15).From(glm::vec3(0.9f));
    Clicked.Raise();
}

void QuestMapNodeView::Setup(QuestMapNodeController& controller, QuestMapViewModel& questMapController) {
    _controller = &controller;
    _questMapController = questMapController;
    // The tutorial points at it by this name.
    Object().SetName(Format("QuestMapNode_{0}", controller.QuestId()));
    // The figure in QuestMapCharacterController is scaled by the same ResizeSymbol; changing one
    // alone would part it from its node.
    Need(Object().Get<Rectangle>())
        .SetAnchoredPosition(controller.ViewPosition() * QuestMapUtility::ResizeSymbol);
    SetUpPictures();
    // Stays hidden until the first UpdateView has decided whether the node may be seen.
    _drawControl->SetActive(false);
}

void QuestMapNodeView::SetUpPictures() {
    const QuestMapNodeModel& model = _controller->Model;
    const auto& background = Data::Master().QuestMapIconBackgroundTable->FindOrDefault(model.BackgroundId);
    _backgroundImage->Setup(background.IconImagePath);
    _bright00Image->Setup(background.Bright00ImagePath);
    _bright01Image->Setup(background.Bright01ImagePath);
    // Rewards and skits never ask for an area picture. IsReady doesn't wait for it then, as
    // HasSettled accepts a handle that isn't valid.
    if (!_controller->IsReward() && !_controller->IsSkit())
        _areaImage->Setup(Data::Master().AreaTable->FindOrDefault(model.AreaIconId).IconPath);

    // Offset and breathing come from the uncleared symbol's row. The picture itself is left to
    // ShowSymbols, because it changes once the node is cleared.
    const auto& symbol = Data::Master().QuestMapIconSymbolTable->FindOrDefault(model.SymbolId);
    Need(_symbolImage->Object().Get<Rectangle>()).SetAnchoredPosition(symbol.Offset);
    if (symbol.IsScaleAnimation) StartBreathing();
    // This loop has no end, so it belongs in the setup: started from UpdateView, another would be
    // added with every update.
    AnimateScale(*_glow, glm::vec3(1.12f), 0.9).Ease(Ease::InOutSine).Loops(-1, LoopMode::BackAndForth);
}

void QuestMapNodeView::StartBreathing() {
    AnimateScale(*_symbolAnimationNode, {1, 0.9f, 1}, 0.4).Loops(-1, LoopMode::BackAndForth).RealTime();
}

// Null when the lock has no row. UpdateView then draws the node without a lock, even if the
// controller says it is locking.
auto QuestMapNodeView::LockInfo() const -> const Data::QuestMapIconLockTable::QuestMapIconLock* {
    return Data::Master().QuestMapIconLockTable->Find(_controller->Model.LockId);
}

// Meaningful after UpdateView: the symbol and NPC pictures are first requested there, and until
// then they count as settled.
bool QuestMapNodeView::IsReady() const {
    return std::ranges::all_of(std::array{_backgroundImage, _bright00Image, _bright01Image, _areaImage,
                                          _symbolImage, _npcSymbolImage},
                               HasSettled<AssetImage>);
}

void QuestMapNodeView::UpdateView() {
    const QuestMapNodeController& node = *_controller;
    // A node that has yet to appear stays hidden here; PlayAppearAnimation turns it on.
    _drawControl->SetActive(node.IsVisible() && !node.IsRequestAppear());
    const bool isLocked = node.IsLocking() && LockInfo();
    _lock->Object().SetActive(isLocked);
    if (isLocked) _lock->Play(LockInfo()->EntryAnimationName, PlayMode::Replay);
    ShowFace(isLocked);

    // The two tests exclude each other and together cover every node with a ribbon to show, so the
    // colour alone tells them apart.
    _ribbon->Object().SetActive(node.IsVisibleRibbon() || node.IsVisibleTutorialRibbon());
    _ribbon->SetFill({StyleSheet::ShadesOf(node.IsVisibleTutorialRibbon() ? "wind" : "seaFoot")});
    _ribbonText->SetText(node.Model.RibbonText);
    _clearStamp->SetActive(node.IsVisibleClearStamp());
    _questNameText->Object().SetActive(node.IsVisibleQuestNamePlate());
    _strongEnemy->SetActive(node.IsVisibleStrongEnemy());
    CreateEntryWanted();
}

// Locked hides the pictures, shut merely greys them. A node in state Close without a lock has
// isLocked false but isShut true: its background stays, in grey. The Play methods pass false to
// uncover the face while the state is still Unlock or Opening.
void QuestMapNodeView::ShowFace(bool isLocked) {
    const QuestMapNodeController& node = *_controller;
    const bool isShut = isLocked || IsUnknown(), isCalm = IsCalm(node);
    _face->SetGrey(isShut);
    // Shut is asked before calm: a closed general node is both, and has to look closed.
    _disc->SetFill({StyleSheet::ShadesOf(isShut ? "off" : isCalm ? "sea" : "gold")});
    _glow->SetActive(!isShut && !isCalm);
    _backgroundImage->Object().SetActive(!isLocked);
    _areaImage->Object().SetActive(!isLocked);
    Image& area = Need(_areaImage->Image());
    // Goes by IsCleared, not by isCalm, so a general node that isn't cleared keeps its area
    // picture at 0.16.
    area.SetColor(Foundation::Alpha(area.GetColor(), node.IsCleared() ? 1 : VeiledAlpha));
    ShowSymbols(isLocked);
    Need(_symbolImage->Image())
        .SetColor(StyleSheet::ColorOf(isShut   ? "offInk"
                                      : isCalm ? "white"
                                               : "goldInk"));
    _questNameText->SetText(IsUnknown() && node.Model.IsHideQuestName ? "???" : node.Model.QuestName);
}

void QuestMapNodeView::ShowSymbols(bool isLocked) {
    const QuestMapNodeController& node = *_controller;
    const std::string& cleared = SymbolPath(node.Model.ClearedSymbolId());
    // The cleared symbol is taken if it has a picture, otherwise the usual one stays. A cleared
    // quest shows neither, which leaves its area picture, now at full alpha, in view. Rewards and
    // skits have no area picture and keep their symbol.
    Show(*_symbolImage, node.IsCleared() && !cleared.empty() ? cleared : SymbolPath(node.Model.SymbolId),
         !isLocked && (node.IsReward() || node.IsSkit() || !node.IsCleared()));
    Show(*_npcSymbolImage, SymbolPath(node.Model.GetSkitNpcSymbolId(node.IsCleared())),
         !isLocked && node.IsSkit());
}

// Enough by itself when EntryWanted alone has changed; a whole UpdateView would also play a locked
// node's entry animation again.
void QuestMapNodeView::CreateEntryWanted() { _battleMemberInvited->SetActive(_controller->EntryWanted); }

void QuestMapNodeView::OnSingleTap() {
    // Raised first, so listeners run before this tap changes the selection.
    OnSingleTapped.Raise();
    Select(true);
}

// While the name is hidden, its rectangle must not stand for the node.
Rectangle* QuestMapNodeView::Label() const {
    const SceneObject& name = _questNameText->Object();
    return name.IsActive() ? name.Get<Rectangle>() : nullptr;
}

void QuestMapNodeView::Select(bool acceptQuest) {
    QuestMapNodeController& node = *_controller;
    PlayUISound("QuestMapSelect");
    // A closed place is reported and nothing more: it neither grows nor sets out from here.
    if (IsUnknown()) return _questMapController->OnClickedClosedPlace(node);

    // True when the selection has moved here. A first tap thus selects and enlarges the node, and
    // a second one gets false and starts the quest.
    if (_questMapController->ChangeSelectionNodeController(&node)) {
        // Its button lies over its neighbours.
        Object().MoveToLast();
        if (acceptQuest) _questMapController->RevealSelection();
        // Ends a sequence that is still running, so the new one begins at scale 1.
        ResetScale();
        _scaling = MakeSequence()
                       .Append(AnimateScale(Object(), glm::vec3(0.9f), 0.05))
                       .Append(AnimateScale(Object(), glm::vec3(SelectedScale), 0.05))
                       .Target(this);
    } else if (acceptQuest && !node.IsStart()) {
        _questMapController->OnClickedQuestStartButton();
    }
}

void QuestMapNodeView::ResetScale() {
    // Killed before the scale is set, or the running sequence would overwrite it.
    _scaling.Kill();
    Object().SetLocalScale(glm::vec3(1));
}

// UpdateView shows the stamp for Cleared but not for FirstCleared, which gets it here. The scale
// read below is where the stamp lands, so it must be at rest when this starts.
// _stampAnimationSpeed serves as a duration: a larger value is slower.
Routine<> QuestMapNodeView::PlayClearStampAnimation() {
    PlayUISound("QuestMapStamp");
    _clearStamp->SetActive(true);
    const glm::vec3 scale = _clearStamp->LocalScale();
    _clearStamp->SetLocalScale({_stampAnimationMaxScale, _stampAnimationMaxScale, 1});
    co_await AnimateScale(*_clearStamp, scale, _stampAnimationSpeed).Ease(Ease::InQuart);
}

Routine<> QuestMapNodeView::PlayAppearAnimation() {
    _drawControl->SetActive(true);
    co_await AnimateScale(Object(), glm::vec3(1.3f), 0.2);
    co_await AnimateScale(Object(), glm::vec3(1), 0.1);
}

Routine<> QuestMapNodeView::PlayUnlockAnimation() {
    // Returns at once for other nodes. In state Unlock, UpdateView has left the lock active, so it
    // can play over the uncovered face.
    if (!LockInfo() || _controller->State != QuestMapNodeState::Unlock) co_return;
    _lock->Play(LockInfo()->UnlockAnimationName);
    ShowFace(false);
    co_await _lock->Played();
}

void QuestMapNodeView::PlayOpenAnimation() {
    if (_controller->State != QuestMapNodeState::Opening) return;
    // IsClose still holds in state Opening; this flag is what makes IsUnknown false, so it must be
    // set before ShowFace brings out colours and name.
    _isOpened = true;
    ShowFace(false);
}

}
