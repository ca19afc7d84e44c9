#pragma once

#include "features/quest/map/QuestMapNode.h"

namespace Tovanel::UI {

class QuestMapLinkView;

// The course of a road between two nodes.
class QuestMapLinkModel {
  public:
    explicit QuestMapLinkModel(std::vector<glm::vec2> points);

    float Length() const { return _length; }
    // Cut at this part of its length, from one end or the other; its tip stands for the points beyond.
    std::vector<glm::vec2> CalculateOrderCurvePoints(float rate) const;
    std::vector<glm::vec2> CalculateReverseCurvePoints(float rate) const;

  private:
    std::vector<glm::vec2> CalculateCurvePoints(std::vector<glm::vec2> points, float rate) const;

    std::vector<glm::vec2> _curvePoints;
    float _length = 0;
};

// A road, as two lines: the under one shows where it leads, the over one that it has been travelled. Each
// can grow once, from the node at which the road begins.
class QuestMapLinkController {
  public:
    ENUM(LinkType, (AtoB, 0), (BtoA, 1), (Both, 2));

    struct Line {
        bool IsVisible = false;
        // It stands at no length until the performance lets it grow.
        bool IsRequested = false;
        bool HasGrown = false;
        Ref<QuestMapLinkView> View;
    };

    QuestMapLinkController(QuestMapLinkModel model, QuestMapNodeController& a, QuestMapNodeController& b);

    bool Equals(const QuestMapNodeController& a, const QuestMapNodeController& b) const;
    bool IsInGroup(const QuestMapGroupController& group) const;
    // A road that goes both ways begins at A.
    bool IsReversed() const { return _linkType == LinkType::BtoA; }
    QuestMapNodeController& Begin() const { return IsReversed() ? B : A; }
    QuestMapNodeController& End() const { return IsReversed() ? A : B; }
    int32_t SortValue() const { return Begin().Model.PositionX; }
    // A side road wherever the two ends differ.
    QuestMapRouteKind RouteKind() const;

    // Draws the road as the states of its ends ask for it.
    void UpdateLines();

    const QuestMapLinkModel Model;
    QuestMapNodeController &A, &B;
    Line Under, Over;

  private:
    LinkType _linkType = LinkType::AtoB;
};

}
