#pragma once

#include "app/session/AccountAgent.h"
#include "server/belongings/Character.h"
#include "server/content/Menus.h"
#include "tests/app/scenes/SceneTest.h"

// A player in the town, for whom shop and gacha can be unsealed.
class ShoppingTest : public SceneTest {
  protected:
    static constexpr int32_t TimedOutDialogId = 805000000;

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

    int64_t player = 0;
};
