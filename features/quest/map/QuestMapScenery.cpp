/*
 * Draws what lies around the nodes: a scrolling paper with three drawings, and the player's
 * figure. For the figure, Startup borrows a studio picture, adds a room and asks for the
 * character, which arrives later by notification. It is shown once the character has come and a
 * position has been set, in whichever order. Shutdown returns the character view and the ticket.
 */
#include "features/quest/map/QuestMapScenery.h"

#include "app/session/AccountAgent.h"
#include "features/quest/map/QuestMapNodeView.h"
#include "platform/core/Log.h"
#include "platform/drawing/pictures/RenderTexture.h"
#include "platform/scene/ComponentFields.h"
#include "world/studio/CaptureStudio.h"
#include "world/views/LegacyUnit.h"

namespace Tovanel::UI {

using World::CaptureStudio;

COMPONENT(QuestMapBackgroundView);
COMPONENT(QuestMapBackgroundController);
COMPONENT(QuestMapCharacterController);

void QuestMapBackgroundView::Setup(const Data::QuestMapLayoutTable::QuestMapBackGround& pictures) {
    _bgLoopRawImage->Setup(pictures.LoopTexturePath);
    _bgLeftImage->Setup(pictures.LeftSpritePath);
    _bgCenterImage->Setup(pictures.CenterSpritePath);
    _bgRightImage->Setup(pictures.RightSpritePath);
}

bool QuestMapBackgroundView::IsReady() const {
    return HasSettled(_bgLoopRawImage) && HasSettled(_bgLeftImage) && HasSettled(_bgCenterImage) &&
           HasSettled(_bgRightImage);
}

void QuestMapBackgroundView::Scroll(glm::vec2 offset) {
    RawImage& paper = Need(_bgLoopRawImage->RawImage());
    // Until the texture has come there is no size to divide by, and the drawings wait as well.
    if (!paper.GetTexture()) return;
    const glm::vec2 tile(paper.GetTexture()->Width(), paper.GetTexture()->Height());
    // Measured in tiles: with a texture 256 wide, an offset of 64 and a paper 512 wide, the part
    // runs from 0.25 to 2.25. The texture has to repeat for that.
    paper.SetPart(Rect::Between(offset / tile, (offset + paper.GetRectangle().Size()) / tile));
    _bgParent->SetAnchoredPosition(-offset);
}

void QuestMapCharacterController::Startup() {
    if (!_builder.Register())
        return Log::Error(
            "ICaptureStudioCharacterViewMediator is not found. : QuestMapCharacterController.Startup");
    CaptureStudio& studio = *CaptureStudio::Get(true);
    const glm::vec2 size = _figure->GetRectangle().Size();
    _studioTicket =
        studio.Lock({.Borrower = "QuestMap", .TextureWidth = int(size.x), .TextureHeight = int(size.y)});
    _room = studio.AddActor(_studioTicket, *_roomTemplate, true);
    // _isWaiting is still false here, so the map isn't held up by a figure that can't come.
    if (!_room) return Log::Error("QestMap failed to Lock CaptureStudio");

    _builder.Hear(&World::CaptureStudioCharacterViewMediator::NotifyCharacterViewBuildComplete,
                  Bind<&QuestMapCharacterController::OnReceiveCharacterViewBuildCompleteNotify>(this));
    // Set before the request, because an answer during the call would clear it; set afterwards, it
    // would stay true.
    _isWaiting = true;
    if (!_builder->RequestBuildPlayerView()) _isWaiting = false;
}

void QuestMapCharacterController::OnReceiveCharacterViewBuildCompleteNotify(
    bool isSuccess, int64_t characterId, World::LegacyCharacter* character,
    const World::CharacterAvatarInformation&) {
    // Builds of other characters are announced here too and must not end the wait.
    if (characterId != App::AccountAgent::CurrentCharacterId()) return;
    // Cleared before the checks below, so a failed build ends the wait as well.
    _isWaiting = false;
    if (!isSuccess || !character || !_room) return;
    _player = character;
    character->Object().AttachAt(*_room);
    _figure->SetTexture(CaptureStudio::Get(true)->GetTexture(_studioTicket));
    _figure->SetEnabled(_isPlaced);
}

void QuestMapCharacterController::SetPlayerPosition(glm::vec2 position) {
    _figure->GetRectangle().SetAnchoredPosition(position * QuestMapUtility::ResizeSymbol);
    _isPlaced = true;
    // Counterpart of the build notification: whichever of the two comes second turns the figure
    // on.
    _figure->SetEnabled(bool(_player));
}

void QuestMapCharacterController::PlayerSetInCombat() {
    if (_player) _player->SetInCombat(true);
}

void QuestMapCharacterController::Shutdown() {
    // A build still under way is taken back too, not just a character that has arrived.
    if (std::exchange(_player, nullptr) || _isWaiting)
        _builder->RequestRemoveCharacterView(App::AccountAgent::CurrentCharacterId());
    _isWaiting = _isPlaced = false;
    _builder.Unregister();
    if (_figure) {
        _figure->SetEnabled(false);
        _figure->SetTexture(nullptr);
    }
    if (CaptureStudio::Exists()) CaptureStudio::Get(false)->Unlock(_studioTicket);
    _studioTicket = CaptureStudio::InvalidTicket;
}

}
