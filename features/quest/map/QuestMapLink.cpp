/*
 * Measures the course of a road, cuts it to a part of its length, and decides which of its two
 * lines show. The constructor reads the direction from the nodes' previous nodes, so those have to
 * be linked beforehand. UpdateLines turns the states of both ends into visibility and growth
 * requests. A request stays until the layout controller grows the line and clears it.
 */
#include "features/quest/map/QuestMapLink.h"

#include "platform/core/Log.h"

namespace Tovanel::UI {

QuestMapLinkModel::QuestMapLinkModel(std::vector<glm::vec2> points) : _curvePoints(std::move(points)) {
    for (size_t i = 1; i < _curvePoints.size(); ++i)
        _length += glm::distance(_curvePoints[i - 1], _curvePoints[i]);
}

std::vector<glm::vec2> QuestMapLinkModel::CalculateOrderCurvePoints(float rate) const {
    return CalculateCurvePoints(_curvePoints, rate);
}

std::vector<glm::vec2> QuestMapLinkModel::CalculateReverseCurvePoints(float rate) const {
    // Turning the points round before the cut makes the road grow from its other end; the total
    // length is the same either way.
    return CalculateCurvePoints({_curvePoints.rbegin(), _curvePoints.rend()}, rate);
}

std::vector<glm::vec2> QuestMapLinkModel::CalculateCurvePoints(std::vector<glm::vec2> points,
                                                               float rate) const {
    if (rate >= 1) return points;
    // Points (0,0), (10,0), (10,10) at rate 0.75 leave 15 of 20: the first stretch takes 10, and 5
    // of the second puts the tip at (10,5).
    float left = std::max(rate, 0.0f) * _length;
    for (size_t i = 1; i < points.size(); ++i) {
        const float length = glm::distance(points[i - 1], points[i]);
        // Left never falls below 0, so a stretch of no length fails this test and is never divided
        // by.
        if (left < length) {
            const glm::vec2 tip = glm::mix(points[i - 1], points[i], left / length);
            std::fill(points.begin() + ptrdiff_t(i), points.end(), tip);
            break;
        }
        left -= length;
    }
    return points;
}

QuestMapLinkController::QuestMapLinkController(QuestMapLinkModel model, QuestMapNodeController& a,
                                               QuestMapNodeController& b)
    : Model(std::move(model)), A(a), B(b) {
    const bool forth = std::ranges::count(b.PreviousNodeControllers, &a) > 0;
    const bool back = std::ranges::count(a.PreviousNodeControllers, &b) > 0;
    if (back) _linkType = forth ? LinkType::Both : LinkType::BtoA;
    // Nodes that do not follow each other are only logged; the road stays AtoB.
    if (!forth && !back) Log::Error("failed setup QuestMapLinkController()");
}

bool QuestMapLinkController::Equals(const QuestMapNodeController& a, const QuestMapNodeController& b) const {
    return (&A == &a && &B == &b) || (&A == &b && &B == &a);
}

bool QuestMapLinkController::IsInGroup(const QuestMapGroupController& group) const {
    return A.OwnerGroup == &group || B.OwnerGroup == &group;
}

QuestMapRouteKind QuestMapLinkController::RouteKind() const {
    return A.RouteKind() == B.RouteKind() ? A.RouteKind() : QuestMapRouteKind::Sub;
}

void QuestMapLinkController::UpdateLines() {
    const QuestMapNodeController &begin = Begin(), &end = End();
    // Requests add up over updates, even while the road is hidden, and HasGrown ends them for
    // good.
    Under.IsRequested |= !Under.HasGrown && (begin.IsGroupReleased() || end.IsGroupReleased());
    Over.IsRequested |= !Over.HasGrown && begin.IsFirstCleared();

    if (!begin.IsVisible() || !end.IsVisible()) {
        Under.IsVisible = Over.IsVisible = false;
    } else if (_linkType == LinkType::Both) {
        Under.IsVisible = Under.IsRequested ||
                          (A.State == QuestMapNodeState::Cleared && B.State == QuestMapNodeState::Cleared);
        Over.IsVisible = Over.IsRequested || A.IsCleared() || B.IsCleared();
    } else {
        const bool isTravelled = begin.IsCleared() && end.CanMove();
        // When the beginning has just been cleared, the under line stays in view while the over
        // one grows across it. On a later update the travelled road shows the over line alone.
        Under.IsVisible = Under.IsRequested || !isTravelled || begin.IsFirstCleared();
        Over.IsVisible = Over.IsRequested || isTravelled;
    }
}

}
