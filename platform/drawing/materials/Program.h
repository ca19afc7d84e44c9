#pragma once

#include <glm/mat4x4.hpp>
#include <vector>

#include "platform/drawing/Gl.h"
#include "platform/drawing/View.h"
#include "platform/drawing/materials/PropertyBlock.h"

namespace Platform {

class Material;
class Shader;
class Texture;

// A compiled pass and where its values go.
struct Program {
    struct Value {
        int32_t Property;
        GLint Location;
        GLenum Type;
        int Unit;
        bool WasSet;
        glm::vec4 Last;
    };

    GLuint Name = 0;
    GLint World = -1, ViewProjection = -1, Eye = -1, Time = -1, Pass = -1;
    int64_t ViewNumber = 0;
    std::vector<Value> Values;
};

namespace Gl {

struct GlobalValues {
    PropertyBlock Values;
    std::vector<int32_t> Keywords;
};
GlobalValues& Globals();

void SetView(const View& view);

struct Surface {
    const Material& Look;
    int Pass = 0;
    const PropertyBlock* Block = nullptr;
    // Stands in for the material's own main texture.
    Texture* MainTexture = nullptr;
    // Draws with the material's values, but not with its shader.
    const Shader* Instead = nullptr;
    bool Skinned = false;
    // No corner's colour is see-through.
    bool SolidCorners = false;
};

// Makes the device ready for triangles with this look, in the active target. Answers false when the pass has
// nothing to draw.
bool Use(const Surface& surface, const glm::mat4& world);

}

}
