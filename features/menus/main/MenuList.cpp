/*
 * Keeps a stack of cards, moves its scroll position by drags, wheel and coasting, and has each
 * card place itself by that position. Setup stacks the cards and waits for their pictures;
 * FadeInStep1 and 2, then FadeOutStep1 and 2, follow in that order, and _state decides when input
 * counts. Whatever moves the stack changes _scroll, whose Position UpdateMenu hands to the cards.
 * Index 0 is the front card throughout.
 */
#include "features/menus/main/MenuList.h"

#include "assets/AssetSystem.h"
#include "features/menus/contents/ThumbnailCache.h"
#include "platform/core/GiveBack.h"
#include "platform/core/Waits.h"
#include "platform/drawing/Camera.h"
#include "platform/scene/Template.h"
#include "platform/ui/CanvasAnimations.h"

namespace Tovanel::UI {

using World::MenuType;

COMPONENT(MenuList);
COMPONENT(UnseenMenus);

namespace {

constexpr double FadeInSeconds = 0.5, FadeOutSeconds = 0.3;
// Of a card above the one in front, so that its name can be read.
constexpr float ReadableHeight = 100;
// Coasting runs in fixed steps because its damping is per step: at 30 frames a second, two steps
// fall to a frame. After a stall at most half a second, about 30 steps, is made up.
constexpr double StepSeconds = 1.0 / 60, MostCatchingUp = 0.5;

// Its content as the player last left it, else the illustration.
Routine<> FindPicture(Ref<MenuItem> card, Ref<ThumbnailCache> cache, std::string illustration) {
    if (auto thumbnail = co_await cache->GetThumbnail(card->MenuType()))
        co_return card->SetThumbnail(thumbnail);
    auto load = Foundation::AssetSystem::LoadAssetAsync<Sprite>(illustration);
    // Declared before the wait, so that the handle is given back even if the routine is dropped
    // while loading.
    const GiveBack release([&] {
        if (load.IsValid()) load.Release();
    });
    card->SetIllustration((co_await load).Get());
}

}

void UnseenMenus::Show(size_t count, bool hasNewMark) {
    Object().SetActive(count > 0);
    _caption->Format(count);
    _newMark->SetActive(hasNewMark);
}

void MenuList::Setup(ThumbnailCache& thumbnailCache, const std::vector<MenuInfo>& infos,
                     Delegate<void(MenuType)> onTapMenu, Delegate<void()> onAnimationEnd) {
    _state = StateType::Initializing;
    _fadeGroup->SetAlpha(0);
    _onTapMenu = std::move(onTapMenu);
    _onAnimationEnd = std::move(onAnimationEnd);
    for (const auto& [type, card] : _menuCache) card->Object().SetActive(false);

    _menuItems.assign(infos.size(), nullptr);
    std::vector<Routine<>> pictures;
    MenuItem* behind = nullptr;
    // From the back, so that index 0 is moved last and ends in front. Each card gets the one of
    // index + 1 as the card behind it, and the rearmost gets null.
    for (size_t index = infos.size(); index-- > 0;) {
        Ref<MenuItem>& card = _menuCache[infos[index].MenuType];
        if (!card) {
            card = Instantiate(_menuItemTemplate, &Object());
            card->Initialize(infos[index]);
        }
        card->Object().SetActive(true);
        card->Object().MoveToLast();
        card->Reset(index, std::exchange(behind, card.Get()));
        _menuItems[index] = card;
        pictures.push_back(FindPicture(card, thumbnailCache, infos[index].DefaultTexture));
    }
    _step.Start(*this, SetupLayout(std::move(pictures)));
}

// Offsets are given once all pictures are there, and only then does Ready let the waiting fades go
// on. With an origin of -10 the cards get -10, -5, 0 and so on.
Routine<> MenuList::SetupLayout(std::vector<Routine<>> pictures) {
    co_await All(std::move(pictures));
    const float origin = MenuScroll::CalcOriginOffset(Need(Object().Get<Rectangle>()).Height());
    for (size_t index = 0; index < _menuItems.size(); ++index)
        _menuItems[index]->Offset = origin + float(index) * MenuScroll::MenuOffset;
    _state = StateType::Ready;
}

MenuItem* MenuList::CardOf(MenuType menuType) {
    // Uses find because [] would leave an empty entry, which the loop in Setup that hides all
    // cards would then dereference.
    const auto card = _menuCache.find(menuType);
    return card == _menuCache.end() ? nullptr : card->second.Get();
}

size_t MenuList::Focus(MenuType menuType) {
    size_t index = 0;
    while (index < _menuItems.size() && _menuItems[index]->MenuType() != menuType) ++index;
    if (index == _menuItems.size()) index = 0;
    // Index 2 gives position 10, which is as far beyond that card's Offset as 0 is beyond the
    // front card's, so it hangs at the same height. The assignment also clears Delta.
    _scroll = {.Position = MenuScroll::MenuOffset * float(index)};
    return index;
}

Routine<> MenuList::FadeInStep1(MenuType focusedMenu) {
    co_await Until([this] { return IsReady(); });
    _state = StateType::FadeIn;
    const size_t focus = Focus(focusedMenu);
    for (const auto& card : _menuItems)
        card->PrepareFadeIn(_scroll.Position, focus, focusedMenu != MenuType::None);
    _fadeGroup->SetAlpha(1);
}

void MenuList::FadeInStep2(MenuType focusedMenu) {
    const size_t focus = Focus(focusedMenu);
    for (const auto& card : _menuItems)
        card->FadeIn(_scroll.Position, focus, FadeInSeconds, focusedMenu != MenuType::None);
    _step.Start(*this, WaitAnimation());
}

Routine<> MenuList::WaitAnimation() {
    co_await Seconds(FadeInSeconds);
    _state = StateType::SelectMenu;
    _onAnimationEnd();
}

Routine<> MenuList::FadeOutStep1(MenuType focusedMenu) {
    co_await Until([this] { return IsReady(); });
    _state = StateType::FadeOut;
    _scroll.Delta = 0;
    // Without a focused card the cards stay put, and FadeOutStep2 can still fade the whole group.
    if (focusedMenu == MenuType::None) co_return;
    const size_t focus = Focus(focusedMenu);
    for (const auto& card : _menuItems) card->FadeOut(_scroll.Position, focus, FadeOutSeconds);
    co_await Seconds(FadeOutSeconds);
}

Routine<> MenuList::FadeOutStep2(bool needFadeAnimation) {
    // It may be closed before the cards have come in.
    _step.Stop();
    if (needFadeAnimation) {
        co_await AnimateAlpha(*_fadeGroup, 0, 0.2);
        _state = StateType::Ready;
    } else {
        co_await Seconds(0.16);
    }
}

void MenuList::ForgetPictures() {
    for (const auto& card : _menuItems) card->ForgetPicture();
}

glm::vec2 MenuList::ConvertToLocalPosition(const PointerEvent& event) const {
    return ScreenToLocal(Need(Object().Get<Rectangle>()), event.Position, event.PressCamera.Get())
        .value_or(glm::vec2(0));
}

void MenuList::OnBeginDrag(PointerEvent& event) {
    // Noted in every state, so that OnPointerClick takes no drag for a tap. _dragInfo stays with
    // the first finger; a second one does not replace it.
    _isDragged = true;
    if (_state == StateType::SelectMenu && !_dragInfo)
        _dragInfo = {event.Id, ConvertToLocalPosition(event).y};
}

void MenuList::OnDrag(PointerEvent& event) {
    if (_state != StateType::SelectMenu || !_dragInfo || _dragInfo->Id != event.Id) return;
    const glm::vec2 finger = ConvertToLocalPosition(event);
    if (finger.y == _dragInfo->Y) return;
    _scroll.Delta = finger.y - std::exchange(_dragInfo->Y, finger.y);

    const auto held =
        std::ranges::find_if(_menuItems, [&](const auto& card) { return card->IsDragTarget(finger); });
    // A held card stays under the finger: with Offset -10 at height -520, a pull of -220 asks for
    // height -740, which is reached at position 2. Beside the cards the same pull adds 4.4 to the
    // position.
    const float position = held == _menuItems.end() ? _scroll.Position + _scroll.Delta * MenuScroll::PerUnit
                                                    : MenuScroll::CalcScrollPosition(
                                                          (*held)->PosY() + _scroll.Delta, (*held)->Offset);
    // With four cards the limit is 20, the same that Coast holds to. A negative position is left
    // for Coast to pull back after release.
    _scroll.Position = std::min(position, MenuScroll::MenuOffset * float(_menuItems.size()));
    UpdateMenu();
}

void MenuList::OnEndDrag(PointerEvent&) {
    _isDragged = false;
    _dragInfo.reset();
}

void MenuList::OnPointerClick(PointerEvent& event) {
    if (_state != StateType::SelectMenu || _isDragged) return;
    const glm::vec2 finger = ConvertToLocalPosition(event);
    const auto hit =
        std::ranges::find_if(_menuItems, [&](const auto& card) { return card->IsTapTarget(finger); });
    _onTapMenu(hit == _menuItems.end() ? MenuType::None : (*hit)->MenuType());
}

void MenuList::OnWheel(float notches) {
    // Turned up it draws down what lies above, about as far as the next card.
    constexpr float notch = 22;
    // Damping by 0.92 a step lets a Delta of 22 run on for 22 * 11.5 = 253 units in all; times
    // 0.02 that is 5.06, just over one MenuOffset.
    if (_state == StateType::SelectMenu && !_dragInfo) _scroll.Delta -= notches * notch;
}

void MenuList::OnEnabled() {
    // Time spent disabled is not made up by coasting, and no drag from before lingers.
    _nowTime = Clock::RealTime();
    _isDragged = false;
    _dragInfo.reset();
}

void MenuList::OnUpdate() {
    const bool coasts = _state == StateType::SelectMenu && !_dragInfo;
    const double now = Clock::RealTime();
    // The clock advances even while nothing coasts, so that letting go does not set off a burst of
    // saved-up steps.
    for (_nowTime = std::max(_nowTime, now - MostCatchingUp); _nowTime <= now; _nowTime += StepSeconds)
        if (coasts) _scroll.Coast(_menuItems.size());
    if (coasts) UpdateMenu();

    // Of the cards in the pile only the first is seen.
    for (size_t index = 0; IsReady() && index < _menuItems.size(); ++index)
        _menuItems[index]->Visible(HeightAboveNext(index) > 0);
    TellOfUnseen();
}

float MenuList::HeightAboveNext(size_t index) const {
    // Cards in the pile share one height, which gives 0. The front card has none before it and
    // counts as wholly seen.
    return index > 0 ? _menuItems[index]->PosY() - _menuItems[index - 1]->PosY() : MenuScroll::CardHeight;
}

void MenuList::TellOfUnseen() {
    const Rectangle& screen = Need(Object().Parent()->Get<Rectangle>());
    const float bottom = Object().ToLocal(screen.WorldCorners()[0]).y;
    const auto show = [this](UnseenMenus& button, auto isUnseen) {
        size_t count = 0;
        bool hasNewMark = false;
        // Outside SelectMenu nothing is counted, so both buttons are hidden.
        for (size_t index = 0; _state == StateType::SelectMenu && index < _menuItems.size(); ++index) {
            if (!isUnseen(index)) continue;
            ++count;
            hasNewMark |= _menuItems[index]->HasNewMark();
        }
        button.Show(count, hasNewMark);
    };
    show(*_more, [this](size_t index) { return HeightAboveNext(index) < ReadableHeight; });
    show(*_earlier, [&](size_t index) { return _menuItems[index]->PosY() < bottom; });
}

void MenuList::UpdateMenu() {
    // From behind: a shadow is as wide as the card that it falls on.
    for (size_t index = _menuItems.size(); index-- > 0;)
        _menuItems[index]->UpdateAsScrolling(_scroll.Position);
}

}
