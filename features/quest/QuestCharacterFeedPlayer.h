#pragma once

#include "ui/widgets/UITextReference.h"

namespace Tovanel::UI {

// Types a text out, character by character. A new text takes over from the one that is running.
class QuestCharacterFeedPlayer : public Alive {
  public:
    void Initialize() { _isPlaying = _requestCancel = _requestSkip = false; }
    // Waits this many seconds before each character.
    Routine<> CharacterFeedAnime(std::string text, float textFeedSpeed, Ref<UITextReference> target);
    // The whole text comes with the next step.
    void Skip();
    bool IsPlaying() const { return _isPlaying; }

  private:
    bool _isPlaying = false, _requestCancel = false, _requestSkip = false;
};

}
