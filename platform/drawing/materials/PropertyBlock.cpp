/*
 * Keeps one unsorted list of id and value pairs for each kind of value and walks it from the
 * front. A setter overwrites the entry that has the id or else appends one, so an id stands at
 * most once in a list, though it may stand in several lists.
 */
#include "platform/drawing/materials/PropertyBlock.h"

namespace Platform {

namespace {

template <class Values>
auto Find(Values& values, int32_t property) {
    for (auto& [id, value] : values)
        if (id == property) return &value;
    // Both returns must have one type, const or not as the list is. decltype evaluates nothing, so
    // an empty list does no harm.
    return decltype(&values[0].second)(nullptr);
}

template <class Values, class T>
void Set(Values& values, int32_t property, T&& value) {
    if (auto* found = Find(values, property))
        *found = std::forward<T>(value);
    else
        values.emplace_back(property, std::forward<T>(value));
}

}

void PropertyBlock::Clear() {
    _vectors.clear();
    _textures.clear();
    _matrices.clear();
}

void PropertyBlock::SetVector(int32_t property, const glm::vec4& value) { Set(_vectors, property, value); }

void PropertyBlock::SetTexture(int32_t property, std::shared_ptr<Texture> value) {
    if (value)
        Set(_textures, property, std::move(value));
    else
        std::erase_if(_textures, [&](const auto& entry) { return entry.first == property; });
}

void PropertyBlock::SetMatrices(int32_t property, const MatrixPair& value) {
    Set(_matrices, property, value);
}

// The pointer leads into the list: a later setter or Clear may leave it dangling.
const glm::vec4* PropertyBlock::FindVector(int32_t property) const { return Find(_vectors, property); }

const std::shared_ptr<Texture>* PropertyBlock::FindTexture(int32_t property) const {
    return Find(_textures, property);
}

const PropertyBlock::MatrixPair* PropertyBlock::FindMatrices(int32_t property) const {
    return Find(_matrices, property);
}

}
