#include "app/session/Town.h"
#include "data/events/DialogEvents.h"
#include "features/items/details/BonusBlock.h"
#include "features/items/details/DescriptionWindow.h"
#include "features/items/details/WeaponBlocks.h"
#include "world/mediators/Asking.h"
#include "world/mediators/equipment/JobWindowMediator.h"

namespace Tovanel::UI {

namespace {

constexpr int32_t AtMaxLevel = 40010000, TakesNoMaterial = 40010001, OnlyInTown = 40010002;

// The notification that says why the weapon can't be built up now.
std::optional<int32_t> BuildupRefusal(const DescribedWeapon& weapon) {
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
        Wire(_statusBlock->DescriptionButton(), [this] { ShowEnchantsOf(_weapon->Card->NormalSkill); });
        Wire(_fatalSkillBlock->DescriptionButton(), [this] { ShowEnchantsOf(*_weapon->FatalSkill); });
        _buildupButton->OnDisableButtonClick +=
            Bind<&WeaponDescriptionMainState::OnClickDisabledBuildupButton>(this);
    }

    // Back from the build-up, the weapon may have grown.
    void OnStart() override {
        if (_weapon) Show();
    }

    void SetWeaponOrder(const WeaponOrder& order) override {
        _order = order;
        Start(Setup());
    }
    WeaponOrder GetWeaponOrder() override { return _order; }
    BonusOrder GetBonusOrder() override {
        return {.MasterWeapon = &_weapon->Card->WeaponStatus, .Level = _weapon->Growth.Level};
    }
    SkillEnchantDetailOrder GetSkillEnchantDetailOrder() override { return _skillOrder; }

    FIELDS_AFTER(DescriptionWindow, _statusBlock, _fatalSkillBlock, _bonusBlock, _buildupButton, _toBuildup,
                 _toBonusDescription, _toSkillEnchantDetail);

  private:
    Routine<> Setup() {
        World::Receiver<World::JobWindowMediator> jobs;
        jobs.Register();
        if (auto answer = co_await Ask(jobs->RequestPlayerJobInformation).Within(World::OpeningSeconds)) {
            _currentMasterJobId = answer.Value<0>();
            _jobInfos = answer.Value<1>();
        }
        if (!_order.Item0) co_return CloseWindow();
        Show();
        SetInitialized();
    }

    void Show() {
        const DescribedWeapon& weapon = _weapon.emplace(_order, _jobInfos, _currentMasterJobId);
        _title->SetText(weapon.Card->Name());
        _statusBlock->Setup(weapon);
        _fatalSkillBlock->Setup(weapon);
        _bonusBlock->Setup(*weapon.Card, weapon.Growth.Level, weapon.IsSecret);
        _buildupButton->Object().SetActive(!_order.AsReward);
        _buildupButton->SetInteractable(!BuildupRefusal(weapon));
    }

    void ShowEnchantsOf(const Data::SkillTable::Skill& skill) {
        _skillOrder = {&skill};
        Transition(_toSkillEnchantDetail);
    }

    void OnClickDisabledBuildupButton() {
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
    std::optional<DescribedWeapon> _weapon;
    SkillEnchantDetailOrder _skillOrder;
};
COMPONENT(WeaponDescriptionMainState);

}

}
