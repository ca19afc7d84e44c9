/*
 * Answers the menus' requests to build and remove characters for the studio. A request comes in
 * through the mediator and is turned into an entity and a step of the build sequencer, and the
 * outcome arrives in Step, which tells the menus. The player's own request is filled from the
 * avatar shown in the field and waits until there is one. Views are found again by character id,
 * so a repeated request for an unchanged avatar is answered at once.
 */
#include "platform/core/Waits.h"
#include "world/ecs/core/Engine.h"
#include "world/ecs/entities/UnitFactory.h"
#include "world/ecs/entities/UnitNodes.h"
#include "world/ecs/sequencers/CaptureStudioCharacterViewBuildSequencer.h"
#include "world/mediators/units/CaptureStudioCharacterViewMediator.h"
#include "world/views/LegacyUnit.h"

namespace World {

namespace {

// Makes characters for the menus to show, apart from those in the field.
class CaptureStudioViewBuildEngine : public Engine, public Steps<CaptureStudioCharacterViewBuildInfo> {
  public:
    using Engine::Engine;

    void RegisterMediators() override {
        using Self = CaptureStudioViewBuildEngine;
        _menus.RequestBuildPlayerView = Bind<&Self::OnReceiveBuildPlayerViewRequest>(this);
        _menus.RequestBuildCharacterView = Bind<&Self::OnReceiveBuildCharacterViewRequest>(this);
        _menus.RequestRemoveCharacterView = Bind<&Self::OnReceiveCharacterViewRemoveRequest>(this);
    }

    void Step(CaptureStudioCharacterViewBuildInfo& info, int condition) override {
        // Other outcomes count as failure, and the menus get the id and avatar with no view.
        if (condition != CaptureStudioCharacterViewBuildCondition::BuildComplete)
            return _menus.NotifyCharacterViewBuildComplete.Raise(false, info.UnitId, nullptr,
                                                                 info.AvatarInformation);
        if (const auto* node = Existing(info.UnitId)) TellBuilt(*node);
    }

  private:
    const ICharacterViewComponent* PlayerInField() const {
        const auto* const node = nodesDB.TryQueryNode<CharacterViewNode>(PlayerId());
        // A node may be there before its avatar is known, which counts as not being in the field
        // yet.
        return node && node->View->AvatarInfo ? node->View.Get() : nullptr;
    }

    void OnReceiveBuildPlayerViewRequest() {
        if (const ICharacterViewComponent* player = PlayerInField()) {
            const CharacterAvatarInformation avatar = *player->AvatarInfo;
            OnReceiveBuildCharacterViewRequest(PlayerId(), avatar, !avatar.MainWeaponId.IsEmpty());
        } else if (_buildPlayerViewTask.IsCompleted()) {
            // Requests that come while this one waits start no second task.
            _buildPlayerViewTask = StartTask(BuildPlayerViewOnceItIsThere());
        }
    }

    Routine<> BuildPlayerViewOnceItIsThere() {
        // The model has to be there as well as the avatar, which is more than a direct request
        // asks for.
        co_await Until(
            [this] { return PlayerInField() && PlayerInField()->CharacterView->GetModelObject(); });
        // The player is there now, so this takes the first branch and builds.
        OnReceiveBuildPlayerViewRequest();
    }

    void OnReceiveBuildCharacterViewRequest(int64_t characterId, const CharacterAvatarInformation& avatar,
                                            bool attachWeapon) {
        // Asked directly and not through Existing, as a missing node is normal here and would be
        // logged as an error.
        const auto* const node = nodesDB.TryQueryNode<CaptureStudioCharacterViewNode>(characterId);
        if (node && node->View->ViewHandle.HasSucceeded() && node->View->AvatarInfo->IsSameAvatar(avatar))
            return TellBuilt(*node);
        // A character that is there with another avatar, or whose last build has not succeeded,
        // keeps its entity and is built again.
        if (!node) _factory.BuildCharacter(characterId);
        _sequencer.Next(this, CaptureStudioCharacterViewBuildInfo{attachWeapon, avatar, characterId},
                        CaptureStudioCharacterViewBuildCondition::BuildView);
    }

    void OnReceiveCharacterViewRemoveRequest(int64_t characterId) {
        auto* const node = Existing(characterId);
        if (!node) return;
        // Fetched while the node is still there, because the entity goes before the object is
        // destroyed.
        SceneObject& object = node->SceneObject->GetSceneObject();
        node->View->ViewHandle.Release();
        node->RemoveEntity();
        Destroy(&object);
    }

    CaptureStudioCharacterViewNode* Existing(int64_t characterId) const {
        auto* const node = nodesDB.TryQueryNode<CaptureStudioCharacterViewNode>(characterId);
        if (!node) Log::Error(Format("Missing CaptureStudioCharacterViewNode Id<{0}>", characterId));
        return node;
    }

    void TellBuilt(const CaptureStudioCharacterViewNode& node) const {
        _menus.NotifyCharacterViewBuildComplete.Raise(true, node.ID, node.View->CharacterView.Get(),
                                                      *node.View->AvatarInfo);
    }

    CaptureStudioCharacterViewMediator& _menus = Get<CaptureStudioCharacterViewMediator>();
    CaptureStudioUnitViewFactory& _factory = Get<CaptureStudioUnitViewFactory>();
    CaptureStudioCharacterViewBuildSequencer& _sequencer = Get<CaptureStudioCharacterViewBuildSequencer>();
    Task _buildPlayerViewTask;
};

ENGINE(CaptureStudioViewBuildEngine);

}

}
