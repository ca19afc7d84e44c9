#pragma once

#include <array>
#include <cstdint>
#include <glm/mat4x4.hpp>
#include <memory>
#include <vector>

#include "platform/core/Color.h"
#include "platform/core/Id.h"

namespace Platform {

class Texture;

// Values of shader properties, by Id(name). A renderer's block wins over its materials, and those over the
// global values.
class PropertyBlock {
  public:
    using MatrixPair = std::array<glm::mat4, 2>;

    void Clear();
    bool IsEmpty() const { return _vectors.empty() && _textures.empty() && _matrices.empty(); }

    void SetColor(int32_t property, const Color& value) { SetVector(property, value); }
    void SetFloat(int32_t property, float value) { SetVector(property, {value, 0, 0, 0}); }
    void SetVector(int32_t property, const glm::vec4& value);
    // None takes the property out.
    void SetTexture(int32_t property, std::shared_ptr<Texture> value);
    void SetMatrices(int32_t property, const MatrixPair& value);

    // None where it holds no such value.
    const glm::vec4* FindVector(int32_t property) const;
    const std::shared_ptr<Texture>* FindTexture(int32_t property) const;
    const MatrixPair* FindMatrices(int32_t property) const;

  private:
    // A handful of values: walking a short list is quicker than any map.
    template <class T>
    using Values = std::vector<std::pair<int32_t, T>>;

    Values<glm::vec4> _vectors;
    Values<std::shared_ptr<Texture>> _textures;
    Values<MatrixPair> _matrices;
};

}
