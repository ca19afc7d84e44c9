#pragma once

#include <memory>
#include <string>

#include "platform/core/Fields.h"
#include "platform/navigation/NavigationMesh.h"
#include "platform/scene/SceneObject.h"

namespace Platform {

// Makes ground of the colliders below its object, for one type of agent, as long as it is switched on.
class NavigationSurface : public Component {
  public:
    std::string agentType = "Player";
    FIELDS(agentType);

    // Takes the colliders and links as they are now. Without this the first query does it.
    void Build();

    // With everything that stands on it at this moment.
    const NavigationMesh& Mesh();

    void OnEnabled() override;
    void OnDisabled() override;

  private:
    std::unique_ptr<NavigationMesh> _mesh;
    int64_t _obstacles = 0;
};

// A way for one type of agent between two places that no ground connects, as a jump; it leads both ways.
class NavigationLink : public Component {
  public:
    std::string agentType = "Player";
    // In the object's own space.
    glm::vec3 start{0}, end{0};
    FIELDS(agentType, start, end);
};

// A box whose floor is no ground while it is switched on.
class NavigationObstacle : public Component {
  public:
    // In the object's own space.
    glm::vec3 center{0}, size{1};
    FIELDS(center, size);

    void OnEnabled() override;
    void OnDisabled() override;
};

namespace Navigation {

inline constexpr const char* Player = "Player";

// The sizes of body that surfaces are built for: "Player" alone where no list is authored.
const std::vector<AgentType>& AgentTypes();

// The nearest place of the type "Player" within this distance. A point over the ground keeps its x and z.
std::optional<glm::vec3> Sample(const glm::vec3& point, float radius);

struct Place {
    NavigationSurface* Surface = nullptr;
    glm::vec3 Point{0};
};
Place Nearest(const std::string& agentType, const glm::vec3& point, float radius);

}

}
