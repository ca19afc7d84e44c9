#pragma once

#include <memory>
#include <utility>
#include <vector>

#include "platform/core/Delegate.h"

namespace World {

// Those who wait for one bag. Each has a load of their own, and whichever is answered first is for them all.
//     const auto lost = _askers.Add(there, failed);
//     _server.RequestBag([=, this](const Bag& bag) { Fill(bag); _askers.Answer(); }, lost);
class Askers {
  public:
    // Gives what is to hear that the asker's own load has failed: who has been answered no longer does.
    template <class... Code>
    Platform::Delegate<void(Code...)> Add(Platform::Delegate<void()> there,
                                          Platform::Delegate<void(Code...)> failed) {
        const auto asker = std::make_shared<Platform::Delegate<void()>>(std::move(there));
        _waiting.push_back(asker);
        return [=](Code... code) {
            if (Platform::TakeOut(*asker)) failed(code...);
        };
    }

    void Answer() {
        for (const auto& asker : std::exchange(_waiting, {})) Platform::TakeOut (*asker)();
    }

  private:
    std::vector<std::shared_ptr<Platform::Delegate<void()>>> _waiting;
};

}
