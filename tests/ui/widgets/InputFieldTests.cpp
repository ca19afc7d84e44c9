/*
 * Types into text fields by keys, by the keyboard on the screen and through an input method, and
 * compares what the field holds, what it draws and what it tells at the end of an edit. Edit
 * builds a field, attaches the fixture's callbacks and taps it, so a test begins in the midst of
 * an edit. Several tests run the same cases with and without the screen keyboard, because both
 * ways have to lead to the same text. Input is state outside the field, so a test sets the kind of
 * keyboard before it begins the edit that depends on it. The last test needs no field and splits
 * search ids.
 */
#include <gmock/gmock.h>

#include "platform/core/Log.h"
#include "platform/core/Text.h"
#include "platform/system/Device.h"
#include "platform/ui/Rectangle.h"
#include "tests/ui/UiTest.h"
#include "ui/framework/overlays/TouchBlocker.h"
#include "ui/widgets/input/EditBoxes.h"
#include "ui/widgets/input/UISearchId.h"

namespace Tovanel::UI::Utility {

namespace {

using testing::ElementsAre;

class Typing : public UiTest {
  protected:
    // The callback writes to members of this class, which are gone by the time the base class is
    // destroyed. An edit that ended only then would write into a dead vector.
    ~Typing() override {
        if (field) field->OnEndEdit.Clear();
    }

    // Puts together the JSON of the field. The last argument goes in as it is behind the
    // "InputField" entry, so it has to bring its own comma, as in ", "height": 104". A further
    // call makes a new field, and the pointer then refers to that one.
    void Edit(const std::string& fields = "{}", const std::string& part = "kit/TextField",
              const std::string& height = "") {
        field = Show(R"({"Plate": {}, "children": [{"name": "Field", "width": 416, "template": ")" + part +
                     R"(", "InputField": )" + fields + height + "}]}")
                    .GetBelow<InputField>();
        field->OnEndEdit +=
            [this](const std::string& text, bool canceled) { ends.push_back(canceled ? '!' + text : text); };
        field->OnLeftOut += [this] { ++leftOut; };
        Fingers::Tap("Field");
    }
    // Waits a moment after the keys so that the field has dealt with them before the test looks.
    static void Press(KeyEvent key, int times = 1) {
        while (times-- > 0) Input::PressKey(key);
        Fingers::Wait(0.02);
    }
    static void TapElsewhere() { Fingers::Tap({50, 1500}); }
    // What is drawn, which differs from the field's text for a password, an unfinished word or a
    // text longer than the field.
    const std::string& Shown() const { return field->TextComponent()->Text(); }

    InputField* field = nullptr;
    std::vector<std::string> ends;  // with "!" where it was cancelled
    int leftOut = 0;
};

TEST_F(Typing, EachKindOfContentTakesOnlyItsOwn) {
    // What does not fit is left out one character at a time and the rest goes on. In "-1-２.x" the
    // second minus, the point and the x fall away and the wide ２ becomes a plain 2, which gives
    // "-12". A name gets its capitals, and loses the second space in a row, the second apostrophe
    // and the digit.
    const struct {
        ContentType Type;
        const char *Typed, *Taken;
    } cases[] = {
        {ContentType::Standard, "牙a\x7f😀\tb", "牙a😀b"},
        {ContentType::IntegerNumber, "-1-２.x", "-12"},
        {ContentType::DecimalNumber, "1.5.2", "1.52"},
        {ContentType::Alphanumeric, "aé_9", "a9"},
        {ContentType::Name, "jOhn  o'neil' 1", "John O'neil "},
        {ContentType::EmailAddress, "a+b@@c..d（", "a+b@c.d"},
    };
    Edit();
    for (const auto& c : cases) {
        field->SetText("");
        field->SetContentType(c.Type);
        Fingers::Type(c.Typed);
        EXPECT_EQ(field->Text(), c.Taken);
    }
    field->SetInputType(InputType::Password);
    EXPECT_EQ(field->GetContentType(), ContentType::Custom);
    Press({.Key = Key::A, .Control = true});
    Press({.Key = Key::C, .Control = true});
    EXPECT_EQ(Shown() + Input::Clipboard(), "*******");
}

