/*
 * Points a cursor at the quest map node that the tutorial wants tapped. Execute looks the node up
 * by name and gives up quietly while it is missing or still unknown, so it can be called again
 * until the map is ready. The reference kept then stops later calls from raising the cursor twice,
 * and a tap on the node hides it.
 */
#include "data/masterdata/Parameters.h"
#include "features/quest/map/QuestMapNodeView.h"
#include "features/tutorial/lessons/TutorialProgress.h"
#include "platform/scene/Search.h"

namespace World {

namespace {

using Tovanel::UI::QuestMapNodeView;

class TutorialQuestMapStage final : public TutorialProgress {
  public:
    using TutorialProgress::TutorialProgress;

    void Execute() override {
        if (_questMapNode) return;
        SceneObject* const node = FindByName(_nodeName);
        QuestMapNodeView* const view = node ? node->Get<QuestMapNodeView>() : nullptr;
        // Not before the road to it has been drawn.
        if (!view || view->IsUnknown()) return;
        // Kept before the cursor is raised, so that an Execute that came in through the event
        // would stop at the guard.
        _questMapNode = view;
        // Beside the whole map, which it shares its place with: a node that is selected comes before all
        // others.
        Parent.Cursors().NotifyShowCursorAtUI.Raise(*node->Parent()->Parent(), true, node->LocalPosition(),
                                                    Parameter().QuestMapStageTellToTapQuestIconCursorText(),
                                                    CursorType::BottomLeft, CursorSize::Large,
                                                    _cursor.Replace());
        _questMapNode->OnSingleTapped += Bind<&Cursor::Hide>(&_cursor);
    }

  private:
    // A quest id of 12 gives QuestMapNode_12, which must match the object's name in the scene.
    const std::string _nodeName = Format("QuestMapNode_{0}", Parameter().TutorialStage2MasterQuestId());
    Ref<QuestMapNodeView> _questMapNode;
    Cursor _cursor{Parent};
};

}

std::shared_ptr<TutorialProgress> MakeQuestMapStage(ITutorialProgressor& parent) {
    return std::make_shared<TutorialQuestMapStage>(parent);
}

}
