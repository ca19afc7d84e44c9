/*
 * Fills the rows of a chat stream, with views for texts, stamps, system messages and bars.
 * ItemTypeOf() picks the kind of row, and Setup() puts in the content. Text rows first size the
 * balloon through ApplyTextToChat() and then the row through FitRowAround(), which measures that
 * balloon, so the order must stay. OthersRow adds a face, a name and a tap to either of the
 * player's own rows. The input row repeats the sizing whenever its text changes.
 */
#include "features/chat/talk_tab/ChatListItemViews.h"

#include "app/session/AccountAgent.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Social.h"
#include "features/chat/talk_tab/TalkLook.h"
#include "platform/core/Text.h"
#include "platform/frame/Clock.h"
#include "platform/scene/ComponentFields.h"
#include "ui/widgets/AssetImage.h"
#include "ui/widgets/FaceIconView.h"
#include "ui/widgets/Wire.h"
#include "ui/widgets/helpers/UsualUtility.h"

namespace Tovanel::UI {

using World::ChatSubstance;

namespace {

// The widest a balloon may get, its inset included.
constexpr float CommentTextWidthLimit = 768;
constexpr Color BalloonGround{1, 1, 1, 1};
constexpr const char* NameLess = "no name";
// The weekday is added to SundayTextId, so the seven names must have ids in a row.
constexpr int32_t SundayTextId = 100080020, DateTextId = 100081020, UnreadTextId = 100081030,
                  OverflowTextId = 100081010;

// Also the base of the text row for other players. With _forRecruitment set, the balloon gets a
// least height in place of a tint, and _directJoinImage must be assigned.
class ChatListItemViewOwnText : public ChatListItemViewBase {
  public:
    void Setup(const ChatSubstance& data) override {
        float minHeight = 0;
        if (_forRecruitment) {
            const bool canJoin = data.RecruitmentState == Types::PartyGroupRecruitmentState::DirectJoin;
            _directJoinImage->SetActive(canJoin);
            minHeight = canJoin ? _heightWithDirectJoin : _heightWithoutDirectJoin;
        } else {
            _balloon->SetColor(TalkLook::Tinted(BalloonGround, data.TalkValue.Type, _tint));
        }
        ApplyTextToChat(_balloon->GetRectangle(), *_contentText, TalkLook::Words(data), minHeight);
        // Without a bound element the balloon is named twice, which leaves the bounds as they are.
        FitRowAround(
            {&_balloon->GetRectangle(), _boundElement ? _boundElement.Get() : &_balloon->GetRectangle()});
        _timeText->SetText(TimeHHMM(data.TimeStamp));
    }

    FIELDS(_balloon, _contentText, _timeText, _tint, _boundElement, _forRecruitment, _directJoinImage,
           _heightWithDirectJoin, _heightWithoutDirectJoin);

  private:
    Ref<Graphic> _balloon;
    Ref<TextElement> _contentText, _timeText;
    float _tint = 0;
    // What else the row has to make room for.
    OptionalRef<Rectangle> _boundElement;
    bool _forRecruitment = false;
    OptionalRef<SceneObject> _directJoinImage;
    float _heightWithDirectJoin = 0, _heightWithoutDirectJoin = 0;
};

class ChatListItemViewOwnStamp : public ChatListItemViewBase {
  public:
    void Setup(const ChatSubstance& data) override {
        const int64_t id = data.Stamp.stamp_id;
        // Stamp ids have 64 bits and the table takes 32. Cut down, 4294967301 would become 5 and
        // find another stamp, so an id out of range finds none.
        const auto* const row =
            std::in_range<int32_t>(id) ? Data::Master().StampTable->Find(int32_t(id)) : nullptr;
        _stampView->Setup(row ? row->Sprite : "");
        _timeText->SetText(TimeHHMM(data.TimeStamp));
    }

    FIELDS(_stampView, _timeText);

