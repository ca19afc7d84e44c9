#pragma once

#include "assets/AssetSystem.h"
#include "platform/scene/Template.h"
#include "tests/ui/UiTest.h"
#include "ui/cards/CardModelBuilder.h"

namespace Tovanel::UI {

// A UiTest with the builder of cards. The icons of most items are not built in: their cards stay without.
class CardTest : public UiTest {
  protected:
    CardTest() { Make(CardModelBuilder::TemplateAddress); }

    static CardModelBuilder& Cards() { return Need(CardModelBuilder::Get()); }

    // A copy of a built-in template, which stays loaded.
    static SceneObject& Make(const std::string& address, SceneObject* parent = nullptr) {
        const auto load = Foundation::AssetSystem::LoadAssetAsync<SceneObject>(address);
        Fingers::WaitUntil([&] { return load.IsCompleted(); }, address);
        return *Instantiate(*load.Result(), parent);
    }
};

}
