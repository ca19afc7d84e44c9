#include "platform/core/Id.h"
#include "platform/core/Waits.h"
#include "platform/drawing/materials/Shader.h"
#include "platform/frame/Loop.h"
#include "platform/scene/ComponentFields.h"
#include "platform/scene/Validated.h"

namespace World {

namespace {

using namespace Platform;

// Compiles what fields and windows need while the logo stands still, a pass in each frame. Left to their
// first use, a character's would all come in one frame, and a window would stutter as it opens.
class ShaderCompiler final : public Component, public Validated {
  public:
    struct Variant {
        std::string shader;
        std::vector<std::string> keywords;
        bool skinned = false;
        FIELDS(shader, keywords, skinned);
    };
    std::vector<Variant> startupShaders;
    FIELDS(startupShaders);

    std::string Validate(const std::string&) const override {
        for (const Variant& variant : startupShaders) {
            const auto shader = Shader::Find(variant.shader);
            if (!shader) return "There is no shader " + variant.shader;
            for (const std::string& keyword : variant.keywords)
                if (!shader->Bits({Id(keyword)})) return variant.shader + " has no keyword " + keyword;
        }
        return "";
    }

    // By hand no frame is drawn unless somebody asks for it.
    void OnStart() override {
        if (!Loop::ByHand()) Start(CompileAll());
    }

  private:
    Routine<> CompileAll() {
        for (const Variant& variant : startupShaders) {
            const auto shader = Shader::Find(variant.shader);
            uint32_t bits = variant.skinned ? Shader::SkinnedBit : 0;
            for (const std::string& keyword : variant.keywords) bits |= shader->Bits({Id(keyword)});
            for (int pass = 0; pass < shader->PassCount(); ++pass) {
                co_await NextFrame();
                shader->Compiled(pass, bits);
            }
        }
    }
};

COMPONENT(ShaderCompiler);

}

}
