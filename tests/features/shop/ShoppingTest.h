#pragma once

#include "app/session/AccountAgent.h"
#include "platform/core/Date.h"
#include "platform/frame/Clock.h"
#include "platform/system/System.h"
#include "server/belongings/Character.h"
#include "server/content/Menus.h"
#include "server/content/Rows.h"
#include "tests/app/scenes/SceneTest.h"
#include "tests/whole/Tour.h"

// A player in the town, for whom shop and gacha can be unsealed.
class ShoppingTest : public SceneTest {
  protected:
    static constexpr int32_t TimedOutDialogId = 805000000;
    static constexpr int64_t Day = 86'400'000;

    ShoppingTest() {
        Enter();
        Fingers::SetStep([this] { Step(0.05); });
        player = App::AccountAgent::CurrentCharacterId();
    }
    ~ShoppingTest() override { Fingers::SetStep({}); }

    void Give(Types::ItemCategory category, int64_t id, int64_t amount) {
        servers->Stage.Give(player, category, id, amount);
    }
    const Server::Character& Kept() const { return servers->Stage.Of(player); }
    // The key is deaf while a window comes or goes.
    void BackSoon() {
        Pass(1, 0.05);
        Fingers::Back();
    }
    void LookIntoTheStore() {
        Fingers::Tap("StoreButton");
        Fingers::WaitFor("竜晶石ストア");
        BackSoon();
        Fingers::WaitUntilGone("竜晶石ストア");
    }

    static Server::Menus::Period UntilMidnight() {
        return {"2020-01-01",
                Platform::FormatDate("yyyy-MM-dd", Platform::Clock::JapanTime(Server::Now() + Day))};
    }
    // The game learns of it as after any pause.
    void PassADay() {
        Platform::Clock::SetUtcMilliseconds(Server::Now() + Day);
        Platform::System::OnPause.Raise(false);
        Pass(1);
    }

    int64_t player = 0;
};