TEST_F(Typing, TheLimitHoldsForKeysPasteAndCodeAndSplitsNoCharacter) {
    Edit(R"({"characterLimit": 4})");
    Fingers::Type("あいうえお");
    EXPECT_EQ(field->Text(), "あいうえ");
    // Selects the last two characters, which are then cut. The first paste at the start fills the
    // field up to 4 again, and the second finds no room.
    Press({.Key = Key::Left, .Shift = true}, 2);
    Press({.Key = Key::X, .Control = true});
    Press({.Key = Key::Home});
    Press({.Key = Key::V, .Control = true}, 2);
    EXPECT_EQ(field->Text(), "うえあい");
    EXPECT_EQ(leftOut, 2) << "a key and a paste";
    // The line break is not taken. With "abc" one unit of the limit is left, but the emoji needs
    // two and is left out whole.
    field->SetText("a\nbc😀");
    EXPECT_EQ(field->Text(), "abc");
    field->SetText("a😀b");
    Press({.Key = Key::End});
    // One press for the b and one for the emoji with both its units.
    Press({.Key = Key::Backspace}, 2);
    EXPECT_EQ(field->Text(), "a");
}

TEST_F(Typing, LinesAreFilledAndWhatWouldBeALineTooManyIsNotTaken) {
    for (const bool onGlass : {false, true}) {
        Input::SetHasScreenKeyboard(onGlass);
        Edit("{}", "kit/TextArea");  // ten characters wide
        field->SetLineLimit(2);
        // Two lines of ten hold the first 20 of these 23 characters.
        Fingers::Type("雲の海のまん中を竜が泳いでいるらしいと聞いた。");
        EXPECT_EQ(field->Text(), "雲の海のまん中を竜が泳いでいるらしいと聞");
        // Set back to 0 here, so that the second round has to count its own.
        EXPECT_GT(std::exchange(leftOut, 0), 0) << (onGlass ? "on glass" : "by keys");
        field->SetText("一\n二");
        Press({.Key = Key::End});
        Fingers::Type("三");
        // Would begin a third line and is refused, but what is typed next still goes on behind it.
        Press({.Key = Key::Return});
        Fingers::Type("四");
        EXPECT_EQ(field->Text(), "一\n二三四") << (onGlass ? "on glass" : "by keys");
    }
}

TEST_F(Typing, ACompositionShowsAtTheCaretAndCountsOnlyWhenItIsFinished) {
    Edit(R"({"text": "のむ"})");
    Press({.Key = Key::Home});
    // The unfinished word is drawn in front of the old text, at the caret, while the text itself
    // stays as it was.
    Input::Compose("くすりを");
    Fingers::Wait(0.02);
    EXPECT_EQ(Shown(), "くすりをのむ");
    EXPECT_EQ(field->Text(), "のむ");
    // A part is finished, the rest goes on.
    Input::Type("お薬");
    Input::Compose("を");
    Fingers::Wait(0.02);
    EXPECT_EQ(Shown(), "お薬をのむ");
    // Takes the place of the same character that was being composed; added to it, the character
    // would stand there twice.
    Fingers::Type("を");
    Fingers::Return();
    EXPECT_THAT(ends, ElementsAre("お薬をのむ"));
}

TEST_F(Typing, HowAnEditEndsDecidesWhetherItStays) {
    // With keys, tapping the field selects the old text, so typing replaces it; with the screen
    // keyboard the caret stands behind it and typing adds to it. On glass, without
    // ignoreDeselectCancel, even Return counts as giving up. A "!" marks a cancelled edit, which
    // brings back the old text.
    const struct {
        bool HasKeyboard, IgnoresDeselect;
        void (*End)();
        const char* Result;
    } cases[] = {
        {false, false, &Fingers::Return, "new"}, {false, false, &TapElsewhere, "!old"},
        {false, true, &TapElsewhere, "new"},     {false, true, &Fingers::Back, "!old"},
        {true, false, &Fingers::Return, "!old"}, {true, true, &Fingers::Return, "oldnew"},
        {true, true, &TapElsewhere, "oldnew"},   {true, true, &Fingers::Back, "!old"},
    };
    Edit();
    for (const auto& c : cases) {
        field->DeactivateInputField();
        // Letting go of the field above may have ended an edit of its own, which is not part of
        // this case.
        ends.clear();
        Input::SetHasScreenKeyboard(c.HasKeyboard);
        field->ignoreDeselectCancel = c.IgnoresDeselect;
        field->SetText("old");
        Fingers::Tap("Field");
        Fingers::Type("new");
        c.End();
        EXPECT_THAT(ends, ElementsAre(c.Result)) << &c - cases;
        EXPECT_FALSE(field->IsFocused());
    }
    // After the edit the key has to reach the screen as a step back. A field that went on taking
    // keys would swallow it.
    Input::PressKey({.Key = Key::Escape});
    Loop::Step(0.01);
    EXPECT_TRUE(Input::BackPressed()) << "the keys are given back";
}

