#include "features/quest/QuestCharacterFeedPlayer.h"

#include "platform/core/Waits.h"
#include "ui/widgets/TypedText.h"

namespace Tovanel::UI {

Routine<> QuestCharacterFeedPlayer::CharacterFeedAnime(std::string text, float textFeedSpeed,
                                                       Ref<UITextReference> target) {
    while (_isPlaying) {
        _requestCancel = true;
        co_await NextFrame();
    }
    _isPlaying = true;
    // Also when its owner stops it: the next text would wait for ever.
    struct Playing {
        Delegate<void()> end;
        ~Playing() { end(); }
    } const playing{Bind<&QuestCharacterFeedPlayer::Initialize>(this)};

    if (!target) co_return;
    TypedText typed;
    for (int units = 1; units == 1 || units <= typed.Length(); ++units) {
        co_await Seconds(textFeedSpeed);
        if (!target) co_return;
        if (_requestCancel) co_return target->SetText(_requestSkip ? text : "");
        // A screen that has just opened is laid out by now.
        if (units == 1) typed = TypedText(target->Graphic(), text);
        target->SetText(typed.First(units));
    }
}

void QuestCharacterFeedPlayer::Skip() {
    if (_isPlaying) _requestCancel = _requestSkip = true;
}

}
