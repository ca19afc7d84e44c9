#pragma once

#include <memory>

#include "features/tutorial/lessons/ITutorialProgressor.h"

namespace Data {
struct TutorialParameterTable;
}

namespace World {

// A stage of the tutorial: it decides what the guide says and where a hand points, and sees when the player
// has done as he was asked.
class TutorialProgress : public Alive {
  public:
    explicit TutorialProgress(ITutorialProgressor& parent);
    virtual ~TutorialProgress() = default;

    // Every frame, but not during a teleport.
    virtual void Execute() = 0;
    virtual void OnQuestPlay() {}

  protected:
    // One hand on the screen, or none. It goes with its holder.
    class Cursor : public Alive {
      public:
        explicit Cursor(ITutorialProgressor& parent) : _parent(parent) {}
        ~Cursor() { Hide(); }

        // For the request that shows it, in the place of the former one.
        ShowCursorResponse Replace();
        void Hide();
        const std::optional<int64_t>& Id() const { return _id; }

      private:
        ITutorialProgressor& _parent;
        std::optional<int64_t> _id;
    };

    virtual void OnShowMentionWord(int32_t /*masterMentionWordId*/) {}
    virtual void OnPlayerPositionChanged() {}

    void ShowMention(int32_t masterMentionId);
    // Until the last one that was asked for here has ended.
    bool IsShowingMention() const { return _awaitedMentionId.has_value(); }
    // What it tells the player to do has been done.
    void EndMention();

    // A hand that is there already glides over, and keeps its caption. Without an enemy nothing changes.
    void TargetNearestEnemy(const std::string& cursorText);
    void TargetUnit(int64_t unitId, const std::string& cursorText);
    void HideTargetCursor();
    bool IsShowingTargetCursor() const { return _targetingUnitId.has_value(); }

    static const Data::TutorialParameterTable& Parameter();

    ITutorialProgressor& Parent;

  private:
    std::optional<int32_t> _awaitedMentionId;
    Cursor _targetCursor{Parent};
    std::optional<int64_t> _targetingUnitId;
};

// The first quest: walking, attacking, using a card and drawing one.
std::shared_ptr<TutorialProgress> MakeStage1(ITutorialProgressor& parent);
// Between the two quests, on the map.
std::shared_ptr<TutorialProgress> MakeQuestMapStage(ITutorialProgressor& parent);
// The second quest, which the player fights by himself.
std::shared_ptr<TutorialProgress> MakeStage2(ITutorialProgressor& parent);
// The camera and the chat, while the rest of the game is fetched.
std::shared_ptr<TutorialProgress> MakeAssetDownloadStage(ITutorialProgressor& parent);

}
