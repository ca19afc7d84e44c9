#pragma once

#include "features/quest/QuestUtility.h"
#include "ui/framework/UIBehaviour.h"
#include "ui/widgets/UIAnimation.h"
#include "ui/widgets/UITextReference.h"

namespace Tovanel::UI {

// Counts what is being performed on the map: meanwhile it can't be moved, tapped or left.
class QuestMapPerformanceSection {
  public:
    bool IsPlaying() const { return _counter != 0; }
    // With the first performance, and after the last. Nothing uses these yet.
    Event<> OnEnter, OnLeave;

  private:
    friend class QuestMapPerformanceScope;
    void Enter();
    void Leave();

    int32_t _counter = 0;
};

using QuestMapPerformanceSectionPtr = std::shared_ptr<QuestMapPerformanceSection>;

// One performance, for as long as this lives.
class [[nodiscard]] QuestMapPerformanceScope {
  public:
    explicit QuestMapPerformanceScope(QuestMapPerformanceSectionPtr section) : _section(std::move(section)) {
        _section->Enter();
    }
    QuestMapPerformanceScope(const QuestMapPerformanceScope&) = delete;
    ~QuestMapPerformanceScope() { _section->Leave(); }

  private:
    QuestMapPerformanceSectionPtr _section;
};

// A chapter's title card, which plays its state "Show".
class QuestMapScenarioPerformanceModel final : public Component {
  public:
    void SetText(const QuestGroupRow& questGroup);
    FIELDS(_chapterNumberText, _titleText);

  private:
    Ref<UITextReference> _chapterNumberText, _titleText;
};

// Shows such a card over the map, when a chapter begins and when it ends.
class QuestMapScenarioPerformancePlayer final : public UIBehaviour {
  public:
    void SetGroupData(const QuestGroupRow& questGroup) { _questGroup = questGroup; }
    Routine<> DoPerformance(Asset<QuestMapScenarioPerformanceModel> card);
    FIELDS_AFTER(UIBehaviour, _parent);

  private:
    Ref<SceneObject> _parent;
    QuestGroupRow _questGroup;
};

}
