/*
 * Feeds the panel two lists: the player's enchantments grouped by icon, and the passives of the
 * area he is in. The enchantment steps serve only as signals, after which the whole list is built
 * again from the player's enchant node. The area list follows the teleport, emptied when the area
 * has loaded and filled when the teleport is complete.
 */
#include "data/masterdata/Areas.h"
#include "data/masterdata/MasterDataTable.h"
#include "world/ecs/core/Follows.h"
#include "world/ecs/entities/FieldState.h"
#include "world/ecs/sequencers/EnchantEffectSequencer.h"
#include "world/ecs/sequencers/TeleportSequencer.h"
#include "world/mediators/hud/ActiveEnchantPanelMediator.h"

namespace World {

namespace {

// None for an enchantment that the panel doesn't show.
std::optional<int32_t> IconOf(std::optional<int32_t> masterEnchantId) {
    const auto* const row =
        masterEnchantId ? Data::Master().EnchantTable->TryFind(*masterEnchantId) : nullptr;
    // A missing id, an unknown id and a negative IconId all give none; 0 is a valid icon.
    return row && row->IconId >= 0 ? std::optional(row->IconId) : std::nullopt;
}

// Lists what acts on the player: enchantments by their icons, and the passives of the area.
class ActiveEnchantPanelEngine
    : public Engine,
      public Follows<EnchantNode>,
      public Steps<EnchantAddInfo, EnchantRemoveInfo, EnchantAppearInfo, TeleportInformation> {
  public:
    using Engine::Engine;

    void AddNode(EnchantNode& node) override {
        // Nothing is sent yet: the panel gets the list with the first step that concerns the
        // player.
        if (node.ID == PlayerId()) _playerEnchantNode = node;
    }
    void RemoveNode(EnchantNode& node) override {
        // An empty map clears the enchantments on the panel.
        if (node.ID == PlayerId()) _panel.NotifyActiveEnchantUpdate.Raise(EnchantsByIcon());
    }

    void Step(EnchantAppearInfo& appeared, int) override {
        if (appeared.UnitId == PlayerId()) UpdateActiveEnchantList();
    }
    void Step(EnchantAddInfo& added, int) override {
        // An enchantment without an icon cannot change what is shown, so the list is not built
        // again for it.
        if (added.TargetUnitId == PlayerId() && IconOf(added.MasterEnchantId)) UpdateActiveEnchantList();
    }
    void Step(EnchantRemoveInfo& removed, int) override {
        if (removed.UnitId == PlayerId() && IconOf(removed.MasterEnchantId)) UpdateActiveEnchantList();
    }
    void Step(TeleportInformation& teleport, int step) override {
        // Clears the passives of the area left behind, so they do not stay on show until
        // TeleportCompleted brings the new ones.
        if (step == TeleportStep::LoadAreaCompleted)
            _panel.NotifyActiveAreaEnchantUpdate.Raise(AreaPassives());
        if (step == TeleportStep::TeleportCompleted) UpdateAreaEnchantList(teleport.NextMasterAreaId);
    }

  private:
    void UpdateActiveEnchantList() {
        if (!_playerEnchantNode) return;
        EnchantsByIcon shown;
        // Enchantments that share an icon gather under one key: two with icon 12 and one with icon
        // 15 give two entries, of two and one. Those without an icon are left out.
        for (const auto& [effect, enchants] : _playerEnchantNode->Enchant->Enchants)
            for (const EnchantInfo& enchant : enchants)
                if (const auto icon = IconOf(enchant.MasterEnchantId)) shown[*icon].push_back(enchant);
        _panel.NotifyActiveEnchantUpdate.Raise(shown);
    }

    void UpdateAreaEnchantList(int32_t masterAreaId) {
        const auto& master = Data::Master();
        AreaPassives shown;
        if (const auto* const area = master.ExcelAreaTable->Find(masterAreaId)) {
            for (const int32_t id : area->PlayerPassiveIds) {
                const auto* const passive = master.ExcelPassiveTable->Find(id);
                // Passives without a description are not listed. The list holds pointers to the
                // table's rows, not copies.
                if (passive && !passive->Description.empty()) shown.push_back(passive);
            }
        }
        _panel.NotifyActiveAreaEnchantUpdate.Raise(shown);
    }

    ActiveEnchantPanelMediator& _panel = Get<ActiveEnchantPanelMediator>();
    Ref<EnchantNode> _playerEnchantNode;
};

ENGINE(ActiveEnchantPanelEngine);

}

}
