#include <gmock/gmock.h>

#include "network/tcp/FieldFamilies.h"
#include "network/tcp/SessionFamilies.h"
#include "tests/platform/system/TemporaryFolder.h"
#include "tests/server/PlayedGame.h"

using namespace Network;
using namespace Platform;
using namespace Types;
using testing::ElementsAre;

namespace {

class ServersField : public testing::Test {
  protected:
    // A game that notes what it sees of the field, and confirms what it has loaded unless told otherwise.
    struct Guest : PlayedGame {
        Guest(Server::Servers& servers, const std::string& name, bool loads = true)
            : PlayedGame(servers.Game) {
            Server::Account* account = servers.Accounts.OfLink(name);
            if (!account) {
                account = &servers.Accounts.Create(name);
                servers.Accounts.AddCharacter(*account, name, Race::Man, {});
            }
            id = account->Characters[0]->Id;
            auto& teleport = TeleportProtocol();
            Hear(teleport.OnTeleportNotification, "Teleport");
            Hear(teleport.OnBeginTeleportNotification, "BeginTeleport");
            Hear(teleport.OnBeginAppearNotification, "BeginAppear");
            Hear(teleport.OnAppearPlayerNotification, "AppearPlayer");
            Hear(teleport.OnAppearCreatureNotification, "AppearCreature");
            Hear(teleport.OnAppearCollectObjectNotification, "AppearCollectObject");
            Hear(teleport.OnAppearAreaWarpPointNotification, "AppearAreaWarpPoint");
            Hear(teleport.OnAppearNpcNotification, "AppearNpc");
            Hear(teleport.OnEndAppearNotification, "EndAppear");
            Hear(teleport.OnDisappearNotification, "Disappear");
            teleport.OnAppearPlayerNotification
                .Add([this](int64_t, const GmclAppearPlayer& player) {
                    seen[player.Unit.Id] = player.Unit.Position;
                })
                .Forever();
            teleport.OnEndTeleportNotification
                .Add([this, loads](int64_t teleportId) {
                    news.push_back("EndTeleport");
                    if (loads) LoadEnd(teleportId);
                })
                .Forever();
            MoveProtocol()
                .OnMoveUnitNotification
                .Add([this](int64_t unit, float, const GmclPosition& from, const GmclPosition& to) {
                    moves.push_back(std::to_string(unit - id) + ": " + std::to_string(int(from.X)) + " " +
                                    std::to_string(int(to.X)) +
                                    (to.Angle == Angle::Left ? " left" : " right"));
                })
                .Forever();
            SessionProtocol().SendAuthenticationRequest(servers.Accounts.NewSession(*account),
                                                        [](auto...) {});
            LoginProtocol().SendCharacterSelectRequest(id, [](auto...) {});
            if (loads) StepUntil([&] { return IsThere(); });
        }
        void LoadEnd(int64_t teleportId) {
            TeleportProtocol().SendLoadEndRequest(
                teleportId, [this](auto result) { news.push_back("LoadEnd " + NameOf(result)); });
        }
        void Move(std::vector<GmclPosition> way) {
            const GmclPosition from = way[0];
            way.erase(way.begin());
            MoveProtocol().SendBeginMoveUnitRequest(from, way, [this](auto result, float, const auto&) {
                news.push_back("Move " + NameOf(result));
            });
        }
        bool IsThere() const { return !news.empty() && news.back() == "EndAppear"; }
        void Hear(auto& notification, const char* what) {
            notification.Add([this, what](const auto&...) { news.push_back(what); }).Forever();
        }

        int64_t id = 0;
        std::vector<std::string> news, moves;
        std::map<int64_t, GmclPosition> seen;
    };

    TemporaryFolder _folder;
    std::unique_ptr<Server::Servers> _servers = std::make_unique<Server::Servers>(_folder.Path);
};

}

