#include "app/session/Town.h"
#include "platform/scene/Component.h"
#include "platform/text/TextElement.h"

namespace Tovanel::UI {

namespace {

// A text about the way back to town, which reads otherwise where a quest has ended in the town itself.
class WordsInTown final : public Platform::Component {
  public:
    void OnStart() override {
        if (App::IsInTown()) Platform::Need(Object().Get<Platform::TextElement>()).SetText(_words);
    }

    FIELDS(_words);

  private:
    std::string _words;
};
COMPONENT(WordsInTown);

}

}
