#pragma once

#include <functional>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <vector>

#include "platform/drawing/Mesh.h"
#include "platform/drawing/Picture.h"

// Simple shapes and painted textures, from which the sample models are put together.
namespace Models {

using Platform::Color;
using Platform::Mesh;

// A cut through a tube, which the bones move.
struct Ring {
    glm::vec3 Center;
    // Half its size to the side and to the front.
    glm::vec2 Radius;
    int Bone = 0;
    // A second bone, and how much of the movement is its.
    int Other = 0;
    float Share = 0;
};

struct Tube {
    std::vector<Ring> Rings;
    // How far around it goes, from 0 over the front at 0.5 to 1.
    float From = 0, To = 1;
    int Corners = 16;
    // Rings put between two, on a smooth way.
    int Between = 1;
    // Down the tube, v goes from 1 to 0 within this part of the texture.
    float Top = 1, Bottom = 0;
};

// Into the first sub-mesh. The front is where -z is; texture coordinates run around the tube and down it.
void Add(Mesh& mesh, const Tube& tube);
void AddBall(Mesh& mesh, const glm::vec3& center, const glm::vec3& radius, int bone, int corners = 16);
// A box that stands on this point.
void AddBox(Mesh& mesh, const glm::vec3& foot, const glm::vec3& size, float turn = 0);
void Turn(Mesh& mesh, float degrees);
// Leaves the triangles with such a middle.
void Keep(Mesh& mesh, const std::function<bool(const glm::vec3& middle)>& wanted);

// Where a colour is asked for: from 0, 0 at the lower left to 1, 1.
Platform::Picture Paint(int width, int height, const std::function<Color(glm::vec2)>& color);

// 1 inside, 0 outside, soft at the edge.
float Inside(float distance, float soft = 0.02f);
float Ellipse(const glm::vec2& at, const glm::vec2& center, const glm::vec2& radius);
// The distance to a bow between two points, which bends down by so much in its middle.
float Bow(const glm::vec2& at, const glm::vec2& from, const glm::vec2& to, float bend);
Color Over(const Color& below, const Color& above, float part);
// Even numbers between 0 and 1 that look random.
float Noise(const glm::vec2& at);

}
