/*
 * Tests shaders by compiling them and by drawing with them and reading single pixels. Compile
 * errors are found through the log. The packing test sends a differently coloured texture through
 * six passes and looks where each colour landed. The last test shows which value a shader gets
 * when both the material and the global state have one.
 */
#include <gtest/gtest.h>

#include "platform/core/Log.h"
#include "platform/drawing/Graphics.h"
#include "platform/drawing/materials/Shader.h"

using namespace Platform;

namespace {

// Counts three bytes a pixel, so the picture must have been read as Rgb, and its rows start at the
// bottom.
std::vector<uint8_t> At(const Picture& picture, int x, int y) {
    const uint8_t* pixel = &picture.Bytes[size_t(y * picture.Width + x) * 3];
    return {pixel, pixel + 3};
}

std::shared_ptr<Texture> Plain(uint8_t red, uint8_t green, uint8_t blue) {
    const std::vector<uint8_t> bytes{red, green, blue, 255};
    return std::make_shared<Texture>(1, 1, bytes);
}

}

TEST(Shader, EveryPassCompilesWithEveryKeyword) {
    std::string errors;
    // The sink writes into a local string and therefore has to be removed before the test ends.
    const int64_t sink = Log::AddSink([&](Log::Level level, std::string_view text, std::string_view) {
        if (level != Log::Level::Info) errors += text;
    });
    for (const std::string& name : Shader::Names()) {
        const std::shared_ptr<const Shader> shader = Shader::Find(name);
        // No keyword, the skinned bit, then one keyword at a time. A shader with three keywords is
        // tried in five variants, while combinations of keywords are not.
        std::vector<uint32_t> variants{0, Shader::SkinnedBit};
        for (size_t i = 0; i < shader->Keywords().size(); ++i) variants.push_back(1u << i);
        for (const uint32_t keywords : variants)
            for (int pass = 0; pass < shader->PassCount(); ++pass) shader->Compiled(pass, keywords);
    }
    Log::RemoveSink(sink);
    EXPECT_EQ(errors, "");
}

TEST(Shader, PartsOfACharacterLandInTheirCells) {
    Material pack(Shader::Find("Hidden/Tovanel/Internal-CharacterTexturesBuilder"));
    const auto a = RenderTexture::Borrow(512, 256), b = RenderTexture::Borrow(512, 256);
    for (int pass = 0; pass < 6; ++pass) {
        pack.SetTexture(Id("_Texture"), Plain(uint8_t(10 + pass), 0, 0));
        // A texture cannot be copied onto itself, so two targets take turns. Even passes read b
        // and write a, odd ones the reverse; pass 0 starts from black instead of what a borrowed
        // target may hold. Pass 5 is odd, which leaves the result in b.
        const auto& from = pass % 2 ? a : b;
        Texture& source = pass == 0 ? *Texture::Black() : *from;
        Graphics::Copy(source, (pass % 2 ? b : a).get(), pack, pass);
    }
    Graphics::SetActiveTarget(b.get());
    const Picture baked = Graphics::ReadPixels(PixelFormat::Rgb);
    Graphics::SetActiveTarget(nullptr);
    // The red value is 10 plus the pass that painted the cell, and 0 marks places that stayed
    // black. The last two entries pin the border between passes 0 and 1 to the pixel.
    const struct {
        int X, Y;
        uint8_t Red;
    } cells[] = {{64, 64, 10},  {192, 64, 11}, {320, 64, 12}, {320, 192, 13}, {448, 224, 14},
                 {64, 192, 15}, {192, 192, 0}, {448, 150, 0}, {127, 127, 10}, {128, 127, 11}};
    for (const auto& cell : cells)
        EXPECT_EQ(At(baked, cell.X, cell.Y), (std::vector<uint8_t>{cell.Red, 0, 0}))
            << cell.X << ", " << cell.Y;
}

TEST(Shader, TakesItsMaterialsValueBeforeTheGlobalOne) {
    EXPECT_FALSE(Shader::Find("Hidden/NoSuchThing"));
    RenderTexture target(1, 1);
    Material shift(Shader::Find("Hidden/Tovanel/Internal-BlitColorOnly"));
    EXPECT_FALSE(shift.Has(Id("_BlendColor")));
    // White set on this material must not reach the other one, whose first draw below still gives
    // the global green.
    shift.SetColor(Id("_BlendColor"), Color(1));

    Material tint(Shader::Find("Hidden/LocalBlur"));
    // True before the material was given a value, so it tells what the shader knows and not what
    // was set.
    EXPECT_TRUE(tint.Has(Id("_BlendColor")));
    Graphics::SetGlobalColor("_BlendColor", {0, 1, 0, 1});
    tint.SetFloat(Id("_BlendPower"), 1);
    const auto draw = [&] {
        Graphics::Copy(*Texture::Black(), &target, tint, 2);
        Graphics::SetActiveTarget(&target);
        const Picture picture = Graphics::ReadPixels(PixelFormat::Rgb);
        Graphics::SetActiveTarget(nullptr);
        return picture.Bytes;
    };
    EXPECT_EQ(draw(), (std::vector<uint8_t>{0, 255, 0}));
    tint.SetColor(Id("_BlendColor"), {0, 0, 1, 1});
    EXPECT_EQ(draw(), (std::vector<uint8_t>{0, 0, 255}));
    // The global colour would otherwise outlast the test.
    Graphics::ResetForTests();
}
