#pragma once

#include "features/quest/map/QuestMapNode.h"
#include "platform/ui/Rectangle.h"
#include "ui/framework/UIBehaviour.h"
#include "ui/widgets/AssetImage.h"
#include "world/mediators/units/CaptureStudioCharacterViewMediator.h"

// What is on a quest map besides its nodes and roads.
namespace Tovanel::UI {

// An endless paper with three drawings on it.
class QuestMapBackgroundView final : public Component {
  public:
    void Setup(const Data::QuestMapLayoutTable::QuestMapBackGround& pictures);
    // No picture is on its way.
    bool IsReady() const;
    void Scroll(glm::vec2 offset);

    FIELDS(_bgLoopRawImage, _bgParent, _bgLeftImage, _bgCenterImage, _bgRightImage);

  private:
    Ref<AssetRawImage> _bgLoopRawImage;
    Ref<Rectangle> _bgParent;
    Ref<AssetImage> _bgLeftImage, _bgCenterImage, _bgRightImage;
};

// Lets it follow the camera, more slowly than the map.
class QuestMapBackgroundController final : public UIBehaviour {
  public:
    QuestMapBackgroundView& View() const { return *_backgroundView; }
    void Scroll(glm::vec2 lookAt) { _backgroundView->Scroll(lookAt * _scrollRate); }
    FIELDS_AFTER(UIBehaviour, _backgroundView, _scrollRate);

  private:
    Ref<QuestMapBackgroundView> _backgroundView;
    float _scrollRate = 20;
};

// The player's own character beside the selected node. It stands in a room of the capture studio, whose
// picture moves over the map. Where it can't be had, the map does without.
class QuestMapCharacterController final : public UIBehaviour {
  public:
    void Startup();
    void Shutdown();
    bool IsWaitingForPlayer() const { return _isWaiting; }
    void SetPlayerPosition(const QuestMapNodeController& place) {
        SetPlayerPosition(place.ViewPosition() + _besideNode);
    }
    // In units of the map.
    void SetPlayerPosition(glm::vec2 position);
    void PlayerSetInCombat();

    FIELDS_AFTER(UIBehaviour, AS(_roomTemplate, "room"), _figure, _besideNode);

  private:
    void OnReceiveCharacterViewBuildCompleteNotify(bool isSuccess, int64_t characterId,
                                                   World::LegacyCharacter* character,
                                                   const World::CharacterAvatarInformation&);

    Asset<SceneObject> _roomTemplate;
    Ref<RawImage> _figure;
    // From the middle of a node to that of the figure.
    glm::vec2 _besideNode{-1, -0.35f};

    World::Receiver<World::CaptureStudioCharacterViewMediator> _builder;
    int32_t _studioTicket = -1;
    Ref<SceneObject> _room;
    Ref<World::LegacyCharacter> _player;
    bool _isWaiting = false, _isPlaced = false;
};

}
