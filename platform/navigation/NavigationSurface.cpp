/*
 * Keeps the ground of the surfaces that are switched on and finds the place on it nearest to a
 * point. A query passes through Nearest to each surface of the agent type, whose Mesh builds the
 * ground on first use, hands it the obstacle boxes if they have changed, and is then sampled.
 * Colliders and links are read in Build alone, so later changes to them need another Build, while
 * obstacles are followed without one.
 */
#include "platform/navigation/NavigationSurface.h"

#include <algorithm>
#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <utility>

#include "platform/core/Log.h"
#include "platform/navigation/AgentTypeList.h"
#include "platform/physics/Collider.h"
#include "platform/scene/ComponentFields.h"
#include "platform/system/Resources.h"

namespace Platform {

COMPONENT(NavigationSurface);
COMPONENT(NavigationLink);
COMPONENT(NavigationObstacle);
DATA_ASSET(AgentTypeList);

namespace {

std::vector<AgentType> s_types{{.Name = Navigation::Player}};
std::vector<NavigationSurface*> s_surfaces;

// What stands on every surface. Queries ask thousands of times a frame whether any of it has changed.
class Obstacles {
  public:
    void Add(NavigationObstacle& obstacle) { _all.push_back(&obstacle); }
    void Remove(NavigationObstacle& obstacle) { std::erase(_all, &obstacle); }

    // Compares the obstacles with what was last seen and takes the boxes anew only on a
    // difference, so an unchanged scene costs one pass. Order counts too: the same obstacles in
    // another order raise the version.
    int64_t Version() {
        const auto isSame = [](const NavigationObstacle* obstacle, const Seen& seen) {
            return Seen(*obstacle) == seen;
        };
        if (!std::ranges::equal(_all, _seen, isSame)) Look();
        return _version;
    }
    const std::vector<NavigationMesh::Obstacle>& Boxes() const { return _boxes; }

  private:
    struct Seen {
        // The change count stands for the object; center and size are public fields that can be
        // written directly, so their values are kept beside it.
        explicit Seen(const NavigationObstacle& obstacle)
            : who(&obstacle),
              changes(obstacle.Object().ChangeCount()),
              center(obstacle.center),
              size(obstacle.size) {}
        bool operator==(const Seen&) const = default;

        const NavigationObstacle* who;
        uint32_t changes;
        glm::vec3 center, size;
    };

    void Look() {
        _seen.clear();
        _boxes.clear();
        for (const NavigationObstacle* obstacle : _all) {
            _seen.emplace_back(*obstacle);
            const SceneObject& object = obstacle->Object();
            // A mirrored object may have a negative scale, which must not make the box's size
            // negative: 2 at a scale of -3 gives 6.
            _boxes.push_back({object.ToWorld(obstacle->center),
                              glm::abs(obstacle->size * object.WorldScale()), object.WorldEuler().y});
        }
        ++_version;
    }

    std::vector<NavigationObstacle*> _all;
    std::vector<Seen> _seen;
    std::vector<NavigationMesh::Obstacle> _boxes;
    int64_t _version = 1;
} s_obstacles;

}

void NavigationSurface::Build() {
    const std::vector<AgentType>& types = Navigation::AgentTypes();
    const auto type = std::ranges::find(types, agentType, &AgentType::Name);
    if (type == types.end()) Log::Error("No agent type is called " + agentType + ": " + Object().Path());

    std::vector<glm::vec3> triangles;
    std::vector<NavigationMesh::Link> links;
    // An unknown type still ends in a mesh, without triangles, so that Mesh finds one and does not
    // build and log again at each query.
    if (type != types.end()) {
        for (const Collider* collider : Object().GetAllBelow<Collider>()) {
            if (!collider->IsEnabled()) continue;
            const std::vector<glm::vec3> points = collider->Triangles();
            triangles.insert(triangles.end(), points.begin(), points.end());
        }
        for (const NavigationLink* link : Object().GetAllBelow<NavigationLink>())
            if (link->IsEnabled() && link->agentType == agentType)
                links.push_back({link->Object().ToWorld(link->start), link->Object().ToWorld(link->end)});
    }
    _mesh = std::make_unique<NavigationMesh>(type != types.end() ? *type : AgentType(), std::move(triangles),
                                             links);
    // Versions start at 1, so 0 never matches and the next call of Mesh gives the new mesh its
    // obstacles.
    _obstacles = 0;
}

const NavigationMesh& NavigationSurface::Mesh() {
    if (!_mesh) Build();
    if (const int64_t version = s_obstacles.Version(); version != _obstacles) {
        _obstacles = version;
        _mesh->SetObstacles(s_obstacles.Boxes());
    }
    return *_mesh;
}

void NavigationSurface::OnEnabled() { s_surfaces.push_back(this); }
void NavigationSurface::OnDisabled() { std::erase(s_surfaces, this); }

void NavigationObstacle::OnEnabled() { s_obstacles.Add(*this); }
void NavigationObstacle::OnDisabled() { s_obstacles.Remove(*this); }

const std::vector<AgentType>& Navigation::AgentTypes() {
    static bool s_looked = false;
    // The flag is set before loading, so the list is asked for once even if that fails. OnLoaded
    // replaces the default types.
    if (!std::exchange(s_looked, true)) Resources::Load<AgentTypeList>("AgentTypes");
    return s_types;
}
void AgentTypeList::OnLoaded() { s_types = types; }

Navigation::Place Navigation::Nearest(const std::string& agentType, const glm::vec3& point, float radius) {
    Place nearest;
    for (NavigationSurface* surface : s_surfaces) {
        if (surface->agentType != agentType) continue;
        const std::optional<glm::vec3> place = surface->Mesh().Sample(point, radius);
        if (!place) continue;
        // Only a strictly nearer place wins, so at equal distance the surface enabled first stays.
        if (!nearest.Surface || glm::distance(*place, point) < glm::distance(nearest.Point, point))
            nearest = {surface, *place};
    }
    return nearest;
}

std::optional<glm::vec3> Navigation::Sample(const glm::vec3& point, float radius) {
    static const std::string player = Player;
    const Place place = Nearest(player, point, radius);
    if (!place.Surface) return std::nullopt;
    return place.Point;
}

}