TEST_F(ServersField, ArrivalsKeepTheirOrder) {
    Guest guest(*_servers, "リナ");
    EXPECT_THAT(guest.news,
                ElementsAre("Teleport", "BeginTeleport", "EndTeleport", "LoadEnd SUCCESS", "BeginAppear",
                            "AppearAreaWarpPoint", "AppearNpc", "AppearNpc", "EndAppear"));
    guest.news.clear();
    guest.LoadEnd(1);
    guest.TeleportProtocol().SendTeleportToAreaRequest(
        99, {}, [&](auto result) { guest.news.push_back(NameOf(result)); });
    guest.TeleportProtocol().SendTeleportByWarpPointRequest(
        101, [&](auto result) { guest.news.push_back(NameOf(result)); });
    StepUntil([&] { return guest.IsThere(); });
    EXPECT_THAT(guest.news, ElementsAre("LoadEnd FAILURE", "NotFound", "Success", "Teleport", "BeginTeleport",
                                        "EndTeleport", "LoadEnd SUCCESS", "BeginAppear", "AppearCreature",
                                        "AppearCreature", "AppearCreature", "AppearCollectObject",
                                        "AppearCollectObject", "AppearAreaWarpPoint", "EndAppear"));
}

TEST_F(ServersField, TwoGamesSeeEachOtherComeWalkAndGo) {
    Guest lina(*_servers, "リナ");
    lina.Move({{0, 0, 0}, {4, 0, 0}, {4, 0, 0}, {0, 0, 0}});
    StepUntil([&] { return !lina.moves.empty(); });
    for (int i = 0; i < 30; ++i) Loop::Step(1.0 / 60);

    Guest toma(*_servers, "トマ");
    EXPECT_NEAR(toma.seen[lina.id].X, 2.5, 1) << "in the middle of her way";
    lina.news.clear();
    StepUntil([&] { return toma.moves.size() == 2; });
    EXPECT_THAT(lina.moves, ElementsAre("0: 0 4 right", "0: 4 0 left"));
    EXPECT_THAT(toma.moves, ElementsAre("-1: 2 4 right", "-1: 4 0 left"));

    // Stopping is a way that leads nowhere.
    lina.Move({{3, 0, 0, Angle::Left}, {3, 0, 0}, {3, 0, 0}});
    StepUntil([&] { return toma.moves.size() == 3; });
    EXPECT_EQ(toma.moves.back(), "-1: 3 3 left");
    StepUntil([] { return false; }, 2);
    EXPECT_EQ(toma.moves.size(), 3u);

    toma.news.clear();
    lina.TeleportProtocol().SendTeleportToAreaRequest(2, {}, [](auto) {});
    StepUntil([&] { return !toma.news.empty(); });
    EXPECT_THAT(toma.news, ElementsAre("Disappear"));
}

TEST_F(ServersField, WhoIsNotThereOrGoesNowhereDoesNotMove) {
    Guest guest(*_servers, "リナ", false);
    StepUntil([&] { return guest.news.size() == 3; });
    guest.Move({{0, 0, 0}, {1, 0, 0}});
    StepUntil([&] { return guest.news.size() == 4; });
    EXPECT_EQ(guest.news.back(), "Move NotMoveState");
    guest.LoadEnd(1);
    StepUntil([&] { return guest.IsThere(); });
    guest.Move({{0, 0, 0}, {NAN, 0, 0}});
    StepUntil([&] { return !guest.IsThere(); });
    EXPECT_EQ(guest.news.back(), "Move MovePathFailed");
}

TEST_F(ServersField, ACharacterComesBackToWhereItWasLeft) {
    {
        Guest guest(*_servers, "リナ");
        guest.Move({{0, 0, 0}, {2, 0, 5}});
        StepUntil([&] { return !guest.moves.empty(); });
        StepUntil([] { return false; }, 3);
    }
    _servers.reset();
    _servers = std::make_unique<Server::Servers>(_folder.Path);
    Guest other(*_servers, "トマ");
    Guest guest(*_servers, "リナ");
    StepUntil([&] { return !other.seen.empty(); });
    EXPECT_EQ(other.seen[guest.id].Z, 5);
}
