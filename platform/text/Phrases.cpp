/*
 * Decides whether a phrase begins at a gap by adding up weights for the units around it. The
 * tables in PhraseSigns are read into one map on first use, and later calls only look up.
 */
#include "platform/text/Phrases.h"

#include <algorithm>
#include <cstdint>
#include <unordered_map>

namespace Platform {

namespace {

// Each unit takes 16 bits and the sign lies above them, so up to three units fit without loss:
// sign 2 with の gives 0x2306E.
uint64_t KeyOf(size_t sign, std::u16string_view units) {
    uint64_t key = sign;
    for (const char16_t unit : units) key = key << 16 | unit;
    return key;
}

class PhraseWeights {
  public:
    PhraseWeights() {
        for (size_t sign = 0; sign < PhraseSigns.size(); ++sign) {
            std::u16string_view weights = PhraseSigns[sign].Weights;
            while (!weights.empty()) weights.remove_prefix(ReadOne(sign, weights));
        }
    }

    bool BeginsPhrase(std::u16string_view text, size_t at) const {
        int weight = 0;
        for (size_t sign = 0; sign < PhraseSigns.size(); ++sign) {
            const auto& [from, length, _] = PhraseSigns[sign];
            const int64_t begin = int64_t(at) + from;
            if (begin < 0 || begin + length > int64_t(text.size())) continue;
            const auto known = _weights.find(KeyOf(sign, text.substr(size_t(begin), size_t(length))));
            if (known != _weights.end()) weight += known->second;
        }
        // The weight has to exceed half the sum of all weights in the tables. A sign whose units
        // would lie outside the text adds nothing.
        return 2 * weight > _sum;
    }

  private:
    // Its length, with the space behind it.
    size_t ReadOne(size_t sign, std::u16string_view weights) {
        // The units reach up to the first digit or minus. In "。7331 の4438" the number starts at 1,
        // and 6 is returned, the start of the next entry.
        const size_t number = weights.find_first_of(u"-0123456789");
        const bool isNegative = weights[number] == u'-';
        size_t at = number + isNegative;
        int weight = 0;
        for (; at < weights.size() && weights[at] != u' '; ++at) weight = weight * 10 + (weights[at] - u'0');
        if (isNegative) weight = -weight;
        _weights[KeyOf(sign, weights.substr(0, number))] = weight;
        _sum += weight;
        return std::min(at + 1, weights.size());
    }

    std::unordered_map<uint64_t, int> _weights;
    int _sum = 0;
};

}

bool BeginsPhrase(std::u16string_view text, size_t at) {
    static const PhraseWeights s_weights;
    return s_weights.BeginsPhrase(text, at);
}

}
