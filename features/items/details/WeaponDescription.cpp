/*
 * Runs the window that describes one weapon. SetWeaponOrder stores the order and starts Tell,
 * which asks for the player's jobs and weapon bag and calls Show as the answers come in. Show
 * rebuilds _weapon from _order, _jobInfos and _currentMasterJobId and hands it to the blocks. The
 * buttons start transitions, while the getters give out orders made from _order, _weapon and
 * _skillOrder, so these must be set before a getter is called.
 */
#include "app/session/Town.h"
#include "data/events/Notices.h"
#include "features/items/details/BonusBlock.h"
#include "features/items/details/DescriptionWindow.h"
#include "features/items/details/WeaponBlocks.h"
#include "world/ecs/components/WeaponInfo.h"
#include "world/mediators/equipment/JobWindowMediator.h"
#include "world/mediators/equipment/PlayerWeaponBagMediator.h"

namespace Tovanel::UI {

namespace {

constexpr int32_t AtMaxLevel = 40010000, TakesNoMaterial = 40010001, OnlyInTown = 40010002;

// The notification that says why the weapon can't be built up now.
std::optional<int32_t> BuildupRefusal(const DescribedWeapon& weapon) {
    // The first reason that applies wins. In town, a weapon that isn't secret, takes material and
    // stands at level 50 of 50 needs 0 experience and gives AtMaxLevel. An empty result means it
    // can be built up.
    if (weapon.IsSecret || !App::IsInTown()) return OnlyInTown;
    if (!weapon.Card->CanUseExperienceMaterial()) return TakesNoMaterial;
    return weapon.Growth.GetRequiredExp() == 0 ? std::optional(AtMaxLevel) : std::nullopt;
}

class WeaponDescriptionMainState final : public DescriptionWindow,
                                         public IWeaponOrderSet,
                                         public IWeaponOrderGet,
                                         public IBonusOrderGet,
                                         public ISkillEnchantDetailOrderGet {
  public:
    void OnCreated() override {
        DescriptionWindow::OnCreated();
        Wire(_buildupButton, [this] { Transition(_toBuildup); });
        Wire(_bonusBlock->DescriptionButton(), [this] { Transition(_toBonusDescription); });
        // Reads _weapon at the time of the click, so Show must have run before, and the skill is
        // that of the latest Show.
        Wire(_statusBlock->DescriptionButton(), [this] { ShowEnchantsOf(_weapon->Card->NormalSkill); });
        Wire(_fatalSkillBlock->DescriptionButton(), [this] { ShowEnchantsOf(*_weapon->FatalSkill); });
        _buildupButton->OnDisableButtonClick +=
            Bind<&WeaponDescriptionMainState::OnClickDisabledBuildupButton>(this);
    }

    // Back from the build-up, the weapon may have grown.
    void OnStart() override {
        // Before the first Show there is nothing to draw again.
        if (_weapon) Show();
    }

    void SetWeaponOrder(const WeaponOrder& order) override {
        if (!order.Item0) return CloseWindow();
        _order = order;
        OpenWith(Tell());
    }
    WeaponOrder GetWeaponOrder() override { return _order; }
    BonusOrder GetBonusOrder() override {
        // The pointer leads into the card, which _weapon and _order.Item0 both hold.
        return {.MasterWeapon = &_weapon->Card->WeaponStatus, .Level = _weapon->Growth.Level};
    }
    SkillEnchantDetailOrder GetSkillEnchantDetailOrder() override { return _skillOrder; }

    FIELDS_AFTER(DescriptionWindow, _statusBlock, _fatalSkillBlock, _bonusBlock, _buildupButton, _toBuildup,
                 _toBonusDescription, _toSkillEnchantDetail);

  private:
    Routine<> Tell() {
        World::Receiver<World::JobWindowMediator> jobs;
        World::Receiver<World::PlayerWeaponBagMediator> bag;
        World::Register(jobs, bag);
        // A draw hands over its own record, which grows no further. Who shows another reward doesn't know
        // what the player has of it.
        const bool isDrawn = _order.AsReward && _order.Item0->WeaponInfo;
        // In an order that is no reward, a missing record means not owned. For a reward it tells
        // nothing until the bag has answered.
        _isOwnershipKnown = isDrawn || !_order.AsReward;
        auto askedJobs = Ask(jobs->RequestPlayerJobInformation);
        auto askedBag = Ask(bag->RequestPlayerWeaponBag);
        // Both requests are made before either is awaited. If one is still pending, the window is
        // drawn with what is at hand.
        if (!askedJobs.Ready() || !askedBag.Ready()) Show();

        const auto weapons = co_await askedBag;
        if (weapons && !isDrawn) {
            const auto& card = _order.Item0->WeaponCardModel;
            auto* const own = FirstWith(*weapons, &World::WeaponInfo::MasterWeaponId, card->MasterWeaponId());
            // A new item model leaves the caller's own untouched. With no match in the bag its
            // record is null, which now does mean not owned.
            _order.Item0 = std::make_shared<WeaponItemModel>(card, own ? *own : nullptr);
            _isOwnershipKnown = true;
            // If the jobs have answered already, the last Show follows directly and this one would
            // be redundant.
            if (!askedJobs.Ready()) Show();
        }
        if (auto answer = co_await askedJobs) {
            _currentMasterJobId = answer.Value<0>();
            _jobInfos = answer.Value<1>();
        } else {
            // Some of the jobs that can use it may be missing.
            Events::NotifyNotLoaded();
        }
        Show();
    }

    void Show() {
        DescribedWeapon& weapon = _weapon.emplace(_order, _jobInfos, _currentMasterJobId);
        // Must come before the blocks read it: the constructor takes a missing record for not
        // owned, and the level view would then say so of a weapon whose ownership is still
        // unknown.
        if (!_isOwnershipKnown) weapon.IsOwned.reset();
        _title->SetText(weapon.Card->Name());
        _statusBlock->Setup(weapon);
        _fatalSkillBlock->Setup(weapon);
        _bonusBlock->Setup(*weapon.Card, weapon.Growth.Level, weapon.IsSecret);
        _buildupButton->Object().SetActive(!_order.AsReward);
        _buildupButton->SetInteractable(!BuildupRefusal(weapon));
    }

    void ShowEnchantsOf(const Data::SkillTable::Skill& skill) {
        // Set before the transition, so that GetSkillEnchantDetailOrder gives this skill. Only its
        // address is kept, so the skill has to outlive the order.
        _skillOrder = {&skill};
        Transition(_toSkillEnchantDetail);
    }

    void OnClickDisabledBuildupButton() {
        // Asked anew, as the reason can change after Show; if none is left, nothing is posted.
        if (const std::optional<int32_t> why = BuildupRefusal(*_weapon))
            Events::SimpleNotificationEvent::Post(*why);
    }

    Ref<WeaponStatusBlock> _statusBlock;
    Ref<WeaponFatalSkillBlock> _fatalSkillBlock;
    Ref<BonusBlock> _bonusBlock;
    Ref<UIButton> _buildupButton;
    UITransitionDestination _toBuildup, _toBonusDescription, _toSkillEnchantDetail;

    WeaponOrder _order;
    DescribedWeapon::Jobs _jobInfos;
    int32_t _currentMasterJobId = -1;
    bool _isOwnershipKnown = false;
    std::optional<DescribedWeapon> _weapon;
    SkillEnchantDetailOrder _skillOrder;
};
COMPONENT(WeaponDescriptionMainState);

}

}
