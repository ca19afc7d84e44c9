/*
 * Turns a text straight into a loaded asset of the wanted type for animation tests, with a text
 * that is refused ending the test by an exception carrying the reader's message.
 */
#pragma once

#include <string_view>

#include "platform/animation/Clip.h"
#include "platform/scene/NoAssets.h"
#include "platform/scene/Template.h"
#include "tests/platform/scene/SceneFixture.h"

namespace Platform {

// Assets from texts that name no others.
class AnimationTest : public SceneTest {
  protected:
    template <class T>
    static std::shared_ptr<T> Read(std::string_view text) {
        NoAssets none;
        const auto read = AssetType::Of(typeid(T))->read("test", text, none);
        if (!read) throw std::runtime_error(read.Error());
        return std::static_pointer_cast<T>(*read);
    }
};

}