  private:
    Ref<AssetImage> _stampView;
    Ref<TextElement> _timeText;
};

// The same row of another player: with a face and a name, and for a tap.
template <class OwnRow>
class OthersRow : public OwnRow {
  public:
    void Setup(const ChatSubstance& data) override {
        // Kept by value, since a tap comes after Setup() has returned and data may be gone by
        // then.
        _substance = data;
        OwnRow::Setup(data);
        if (data.Avatar) {
            _faceView->Setup(*data.Avatar);
        } else {
            // Without this, a face from an earlier Setup() could stay beside another player's
            // message.
            _faceView->Unsetup();
        }
        // A missing name and an empty one are treated alike.
        const std::string name = data.CharacterName.value_or("");
        _nameText->SetText(name.empty() ? NameLess : name);
    }

    void OnCreated() override {
        // The base depends on a template parameter, so its member is found only through this->.
        // The listener gets a copy, which stays whole if a Setup() during the call overwrites
        // _substance.
        Wire(_button, [this] { this->OnClickAction(ChatSubstance(_substance)); });
    }

    FIELDS_AFTER(OwnRow, _faceView, _nameText, _button);

  private:
    Ref<FaceIconView> _faceView;
    Ref<TextElement> _nameText;
    Ref<UIButton> _button;
    ChatSubstance _substance;
};
struct ChatListItemViewOtherText final : OthersRow<ChatListItemViewOwnText> {};
struct ChatListItemViewOtherStamp final : OthersRow<ChatListItemViewOwnStamp> {};

class ChatListItemViewSystemText final : public ChatListItemViewBase {
  public:
    void Setup(const ChatSubstance& data) override {
        ApplyTextToChat(*_balloon, *_contentText, TalkLook::Words(data), 0);
        FitRowAround({_balloon.Get()});
        _timeText->SetText(TimeHHMM(data.TimeStamp));
    }

    FIELDS(_balloon, _contentText, _timeText);

  private:
    Ref<Rectangle> _balloon;
    Ref<TextElement> _contentText, _timeText;
};

// Where a day begins, where the unread begin, or where the kept messages end.
class ChatListItemViewBar final : public ChatListItemViewBase {
  public:
    void Setup(const ChatSubstance& data) override {
        if (data.Type != World::ChatSubstanceType::DivisionDate) {
            const bool isUnread = data.Type == World::ChatSubstanceType::DivisionUnread;
            return _contentText->SetText(TalkLook::Text(isUnread ? UnreadTextId : OverflowTextId));
        }
        const CalendarTime day = Clock::LocalTime(data.TimeStamp);
        // For Sunday 5 March it passes 3, 5 and the text 100080020; a Wednesday takes 100080023.
        _contentText->SetText(
            TalkLook::Text(DateTextId, day.Month, day.Day, TalkLook::Text(SundayTextId + day.Weekday)));
    }

    FIELDS(_contentText);

