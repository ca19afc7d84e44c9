#pragma once

#include "features/quest/map/QuestMapLink.h"
#include "platform/ui/Plate.h"

namespace Tovanel::UI {

// One line of a road: dotted where it is still to be travelled, solid where it has been.
class QuestMapLinkView final : public Component {
  public:
    struct MaterialInformation {
        QuestMapRouteKind RouteKind{};
        float LineWidth = 0;
        FIELDS(RouteKind, LineWidth);
    };

    void Setup(const QuestMapLinkController& controller, bool isCleared);
    void UpdateView(const QuestMapLinkController::Line& line);
    // Grows to its whole length.
    Routine<> PlayLinkAnimation();

    FIELDS(_piece, _clearedColor, _notClearedColor, _materialInformations, _dotDistance, _animationSpeedRate);

  private:
    void Draw(float rate);
    // A pill from here to there.
    void Lay(size_t number, glm::vec2 from, glm::vec2 to);

    Ref<Plate> _piece;
    Color _clearedColor{1}, _notClearedColor{1};
    std::vector<MaterialInformation> _materialInformations;
    float _dotDistance = 44, _animationSpeedRate = 1;

    const QuestMapLinkController* _controller = nullptr;
    std::vector<Ref<Plate>> _pieces;
    bool _isCleared = false;
    float _rate = 0, _width = 0;
};

}
