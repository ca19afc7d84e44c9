/*
 * Builds a quest map from a table row as a tree of scene objects and draws its outlines. Import
 * clears the layout and creates groups below it, nodes below the groups and curves below a parent
 * of their own; links are set once the nodes exist, as rows name quests by id. Owners, groups,
 * nodes and curves are looked up in the tree each time, so moving an object there changes what it
 * belongs to. Refresh carries fields over into the scene, while the Draw methods only add strokes
 * to an Outlines.
 */
#include "features/quest/editor/QuestMapEditor.h"

#include <map>
#include <numbers>

#include "data/masterdata/MasterIdUtility.h"
#include "platform/scene/ComponentFields.h"
#include "platform/scene/Template.h"
#include "platform/text/TextElement.h"
#include "platform/ui/Rectangle.h"

namespace TovanelEditor::QuestMapEditor {

using Data::MasterIdUtility::MasterIdToString;
using namespace QuestMapEditorUtility;

COMPONENT(QuestMapEditorNode);
COMPONENT(QuestMapEditorGroup);
COMPONENT(QuestMapEditorCurvePoint);
COMPONENT(QuestMapEditorCurve);
COMPONENT(QuestMapEditorLayout);

namespace {

const Color White{1}, Grey{0.5f, 0.5f, 0.5f, 1}, Black{0, 0, 0, 1}, Red{1, 0, 0, 1}, Blue{0, 0, 1, 1};
// FrameMargin is the total for both sides of a node, while GroupMargin is added on each side.
constexpr float FrameMargin = 150, GroupMargin = 5, PointSize = 50, PointRadius = 30, BareSymbolSize = 200;

template <class T>
std::vector<T*> ChildrenOf(const SceneObject* parent) {
    // Direct children only, in their order. Children without a T are left out, which is how Groups
    // passes over the background and curve parents below the same layout.
    std::vector<T*> found;
    for (int i = 0; parent && i < parent->ChildCount(); ++i)
        if (T* child = parent->Child(i)->Get<T>()) found.push_back(child);
    return found;
}

// Null at the top of the tree or below a parent of another kind, so users of Owner test for it.
template <class T>
T* OnParentOf(const SceneObject& object) {
    return object.Parent() ? object.Parent()->Get<T>() : nullptr;
}

SceneObject& CreateRectangle(std::string name, SceneObject& parent, float size = 0) {
    SceneObject& object = *Create(std::move(name), &parent);
    object.Add<Rectangle>()->SetSize(glm::vec2(size));
    return object;
}

glm::vec2 PlaceOf(const Component& component) { return component.Object().WorldPosition(); }
Color RouteColorOf(const QuestMapEditorNode& node) {
    return node.Owner() ? node.Owner()->RouteColor() : White;
}

void DrawArrivals(Outlines& outlines, const std::vector<Ref<QuestMapEditorNode>>& nodes) {
    for (const auto& node : nodes)
        if (node) outlines.DrawRect(node->FrameRect(), Red);
}

void Dress(Image& image, std::shared_ptr<Sprite> sprite, bool isWanted) {
    // Tested before the move on the next line, which leaves sprite empty. A wanted image without a
    // sprite is hidden as well.
    image.Object().SetActive(isWanted && sprite);
    image.SetSprite(std::move(sprite));
}

}

void Outlines::DrawLines(const std::vector<glm::vec2>& points, const Color& ink) {
    // Starts at 1, so an empty list or a single point draws nothing, and n points give n - 1
    // strokes.
    for (size_t i = 1; i < points.size(); ++i) Strokes.push_back({points[i - 1], points[i], ink});
}

void Outlines::DrawRect(const Rect& rect, const Color& ink) {
    DrawLines({rect.Min(), {rect.XMin(), rect.YMax()}, rect.Max(), {rect.XMax(), rect.YMin()}, rect.Min()},
              ink);
}

void Outlines::DrawCircle(glm::vec2 middle, float radius, const Color& ink) {
    constexpr int Segments = 16;
    std::vector<glm::vec2> points;
    for (int i = 0; i <= Segments; ++i) {
        // The remainder makes the last of the 17 points use angle 0 again, so the circle closes
        // exactly on its first point, middle + (0, radius).
        const float angle = float(i % Segments) * 2 * std::numbers::pi_v<float> / Segments;
        points.push_back(middle + glm::vec2(std::sin(angle), std::cos(angle)) * radius);
    }
    DrawLines(points, ink);
}

glm::vec3 QuestMapEditorUtility::LocalPositionOf(glm::vec2 cell) {
    // The distance is rounded before it is multiplied, so neighbouring cells lie a whole number
    // apart: if it came to 99.6, cell 3 would lie at 300, not 298.8.
    return {cell * glm::round(QuestMapUtility::QuestMapNodeDistance * QuestMapUtility::ResizeSymbol), 0};
}

Rect QuestMapEditorUtility::CalculateWorldRect(const SceneObject& object, glm::vec2 extraSize) {
    const Rectangle& rectangle = Need(object.Get<Rectangle>());
    // extraSize is added before scaling and shared out by the pivot. A size of 100 with 150 extra,
    // scale 1 and pivot 0.5 at position 0 gives 250, from -125 to 125.
    const glm::vec2 size = (rectangle.Size() + extraSize) * glm::vec2(object.WorldScale());
    const glm::vec2 corner = glm::vec2(object.WorldPosition()) - size * rectangle.Pivot();
    return Rect::Between(corner, corner + size);
}

Rect QuestMapEditorUtility::ExtendRect(const Rect& a, const Rect& b) {
    return Rect::Between(glm::min(a.Min(), b.Min()), glm::max(a.Max(), b.Max()));
}

QuestMapEditorGroup* QuestMapEditorNode::Owner() const { return OnParentOf<QuestMapEditorGroup>(Object()); }
Rect QuestMapEditorNode::FrameRect() const { return CalculateWorldRect(Object(), glm::vec2(FrameMargin)); }

std::string QuestMapEditorNode::RibbonText() const {
    // The enum values index these lists, so the texts must keep the enum's order. A value past the
    // end, such as 13 in kinds, gives an empty text, and Refresh then hides the ribbon.
    static const std::vector<std::string> kinds{
        "",     "スタート",   "ゴール", "シナリオ", "ボス", "チュートリアル", "レクチャー",
        "報酬", "ジョブ獲得", "ガイド", "ワープ",   "探索", "イベント"};
    static const std::vector<std::string> menus{"", "ショップ", "ガチャ"};
    const bool isGeneral = NodeKind == Table::NodeKind::General;
    const std::vector<std::string>& texts = isGeneral ? menus : kinds;
    const size_t at = isGeneral ? size_t(GeneralNodeKind) : size_t(NodeKind);
    return at < texts.size() ? texts[at] : "";
}

// Brings the scene object in line with the fields, so it has to run again after they change.
// Without icons the background and symbol images are hidden and the area image falls back to its
// empty sprite.
void QuestMapEditorNode::Refresh(const QuestMapEditorDataServiceBase* icons) {
    Object().SetName("Node_" + MasterIdToString(MasterQuestId));
    Object().SetLocalRotation({1, 0, 0, 0});
    Object().SetLocalScale(glm::vec3(1));
    Object().SetLocalPosition(LocalPositionOf(Position));

    const std::shared_ptr<Sprite> area = icons ? icons->FindAreaIcon(AreaIconId) : nullptr;
    // Unlike the images below, this one is wanted for empty nodes too.
    Dress(*_areaImage, area ? area : _areaEmptySprite.Shared(), true);
    Dress(*_backgroundImage, icons ? icons->FindBackgroundIcon(BackgroundIconId) : nullptr, !IsEmpty);
    Dress(*_symbolImage, icons ? icons->FindSymbolIcon(SymbolIconId) : nullptr, !IsEmpty);
    Dress(*_npcSymbolImage, icons ? icons->FindSymbolIcon(NpcSymbolIconId) : nullptr, !IsEmpty);
    _symbolImage->GetRectangle().SetSize(glm::vec2(BareSymbolSize));
    if (_symbolImage->GetSprite()) _symbolImage->SetNativeSize();

    _strongEnemy->SetActive(!IsEmpty && IsNeedRate);
    _questNameText->SetText(MasterIdToString(MasterQuestId));
    _questNameText->Object().SetActive(!IsEmpty);
    const Ref<SceneObject>& shown = NodeKind == Table::NodeKind::Tutorial ? _tutorialRibbon : _ribbon;
    for (const Ref<SceneObject>& ribbon : {_ribbon, _tutorialRibbon}) {
        // The ribbon may be hidden from an earlier Refresh, so its text is looked for among
        // inactive objects too.
        Need(ribbon->GetBelow<TextElement>(Inactive::Include)).SetText(RibbonText());
        ribbon->SetActive(ribbon == shown && !RibbonText().empty());
    }
    // They are named after their nodes.
    if (const QuestMapEditorLayout* layout = Owner() ? Owner()->Owner() : nullptr)
        for (QuestMapEditorCurve* curve : layout->Curves()) curve->Refresh();
}

void QuestMapEditorNode::Draw(Outlines& outlines, bool isSelected) const {
    if (!_backgroundImage->GetSprite() && !_areaImage->GetSprite() && !_symbolImage->GetSprite())
        outlines.DrawRect(FrameRect(), Grey);
    if (QuestMapUtility::IsValidIconId(LockIconId))
        outlines.DrawCircle(PlaceOf(*this), FrameRect().Width / 2, Black);
    const QuestMapEditorLayout* const layout = Owner() ? Owner()->Owner() : nullptr;
    for (const auto& arrival : ArrivalQuestNodes) {
        const auto leadsThere = [&](const QuestMapEditorCurve* curve) {
            return curve->Equals(*this, *arrival);
        };
        // A direct line stands in only where no curve joins the two nodes in either direction.
        // arrival is tested first, because leadsThere dereferences it.
        if (arrival && !(layout && std::ranges::any_of(layout->Curves(), leadsThere)))
            outlines.DrawLines({PlaceOf(*this), PlaceOf(*arrival)}, RouteColorOf(*this));
    }
    if (!isSelected) return;
    outlines.DrawRect(FrameRect(), SelectionColor);
    DrawArrivals(outlines, ArrivalQuestNodes);
}

void QuestMapEditorGroup::Refresh() { Object().SetName(Format("Group_{0:D2}", GroupId)); }
std::vector<QuestMapEditorNode*> QuestMapEditorGroup::Nodes() const {
    return ChildrenOf<QuestMapEditorNode>(&Object());
}
QuestMapEditorLayout* QuestMapEditorGroup::Owner() const {
    return OnParentOf<QuestMapEditorLayout>(Object());
}

// Also true for a group without nodes; the layout's own check rules such a group out.
bool QuestMapEditorGroup::IsSettingCompleted() const {
    return std::ranges::all_of(Nodes(), &QuestMapEditorNode::IsSettingCompleted);
}

Color QuestMapEditorGroup::RouteColor() const {
    if (RouteKind == Table::RouteKind::Main) return MainRouteColor;
    return RouteKind == Table::RouteKind::Sub ? SubRouteColor : White;
}

void QuestMapEditorGroup::Draw(Outlines& outlines, bool isSelected) const {
    const std::vector<QuestMapEditorNode*> nodes = Nodes();
    if (nodes.empty()) return;
    // Starts from a node's frame and not from an empty rectangle, which would pull the origin into
    // the result.
    Rect all = nodes.front()->FrameRect();
    for (const QuestMapEditorNode* node : nodes) all = ExtendRect(all, node->FrameRect());
    outlines.DrawRect(Rect::Between(all.Min() - GroupMargin, all.Max() + GroupMargin),
                      isSelected ? SelectionColor : Blue);
    if (isSelected) DrawArrivals(outlines, ArrivalQuestNodes);
}

void QuestMapEditorCurvePoint::Draw(Outlines& outlines, bool isSelected) const {
    outlines.DrawCircle(PlaceOf(*this), PointRadius, isSelected ? SelectionColor : White);
}

void QuestMapEditorCurve::Refresh() {
    std::string name = "Curve";
    for (const QuestMapEditorNode* node : {PreviousQuestNode.Get(), NextQuestNode.Get()})
        if (node) name += "_" + MasterIdToString(node->MasterQuestId);
    Object().SetName(std::move(name));
}

bool QuestMapEditorCurve::Equals(const QuestMapEditorNode& a, const QuestMapEditorNode& b) const {
    return (PreviousQuestNode == &a && NextQuestNode == &b) ||
           (PreviousQuestNode == &b && NextQuestNode == &a);
}

std::vector<glm::vec2> QuestMapEditorCurve::GetPoints() const {
    // With an end missing the list is empty and DrawLines draws nothing. With both ends and two
    // points between them there are four places and three strokes.
    if (!PreviousQuestNode || !NextQuestNode) return {};
    std::vector<glm::vec2> points{PlaceOf(*PreviousQuestNode)};
    for (const auto& point : Points) points.push_back(PlaceOf(*point));
    points.push_back(PlaceOf(*NextQuestNode));
    return points;
}

void QuestMapEditorCurve::Draw(Outlines& outlines, bool isSelected) const {
    // Tested because the colour comes from this node's group; a missing next node is caught by
    // GetPoints.
    if (PreviousQuestNode)
        outlines.DrawLines(GetPoints(), isSelected ? SelectionColor : RouteColorOf(*PreviousQuestNode));
}

// CreateBackground and CreateCurve put their objects below these two, so they need this call
// first.
void QuestMapEditorLayout::SetupParent() {
    _backgroundParent = CreateRectangle("Background", Object());
    _curveParent = CreateRectangle("CurveParent", Object());
}

Image& QuestMapEditorLayout::CreateBackground(std::shared_ptr<Sprite> sprite, const std::string& name) {
    Image& image = *Instantiate(_backgroundTemplate, _backgroundParent.Get());
    image.Object().SetName("background_" + name);
    image.SetSprite(std::move(sprite));
    if (image.GetSprite()) image.SetNativeSize();
    return image;
}

QuestMapEditorGroup& QuestMapEditorLayout::CreateGroup() { return *Instantiate(_groupTemplate, &Object()); }

QuestMapEditorNode& QuestMapEditorLayout::CreateNode(QuestMapEditorGroup& group) {
    // Being a child of the group is what links the two: Nodes and Owner read it from the tree.
    return *Instantiate(_nodeTemplate, &group.Object());
}

QuestMapEditorCurve& QuestMapEditorLayout::CreateCurve() {
    return *Instantiate(_curveTemplate, _curveParent.Get());
}

QuestMapEditorCurvePoint& QuestMapEditorLayout::CreateCurvePoint(QuestMapEditorCurve& curve) {
    // Stored in the order of the calls, which is the order GetPoints follows along the curve.
    return *curve.Points.emplace_back(
        CreateRectangle("CurvePoint", curve.Object(), PointSize).Add<QuestMapEditorCurvePoint>());
}

void QuestMapEditorLayout::Import(const QuestMapLayout& row,
                                  const QuestMapEditorDataServiceBase* dataService) {
    // Takes the old background and curve parents too, along with the images below them, so
    // SetupParent has to follow.
    Object().DestroyChildren();
    SetupParent();
    std::map<int32_t, QuestMapEditorNode*> byQuest;
    // Once all nodes are there.
    std::vector<std::pair<std::vector<Ref<QuestMapEditorNode>>*, std::vector<int32_t>>> arrivals;
    for (const Table::QuestMapLayoutGroup& groupRow : row.Groups) {
        QuestMapEditorGroup& group = CreateGroup();
        group.GroupId = groupRow.GroupId;
        group.RouteKind = groupRow.RouteKind;
        group.ArrivalMissionIds = groupRow.ArrivalMissionIds;
        group.Refresh();
        // Kept by address and filled further down, because a row may name a quest whose node comes
        // later.
        arrivals.emplace_back(&group.ArrivalQuestNodes, groupRow.ArrivalQuestIds);
        for (const Table::QuestMapLayoutNode& nodeRow : groupRow.Nodes) {
            QuestMapEditorNode& node = CreateNode(group);
            node.IsEmpty = QuestMapUtility::IsEmptyQuest(nodeRow.QuestId);
            // A row id of -3 becomes 0 here, while byQuest below keeps -3 as the key, so links by
            // that id still find the node.
            node.MasterQuestId = std::max(nodeRow.QuestId, 0);
            node.NodeKind = nodeRow.NodeKind;
            node.GeneralNodeKind = nodeRow.GeneralNodeKind;
            node.GeneralMasterId = nodeRow.GeneralMasterId;
            node.BackgroundIconId = nodeRow.BackgroundIconId;
            node.AreaIconId = nodeRow.AreaIconId;
            node.SymbolIconId = nodeRow.SymbolIconId;
            node.NpcSymbolIconId = nodeRow.NpcSymbolIconId;
            node.LockIconId = nodeRow.LockIconId;
            node.IsHideNpcIconUse = nodeRow.IsHideNpcIconUse;
            node.IsNeedRate = nodeRow.IsNeedRate;
            node.IsHideQuestName = nodeRow.IsHideQuestName;
            node.Position = {nodeRow.PositionX, nodeRow.PositionY};
            // Comes after the fields it reads. No curve exists yet; each gets its own Refresh
            // below.
            node.Refresh(dataService);
            // emplace keeps the first node for an id, so with duplicates the links go to that one.
            byQuest.emplace(nodeRow.QuestId, &node);
            arrivals.emplace_back(&node.ArrivalQuestNodes, nodeRow.ArrivalQuestIds);
        }
    }
    // An id without a node gives a null entry, which Draw and DrawArrivals pass over.
    for (const auto& [nodes, questIds] : arrivals)
        for (const int32_t questId : questIds) nodes->emplace_back(byQuest[questId]);
    for (const Table::QuestMapLayoutCurve& curveRow : row.Curves) {
        QuestMapEditorCurve& curve = CreateCurve();
        curve.PreviousQuestNode = byQuest[curveRow.PreviousQuestId];
        curve.NextQuestNode = byQuest[curveRow.NextQuestIds];
        curve.Refresh();
        for (const glm::vec2& position : curveRow.Positions) {
            QuestMapEditorCurvePoint& point = CreateCurvePoint(curve);
            point.Position = position;
            point.Refresh();
        }
    }
}

std::vector<QuestMapEditorGroup*> QuestMapEditorLayout::Groups() const {
    return ChildrenOf<QuestMapEditorGroup>(&Object());
}

std::vector<QuestMapEditorCurve*> QuestMapEditorLayout::Curves() const {
    return ChildrenOf<QuestMapEditorCurve>(_curveParent.Get());
}

bool QuestMapEditorLayout::IsSettingCompleted() const {
    const std::vector<QuestMapEditorGroup*> groups = Groups();
    // all_of is true for an empty range, so a layout without groups and groups without nodes are
    // tested for on their own.
    return !groups.empty() && std::ranges::all_of(groups, [](const QuestMapEditorGroup* group) {
        return !group->Nodes().empty() && group->IsSettingCompleted();
    });
}

}
