/*
 * Turns the server's notices of experience and treasure into drops on the field and then into
 * steps of the drop sequence. A notice is held under its creature's ID until that creature starts
 * to disappear or has disappeared, or is released at once if the creature has no view. Experience
 * becomes one rising text, treasure a run of boxes, both with views borrowed from pools. A
 * teleport clears the treasure still held, while held experience is told without a view once the
 * teleport is completed.
 */
#include <deque>

#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Parameters.h"
#include "foundation/EventBus.h"
#include "platform/core/Format.h"
#include "platform/core/Log.h"
#include "platform/core/Waits.h"
#include "platform/frame/Random.h"
#include "world/ecs/entities/FieldObjects.h"
#include "world/ecs/entities/UnitNodes.h"
#include "world/ecs/sequencers/DropSequencer.h"
#include "world/ecs/sequencers/TeleportSequencer.h"
#include "world/ecs/sequencers/UnitDisappearSequencer.h"
#include "world/hud/drops/ExpDropView.h"
#include "world/hud/drops/TreasureDropView.h"
#include "world/mediators/battle/DropMediator.h"
#include "world/units/presence/CreatureRows.h"
#include "world/views/LegacyUnit.h"

namespace World {

namespace {

using DropItemInfo = TreasureDropInfo::DropItemInfo;
using Types::ItemCategory;

// What can come in a box, in the order in which it falls.
constexpr ItemCategory s_droppable[] = {
    ItemCategory::Weapon,     ItemCategory::Accessory,  ItemCategory::Armor,        ItemCategory::GuildCoin,
    ItemCategory::Relic,      ItemCategory::Food,       ItemCategory::FoodMaterial, ItemCategory::SpecialItem,
    ItemCategory::FoodRecipe, ItemCategory::RozizIvuvo, ItemCategory::Ticket,
};

// The place in s_droppable: Weapon gives 0 and Food 5. A category that is not listed gives 11, the
// length of the table, so it sorts last and can be told apart by that number.
ptrdiff_t GetItemPriority(const DropItemInfo& item) {
    return std::ranges::find(s_droppable, item.ItemCategory) - s_droppable;
}

// Keeps what a defeated creature leaves until it is seen to go, lets that fall, and tells of it when it has
// reached the player.
class DropEngine : public Engine,
                   public Steps<TeleportInformation, UnitStartDisappearInfo, UnitDisappearedInfo> {
  public:
    using Engine::Engine;

    void RegisterMediators() override {
        _server.NotifyDropExp += Bind<&DropEngine::OnReceiveDropExpNotify>(this);
        _server.NotifyDropTreasure += Bind<&DropEngine::OnReceiveDropTreasureNotify>(this);
    }

    void OnLowMemory() override {
        _expDropFactory.Clear();
        _treasureDropFactory.Clear();
    }

    // Both steps release the same unit. The first takes the entries out of the maps, so the second
    // finds nothing and no drop falls twice; a unit that skips the first step is still served by
    // the second.
    void Step(UnitStartDisappearInfo& unit, int) override { Release(unit.UnitId); }
    void Step(UnitDisappearedInfo& unit, int) override { Release(unit.UnitId); }

    void Step(TeleportInformation&, int step) override {
        if (step == TeleportStep::StartTeleport) _reserveTreasureDropList.clear();
        if (step != TeleportStep::TeleportCompleted) return;
        // The map is emptied as it is read, so a creature that disappears later cannot tell of the
        // same experience again.
        for (const auto& [creature, drop] : std::exchange(_reserveExpDropList, {}))
            _unseenExps.insert(_unseenExps.end(), drop.DropExps.begin(), drop.DropExps.end());
        // At most one routine drains the queue. If one is still running, its loop also reaches the
        // portions just added.
        if (!_unseenExps.empty() && _dropExpTask.IsCompleted()) _dropExpTask = StartTask(ConsumeUnseenExps());
    }

  private:
    struct Body {
        glm::vec3 Position, Size;
    };

    void OnReceiveDropExpNotify(const ExpDropInfo& drop) {
        // A further notice for the same creature adds its portions to the held entry, whose
        // position and creature ID stay those of the first.
        const auto [held, isFirst] = _reserveExpDropList.try_emplace(drop.CreatureUnitId, drop);
        if (!isFirst) std::ranges::copy(drop.DropExps, std::back_inserter(held->second.DropExps));
        if (!ViewOf(drop.CreatureUnitId)) DropExp(drop.CreatureUnitId);
    }

    void OnReceiveDropTreasureNotify(const TreasureDropInfo& drop) {
        const auto [held, isFirst] = _reserveTreasureDropList.try_emplace(drop.CreatureUnitId, drop);
        if (!isFirst) std::ranges::copy(drop.DropItemInfos, std::back_inserter(held->second.DropItemInfos));
        // With no view there may be no disappearance to wait for, so the boxes fall now.
        if (!ViewOf(drop.CreatureUnitId)) DropTreasureBox(drop.CreatureUnitId);
    }

    void Release(int64_t unitId) {
        DropExp(unitId);
        DropTreasureBox(unitId);
    }

    UnitViewNode* ViewOf(int64_t unitId) const { return nodesDB.TryQueryNode<UnitViewNode>(unitId); }

    // Takes position and size from the creature's view while there is one; otherwise the position
    // comes from the notice and the size from the master data.
    template <class Report>
    Body BodyOf(const Report& drop) const {
        if (const UnitViewNode* unit = ViewOf(drop.CreatureUnitId))
            return {unit->Transform->Position(), unit->ViewScale->ViewScale};
        return {drop.Position, SizeOf(Data::Master().CreatureTable->FindOrDefault(drop.MasterCreatureId))};
    }

    void DropExp(int64_t creatureUnitId) {
        // Taking the entry out makes a second call harmless, and the handle keeps the notice alive
        // to the end of this method.
        const auto held = _reserveExpDropList.extract(creatureUnitId);
        if (!held) return;
        const Body body = BodyOf(held.mapped());
        _dropSequencer.Next(this, PreDropExperienceInfo{creatureUnitId}, DropCondition::PreDropExp);
        // Portions of 10 and 15 become one text of 25, with the highest value of either rarity
        // found among them.
        GmclDropExperience sum{};
        for (const GmclDropExperience& portion : held.mapped().DropExps) {
            sum.Amount += portion.Amount;
            sum.ExperienceBallRarity = std::max(sum.ExperienceBallRarity, portion.ExperienceBallRarity);
            sum.ExperienceAmountRarity = std::max(sum.ExperienceAmountRarity, portion.ExperienceAmountRarity);
        }
        const UnitViewNode* const player = ViewOf(PlayerId());
        const Ref<ExpDropNode> node = player ? TakeFrom(_expDropFactory) : nullptr;
        // With no player or no view to show it, the experience is told at once instead of being
        // lost.
        if (!node) return TellExp(sum);
        // The first callback tells of the experience once the text has been shown, the second
        // gives the view back when the animation is over. The text starts at 0.35 of the body's
        // height: 0.7 above the position for a height of 2.
        node->View().SimpleDropText({sum.ExperienceBallRarity, sum.ExperienceAmountRarity, sum.Amount,
                                     &player->SceneObject->GetSceneObject(), player->ViewScale->ViewScale,
                                     body.Position + glm::vec3(0, 0.35f * body.Size.y, 0)},
                                    WhileAlive(*this, [this, sum] { TellExp(sum); }),
                                    WhileAlive(*this, [this, node] { ReturnTo(_expDropFactory, *node); }));
    }

    void TellExp(GmclDropExperience experience) {
        _dropSequencer.Next(this, experience, DropCondition::DropExp);
    }

    Routine<> ConsumeUnseenExps() {
        while (!_unseenExps.empty()) {
            // Copied and removed before it is told and before the routine pauses, so each portion
            // is told once.
            const GmclDropExperience portion = _unseenExps.front();
            _unseenExps.pop_front();
            TellExp(portion);
            co_await NextFrame();
        }
    }

    void DropTreasureBox(int64_t creatureUnitId) {
        // The routine takes its items and body by value, because it runs on over later frames
        // while the held entry ends here.
        if (const auto held = _reserveTreasureDropList.extract(creatureUnitId))
            StartTask(
                DoDropTreasureBox(held.mapped().DropItemInfos, BodyOf(held.mapped()), ViewOf(PlayerId())));
    }

    // However many there are, only so many boxes are shown; all of them are told of.
    Routine<> DoDropTreasureBox(std::vector<DropItemInfo> items, Body body, Ref<UnitViewNode> player) {
        const int64_t limit = Data::Master().CommonParametersTable->DropProductionMaxNum();
        // Stable, so that items of one category keep the order in which they were reported.
        std::ranges::stable_sort(items, {}, &GetItemPriority);
        // Counts the boxes still in flight. It is shared with their callbacks, which may outlive
        // this routine.
        const auto underWay = std::make_shared<int>(0);
        int64_t dropped = 0;
        for (const DropItemInfo& item : items) {
            // The player is tested again and again, since it can go in any frame for which the
            // routine waits.
            if (!player || dropped > limit) break;
            // Such an item gets no box, but the last loop still tells of it.
            if (GetItemPriority(item) == std::ssize(s_droppable)) {
                Log::Error(Format("Do not support drop from itemCategory<{0}>", item.ItemCategory));
                continue;
            }
            // The count of dropped boxes runs on across items, and one box falls per frame.
            for (int64_t i = 0; i < item.DropAmount && dropped <= limit && player; ++i, ++dropped) {
                Drop(item, body, *player, underWay);
                co_await NextFrame();
            }
        }
        // Telling waits until the last box has arrived. If the player goes first, the routine ends
        // and nothing is told.
        co_await Until([&] { return !player || *underWay == 0; });
        if (!player) co_return;
        // Goes over the items and not the boxes: an item with a DropAmount of 3 is told of once.
        for (const DropItemInfo& item : items) {
            ConsumeDropItemCompleteEvent consumed = item.ToConsumeDropItemCompleteEvent();
            Foundation::EventBus::Post(consumed);
            _dropSequencer.Next(this, consumed, DropCondition::DropTreasure);
        }
    }

    void Drop(const DropItemInfo& item, const Body& body, const UnitViewNode& player,
              std::shared_ptr<int> underWay) {
        const Ref<TreasureDropNode> node = TakeFrom(_treasureDropFactory);
        // Left before the count goes up; a box without a view would never bring it down again, and
        // the wait would not end.
        if (!node) return;
        ++*underWay;
        // Boxes are spread along z by up to half the body's depth either way: for a depth of 2,
        // between -1 and 1.
        node->View().Drop(item, player.SceneObject->GetSceneObject(),
                          &player.View->UnitView->GetAttachmentTransform(AttachmentName::Hips),
                          body.Position + glm::vec3(0, 0, Random::Range(-0.5f, 0.5f) * body.Size.z),
                          WhileAlive(*this, [this, node, underWay] {
                              ReturnTo(_treasureDropFactory, *node);
                              --*underWay;
                          }));
    }

    // Gives null if the pool builds nothing. A pooled object may still carry the parent, place and
    // scale of its last use, so all of these are reset before it is made active.
    template <class Pool>
    static auto TakeFrom(Pool& pool) -> decltype(pool.Build()) {
        auto* const node = pool.Build();
        if (!node) return nullptr;
        SceneObject& object = node->SceneObject->GetSceneObject();
        object.SetParent(nullptr, Keep::Local);
        object.SetLocalPosition(glm::vec3(0));
        object.SetLocalScale(glm::vec3(1));
        object.SetActive(true);
        return node;
    }

    template <class Pool, class N>
    static void ReturnTo(Pool& pool, N& node) {
        SceneObject& object = node.SceneObject->GetSceneObject();
        // Hung back under the pool's root and switched off before the pool can hand it out again.
        object.SetParent(&pool.Root(), Keep::Local);
        object.SetActive(false);
        pool.Return(&node);
    }

    DropMediator& _server = Get<DropMediator>();
    DropSequencer& _dropSequencer = Get<DropSequencer>();
    ExpDropFactory& _expDropFactory = Get<ExpDropFactory>();
    TreasureDropFactory& _treasureDropFactory = Get<TreasureDropFactory>();
    // By the creature that is still to go.
    std::map<int64_t, ExpDropInfo> _reserveExpDropList;
    std::map<int64_t, TreasureDropInfo> _reserveTreasureDropList;
    // Of creatures that a teleport has left behind.
    std::deque<GmclDropExperience> _unseenExps;
    // Kept so that a second teleport can tell whether the first one's portions are still being
    // told.
    Task _dropExpTask;
};

ENGINE(DropEngine);

}

}
