#include "platform/text/DistanceField.h"

#include <algorithm>
#include <cmath>

namespace Platform {

namespace {

constexpr float c_far = 1e10f;

// Replaces each value of a row by the least of value[j] + (i - j)², in one walk over the row: of the
// parabolas that stand on the values, only those of the lower hull matter.
class LowerHull {
  public:
    explicit LowerHull(int longest)
        : _value(size_t(longest)), _foot(size_t(longest)), _from(size_t(longest) + 1) {}

    void Pass(float* row, int length, int stride) {
        for (int i = 0; i < length; ++i) _value[size_t(i)] = row[i * stride];
        int last = -1;
        for (int i = 0; i < length; ++i) {
            if (_value[size_t(i)] >= c_far) continue;
            float from = -c_far;
            while (last >= 0 && (from = Meet(_foot[size_t(last)], i)) <= _from[size_t(last)]) --last;
            if (last < 0) from = -c_far;
            ++last;
            _foot[size_t(last)] = i;
            _from[size_t(last)] = from;
        }
        if (last < 0) return;
        _from[size_t(last) + 1] = c_far;
        for (int i = 0, k = 0; i < length; ++i) {
            while (_from[size_t(k) + 1] < float(i)) ++k;
            const int foot = _foot[size_t(k)];
            row[i * stride] = _value[size_t(foot)] + float((i - foot) * (i - foot));
        }
    }

  private:
    // Where the parabola on the right becomes the lower one.
    float Meet(int left, int right) const {
        return (_value[size_t(right)] - _value[size_t(left)] + float(right * right - left * left)) /
               float(2 * (right - left));
    }

    std::vector<float> _value;
    std::vector<int> _foot;
    std::vector<float> _from;
};

// The distance of every pixel from the glyph's edge, in pixels and positive outside, with `margin` more on
// each side. Where the edge crosses a pixel, its coverage tells how far the middle is from it.
std::vector<float> Distances(const GlyphPicture& coverage, int margin) {
    const int width = coverage.Width + 2 * margin;
    const int height = coverage.Height + 2 * margin;
    std::vector<float> outside(size_t(width * height), c_far);
    std::vector<float> inside(size_t(width * height), 0);
    for (int y = 0; y < coverage.Height; ++y) {
        for (int x = 0; x < coverage.Width; ++x) {
            const uint8_t covered = coverage.Pixels[size_t(y * coverage.Width + x)];
            if (covered == 0) continue;
            const size_t at = size_t((y + margin) * width + x + margin);
            const float edge = 0.5f - float(covered) / 255;
            outside[at] = edge > 0 ? edge * edge : 0;
            inside[at] = covered == 255 ? c_far : edge < 0 ? edge * edge : 0;
        }
    }
    LowerHull hull(std::max(width, height));
    for (std::vector<float>* field : {&outside, &inside}) {
        for (int x = 0; x < width; ++x) hull.Pass(field->data() + x, height, width);
        for (int y = 0; y < height; ++y) hull.Pass(field->data() + y * width, width, 1);
    }
    for (size_t i = 0; i < outside.size(); ++i) outside[i] = std::sqrt(outside[i]) - std::sqrt(inside[i]);
    return outside;
}

template <class Shade>
GlyphPicture Shaded(const GlyphPicture& coverage, int margin, const Shade& shade) {
    if (coverage.Pixels.empty()) return {};
    GlyphPicture picture{coverage.Width + 2 * margin,
                         coverage.Height + 2 * margin,
                         coverage.Left - margin,
                         coverage.Top + margin,
                         {}};
    picture.Pixels.reserve(size_t(picture.Width * picture.Height));
    for (const float distance : Distances(coverage, margin))
        picture.Pixels.push_back(uint8_t(std::clamp(shade(distance), 0.f, 1.f) * 255 + 0.5f));
    return picture;
}

}

GlyphPicture DistanceField(const GlyphPicture& coverage, int reach) {
    const float scale = 0.5f / float(reach);
    return Shaded(coverage, reach, [=](float distance) { return 0.5f - distance * scale; });
}

GlyphPicture Widened(const GlyphPicture& coverage, float width) {
    return Shaded(coverage, int(std::ceil(width)) + 1,
                  [=](float distance) { return 0.5f + width - distance; });
}

}
