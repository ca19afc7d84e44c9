#pragma once

#include <vector>

#include "platform/ui/Rectangle.h"
#include "platform/ui/touch/PointerEvent.h"

namespace Platform {

class Image;
class PlainText;
class ScreenKeyboard;

// The line along the bottom of the screen in which a screen keyboard shows its text.
class KeyboardBar final : public Component, public TakesPointerDown {
  public:
    static KeyboardBar* Make(ScreenKeyboard& keyboard);

    bool Contains(const glm::vec2& screen) const;
    // The place above (-1) or below (1) a place of the text; past the first and last line, the text's ends.
    int InLineBeside(int place, int way);

    // Puts the caret there.
    void OnPointerDown(PointerEvent& event) override;
    void OnLateUpdate() override;

  private:
    std::u16string ShownText(std::string_view unfinished) const;
    int NearestIn(size_t line, float x) const;
    void ShowCaret();
    void ShowSelection();
    // The characters of one line; an empty range has the caret's place.
    void Cover(Image& mark, int from, int to);

    ScreenKeyboard* _keyboard = nullptr;
    Ref<Rectangle> _panel, _window, _lines;
    Ref<PlainText> _text;
    Ref<Image> _caret;
    std::vector<Ref<Image>> _marks;
    double _moved = 0;  // when the caret was last moved
    std::pair<int, std::u16string> _seen;
};

}
