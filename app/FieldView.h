#pragma once

#include <map>
#include <vector>

#include "network/records/Areas.h"
#include "platform/scene/Component.h"
#include "platform/text/PlainText.h"
#include "platform/ui/Image.h"
#include "platform/ui/PointerEvent.h"

namespace App {

// One who stands on the field, as a dot with a name.
class FieldMarker : public Platform::Component {
  public:
    Platform::Ref<Platform::Image> dot;
    Platform::Ref<Platform::PlainText> caption;
    FIELDS(dot, caption);
};

// The field from above, with all who are there, until it has a view of its own. A tap walks.
class FieldView : public Platform::Component, public Platform::TakesPointerClick {
  public:
    // Copied for everybody who appears.
    Platform::Ref<FieldMarker> marker;
    float pixelsPerUnit = 60;
    FIELDS(marker, pixelsPerUnit);

    size_t UnitCount() const { return _units.size(); }
    // Where somebody is at this moment.
    glm::vec2 PlaceOf(int64_t id) const;
    void WalkTo(const glm::vec2& place);

    void OnStart() override;
    void OnUpdate() override;
    void OnPointerClick(Platform::PointerEvent& event) override;

  private:
    struct Unit {
        Platform::Ref<FieldMarker> Marker;
        glm::vec2 From{}, To{};
        float Speed = 0;
        double Since = 0;
        glm::vec2 Place() const;
    };

    void Listen();
    void Appear(int64_t id, const Types::GmclPosition& position, const std::string& name,
                const Platform::Color& color);
    void Disappear(int64_t id);
    void Clear();

    std::map<int64_t, Unit> _units;
    int64_t _own = 0;
    Platform::Subscription _connected;
    std::vector<Platform::Subscription> _heard;
};

}
