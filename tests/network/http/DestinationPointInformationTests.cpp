/*
 * Asks a local HTTP server for the guide and the status of the game and checks what the
 * information object concludes from them. That object is reached through Get and shared by the
 * tests, so the fixture resets it around each one. A test changes guide or status, lets Fetch or
 * Finish run the request to its end, and then reads the result. The status can be asked for only
 * after a guide has named its address.
 */
#include <gmock/gmock.h>

#include "foundation/Reset.h"
#include "network/http/DestinationPointInformation.h"
#include "platform/frame/Clock.h"
#include "platform/frame/Loop.h"
#include "platform/system/Device.h"
#include "platform/system/Json.h"
#include "platform/system/Preferences.h"
#include "platform/system/Web.h"
#include "server/HttpServer.h"

using namespace Network;
using namespace Platform;

namespace {

class DestinationPoint : public testing::Test {
  protected:
    DestinationPoint() {
        Loop::ResetForTests();
        Foundation::ResetForTests();
        Device::SetReachability(Device::Network::Local);
        // The handlers read guide and status at each request, so a test can change them later
        // without registering again.
        _server.Handle("/guide/store/1a2b",
                       [this](const auto&) { return Server::HttpAnswer{.Body = ToJson(guide)}; });
        _server.Handle("/status", [this](const auto&) { return status; });
        guide.game_status_url = _server.Url() + "/status";
        Start("store");
    }
    ~DestinationPoint() override {
        Web::ResetForTests();
        Foundation::ResetForTests();
    }
    void Start(const std::string& platform) { Information().Initialize(_server.Url(), platform, "1a2b"); }
    static DestinationPointInformation& Information() { return DestinationPointInformation::Get(); }

    // Drives a routine by hand, at most 1000 loop steps of 0.01 s, which is ten seconds of loop
    // time.
    template <class T>
    static T Finish(Routine<T> routine) {
        for (int i = 0; i < 1000 && routine.Step(); ++i) Loop::Step(0.01);
        return routine.Result();
    }
    // What is known once the guide has been asked for.
    std::string Fetch() {
        const bool succeeded = bool(Finish(Information().RequestDestinationPoint()));
        // The routine's result and HasGuide have to agree, also when an earlier request had
        // succeeded.
        EXPECT_EQ(Information().HasGuide(), succeeded);
        return std::string(succeeded ? "a guide" : "no guide") +
               (Information().IsCloseService() ? ", closed" : "") +
               (Information().IsRefunding() ? ", refunding" : "");
    }

    Guide guide;
    Server::HttpAnswer status;

  private:
    // Declared last and so destroyed first, while the guide and status its handlers read still
    // exist.
    Server::HttpServer _server;
};

}

TEST_F(DestinationPoint, TheContentsVersionIsTheLastFolderOfItsPlace) {
    for (const char* place : {"http://content/abc", "http://content/abc/"}) {
        guide.assetbundle_url = place;
        EXPECT_EQ(Fetch(), "a guide");
        EXPECT_EQ(Information().RemoteAssetBundleVersion(), "abc");
        // The place is used as it was given, so its closing slash stays in this address though not
        // in the version.
        EXPECT_EQ(Information().AssetbundleUrl(), std::string(place) + "/AssetBundles2");
    }
}

TEST_F(DestinationPoint, AServiceThatCannotBeAskedIsClosedFromItsClosingDayOnAndThenPaysBack) {
    guide.is_refunding = true;
    EXPECT_EQ(Fetch(), "a guide, refunding");
    // The server has no guide for this platform, so the request fails although the network is
    // there.
    Start("nowhere");
    Clock::SetUtcMilliseconds(1'800'000'000'000);
    EXPECT_EQ(Fetch(), "no guide");
    Device::SetReachability(Device::Network::None);
    // Same day, but without a network: the service then counts as refunding, though not as closed.
    EXPECT_EQ(Fetch(), "no guide, refunding");
    Device::SetReachability(Device::Network::Local);
    Clock::SetUtcMilliseconds(4'102'369'200'000);  // on the closing day
    // On the closing day itself the service is closed but not yet refunding; the later time brings
    // both.
    EXPECT_EQ(Fetch(), "no guide, closed");
    Clock::SetUtcMilliseconds(4'110'000'000'000);
    EXPECT_EQ(Fetch(), "no guide, closed, refunding");
    Start("store");
    guide.is_refunding = false;
    // A good guide takes refunding back, but closed remains, and Start doesn't clear it.
    EXPECT_EQ(Fetch(), "a guide, closed") << "until the game is started again";
}

TEST_F(DestinationPoint, TheStatusIsUnderstoodOrCountsAsMaintenance) {
    Fetch();
    const struct {
        Server::HttpAnswer answer;
        StateType state;
        std::string message;
        bool isClosed;
    } cases[] = {
        {{.Body = R"({"status": "operational"})"}, StateType::Operational, "", false},
        {{.Body = R"({"status": "under_maintenance", "message": "later"})"},
         StateType::UnderMaintenance,
         "later",
         false},
        {{.Body = R"({"status": "asleep"})"}, StateType::UnderMaintenance, "", false},
        {{.Status = 404}, StateType::NetworkError, "", false},
        {{.Body = R"({"status": "end"})"}, StateType::End, "", true},
    };
    for (const auto& c : cases) {
        status = c.answer;
        const MaintenanceResult result = Finish(Information().RequestMaintenanceState());
        EXPECT_EQ(result.State, c.state) << c.answer.Body;
        EXPECT_EQ(result.Message, c.message);
        EXPECT_EQ(Information().IsCloseService(), c.isClosed) << c.answer.Body;
    }
}

TEST_F(DestinationPoint, SupportLearnsWhoAsksAndFromWhere) {
    guide.contact_url = "https://contact/form?title_code=old&lang=ja";
    guide.title_code = "dravik";
    Fetch();
    // The title code is replaced where it stands and lang is kept; the rest is appended. The
    // pattern has to match the whole address.
    EXPECT_THAT(
        Information().ContactUrl(),
        testing::MatchesRegex("https://contact/form\\?title_code=dravik&lang=ja&user_id=none&device=.+"
                              "&patch=.+&network=WiFi&os=Android&version=.*"));
    Device::SetReachability(Device::Network::None);
    // The address is put together anew at each call, so the lost network shows without another
    // request.
    EXPECT_THAT(Information().ContactUrl(), testing::Not(testing::HasSubstr("network")));
}