TEST_F(Typing, TheScreensKeyboardIsHeldToTheFieldsRules) {
    Input::SetHasScreenKeyboard(true);
    Edit(R"({"contentType": "Pin", "characterLimit": 3})");
    // The letter is refused and the limit lets in "123", from which the Backspace takes the last.
    Fingers::Type("1a2345");
    Press({.Key = Key::Backspace});
    EXPECT_EQ(field->Text(), "12");
    Fingers::Tap({540, 20});
    EXPECT_TRUE(field->IsFocused()) << "a touch on the keyboard is none elsewhere";

    field->SetContentType(ContentType::Standard);
    field->SetCharacterLimit(0);
    field->SetText("");
    // The delete character in the middle is left out like any other that does not fit; it must not
    // remove the one before it.
    Fingers::Type("𠮷野\x7f😀");
    EXPECT_EQ(field->Text(), "𠮷野😀") << "characters of two units come whole";
}

TEST_F(Typing, NothingThatWasTypedIsLost) {
    const struct {
        const char* What;
        LineType Lines;
        int Limit;
        const char* Before;
        // Presses of Left from the end of the text. One press crosses a whole visible character:
        // two of them pass "い" and the family of three, so the heart lands in front of the family.
        int StepsBack;
        const char *Typed, *After;
    } cases[] = {
        {"Return ends the edit", LineType::MultiLineSubmit, 0, "よろしくおねがい", 4, "！",
         "よろしく！おねがい"},
        // No font has the first character that is typed, so the field refuses it.
        {"a refusal beside a pair", LineType::SingleLine, 0, "楽しい😀です", 3, "\u0627！", "楽しい！😀です"},
        {"a refusal", LineType::SingleLine, 0, "おはよう", 2, "\u0627ね", "おはねよう"},
        {"a full field", LineType::SingleLine, 5, "あいうえお", 5, "ん", "あいうえお"},
        {"no room for an emoji", LineType::SingleLine, 5, "あいうえ", 2, "😀", "あいうえ"},
        {"a family and a heart", LineType::SingleLine, 0, "あ👨‍👩‍👧い", 2, "❤️",
         "あ❤️👨‍👩‍👧い"},
        {"a key and a flag", LineType::SingleLine, 0, "い", 1,
         "1️⃣🏴\U000E0067\U000E0062\U000E0065\U000E006E\U000E0067\U000E007F",
         "1️⃣🏴\U000E0067\U000E0062\U000E0065\U000E006E\U000E0067\U000E007Fい"},
        {"joiners that join nothing", LineType::SingleLine, 0, "い", 1, "\u200d\u200dあ\u200d", "あい"},
    };
    Edit();
    for (const bool onGlass : {false, true}) {
        Input::SetHasScreenKeyboard(onGlass);
        for (const auto& c : cases) {
            // Ends the edit of the case before, so that the new rules and the new text meet a
            // field at rest.
            TapElsewhere();
            field->SetLineType(c.Lines);
            field->SetCharacterLimit(c.Limit);
            field->SetText(c.Before);
            Fingers::Tap("Field");
            // Drops the selection that the tap may have made, and makes the steps back count from
            // the end.
            Press({.Key = Key::End});
            Press({.Key = Key::Left}, c.StepsBack);
            Fingers::Type(c.Typed);
            Fingers::Return();
            EXPECT_EQ(field->Text(), c.After) << c.What << (onGlass ? ", on glass" : "");
        }
    }
}

TEST_F(Typing, AnUnfinishedWordBelongsToTheInputMethodUntilTheEditEnds) {
    Edit();
    for (const bool onGlass : {false, true}) {
        TapElsewhere();
        Input::SetHasScreenKeyboard(onGlass);
        field->SetText("はる");
        Fingers::Tap("Field");
        Input::Compose("なつ");
        Fingers::Wait(0.02);
        // Some input methods let keys through.
        for (const Key key : {Key::Down, Key::Backspace, Key::Return, Key::Escape}) Press({.Key = key});
        // Return and Escape would end the edit at other times. While a word is being composed,
        // none of the four keys may act on the field.
        EXPECT_TRUE(field->IsFocused());
        Input::Compose("");
        Fingers::Wait(0.02);
        EXPECT_EQ(field->Text(), "はる") << "it was given up";

        // Without this the old text could still be selected and the new word would replace it.
        Press({.Key = Key::End});
        Input::Compose("あき");
        Fingers::Wait(0.02);
        ends.clear();
        // The word is still unfinished when the edit ends and has to go into the text, not be
        // lost.
        TapElsewhere();
        EXPECT_THAT(ends, ElementsAre("はるあき"));
    }
}

