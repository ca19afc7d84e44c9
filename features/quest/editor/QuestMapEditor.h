#pragma once

#include "features/quest/map/QuestMapUtility.h"
#include "platform/ui/Image.h"
#include "ui/widgets/UITextReference.h"

// A quest map as its designer lays it out: a tree of groups, nodes and curves that shows each node as it will
// look, outlines what belongs together, and tells what is still unset. The game itself reads only master
// rows. Nothing uses it yet.
namespace TovanelEditor::QuestMapEditor {

using namespace Tovanel::UI;
using Table = Data::QuestMapLayoutTable;
class QuestMapEditorGroup;
class QuestMapEditorLayout;

// Strokes to draw over the map.
struct Outlines {
    struct Stroke {
        glm::vec2 From, To;
        Color Ink;
    };
    void DrawLines(const std::vector<glm::vec2>& points, const Color& ink);
    void DrawRect(const Rect& rect, const Color& ink);
    void DrawCircle(glm::vec2 middle, float radius, const Color& ink);

    std::vector<Stroke> Strokes;
};

namespace QuestMapEditorUtility {
inline const Color SelectionColor{0.25f, 1, 0.63f, 1};
// The place of a cell of the grid.
glm::vec3 LocalPositionOf(glm::vec2 cell);
Rect CalculateWorldRect(const SceneObject& object, glm::vec2 extraSize);
Rect ExtendRect(const Rect& a, const Rect& b);
}

// Gives the pictures for icon ids, or none.
struct QuestMapEditorDataServiceBase {
    virtual ~QuestMapEditorDataServiceBase() = default;
    virtual std::shared_ptr<Sprite> FindAreaIcon(int32_t id) const = 0;
    virtual std::shared_ptr<Sprite> FindSymbolIcon(int32_t id) const = 0;
    virtual std::shared_ptr<Sprite> FindBackgroundIcon(int32_t id) const = 0;
};

class QuestMapEditorNode final : public Component {
  public:
    // Names, places and dresses it anew.
    void Refresh(const QuestMapEditorDataServiceBase* dataService);
    bool IsSettingCompleted() const { return MasterQuestId >= 0; }
    QuestMapEditorGroup* Owner() const;
    Rect FrameRect() const;
    std::string RibbonText() const;
    void Draw(Outlines& outlines, bool isSelected) const;

    bool IsEmpty = false;
    int32_t MasterQuestId = -1;
    std::vector<Ref<QuestMapEditorNode>> ArrivalQuestNodes;
    int32_t QuestReleaseConditionReason = 0;
    Table::NodeKind NodeKind{};
    Table::GeneralNodeKind GeneralNodeKind{};
    int32_t GeneralMasterId = 0;
    int32_t BackgroundIconId = -1, AreaIconId = -1, SymbolIconId = -1, NpcSymbolIconId = -1, LockIconId = -1;
    bool IsHideNpcIconUse = false, IsNeedRate = false, IsHideQuestName = false;
    glm::vec2 Position{0};

    FIELDS(IsEmpty, MasterQuestId, ArrivalQuestNodes, QuestReleaseConditionReason, NodeKind, GeneralNodeKind,
           GeneralMasterId, BackgroundIconId, AreaIconId, SymbolIconId, NpcSymbolIconId, LockIconId,
           IsHideNpcIconUse, IsNeedRate, IsHideQuestName, Position, _backgroundImage, _areaImage,
           _symbolImage, _npcSymbolImage, _strongEnemy, _ribbon, _tutorialRibbon, _questNameText,
           _areaEmptySprite);

  private:
    Ref<Image> _backgroundImage, _areaImage, _symbolImage, _npcSymbolImage;
    Ref<SceneObject> _strongEnemy, _ribbon, _tutorialRibbon;
    Ref<UITextReference> _questNameText;
    Asset<Sprite> _areaEmptySprite;
};

class QuestMapEditorGroup final : public Component {
  public:
    void Refresh();
    std::vector<QuestMapEditorNode*> Nodes() const;
    bool IsSettingCompleted() const;
    QuestMapEditorLayout* Owner() const;
    Color RouteColor() const;
    void Draw(Outlines& outlines, bool isSelected) const;

    int32_t GroupId = 0;
    Table::RouteKind RouteKind{};
    std::vector<Ref<QuestMapEditorNode>> ArrivalQuestNodes;
    std::vector<int32_t> ArrivalMissionIds;
    Color MainRouteColor{1, 0.62f, 0, 1}, SubRouteColor{1, 0.71f, 0.75f, 1};
    FIELDS(GroupId, RouteKind, ArrivalQuestNodes, ArrivalMissionIds, MainRouteColor, SubRouteColor);
    CALLS(Refresh);
};

class QuestMapEditorCurvePoint final : public Component {
  public:
    void Refresh() { Object().SetLocalPosition(QuestMapEditorUtility::LocalPositionOf(Position)); }
    void Draw(Outlines& outlines, bool isSelected) const;

    glm::vec2 Position{0};
    FIELDS(Position);
};

// The bends of the road between two nodes.
class QuestMapEditorCurve final : public Component {
  public:
    void Refresh();
    bool Equals(const QuestMapEditorNode& a, const QuestMapEditorNode& b) const;
    // None until it has both its nodes.
    std::vector<glm::vec2> GetPoints() const;
    void Draw(Outlines& outlines, bool isSelected) const;

    OptionalRef<QuestMapEditorNode> PreviousQuestNode, NextQuestNode;
    std::vector<Ref<QuestMapEditorCurvePoint>> Points;
    FIELDS(PreviousQuestNode, NextQuestNode, Points);
};

// The top of the tree: ui/quest/editor/Layout is an empty one.
class QuestMapEditorLayout final : public Component {
  public:
    void SetupParent();
    Image& CreateBackground(std::shared_ptr<Sprite> sprite, const std::string& name);
    QuestMapEditorGroup& CreateGroup();
    QuestMapEditorNode& CreateNode(QuestMapEditorGroup& group);
    QuestMapEditorCurve& CreateCurve();
    QuestMapEditorCurvePoint& CreateCurvePoint(QuestMapEditorCurve& curve);
    // Lays out a master row. A road from a node that is not there is left unset.
    void Import(const QuestMapLayout& row, const QuestMapEditorDataServiceBase* dataService = nullptr);

    std::vector<QuestMapEditorGroup*> Groups() const;
    std::vector<QuestMapEditorCurve*> Curves() const;
    bool IsSettingCompleted() const;

    FIELDS(_backgroundTemplate, _groupTemplate, _nodeTemplate, _curveTemplate);

  private:
    Asset<Image> _backgroundTemplate;
    Asset<QuestMapEditorGroup> _groupTemplate;
    Asset<QuestMapEditorNode> _nodeTemplate;
    Asset<QuestMapEditorCurve> _curveTemplate;
    Ref<SceneObject> _backgroundParent, _curveParent;
};

}
