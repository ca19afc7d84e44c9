#pragma once

#include <cstdint>
#include <glm/vec3.hpp>
#include <limits>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "platform/core/Fields.h"

namespace Platform {

// As the distance within which a place is looked for.
inline constexpr float Everywhere = std::numeric_limits<float>::max();

// A size of body that walks. What it may walk on is worked out once for each type.
struct AgentType {
    std::string Name;
    float Radius = 0.5f;
    float Height = 2;
    float Climb = 0.4f;
    FIELDS(Name, Radius, Height, Climb);
};

struct NavigationPath {
    enum { Complete, Partial, Invalid } Status = Invalid;
    // The first is where the path starts, the last where it ends; one alone means "already there".
    std::vector<glm::vec3> Corners;
    // The corners from which a link leads to the next one.
    std::vector<uint32_t> LinkStarts;
};

// Where a body of one type can stand, and the ways between these places.
class NavigationMesh {
  public:
    // Leads both ways between two places that no ground connects.
    struct Link {
        glm::vec3 Start, End;
    };
    // A box that stands on the ground, turned about the vertical.
    struct Obstacle {
        glm::vec3 Center, Size;
        float Turn = 0;
        bool operator==(const Obstacle&) const = default;
    };

    // Three points a triangle, clockwise as seen from the side that one walks on.
    NavigationMesh(const AgentType& type, std::vector<glm::vec3> triangles,
                   const std::vector<Link>& links = {});
    ~NavigationMesh();

    // The nearest place within this distance. A point over the ground keeps its x and z exactly.
    std::optional<glm::vec3> Sample(glm::vec3 point, float radius) const;

    // Complete when it ends exactly at `to`; partial when it can only come near; invalid when there is no
    // ground near one of the two.
    void FindPath(glm::vec3 from, glm::vec3 to, NavigationPath& path) const;

    // What stands on the ground from now on.
    void SetObstacles(std::span<const Obstacle> obstacles);

    // Rises with every change of the ground.
    int64_t Version() const { return _version; }

  private:
    struct Tiles;
    const std::unique_ptr<Tiles> _tiles;
    std::vector<Obstacle> _obstacles;
    int64_t _version = 1;
};

}
