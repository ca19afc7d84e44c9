/*
 * Builds character models from avatar looks, both in the field and for portrait captures. Field
 * requests from the sequencer and from server notices meet in _pending, which BuildPending works
 * off one at a time; TakesBuild decides whether a model is needed now, and BuildInField builds it
 * and reports completion. Captures skip the queue and run as tasks of their own. Both end in
 * Build, where a node may vanish during any wait, so its Ref is checked before the view is touched
 * again.
 */
#include <deque>

#include "foundation/collections/LRUCache.h"
#include "platform/core/Format.h"
#include "platform/core/Log.h"
#include "world/ecs/core/Follows.h"
#include "world/ecs/entities/UnitNodes.h"
#include "world/ecs/sequencers/CaptureStudioCharacterViewBuildSequencer.h"
#include "world/ecs/sequencers/CharacterViewBuildSequencer.h"
#include "world/mediators/units/CharacterViewMediator.h"
#include "world/units/building/ViewBuildEngine.h"
#include "world/views/LegacyUnit.h"
#include "world/views/builder/AsyncBuilder.h"
#include "world/views/equipment/LegacyWeapon.h"

namespace World {

namespace {

// Beyond this many digests the least recently used looks are dropped and have to be converted
// again when next needed.
constexpr int AvatarDigestCacheCapacity = 128;

// Gives characters the models of their looks: the player's first, and no other during a teleport. Those that
// stand for a portrait are built beside them.
class CharacterViewBuildEngine : public ViewBuildEngine,
                                 public Follows<CharacterViewNode, CaptureStudioCharacterViewNode>,
                                 public Steps<CharacterViewBuildInfo, CaptureStudioCharacterViewBuildInfo> {
  public:
    using ViewBuildEngine::ViewBuildEngine;

    void RegisterMediators() override {
        _server.NotifyCharacterAvatarInformation +=
            Bind<&CharacterViewBuildEngine::OnReceiveCharacterAvatarInformationNotify>(this);
        _server.NotifyCharacterAvatarUpdate +=
            Bind<&CharacterViewBuildEngine::OnReceiveCharacterAvatarUpdateNotify>(this);
    }

    // Releasing the handle here gives up a build that may be in progress; the waiting coroutine
    // then finds its Ref empty.
    void RemoveNode(CharacterViewNode& node) override { node.View->ViewHandle.Release(); }
    void RemoveNode(CaptureStudioCharacterViewNode& node) override { node.View->ViewHandle.Release(); }

    void Step(CharacterViewBuildInfo& info, int condition) override {
        if (condition == CharacterViewBuildCondition::BuildView) AddOrUpdatePendingViewBuildInfo(info);
    }

    void Step(CaptureStudioCharacterViewBuildInfo& info, int condition) override {
        if (condition != CaptureStudioCharacterViewBuildCondition::BuildView) return;
        auto* const node = nodesDB.TryQueryNode<CaptureStudioCharacterViewNode>(info.UnitId);
        if (!node)
            return Log::Error(Format("Failed to build character view. characterUnitId<{0}>", info.UnitId));
        // Node and info are passed by value, since the coroutine outlives this call and the info
        // it was given.
        StartTask(BuildForCapture(node, info));
    }

  private:
    struct Looks {
        CharacterAvatarInformation Information;
        CharacterConfig Config;
    };

    void OnReceiveCharacterAvatarInformationNotify(int64_t, const CharacterAvatarInformation& avatar) {
        // Only fills the cache; no model is built until an update or a build step asks for one.
        LooksOf(avatar);
    }

    void OnReceiveCharacterAvatarUpdateNotify(int64_t unitId, const CharacterAvatarInformation& avatar) {
        // An update for a unit that is not in the world is dropped here instead of taking a place
        // in the queue.
        if (!nodesDB.TryQueryNode<CharacterViewNode>(unitId))
            return Log::Warning(
                Format("Failed to build character view because characterUnitId<{0}>", unitId));
        AddOrUpdatePendingViewBuildInfo({.AvatarInformation = avatar, .UnitId = unitId});
    }

    // What was first heard under its digest, if it has one.
    Looks LooksOf(const CharacterAvatarInformation& avatar) {
        // Spares the conversion to a config. The result is a copy, because a later Add may push
        // the cached entry out while a build still uses it.
        if (const Looks* known = _avatarDigestCache.TryGetValue(avatar.AvatarDigest)) return *known;
        Looks looks{avatar, ToCharacterConfig(avatar)};
        // Avatars without a digest are not kept, or they would all share one entry and wear the
        // same looks.
        if (!avatar.AvatarDigest.empty()) _avatarDigestCache.Add(avatar.AvatarDigest, looks);
        return looks;
    }

    static bool HasLooks(const ICharacterViewComponent& view, const CharacterAvatarInformation& avatar) {
        // Different digests settle it at once. Equal ones prove the looks the same only if they
        // are not empty; two empty digests need the full comparison.
        if (!view.AvatarInfo || view.AvatarInfo->AvatarDigest != avatar.AvatarDigest) return false;
        return !avatar.AvatarDigest.empty() || view.AvatarInfo->IsSameAvatar(avatar);
    }

    void AddOrUpdatePendingViewBuildInfo(const CharacterViewBuildInfo& info) {
        // A newer request takes over the place of the queued one, so a unit that changes often
        // neither builds twice nor loses its turn. A request for the current looks never replaces
        // a queued one, as that may carry newer looks.
        auto* const queued = FirstWith(_pending, &CharacterViewBuildInfo::UnitId, info.UnitId);
        if (!queued) {
            // The player goes to the front, where BuildPending looks for the one unit it may build
            // during a teleport.
            _pending.insert(info.UnitId == PlayerId() ? _pending.begin() : _pending.end(), info);
        } else if (!info.UseCurrentInfo) {
            *queued = info;
        }
        StartBuilding();
    }

    Routine<> BuildPending() override {
        while (!_pending.empty()) {
            // While teleporting with anybody else in front the loop just passes a frame and looks
            // again; the queue stays untouched.
            if (!IsTeleporting(nodesDB) || _pending.front().UnitId == PlayerId()) {
                CharacterViewBuildInfo info = std::move(_pending.front());
                _pending.pop_front();
                // Refused requests cost no frame, so a run of hidden units is worked off at once.
                if (!TakesBuild(info)) continue;
                co_await BuildInField(std::move(info));
            }
            co_await NextFrame();
        }
    }

    // A view that is not shown only notes its new looks.
    bool TakesBuild(CharacterViewBuildInfo& info) {
        // The unit may have left while its request was queued.
        const auto* const node = nodesDB.TryQueryNode<CharacterViewNode>(info.UnitId);
        if (!node) return false;
        ICharacterViewComponent& view = *node->View;
        // Fills in the looks that the view already has. Without any there is nothing to build.
        // Such a request is taken for a hidden view too, as long as it is active.
        if (info.UseCurrentInfo) {
            if (!view.AvatarInfo) return false;
            info.AvatarInformation = *view.AvatarInfo;
        } else if (!view.IsActiveView || view.IsHidden) {
            // A hidden model of its former looks would be taken for the right one.
            if (!HasLooks(view, info.AvatarInformation)) view.ViewHandle.Release();
            // Kept for a later request with UseCurrentInfo, which builds from what is noted here.
            view.AvatarInfo = info.AvatarInformation;
            return false;
        }
        return view.IsActiveView;
    }

    Routine<> BuildInField(CharacterViewBuildInfo info) {
        const Ref<CharacterViewNode> node = nodesDB.TryQueryNode<CharacterViewNode>(info.UnitId);
        // Read before the build, because the node may be gone when it is needed below.
        const bool isPlayer = node->Visible->UnitKind == UnitKind::Player;
        // A model that already wears these looks is not built again, but completion is still
        // reported for it.
        const bool isShown =
            node->View->CharacterView->GetModelObject() && HasLooks(*node->View, info.AvatarInformation);
        const bool isBuilt = isShown || co_await Build(node, LooksOf(info.AvatarInformation));
        // Who has left meanwhile needs no model.
        if (!isBuilt && node) {
            Log::Error(isPlayer ? "Failed to build characterView for player"
                                : Format("Failed to build CharacterView for unitId<{0}>", info.UnitId));
            GiveUp(node->View->ViewHandle, node->View->CharacterView.Get());
        }
        // Sent after a failure and for a unit that has left, too, so steps that follow must not
        // take a model for granted. For the player the teleport flag below is set in the same
        // cases.
        _sequencer.Next(this, info, CharacterViewBuildCondition::BuildComplete);
        if (!isPlayer) co_return;
        for (TeleportNode& teleport : nodesDB.QueryNodes<TeleportNode>())
            teleport.TeleportInformation->TeleportTaskFlag |= TeleportTaskFlag::PlayerAppearCompleted;
    }

    Routine<> BuildForCapture(Ref<CaptureStudioCharacterViewNode> node,
                              CaptureStudioCharacterViewBuildInfo info) {
        using enum CaptureStudioCharacterViewBuildCondition::Value;
        // Converts the looks directly, without reading or filling the digest cache.
        const bool isBuilt =
            co_await Build(node, {info.AvatarInformation, ToCharacterConfig(info.AvatarInformation)});
        // Its screen has closed meanwhile.
        if (!node) co_return;
        if (!isBuilt)
            Log::Error(Format("Failed to build CaptureStudioCharacterView for unitId<{0}>", info.UnitId));
        _captureSequencer.Next(this, info, isBuilt ? BuildComplete : BuildFailed);
    }

    // In place of its former model, which is seen until then.
    template <class N>
    Routine<bool> Build(Ref<N> node, Looks looks) {
        if (looks.Information.Race == Types::Race::None) {
            Log::Error(Format("Unknown Race {0}", looks.Information.Race));
            co_return false;
        }
        // One build for a view at a time: a handle still loading is waited for before it is
        // replaced.
        co_await Until([&] { return !node || node->View->ViewHandle->IsCompleted(); });
        if (!node || !node->View->CharacterView) co_return false;

        ICharacterViewComponent& view = *node->View;
        // Noted before the build, so HasLooks compares against the looks being built. A model
        // object is asked for separately in BuildInField.
        view.AvatarInfo = looks.Information;
        // Held by the coroutine until it returns, so the old model is not given back before the
        // new one has finished loading.
        const UnitViewHandle former = std::move(view.ViewHandle);
        view.ViewHandle = AsyncBuilder::BuildCharacterAsync(*view.CharacterView, looks.Config);
        co_await *view.ViewHandle;
        // The order matters: view refers into the node's component and may only be read once the
        // node is known to be there.
        if (!node || !view.ViewHandle.HasSucceeded()) co_return false;

        view.CurrentMasterWeaponId = looks.Information.MainWeaponId.MasterId;
        // The built weapon gets the master id, which is what UnitViewHandler compares when it asks
        // whether another weapon is held.
        if (LegacyWeapon* weapon = view.CharacterView->MainWeapon()) weapon->ID = view.CurrentMasterWeaponId;
        co_return true;
    }

    CharacterViewMediator& _server = Get<CharacterViewMediator>();
    CharacterViewBuildSequencer& _sequencer = Get<CharacterViewBuildSequencer>();
    CaptureStudioCharacterViewBuildSequencer& _captureSequencer =
        Get<CaptureStudioCharacterViewBuildSequencer>();
    Foundation::LRUCache<std::string, Looks> _avatarDigestCache{AvatarDigestCacheCapacity};
    // At most one for a unit.
    std::deque<CharacterViewBuildInfo> _pending;
};

ENGINE(CharacterViewBuildEngine);

}

}
