/*
 * Fills skill and chat balloons, shows them for a while and fades them out. Each Show writes its
 * content, sizes the background to it and passes that background to ShowFor as the body, which
 * starts the timing. From then on OnLateUpdate shifts the body sideways to keep it on the screen,
 * and Place reports where it is. A new Show may come while the last is still running, so the state
 * it left is reset first.
 */
#include "world/hud/balloons/BalloonViews.h"

#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Social.h"
#include "platform/core/Format.h"
#include "platform/core/Text.h"
#include "platform/drawing/Camera.h"
#include "platform/motion/ObjectAnimations.h"
#include "platform/ui/CanvasAnimations.h"
#include "ui/widgets/UIPreloadResources.h"
#include "ui/widgets/helpers/UsualUtility.h"

namespace World {

using Tovanel::UI::UIPreloadResources;

COMPONENT(HeadUpDisplaySkillBalloonView);
COMPONENT(HeadUpDisplayChatBalloonView);

namespace {

constexpr double FadeDuration = 0.2414, SkillFadeStartTime = 1.618, ChatFadeStartTime = 5;
const Punch SkillPunch{.Vector = {0, 1, 0}, .Seconds = 0.2414, .Vibrations = 25, .Elasticity = 0};
constexpr float WidthPadding = 256, MinMessageWidth = 80;
constexpr float EdgeGap = 12, TailRoom = 44;
constexpr const char* OutOfLengthMessageFormat = "{0}...";

// Drops the alpha of the style's colour; fading is left to the canvas group.
Color Opaque(const Color& color) { return {color.r, color.g, color.b, 1}; }

// The size that it takes.
glm::vec2 Write(TextElement& element, std::string text) {
    // Asked before the text is moved away, after which its content is no longer certain. An empty
    // text is switched off and takes no room.
    element.SetEnabled(!text.empty());
    element.SetText(std::move(text));
    return element.IsEnabled() ? glm::vec2(element.PreferredWidth(), element.PreferredHeight())
                               : glm::vec2(0);
}

}

void BalloonView::ShowFor(double seconds, Rectangle& body, const Animation& entrance) {
    _body = &body;
    // A showing cut short must not go on fading the new one, and may have left the alpha partway
    // down.
    _animation.Kill();
    _canvasGroup->SetAlpha(1);
    Sequence sequence = MakeSequence();
    if (entrance.IsActive()) sequence.Append(entrance);
    // The time counts from the end of the entrance: a skill balloon lasts 0.2414, 1.618 and 0.2414
    // seconds, about 2.1 in all.
    sequence.AppendInterval(seconds).Append(AnimateAlpha(*_canvasGroup, 0, FadeDuration));
    // The callback is taken out before it is called, so it runs once and may itself set another
    // for the next showing.
    _animation = sequence.Target(this).OnComplete([this] { std::exchange(OnShowCompleted, {})(); });
}

Rect BalloonView::Place() const {
    if (!_body) return {};
    // A body 200 wide at a scale of 0.5 reaches 50 to either side of its anchored position.
    const glm::vec2 half = _body->Size() * _body->Object().LocalScale().x / 2.0f;
    return Rect::Between(_body->AnchoredPosition() - half, _body->AnchoredPosition() + half);
}

void BalloonView::OnLateUpdate() {
    const Camera* const camera = Camera::Main();
    if (!camera || !_body) return;
    const auto corners = _body->WorldCorners();
    const float left = camera->ToScreen(corners[0]).x, right = camera->ToScreen(corners[3]).x;
    // Also keeps the division below from a width of zero.
    if (right <= left) return;
    // In the units of the body's parent, as its place is.
    const float scale = _body->Object().LocalScale().x, width = _body->Width() * scale;
    // Units for one pixel of the screen: a body of 200 units that covers 100 pixels gives 2.
    const float pixel = width / (right - left), place = _body->AnchoredPosition().x, gap = EdgeGap * scale;
    const float room = float(camera->PixelWidth()) * pixel;
    // Taking the present place away gives the edges as they would be unshifted, so the result does
    // not build on the last frame's. A left edge at pixel -10, with 2 units a pixel, a gap of 12
    // and a place of 0, is out by 32; once shifted by 32 it stands at pixel 6 and still gives 32.
    const float outLeft = gap - (left * pixel - place), outRight = right * pixel - place - (room - gap);
    // No farther than its tail, which stays over the unit.
    const float farthest = std::max(width / 2 - TailRoom * scale, 0.0f);
    // A body of 200 at scale 1 may move 56 at most, and one of 88 or less stays in the middle.
    // Where both sides are out, the two shifts work against each other.
    const float aside = std::clamp(std::max(outLeft, 0.0f) - std::max(outRight, 0.0f), -farthest, farthest);
    if (aside != place) _body->SetAnchoredPosition({aside, _body->AnchoredPosition().y});
}

void HeadUpDisplaySkillBalloonView::Show(const Style& style, const std::string& skillName,
                                         const std::string& skillNameKana, int32_t skillLevel) {
    if (!IsActiveAndEnabled()) return;
    // Compared by ID alone: a style changed under the same ID is not applied again.
    if (std::exchange(_lastStyleId, style.ID) != style.ID) SetStyle(style);

    const glm::vec2 name = Write(
        *_nameText, skillName.empty() ? "" : Tovanel::UI::UsualUtility::GetSkillName(skillName, skillLevel));
    const glm::vec2 kana = Write(*_kanaText, skillNameKana);
    // The distance between the middles of the two lines when stacked. Heights of 40 and 20 give
    // 30, which puts the name at -9 and the kana at 21; without kana the name stays at 0.
    const float apart = skillNameKana.empty() ? 0 : (name.y + kana.y) / 2;
    _nameText->GetRectangle().SetAnchoredPosition({0, -0.3f * apart});
    _kanaText->GetRectangle().SetAnchoredPosition({0, 0.7f * apart});
    _background->GetRectangle().SetWidth(std::max(name.x, kana.x) + WidthPadding);

    // A punch that was cut short can leave another scale behind.
    Object().SetLocalScale(glm::vec3(1));
    ShowFor(SkillFadeStartTime, _background->GetRectangle(), PunchScale(Object(), SkillPunch));
}

void HeadUpDisplaySkillBalloonView::SetStyle(const Style& style) {
    _background->SetSprite(style.BackgroundSprite.Shared());
    // Without the resources the name keeps its font and material, while colours and sizes still
    // follow the style.
    if (const UIPreloadResources* const resources = UIPreloadResources::Get()) {
        _nameText->SetFont(resources->FontStandard_D_SDF.Shared());
        _nameText->SetMaterial((style.SkillNameMaterial ? style.SkillNameMaterial
                                                        : resources->FontStandard_D_SDF_DefaultMaterial)
                                   .Shared());
    }
    _nameText->SetColor(Opaque(style.SkillNameColor));
    _kanaText->SetColor(Opaque(style.SkillNameKanaColor));
    _nameText->SetFontSize(style.SkillNameFontSize);
    _kanaText->SetFontSize(style.SkillNameKanaFontSize);
}

std::string HeadUpDisplayChatBalloonView::Shortened(std::string message) {
    // Line breaks go before the counting, so they use up none of the length. Nothing takes their
    // place: the words on both sides join.
    std::erase_if(message, [](char c) { return c == '\r' || c == '\n'; });
    // Counted in UTF-16 units, where many emoji take two. The dots come on top of the greatest
    // length.
    if (Utf16Length(message) <= MaxMessageLength) return message;
    return Format(OutOfLengthMessageFormat, std::string(CutUtf16(message, MaxMessageLength)));
}

void HeadUpDisplayChatBalloonView::Show(TalkType type, const std::string& message, bool isPlayer) {
    _stamp->Object().SetActive(false);
    const glm::vec2 size = Write(*_text, Shortened(message)) + _offsetMessage;
    ShowAround({std::max(size.x, MinMessageWidth), size.y}, type, isPlayer);
}

void HeadUpDisplayChatBalloonView::Show(TalkType type, int32_t stampId, bool isPlayer) {
    const auto* const row = Data::Master().StampTable->Find(stampId);
    // Text and stamp share one balloon, so each Show turns the other off; Write turns the text on
    // again.
    _text->SetEnabled(false);
    _stamp->Object().SetActive(true);
    // An unknown stamp is set up with an empty sprite name, and the balloon still appears.
    _stamp->Setup(row ? row->Sprite : std::string());
    ShowAround(_stamp->Image()->GetRectangle().Size() + _offsetStamp, type, isPlayer);
}

void HeadUpDisplayChatBalloonView::ShowAround(glm::vec2 size, TalkType type, bool isPlayer) {
    const UIPreloadResources* const resources = UIPreloadResources::Get();
    // A type beyond the table keeps the tint of the last showing.
    if (resources && size_t(type) < resources->TalkTypeColors.size()) {
        _background->SetTint(resources->TalkTypeColors[size_t(type)]);
        _arrow->SetTint(resources->TalkTypeColors[size_t(type)]);
    }
    // Mirrors the arrow for everyone but the player.
    _arrow->Object().SetLocalScale({isPlayer ? 1 : -1, 1, 1});
    _background->GetRectangle().SetSize(size);
    ShowFor(ChatFadeStartTime, _background->GetRectangle());
}

}
