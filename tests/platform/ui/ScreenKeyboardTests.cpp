/*
 * Drives the text input on screen with keys, typed text and presses, and checks its text,
 * selection and status. A keyboard stays readable after it has closed, so its final status and
 * text are checked once it is gone. Selections are a start and a length in UTF-16 units, where the
 * emoji counts as two, and several tests depend on that count.
 */
#include "platform/ui/controls/ScreenKeyboard.h"
#include "tests/Pictures.h"
#include "tests/platform/ui/CanvasFixture.h"

namespace Platform {

namespace {

class ScreenKeyboardTest : public CanvasTest {
  protected:
    ScreenKeyboardTest() : CanvasTest({.Width = 540, .Height = 960}) {}
    void Press(const KeyEvent& key) {
        Input::PressKey(key);
        Step();
    }
};

TEST_F(ScreenKeyboardTest, ReturnIsDoneAndEscapeCancelsWithoutGoingBack) {
    const auto keyboard = ScreenKeyboard::Open("H", {});
    Input::Type("i");
    Press({.Key = Key::Return});
    EXPECT_EQ(keyboard->Status(), KeyboardStatus::Done);
    EXPECT_EQ(keyboard->Text(), "Hi");
    EXPECT_FALSE(keyboard->IsShown());

    const auto second = ScreenKeyboard::Open("", {});
    // An open keyboard uses up the Escape, so the game does not see it as going back. The same key
    // with no keyboard open, further down, does go back.
    Input::PressKey({.Key = Key::Escape});
    bool back = false;
    Step();
    back |= Input::BackPressed();
    EXPECT_EQ(second->Status(), KeyboardStatus::Canceled);
    EXPECT_FALSE(back);
    // Opening and cancelling the second one leaves the result of the first alone.
    EXPECT_EQ(keyboard->Status(), KeyboardStatus::Done);
    Press({.Key = Key::Escape});
    EXPECT_TRUE(Input::BackPressed());
}

TEST_F(ScreenKeyboardTest, InSeveralLinesReturnBeginsANewOne) {
    const auto keyboard = ScreenKeyboard::Open("一", {.Multiline = true});
    Press({.Key = Key::Return});
    Input::Type("二");
    // As plain Return now adds a line, finishing takes Control as well.
    Press({.Key = Key::Return, .Control = true});
    EXPECT_EQ(keyboard->Text(), "一\n二");
    EXPECT_EQ(keyboard->Status(), KeyboardStatus::Done);
}

TEST_F(ScreenKeyboardTest, UpAndDownGoFromLineToLine) {
    const auto keyboard = ScreenKeyboard::Open("一二三\n四\n五六😀七", {.Multiline = true});
    const auto go = [&](Key key, bool shift = false) {
        Press({.Key = key, .Shift = shift});
        return keyboard->Selection();
    };
    using Range = ScreenKeyboard::Range;
    keyboard->SetSelection({2, 0});
    // The lines begin at 0, 4 and 6. From column 2 of the first line the caret lands at the end of
    // the shorter second one, 4 + 1 = 5. Going up again gives column 1, so the former column is
    // not remembered.
    EXPECT_EQ(go(Key::Down), (Range{5, 0}));
    EXPECT_EQ(go(Key::Up), (Range{1, 0}));
    EXPECT_EQ(go(Key::Up), (Range{0, 0}));
    keyboard->SetSelection({8, 0});
    // With Shift the end at 8 stays put and the caret goes to 5, a selection of 3. Down again
    // brings the caret to column 1 of the last line, 6 + 1 = 7, which leaves 1 selected.
    EXPECT_EQ(go(Key::Up, true), (Range{5, 3}));
    EXPECT_EQ(go(Key::Down, true), (Range{7, 1}));
    // There is no line below, so Down goes to the end of the text, at 11.
    EXPECT_EQ(go(Key::Down), (Range{11, 0}));
}

TEST_F(ScreenKeyboardTest, APressElsewhereTakesItAwayAndGoesOn) {
    const auto keyboard = ScreenKeyboard::Open("abc", {});
    Step();
    // A press low on the screen is on the keyboard itself and keeps it open, unlike the one at
    // 800.
    Input::Release(Input::Press({270, 30}));
    Step();
    EXPECT_EQ(keyboard->Status(), KeyboardStatus::Visible);
    Input::Press({270, 800});
    Step();
    EXPECT_EQ(keyboard->Status(), KeyboardStatus::LostFocus);
    EXPECT_FALSE(FindByName("ScreenKeyboard"));
}

TEST_F(ScreenKeyboardTest, EditsByWholeCharacters) {
    const auto keyboard = ScreenKeyboard::Open("ab😀c", {});
    EXPECT_EQ(keyboard->Selection(), (ScreenKeyboard::Range{5, 0}));
    Press({.Key = Key::Left});
    Press({.Key = Key::Left, .Shift = true});
    // One step to the left passes both units of the emoji, from 4 to 2. Stopping at 3 would split
    // the pair, and cutting would leave half a character behind.
    EXPECT_EQ(keyboard->Selection(), (ScreenKeyboard::Range{2, 2}));
    Press({.Key = Key::X, .Control = true});
    EXPECT_EQ(keyboard->Text(), "abc");
    Press({.Key = Key::Home});
    Press({.Key = Key::V, .Control = true});
    EXPECT_EQ(keyboard->Text(), "😀abc");
    // After pasting, the caret stands behind the emoji, and Backspace has to remove both of its
    // units.
    Press({.Key = Key::Backspace});
    EXPECT_EQ(keyboard->Text(), "abc");
}

TEST_F(ScreenKeyboardTest, ItsLineShowsCaretAndSelection) {
    const auto keyboard =
        ScreenKeyboard::Open("こんにちは。いっしょに冒険しませんか？三人でパーティーを組みましょう。", {});
    keyboard->SetSelection({6, 20});
    Step();
    Draw();
    Step(2, 0.01);
    ExpectPicture(Draw(), "screen-keyboard");

    Input::Compose("へんかんちゅう");
    Step(2, 0.01);
    // Flat and wide: the limits keep out a narrow caret and a selection as high as the line.
    const auto isUnderline = [](const Image* mark) {
        return mark->IsEnabled() && mark->GetRectangle().Height() < 10 && mark->GetRectangle().Width() > 10;
    };
    EXPECT_TRUE(std::ranges::any_of(FindByName("Lines")->GetAllBelow<Image>(), isUnderline));
}

}

}
