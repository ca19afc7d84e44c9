/*
 * Answers the screens' questions about blocked characters from a local copy, and passes their
 * changes on to the servers. The copy is filled by the list the servers send, and until the first
 * one arrives questions are answered with a failure. A change goes to the server first; its
 * success alters the copy, and then every screen that listens is handed the new list.
 */
#include <algorithm>

#include "world/ecs/core/Engine.h"
#include "world/mediators/social/FriendshipMediator.h"
#include "world/mediators/social/NgCharacterMediator.h"

namespace World {

namespace {

using Ids = std::vector<int64_t>;

// Keeps whom the player has blocked, the latest last. The servers send the list unasked.
class NgCharacterEngine : public Engine {
  public:
    using Engine::Engine;

    void RegisterMediators() override {
        using Self = NgCharacterEngine;
        // The list is a notification to which this engine adds itself, whereas each request below
        // is assigned and so has this one handler.
        _server.NotifyNgCharacterList += Bind<&Self::OnReceiveNgCharacterListNotify>(this);
        _screens.RequestNgCharacterContains = Bind<&Self::OnReceiveNgCharacterContainsRequest>(this);
        _screens.RequestNgCharacterList = Bind<&Self::OnReceiveNgCharacterListRequest>(this);
        _screens.RequestNgCharacterSet = Bind<&Self::OnReceiveNgCharacterSetRequest>(this);
        _screens.RequestNgCharacterDelete = Bind<&Self::OnReceiveNgCharacterDeleteRequest>(this);
    }

  private:
    void OnReceiveNgCharacterListNotify(const Ids& ids) {
        // The new list replaces the old one whole, so nothing is merged and the servers' order is
        // kept.
        _cache = ids;
        _isInitialized = true;
        TellList();
    }

    void OnReceiveNgCharacterContainsRequest(int64_t id, NgCharacterContainsResponse success,
                                             FailedResponse failed) {
        // An empty copy before the first list would read as "not blocked", so the unknown state is
        // reported as a failure instead.
        if (_isInitialized) {
            success(std::ranges::count(_cache, id));
        } else {
            failed(-1);
        }
    }

    void OnReceiveNgCharacterListRequest(NgCharacterListResponse success, FailedResponse failed) {
        if (_isInitialized) {
            success(Ids(_cache));
        } else {
            failed(-1);
        }
    }

    void OnReceiveNgCharacterSetRequest(int64_t id, bool isNg, SuccessResponse success,
                                        FailedResponse failed) {
        if (!isNg) return OnReceiveNgCharacterDeleteRequest({id}, success, failed);
        const auto blocked = [this, id, success] {
            // A second success for the same id must not give it two entries. With 5, 8 in the
            // copy, blocking 9 gives 5, 8, 9, while blocking 8 again changes nothing.
            if (!std::ranges::count(_cache, id)) _cache.push_back(id);
            TellList();
            success();
        };
        _server.RequestNgCharacterCreate(id, WhileAlive(*this, blocked), failed);
    }

    void OnReceiveNgCharacterDeleteRequest(const Ids& ids, SuccessResponse success, FailedResponse failed) {
        // The ids are captured by value, because the reply comes after the caller's list may be
        // gone.
        const auto unblocked = [this, ids, success] {
            std::erase_if(_cache, [&](int64_t id) { return std::ranges::count(ids, id); });
            TellList();
            success();
        };
        _server.RequestNgCharacterDelete(ids, WhileAlive(*this, unblocked), failed);
    }

    void TellList() { _screens.NotifyNgCharacterList.RaiseSafely(Ids(_cache)); }

    NgCharacterMediator& _screens = Get<NgCharacterMediator>();
    FriendshipMediator& _server = Get<FriendshipMediator>();
    Ids _cache;
    // Stays true once set, so an empty copy then means that nobody is blocked.
    bool _isInitialized = false;
};
ENGINE(NgCharacterEngine);

}

}
