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
#include "ui/framework/windows/OpenWindow.h"
#include "world/mediators/shops/LoginBonusMediator.h"

namespace Tovanel::UI {

namespace {

constexpr double SettlingSeconds = 1.5;

// Collects the login bonuses at every arrival in the port town, and whenever a menu closes there: the
// servers' day or a campaign may have begun meanwhile. It shows their calendars.
class InquireOnPortTown final : public UIBehaviour {
  public:
    void OnCreated() override {
        Foundation::EventBus::Subscribe<Events::AreaInformationUpdateEvent>(
            Bind<&InquireOnPortTown::OnAreaInformationUpdated>(this));
    }

    void OnStart() override { ReceiveLoginBonusIfNeeded(); }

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
        if (IsEnable()) ReceiveLoginBonusIfNeeded();
        return true;
    }

    void ReceiveLoginBonusIfNeeded() {
        if (!_routineHandler.Running() && IsInPortTown()) _routineHandler.Start(*this, DoReceiveLoginBonus());
    }

    // It asks while the loading screen or a menu goes: once the player has begun to walk, the block would
    // swallow a tap.
    Routine<> DoReceiveLoginBonus() {
        const bool isArrival = IsScreenTaken();
        co_await Until([] { return !IsScreenTaken(); });
        World::Receiver<World::LoginBonusMediator> bonuses;
        if (!IsInPortTown() || !bonuses.Register()) co_return;

        Waiting waiting;
        Log::Info("RequestLoginBonus");
        const auto receipts = co_await Ask(bonuses->RequestLoginBonusHandler);
        waiting.Hide();
        if (!receipts) co_return;

        const std::vector<LoginBonusModel> models = ToLoginBonusModels(*receipts);
        Log::Info(Format("ShowLoginBonus : clientCount<{0}> serverCount<{1}>", std::ssize(models),
                         std::ssize(*receipts)));
        if (models.empty()) co_return;
        // From a menu the player may go on to the next, or set out.
        co_await FieldInView(isArrival ? 0 : SettlingSeconds);
        co_await OpenWindow("LoginBonusesUI", {}, models);
    }

    Routine<> FieldInView(double seconds) {
        double since = Clock::GameTime();
        co_await Until([&] {
            const bool isInView = IsEnable() && IsInPortTown() && !IsScreenTaken();
            if (!isInView) since = Clock::GameTime();
            return isInView && Clock::GameTime() >= since + seconds;
        });
    }

    RoutineSlot _routineHandler;
};
COMPONENT(InquireOnPortTown);

}

}