  private:
    Ref<TextElement> _contentText;
};

COMPONENT(ChatListItemViewOwnText);
COMPONENT(ChatListItemViewOtherText);
COMPONENT(ChatListItemViewOwnStamp);
COMPONENT(ChatListItemViewOtherStamp);
COMPONENT(ChatListItemViewSystemText);
COMPONENT(ChatListItemViewBar);

}

COMPONENT(ChatListItemViewBarInputField);

ChatListItemViewBase::ItemType ChatListItemViewBase::ItemTypeOf(const ChatSubstance& substance) {
    using enum World::ChatSubstanceType;
    // Matters for messages and stamps; the other kinds look the same whoever sent them.
    const bool isOwn = substance.CharacterId == App::AccountAgent::CurrentCharacterId();
    switch (substance.Type) {
        case Message:
            return isOwn ? ItemType::OwnChat : ItemType::OthersChat;
        case Stamp:
            return isOwn ? ItemType::OwnStamp : ItemType::OthersStamp;
        case SystemMessage:
            return ItemType::System;
        case DivisionDate:
            return ItemType::Date;
        case DivisionUnread:
            return ItemType::Unread;
        case DivisionOverflow:
            return ItemType::Overflow;
        // None leaves the switch and ends up as OwnChat. There is no default, so a compiler can
        // warn of a kind that was added and not handled.
        case None:
            break;
    }
    return ItemType::OwnChat;
}

std::string ChatListItemViewBase::TimeHHMM(int64_t time) {
    return FormatDate("HH:mm", Clock::LocalTime(time));
}

glm::vec2 ChatListItemViewBase::CalcBalloonSize(TextElement& textSpeech, const std::string& str) {
    // The text is stretched inside its balloon, so its SizeDelta is negative: (-40, -20) gives an
    // inset of (40, 20) and leaves 728 units for a line. A text measured as 100.3 by 30 then makes
    // a balloon of 142 by 50.
    const glm::vec2 inset = -textSpeech.GetRectangle().SizeDelta();
    const glm::vec2 size =
        UsualUtility::CalcTextSize(textSpeech, str, CommentTextWidthLimit - inset.x) + inset;
    // With a unit to spare, or rounding would send the last letter to a line of its own.
    return {std::min(std::ceil(size.x) + 1, CommentTextWidthLimit), std::ceil(size.y)};
}

void ChatListItemViewBase::ApplyTextToChat(Rectangle& background, TextElement& textSpeech,
                                           const std::string& str, float minHeight) {
    textSpeech.SetText(str);
    // Width and height are compared apart: 142 by 50 with a minHeight of 80 becomes 142 by 80.
    background.SetSize(glm::max(CalcBalloonSize(textSpeech, str), {0, minHeight}));
}

void ChatListItemViewBase::FitRowAround(std::initializer_list<const Rectangle*> parts) {
    // Takes the parts as they stand now, so they must have their final size before the call.
    const Bounds3 bounds = BoundsFrom(Object(), parts);
    const float height = std::round(bounds.Max().y - bounds.Min().y);
    Need(Object().Get<Rectangle>()).SetHeight(height);
    // A layout element is optional, but where there is one it must agree with the height just set.
    if (auto* const wish = Object().Get<LayoutElement>()) wish->SetFixed(1, height);
}

// Cuts just before the break that would begin a line too many. With lineMax 2, the lines a, b and
// c become a and b, with no break at the end.
std::string ChatListItemViewBarInputField::ToRestrictRowCount(const std::string& text, int lineMax) {
    int lines = 1;
    for (size_t i = 0; i < text.size(); ++i)
        if ((text[i] == '\r' || text[i] == '\n') && ++lines > lineMax) return text.substr(0, i);
    return text;
}

void ChatListItemViewBarInputField::OnCreated() {
    TalkLook::LimitToOneMessage(*_inputField);
    _inputField->OnValueChanged += Bind<&ChatListItemViewBarInputField::OnChangedText>(this);
}

void ChatListItemViewBarInputField::Setup(const ChatSubstance& data) {
    // Takes the same way as typed text, so that the first text is limited and measured too, and
    // _former is filled.
    OnChangedText(data.Message.message);
    _balloon->SetColor(TalkLook::Tinted(BalloonGround, data.TalkValue.Type, _tint));
    _timeText->SetText(TimeHHMM(data.TimeStamp));
}

void ChatListItemViewBarInputField::OnChangedText(const std::string& text) {
    const std::string restricted = ToRestrictRowCount(text, _restrictRowCount);
    // An edit made in the focused field is undone as a whole; a text that comes without focus is
    // cut to the allowed lines instead.
    if (restricted.size() < text.size() && _inputField->IsFocused()) {
        // A line too many is not taken: the last one would go for it.
        const int caret = _inputField->CaretPosition() - Utf16Length(text) + Utf16Length(_former);
        _inputField->SetText(_former);
        // The caret counts UTF-16 units, not bytes. If a break typed at 5 made 10 units into 11
        // and moved the caret to 6, then 6 - 11 + 10 puts it back at 5.
        _inputField->SetCaretPosition(caret);
    } else {
        _inputField->SetText(restricted);
        // Read back from the field, which has a limit of its own and may hold less than it was
        // given.
        _former = _inputField->Text();
    }
    Rectangle& balloon = _balloon->GetRectangle();
    // Measures what the field holds now, which after an undone or cut edit is not the text passed
    // in.
    balloon.SetSize(glm::max(CalcBalloonSize(Need(_inputField->TextComponent()), Message()), _minSize));
    FitRowAround({&balloon});
    _inputField->ForceLabelUpdate();
}

}