TEST_F(Typing, ALongLineShowsThePartWithTheCaretWhichFollowsTheFinger) {
    Edit();  // ten characters wide
    Fingers::Type("あいうえおかきくけこさしすせそ");
    // The caret stands behind the 15th character, so the field shows the last ten.
    EXPECT_EQ(Shown(), "かきくけこさしすせそ");
    Press({.Key = Key::Home});
    EXPECT_EQ(Shown(), "あいうえおかきくけこ");
    // The first character begins at 360 and each is 36 wide. Ten into the third is in its left
    // half, so the caret goes before it, to 2; 26 is in its right half and gives 3.
    Fingers::Tap({360 + 36 * 2 + 10, 960});
    EXPECT_EQ(field->CaretPosition(), 2);
    Fingers::Tap({360 + 36 * 2 + 26, 960});
    EXPECT_EQ(field->CaretPosition(), 3);

    // Down on the left half of the first character, then beyond the right edge. While the finger
    // rests there the selection has to grow over the hidden characters as well, so that Delete
    // removes all 15.
    const int64_t finger = Input::Press({362, 960});
    Fingers::Wait(0.02);
    Input::Move(finger, {900, 960});
    Fingers::Wait(0.6);
    Input::Release(finger);
    Press({.Key = Key::Delete});
    EXPECT_EQ(field->Text(), "") << "held beyond the edge it selects on to the end";
    EXPECT_TRUE(field->Placeholder()->IsEnabled());
}

TEST_F(Typing, SeveralLinesScrollByWholeLinesAndTheArrowsKeepTheColumn) {
    Edit(R"({"text": "一一\n二\n三三三\n四四\n五五\n六六"})", "kit/TextArea");
    Press({.Key = Key::End});
    EXPECT_EQ(Shown(), "三三三\n四四\n五五\n六六");
    // From the end of the last line this leads up to the third, still behind its second character,
    // where Return splits it into "三三" and "三". Three more steps up from the start of the new line
    // end at position 0.
    Press({.Key = Key::Up}, 3);
    Fingers::Return();
    Press({.Key = Key::Up}, 3);
    EXPECT_EQ(Shown(), "一一\n二\n三三\n三");
    EXPECT_EQ(field->CaretPosition(), 0);
}

// The text is longer than its field, whose last line wraps right behind the emoji.
TEST_F(Typing, ALineCanEndWithAnEmoji) {
    Edit(R"({"text": "あいうえおかきくけ😀かきくけこさしすせそ"})", "kit/TextArea", R"(, "height": 104)");
    // U+FFFD stands for a broken character, which is what an emoji cut between its two halves
    // would turn into.
    EXPECT_EQ(Shown().find("\uFFFD"), std::string::npos) << Shown();
}

TEST_F(Typing, AnEditBoxTellsItsScreenAndCanBeClosed) {
    Edit("{}", "kit/EditBox");
    UIEditBox& box = *field->Object().Get<UIEditBox>();
    box.OnEndEditAction = [&](const std::string& text, bool) { ends.push_back("box " + text); };
    Fingers::Type("a");
    TapElsewhere();
    // The box tells its screen first, then the callback of the fixture is called.
    EXPECT_THAT(ends, ElementsAre("box a", "a"));
    box.SetInteractable(false);
    Fingers::Tap({540, 960});
    EXPECT_FALSE(field->IsFocused());
    EXPECT_FALSE(field->Object().Get<Graphic>()->IsEnabled());

    // Its screen may go in the midst of a word, with touches blocked.
    box.SetInteractable(true);
    Fingers::Tap("Field");
    std::string logged;
    // Collects whatever is logged above the level of information. It writes to a local string and
    // is therefore removed before the test ends.
    const int64_t sink = Log::AddSink([&](Log::Level level, std::string_view text, std::string_view) {
        if (level != Log::Level::Info) logged += text;
    });
    const TouchBlock block;
    // Switches the field off while it is being edited and a block is held, which must go by
    // without a warning or an error.
    field->Object().SetActive(false);
    Fingers::Wait(0.1);
    Log::RemoveSink(sink);
    EXPECT_EQ(logged, "");
}

TEST(SearchIds, AreSplitIntoTheirGroups) {
    // The first group has one digit and the next three have four; the last two of the 15 digits
    // are dropped.
    EXPECT_THAT(CharacterSearchIdFunc::Split("123456789012345"), ElementsAre("1", "2345", "6789", "0123"));
    EXPECT_THAT(CharacterSearchIdFunc::Split("123"), ElementsAre("1", "23"));
    // Where there are hyphens they set the groups, and the empty one between two of them is kept.
    EXPECT_THAT(CharacterSearchIdFunc::Split("12--3"), ElementsAre("12", "", "3"));
    EXPECT_THAT(CharacterSearchIdFunc::Split(""), ElementsAre());
}

}

}
