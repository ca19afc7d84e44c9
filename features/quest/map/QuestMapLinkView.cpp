/*
 * Draws one line of a road out of small plates, as dots or as a solid stroke. Setup has to come
 * first, since it stores the road whose points each drawing reads. Draw cuts the course at a rate,
 * rounds its bends and lays the plates, and remembers the rate so that the animation can go on
 * from it. Plates are kept and used again from one drawing to the next.
 */
#include "features/quest/map/QuestMapLinkView.h"

#include "platform/core/Log.h"
#include "platform/scene/ComponentFields.h"
#include "platform/scene/Template.h"
#include "platform/ui/Rectangle.h"

namespace Tovanel::UI {

COMPONENT(QuestMapLinkView);

namespace {

// Cuts off the corners, and what corners that leaves: a road has bends.
std::vector<glm::vec2> Bent(std::vector<glm::vec2> points) {
    // The ends stay and each inner point becomes two: (0,0), (4,0), (4,4) turns into (0,0), (3,0),
    // (4,1), (4,4). Two rounds make 3 points 4 and then 6; a straight road of two points is left
    // alone.
    for (int round = 0; round < 2 && points.size() > 2; ++round) {
        std::vector<glm::vec2> bent{points.front()};
        for (size_t i = 1; i + 1 < points.size(); ++i) {
            bent.push_back(glm::mix(points[i], points[i - 1], 0.25f));
            bent.push_back(glm::mix(points[i], points[i + 1], 0.25f));
        }
        bent.push_back(points.back());
        points = std::move(bent);
    }
    return points;
}

}

void QuestMapLinkView::Setup(const QuestMapLinkController& controller, bool isCleared) {
    _controller = &controller;
    _isCleared = isCleared;
    _piece->SetColor(isCleared ? _clearedColor : _notClearedColor);
    const QuestMapRouteKind kind = controller.RouteKind();
    if (const auto* look = FirstWith(_materialInformations, &MaterialInformation::RouteKind, kind)) {
        _width = look->LineWidth;
    } else {
        Log::Error("not Found line material in materialInformations from routeKind <" + NameOf(kind) + ">");
    }
}

void QuestMapLinkView::UpdateView(const QuestMapLinkController::Line& line) {
    Object().SetActive(line.IsVisible);
    // A line that waits to grow is drawn at 0, which is where PlayLinkAnimation then starts.
    if (line.IsVisible) Draw(line.IsRequested ? 0 : 1);
}

Routine<> QuestMapLinkView::PlayLinkAnimation() {
    // A cell of the grid a second.
    const float whole = _controller->Model.Length() / QuestMapUtility::QuestMapNodeDistance.x;
    // Only the rest of the way takes time: at speed 1, a road three cells long needs 3 seconds
    // from rate 0 and 1.5 from rate 0.5.
    co_await Animate([this] { return _rate; }, [this](float rate) { Draw(rate); }, 1.0f,
                     (1 - _rate) * whole / _animationSpeedRate)
        .Target(this);
}

void QuestMapLinkView::Draw(float rate) {
    _rate = rate;
    const QuestMapLinkModel& model = _controller->Model;
    const std::vector<glm::vec2> points =
        Bent(_controller->IsReversed() ? model.CalculateReverseCurvePoints(rate)
                                       : model.CalculateOrderCurvePoints(rate));
    size_t laid = 0;
    float nextDot = 0;
    for (size_t i = 1; i < points.size(); ++i) {
        const glm::vec2 from = points[i - 1] * QuestMapUtility::ResizeSymbol;
        const glm::vec2 to = points[i] * QuestMapUtility::ResizeSymbol;
        const float length = glm::distance(from, to);
        if (_isCleared) {
            // Points beyond the tip of a cut road coincide, and the stretches between them would
            // otherwise leave dots.
            if (length > 0) Lay(laid++, from, to);
            continue;
        }
        // The spacing carries on across bends: at distance 44, a stretch of 100 gets dots at 0, 44
        // and 88, and the next one starts at 132 - 100 = 32. The distance must be above 0, or this
        // loop would not end.
        for (; nextDot < length; nextDot += _dotDistance) {
            const glm::vec2 dot = glm::mix(from, to, nextDot / length);
            Lay(laid++, dot, dot);
        }
        nextDot -= length;
    }
    for (size_t i = 0; i < _pieces.size(); ++i) _pieces[i]->Object().SetActive(i < laid);
}

void QuestMapLinkView::Lay(size_t number, glm::vec2 from, glm::vec2 to) {
    // Numbers rise by one from 0 within a drawing, so a single new plate is always enough.
    if (number == _pieces.size()) _pieces.emplace_back(Instantiate(*_piece, &Object()));
    Rectangle& piece = _pieces[number]->GetRectangle();
    const glm::vec2 way = to - from;
    piece.SetAnchoredPosition(from + way / 2.0f);
    // The extra width reaches half a width past both ends, so neighbouring pieces overlap at
    // bends. Where both ends are the same point, a square of the line's width is left as the dot.
    piece.SetSize({glm::length(way) + _width, _width});
    piece.Object().SetLocalEuler({0, 0, glm::degrees(std::atan2(way.y, way.x))});
}

}
