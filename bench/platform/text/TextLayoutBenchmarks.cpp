/*
 * Follows text through its stages: laying out characters, turning a layout into a mesh and drawing
 * single glyphs. Two of the benchmarks walk through changing characters so that earlier work helps
 * little, while the label ones repeat a single text.
 */
#include <benchmark/benchmark.h>

#include "platform/text/Glyphs.h"
#include "platform/text/TextLayout.h"
#include "platform/text/TextMesh.h"

namespace Platform {

namespace {

// Thousand characters that no layout has seen before.
void LaysOutAThousandJapaneseCharacters(benchmark::State& state) {
    // A first layout ahead of the clock, so that work needed only once does not fall into the
    // first round.
    TextLayout::Make(u"一", {}, {});
    int next = 0;
    for (auto _ : state) {
        std::u16string text;
        for (int i = 0; i < 1000; ++i, ++next) {
            // Each twentieth character is a comma, and of the others each third is a kanji and the
            // rest are kana. For i = 0, 1, 2 and 19 that is kanji, kana, kana, comma. Since next
            // runs on across rounds, the kanji move on too.
            text += i % 20 == 19 ? u'、'
                    : i % 3      ? char16_t(0x3042 + next % 60)
                                 : char16_t(0x4e00 + next % 20000);
        }
        benchmark::DoNotOptimize(TextLayout::Make(text, {}, {600, 0}));
    }
}
BENCHMARK(LaysOutAThousandJapaneseCharacters)->Unit(benchmark::kMillisecond);

void LaysOutALabel(benchmark::State& state) {
    for (auto _ : state) benchmark::DoNotOptimize(TextLayout::Make("装備中の武器を強化 Lv.35", {}, {600, 0}));
}
BENCHMARK(LaysOutALabel)->Unit(benchmark::kMicrosecond);

void MakesTheMeshOfALabel(benchmark::State& state) {
    const TextLayout layout = TextLayout::Make("装備中の武器を強化 Lv.35", {}, {600, 0});
    // Kept across rounds, so each round writes into the same mesh.
    TextMesh mesh;
    for (auto _ : state) benchmark::DoNotOptimize(MakePlainMesh(layout, {}, 1, mesh, true));
}
BENCHMARK(MakesTheMeshOfALabel)->Unit(benchmark::kMicrosecond);

void DrawsNewKanji(benchmark::State& state) {
    const auto kind = Glyphs::Kind(state.range(0));
    const FontFace& face = Font::Default()->Regular();
    uint32_t next = 0;
    for (auto _ : state) {
        // Looking up the glyph is timed too. The characters repeat after 20000 rounds.
        const uint32_t glyph = face.GlyphOf(0x4e00 + next++ % 20000);
        benchmark::DoNotOptimize(
            Glyphs::Draw({.Face = &face, .Glyph = glyph, .Kind = kind, .Form = {.Size = 24}, .Outline = 2}));
    }
}
BENCHMARK(DrawsNewKanji)->ArgName("kind")->DenseRange(0, 2)->Unit(benchmark::kMicrosecond);

}

}
