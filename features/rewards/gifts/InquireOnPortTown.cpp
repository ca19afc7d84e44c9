#include "app/session/AccountAgent.h"
#include "app/session/LoadingScreenController.h"
#include "app/session/ProcessingScreen.h"
#include "app/session/SkitStatus.h"
#include "data/events/GameEvents.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Parameters.h"
#include "features/rewards/gifts/LoginBonusModel.h"
#include "foundation/EventBus.h"
#include "platform/core/Waits.h"
#include "ui/framework/UIBehaviour.h"
#include "ui/framework/overlays/TouchBlock.h"
#include "ui/framework/windows/OpenWindow.h"
#include "world/mediators/shops/LoginBonusMediator.h"

namespace Tovanel::UI {

namespace {

// From a menu the player may set out at once, as the loading screen then shows.
constexpr double SettlingSeconds = 1.5;

// Collects the login bonuses at every arrival in the port town, and whenever a menu closes there: the
// servers' day or a campaign may have begun meanwhile. It shows their calendars.
class InquireOnPortTown final : public UIBehaviour {
  public:
    void OnCreated() override {
        Foundation::EventBus::Subscribe<Events::AreaInformationUpdateEvent>(
            Bind<&InquireOnPortTown::OnAreaInformationUpdated>(this));
    }

    void OnStart() override { ReceiveLoginBonusIfNeeded(SettlingSeconds); }

  private:
    static bool IsInPortTown() {
        using App::AccountAgent;
        return AccountAgent::HasAreaInfo() && AccountAgent::CurrentMasterAreaId() ==
                                                  Data::Master().CommonParametersTable->DefaultMasterAreaId();
    }

    static bool IsScreenTaken() {
        const LoadingScreenController* const loading = LoadingScreenController::Get();
        return App::SkitStatus::IsPlaying() || (loading && loading->IsShowing());
    }

    bool OnAreaInformationUpdated(Events::AreaInformationUpdateEvent&) {
        if (IsEnable()) ReceiveLoginBonusIfNeeded(0);
        return true;
    }

    void ReceiveLoginBonusIfNeeded(double pause) {
        if (!_routineHandler.Running() && IsInPortTown())
            _routineHandler.Start(*this, DoReceiveLoginBonus(pause));
    }

    Routine<> DoReceiveLoginBonus(double pause) {
        co_await Seconds(pause);
        co_await Until([] { return !IsScreenTaken(); });
        World::Receiver<World::LoginBonusMediator> bonuses;
        if (!IsInPortTown() || !bonuses.Register()) co_return;

        TouchBlock block;
        BusyIfSlow slow;
        Log::Info("RequestLoginBonus");
        const auto receipts = co_await Ask(bonuses->RequestLoginBonusHandler);
        block.Release();
        slow.Hide();
        if (!receipts) co_return;

        const std::vector<LoginBonusModel> models = ToLoginBonusModels(*receipts);
        Log::Info(Format("ShowLoginBonus : clientCount<{0}> serverCount<{1}>", std::ssize(models),
                         std::ssize(*receipts)));
        if (!models.empty()) co_await OpenWindow("LoginBonusesUI", {}, models);
    }

    RoutineSlot _routineHandler;
};
COMPONENT(InquireOnPortTown);

}

}
