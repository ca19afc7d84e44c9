#pragma once

#include "assets/providers/ResourceProvider.h"

namespace Foundation {

// For locations that are there only for what they depend on, as the keys of downloads are.
class NullProvider final : public ResourceProvider {
  public:
    std::string Name() const override { return "NullProvider"; }
    bool CanProvide(const WantedType&) const override { return false; }
    void ProvideAsync(RequestHandle request) override {
        request.Fail("Providing " + request.Location()->LoadPath + " is not implemented");
    }
};

}
