#pragma once

#include "app/session/AccountAgent.h"
#include "tests/app/scenes/SceneTest.h"
#include "tests/server/Guest.h"

// A player in the town with its residents, and a second game whose player is トーマ.
class SocialTest : public SceneTest {
  protected:
    static constexpr int64_t Mina = 901, Goro = 902;
    static constexpr int32_t NotLoaded = 10000000, NotSaved = 10000001;

    void SetUp() override {
        servers->Stage.BringResidents();
        const Server::Account& account =
            Platform::Need(servers->Accounts.OfDevice(servers->Accounts.NewDevice()));
        Enter();
        me = App::AccountAgent::CurrentCharacterId();
        toma.emplace(*servers, account);
        toma->Login.SendCharacterCreateRequest("トーマ", Types::Race::Man, {1, 1, 3, 1, 1});
        toma->Login.SendCharacterSelectRequest(toma->Id = account.Characters.at(0)->Id);
        toma->Arrive();
        HearNotices();
        Fingers::SetStep([this] { Step(0.1); });
    }

    // After a new start too.
    void HearNotices() {
        Foundation::EventBus::Subscribe<Notice>(Platform::Bind<&SocialTest::OnNotice>(this));
    }

    void Write(std::string_view field, std::string_view text) {
        Fingers::Tap(field);
        Fingers::Wait(0.2);
        Fingers::Type(text);
        Fingers::Return();
    }

    void Close(std::string window) {
        Fingers::Tap(window + "/Close");
        Fingers::WaitUntilGone(window);
    }

    // A short notification that has come since the last one that was waited for.
    void WaitForNotice(int32_t id) {
        Fingers::WaitUntil([&] { return Server::Contains(_notices, id); }, std::to_string(id));
        _notices.clear();
    }

    int64_t me = 0;
    std::optional<Guest> toma;

  private:
    using Notice = Tovanel::Events::SimpleNotificationEvent;
    bool OnNotice(Notice& notice) {
        _notices.push_back(notice.MasterNotificationId);
        return true;
    }

    std::vector<int32_t> _notices;
};
