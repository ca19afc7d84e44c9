#include "app/session/AccountAgent.h"
#include "app/session/LoadingScreenController.h"
#include "app/session/SkitStatus.h"
#include "data/events/GameEvents.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Parameters.h"
#include "features/rewards/gifts/LoginBonusModel.h"
#include "foundation/EventBus.h"
#include "platform/core/Waits.h"
#include "ui/framework/TouchBlock.h"
#include "ui/framework/UIBehaviour.h"
#include "ui/framework/windows/OpenWindow.h"
#include "world/mediators/shops/LoginBonusMediator.h"

namespace Tovanel::UI {

namespace {

// Collects the login bonuses whenever the field of the port town comes into view, at an arrival or from a
// menu, and shows their calendars: the day may have changed while the player stood there.
class InquireOnPortTown final : public UIBehaviour {
  public:
    void OnStart() override {
        Foundation::EventBus::Subscribe<Events::AreaInformationUpdateEvent>(
            Bind<&InquireOnPortTown::OnAreaInformationUpdated>(this));
        ReceiveLoginBonusIfNeeded();
    }

    void OnEnd() override {
        Foundation::EventBus::Unsubscribe<Events::AreaInformationUpdateEvent>(
            Bind<&InquireOnPortTown::OnAreaInformationUpdated>(this));
    }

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
        ReceiveLoginBonusIfNeeded();
        return true;
    }

    void ReceiveLoginBonusIfNeeded() {
        if (!_routineHandler.Running() && IsInPortTown()) _routineHandler.Start(*this, DoReceiveLoginBonus());
    }

    Routine<> DoReceiveLoginBonus() {
        co_await Until([] { return !IsScreenTaken(); });
        World::Receiver<World::LoginBonusMediator> bonuses;
        if (!IsInPortTown() || !bonuses.Register()) co_return;

        TouchBlock block;
        Log::Info("RequestLoginBonus");
        const auto receipts = co_await Ask(bonuses->RequestLoginBonusHandler);
        block.Release();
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
