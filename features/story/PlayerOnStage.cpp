/*
 * Films the player's own avatar in a capture studio room and fades the picture in on the story's
 * stage. Enter asks for the avatar bag, finds the set in use, borrows a room and requests the
 * figure. The notification that it is built puts it into the room and gives the studio's texture
 * to the picture, for which Enter waits before it fades. The studio ticket ties these steps
 * together: it makes the figure's id, fetches the texture and is given back on destruction.
 */
#include <limits>

#include "platform/core/Waits.h"
#include "platform/scene/ComponentFields.h"
#include "platform/ui/CanvasAnimations.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Image.h"
#include "platform/ui/Rectangle.h"
#include "world/mediators/equipment/PlayerAvatarBagMediator.h"
#include "world/mediators/units/CaptureStudioCharacterViewMediator.h"
#include "world/studio/CaptureStudio.h"
#include "world/views/EmotionKit.h"
#include "world/views/LegacyUnit.h"

namespace Tovanel::UI {

namespace {

using namespace Platform;
using World::CaptureStudio;

// The player's own figure where a story scene has a place for it, filmed in a room of the capture studio.
// Where it can't be had the place stays empty.
class PlayerOnStage final : public Component {
  public:
    void OnStart() override { Start(Enter()); }

    void OnDestroyed() override {
        // Enter may have ended before it took a ticket, and then no figure was requested either.
        if (_studioTicket == CaptureStudio::InvalidTicket) return;
        _builder->RequestRemoveCharacterView(FigureId());
        if (CaptureStudio* const studio = CaptureStudio::Get(false)) studio->Unlock(_studioTicket);
    }

    FIELDS(_roomTemplate, _picture, _group, _emote, _secondsUnseen);

  private:
    // The studio keeps one figure for an id, and the quests' map may have the player's.
    int64_t FigureId() const { return std::numeric_limits<int64_t>::min() + _studioTicket; }

    Routine<> Enter() {
        const double start = Clock::GameTime();
        if (!_builder.Register() || !_looks.Register()) co_return;
        const auto bag = co_await Ask(_looks->RequestPlayerAvatarBag);
        if (!bag) co_return;
        const auto& [currentSetId, sets, mainWeaponId, armors, accessories] = *bag;
        const auto* const worn = FirstWith(sets, &World::CharacterAvatarInformation::SetId, currentSetId);
        if (!worn) co_return;

        CaptureStudio& studio = *CaptureStudio::Get(true);
        // The texture is as large as the picture's rectangle, cut to whole numbers: 300.7 becomes
        // 300.
        const glm::vec2 size = _picture->GetRectangle().Size();
        _studioTicket =
            studio.Lock({.Borrower = "Story", .TextureWidth = int(size.x), .TextureHeight = int(size.y)});
        _room = studio.AddActor(_studioTicket, *_roomTemplate, true);
        if (!_room) co_return;
        // Listens before it asks, so that an answer given during the request isn't missed.
        _builder.Hear(&World::CaptureStudioCharacterViewMediator::NotifyCharacterViewBuildComplete,
                      Bind<&PlayerOnStage::OnReceiveCharacterViewBuildCompleteNotify>(this));
        // The id is made from the ticket, so this can only follow the lock. Ticket 3 gives the
        // lowest 64-bit number plus 3.
        _builder->RequestBuildCharacterView(FigureId(), *worn, false);
        // The time counts from the start of Enter, loading included. With 2 seconds unseen, a
        // figure that arrives after 1.5 waits another 0.5, and one that arrives after 3 is faded
        // in at once.
        co_await Until([&] { return _hasArrived && Clock::GameTime() >= start + _secondsUnseen; });
        co_await AnimateAlpha(*_group, 1, 0.6);
    }

    void OnReceiveCharacterViewBuildCompleteNotify(bool isSuccess, int64_t characterId,
                                                   World::LegacyCharacter* view,
                                                   const World::CharacterAvatarInformation&) {
        if (characterId != FigureId() || !isSuccess || !view || !_room) return;
        view->Object().SetLayerRecursively(_room->Layer());
        view->Object().AttachAt(*_room);
        view->PlayEmote(_emote, true);
        _picture->SetTexture(CaptureStudio::Get(true)->GetTexture(_studioTicket));
        _picture->SetEnabled(true);
        // Lets Enter go on to the fade, so it is set last, when the picture has its texture.
        _hasArrived = true;
    }

    Asset<SceneObject> _roomTemplate;
    Ref<RawImage> _picture;
    Ref<CanvasGroup> _group;
    Asset<World::EmotionKit> _emote;
    float _secondsUnseen = 0;

    World::Receiver<World::CaptureStudioCharacterViewMediator> _builder;
    World::Receiver<World::PlayerAvatarBagMediator> _looks;
    int32_t _studioTicket = CaptureStudio::InvalidTicket;
    Ref<SceneObject> _room;
    bool _hasArrived = false;
};

COMPONENT(PlayerOnStage);

}

}
