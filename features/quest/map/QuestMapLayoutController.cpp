/*
 * Builds the graph of a map with a view for each node and two for each road, and plays the changes
 * that first clears bring. Startup has to run before UpdateNodeView, which copies the graph's
 * states to the views. The performance then works through those states in a fixed order: stamps,
 * opened groups, travelled roads, unlocked nodes, focus and the chapter's end. Its steps share the
 * camera and the request flags of the lines, which Grow uses up as it goes.
 */
#include "features/quest/map/QuestMapLayoutController.h"

#include "features/quest/map/QuestMapViewModel.h"
#include "platform/core/Log.h"
#include "platform/core/Waits.h"
#include "platform/scene/ComponentFields.h"
#include "platform/scene/Template.h"

namespace Tovanel::UI {

COMPONENT(QuestMapLayoutController);

constexpr double PauseAfterStamps = 1, CameraMoveSeconds = 0.5;

void QuestMapLayoutController::Startup(const QuestMapLayout& layout, const std::vector<QuestRow>& quests,
                                       QuestMapPerformanceSectionPtr performanceSection,
                                       const QuestMapGraph::Records& records) {
    // A running performance and the old views point into the former graph, so they go before it is
    // replaced.
    Shutdown();
    _performanceSection = std::move(performanceSection);
    _map = std::make_unique<QuestMapGraph>(layout, quests, records);
    SceneObject* const parent = &_questMapCamera->Map2DNodeParent();
    for (QuestMapLinkController& link : _map->Links) {
        for (QuestMapLinkController::Line* line : {&link.Under, &link.Over}) {
            line->View = Instantiate(_questMapLinkTemplate, parent);
            // The view keeps the address of the link, which holds because the graph stores its
            // links in a deque and is not copied.
            line->View->Setup(link, line == &link.Over);
        }
    }
    for (QuestMapNodeController* place : _map->Nodes) {
        place->View = Instantiate(_questMapNodeTemplate, parent);
        place->View->Setup(*place, Need(FindUIBehaviour<QuestMapViewModel>()));
    }
}

void QuestMapLayoutController::Shutdown() {
    // The order matters: first the routine that uses nodes and views, then the views that point at
    // links, and last the graph that owns both.
    _performance.Stop();
    if (_map && _questMapCamera) _questMapCamera->Map2DNodeParent().DestroyChildren();
    _map.reset();
}

void QuestMapLayoutController::UpdateNodeView() {
    for (const QuestMapNodeController* place : _map->Nodes) place->View->UpdateView();
    for (const QuestMapLinkController& link : _map->Links) {
        link.Under.View->UpdateView(link.Under);
        link.Over.View->UpdateView(link.Over);
    }
}

bool QuestMapLayoutController::IsReady() const {
    return !_map ||
           std::ranges::all_of(_map->Nodes, [](const auto* place) { return place->View->IsReady(); });
}

Routine<> QuestMapLayoutController::PlayFirstClearedPeformance() {
    co_await _performance.Start(*this, DoFirstClearedPeformance());
}

Routine<> QuestMapLayoutController::DoFirstClearedPeformance() {
    // Held by the coroutine's frame, so the section lasts through every wait and also ends on the
    // early return below.
    const QuestMapPerformanceScope scope(_performanceSection);
    co_await PlayOn(_map->NodesIn(QuestMapNodeState::FirstCleared),
                    &QuestMapNodeView::PlayClearStampAnimation);
    co_await Seconds(PauseAfterStamps);
    co_await DoGroupReleasePeformance();
    // Runs after the groups have appeared, since a road between two groups needs both end views
    // active. Lines that wait for nothing return at once, so only requested ones take time.
    for (QuestMapLinkController& link : _map->Links) co_await Grow(&link, &link.Over);
    co_await PlayOn(_map->NodesIn(QuestMapNodeState::Unlock), &QuestMapNodeView::PlayUnlockAnimation);
    if (Need(FindUIBehaviour<QuestMapViewModel>()).QuestForceExit()) co_return;
    co_await DoNodeFocusPerformance();
    co_await DoScenarioEndPerformance();
}

Routine<> QuestMapLayoutController::DoGroupReleasePeformance() {
    const glm::vec2 former = _questMapCamera->LookAtPosition;
    bool hasMoved = false;
    // Groups that did not just open are gone through as well, as their roads may still have a
    // request.
    for (const QuestMapGroupController& group : _map->Groups) {
        if (group.IsReleaseTrigger()) {
            hasMoved = true;
            if (group.NodeControllers.empty())
                Log::Error(Format("no nodes found in questmap group{0:D2}", group.Model.GroupId));
            // Average position: nodes at x 100 and 300 add 50 and 150, giving 200. The division
            // stands inside the loop, so an empty group never divides by zero.
            glm::vec2 middle{0};
            for (const QuestMapNodeController* place : group.NodeControllers)
                middle += place->ViewPosition() / float(group.NodeControllers.size());
            co_await LookAt(middle);
            co_await PlayOn(group.NodeControllers, &QuestMapNodeView::PlayAppearAnimation);
        }
        // Sorted in a copy, as the group is const here. Roads grow one after another by the
        // PositionX of the node they begin at; equal ones keep their order.
        std::vector<QuestMapLinkController*> links = group.LinkControllers;
        std::ranges::stable_sort(links, {}, &QuestMapLinkController::SortValue);
        for (QuestMapLinkController* link : links) co_await Grow(link, &link->Under);
    }
    if (hasMoved) co_await LookAt(former);
}

Routine<> QuestMapLayoutController::DoNodeFocusPerformance() {
    for (QuestMapNodeController* place : _map->FocusNodes()) {
        co_await LookAt(place->ViewPosition());
        place->View->Select(false);
        _questMapCamera->Reveal(place->ViewPosition());
    }
}

Routine<> QuestMapLayoutController::DoScenarioEndPerformance() {
    if (!_map->GoalNodeController || !_map->GoalNodeController->IsFirstCleared()) co_return;
    co_await Need(FindUIBehaviour<QuestMapScenarioPerformancePlayer>())
        .DoPerformance(_questScenarioEndTemplate);
    // Set only once the player has finished, and kept until TakeScenarioEndPerformancePlay reads
    // and resets it.
    _scenarioEndPerformancePlay = true;
}

Routine<> QuestMapLayoutController::PlayOn(QuestMapNodes nodes, NodeAnimation animation) {
    std::vector<Routine<>> animations;
    for (const QuestMapNodeController* place : nodes) animations.push_back((*place->View.*animation)());
    co_await All(std::move(animations));
}

Routine<> QuestMapLayoutController::Grow(QuestMapLinkController* link, QuestMapLinkController::Line* line) {
    // Two ends in the same group, or both in none, need no look at their views. Otherwise a road
    // to a node that has not appeared is refused with its request intact, so a later group's pass
    // can still grow it.
    const bool hasBothEnds = link->A.OwnerGroup == link->B.OwnerGroup ||
                             (link->A.View->IsViewActive() && link->B.View->IsViewActive());
    if (!line->IsVisible || !line->IsRequested || !hasBothEnds) co_return;
    // Cleared before the wait, so a second call finds nothing to do and UpdateView no longer draws
    // the line at no length. HasGrown keeps UpdateLines from asking again.
    line->IsRequested = false;
    line->HasGrown = true;
    co_await line->View->PlayLinkAnimation();
    link->A.View->PlayOpenAnimation();
    link->B.View->PlayOpenAnimation();
}

Routine<> QuestMapLayoutController::LookAt(glm::vec2 place) {
    QuestMapCamera* const camera = _questMapCamera.Get();
    co_await Animate([camera] { return camera->LookAtPosition; },
                     [camera](const glm::vec2& at) { camera->LookAtPosition = at; }, place, CameraMoveSeconds)
        .Target(camera);
}

}
