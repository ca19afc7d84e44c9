/*
 * Turns the HTML of a web page into a column of text and picture objects inside a scroll view.
 * Load fetches a page, and LoadHtml takes one that is already there; either cancels the fetch
 * before it, sets _page as the base for links, and has ShowBlocks replace everything shown.
 * Pictures follow on their own: each is fetched, decoded by a worker and then laid out. OnCreated
 * makes the content object that the rest relies on, so it has to run first.
 */
#include "platform/ui/controls/WebView.h"

#include "platform/core/Text.h"
#include "platform/frame/Workers.h"
#include "platform/scene/ComponentFields.h"
#include "platform/text/PlainText.h"
#include "platform/ui/CanvasAnimations.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Image.h"
#include "platform/ui/LayoutGroup.h"
#include "platform/ui/Mask.h"
#include "platform/ui/controls/HtmlText.h"
#include "platform/ui/controls/ScrollView.h"
#include "platform/ui/controls/Selectable.h"
#include "platform/ui/controls/Slider.h"

namespace Platform {

COMPONENT(WebView);

namespace {

constexpr Color PageColor{1, 1, 1, 1};
// Font sizes by heading, where 0 is plain text: a heading of 2 gets 44. The index isn't checked,
// so a block's Heading must lie between 0 and 6.
constexpr int s_sizes[] = {36, 52, 44, 40, 38, 36, 36};
// A page that is longer is cut: every paragraph is an object, and every letter has its place on the screen.
constexpr size_t MostBlocks = 500;
constexpr int MostLetters = 50'000, MostBytes = 4 << 20;
// Of all pictures of a page together: a small file can hold a huge one.
constexpr int64_t MostPixels = 32 << 20;

// A picture of a page, as wide as it is or as the page allows. It keeps its place free while it comes where
// the page tells its size, and is not there at all if it doesn't come.
class PagePicture final : public Component, public WishesSize {
  public:
    void Load(const std::string& url, glm::vec2 size, std::shared_ptr<int64_t> pixelsOfThePage) {
        _size = size;
        _pixelsOfThePage = std::move(pixelsOfThePage);
        Surface().SetEnabled(false);
        _call = Web::Send({.Url = url}, Bind<&PagePicture::Receive>(this));
    }

    // The height follows from the width that the layout has already given: a picture of 800 by 600
    // in 400 across asks for 600 * 400 / 800 = 300. The lower bound of 1 prevents a division by
    // zero while the width is unknown.
    SizeWish Wish(int axis) override {
        const float across = Object().Get<Rectangle>()->Size().x;
        const float length = axis == 0 ? _size.x : _size.y * across / std::max(_size.x, 1.0f);
        return {.Min = axis == 0 ? 0 : length, .Preferred = length, .Fixed = true};
    }

    void OnDestroyed() override {
        if (_call) _call.Cancel();
    }

  private:
    RawImage& Surface() const { return *Object().Get<RawImage>(); }

    void Receive(const WebCall& call) {
        if (!call.Error().empty()) return Object().SetActive(false);
        // It runs on a worker and may outlast this object, so it owns a copy of the bytes and a
        // share of the count, and doesn't touch the component itself.
        const auto decode = [file = std::vector(call.Bytes().begin(), call.Bytes().end()),
                             pixels = _pixelsOfThePage] {
            // Once the page's count has reached MostPixels nothing more is decoded, and Show hides
            // a picture without a result.
            auto picture = *pixels < MostPixels ? DecodePicture(file) : std::nullopt;
            if (picture) *pixels += int64_t(picture->Width) * picture->Height;
            return picture;
        };
        Workers::InOrder().Run(decode, Bind<&PagePicture::Show>(this));
    }

    void Show(WorkResult<std::optional<Picture>> result) {
        if (!result || !result.Value()) return Object().SetActive(false);
        const Picture& picture = *result.Value();
        _size = {picture.Width, picture.Height};
        Surface().SetTexture(std::make_shared<Texture>(picture));
        Surface().SetEnabled(true);
        MarkForLayout(Object());
    }

    glm::vec2 _size{0};
    std::shared_ptr<int64_t> _pixelsOfThePage;  // only workers touch it, one at a time
    WebCall _call;
};
COMPONENT(PagePicture);

}

void WebView::OnCreated() {
    SceneObject& object = Object();
    if (!object.Get<Graphic>()) object.Add<Image>()->SetColor(PageColor);
    if (!object.Get<CanvasGroup>()) object.Add<CanvasGroup>();
    object.Add<Mask>();
    SceneObject& content = *Create("Page", &object);
    Rectangle& area = *content.Add<Rectangle>();
    area.SetAnchors({0, 1}, {1, 1});
    area.SetPivot({0.5f, 1});
    area.SetSizeDelta({0, 0});
    ColumnLayout& column = *content.Add<ColumnLayout>();
    column.padding = {32, 32, 32, 32};
    column.spacing = 36;
    content.Add<FitToContents>();
    _content = &content;
    ScrollView& scroll = *object.Add<ScrollView>();
    scroll.content = &area;
    scroll.verticalBar = bar;
}

// The url can belong to the handler of a link that ShowBlocks is about to destroy, so it goes into
// _page first and isn't read after that.
void WebView::Load(const std::string& url) {
    Stop();
    // Whatever a page or a message names: only the web.
    _page = ResolveLink("", url);
    if (_page.empty()) return ShowBlocks({{.Text = "このページは開けません。"}});
    ShowBlocks({{.Text = "読み込んでいます…"}});
    _call = Web::Send({.Url = _page, .Longest = MostBytes}, Bind<&WebView::Receive>(this));
}

void WebView::Stop() {
    if (_call) _call.Cancel();
}

void WebView::Receive(const WebCall& call) {
    if (call.Error().empty()) {
        ShowBlocks(ReadHtml(call.Text()));
        return Loaded.Raise();
    }
    ShowBlocks({{.Text = "ページを表示できませんでした。", .Heading = 2},
                {.Text = "通信の状態を確かめて、もう一度開いてください。"}});
}

// Loaded is raised before this returns, so listeners must be added earlier.
void WebView::LoadHtml(const std::string& html, const std::string& base) {
    Stop();
    _page = base;
    ShowBlocks(ReadHtml(html));
    Loaded.Raise();
}

void WebView::ShowBlocks(const std::vector<HtmlBlock>& blocks) {
    _content->DestroyChildren();
    // A new count for each page: pictures of the last one that are still being decoded go on
    // adding to theirs.
    _pixels = std::make_shared<int64_t>(0);
    int letters = MostLetters;
    for (size_t i = 0; i < std::min(blocks.size(), MostBlocks) && letters > 0; ++i) {
        HtmlBlock block = blocks[i];
        // Each block gets at most the letters that are left: after 49,990 a block of 30 is cut to
        // 10, and the loop ends.
        block.Text = CutUtf16(block.Text, letters);
        letters -= Utf16Length(block.Text);
        ShowBlock(block);
    }
    // Before the scrolling, so that the position is set with the height of the new page.
    LayoutNow(*_content);
    Object().Get<ScrollView>()->SetVerticalPosition(1);
}

// A picture goes before text, so a block with both shows the picture alone, and one with neither
// makes no object.
void WebView::ShowBlock(const HtmlBlock& block) {
    const std::string target = ResolveLink(_page, block.Link), picture = ResolveLink(_page, block.Picture);
    const Color color = !target.empty() ? linkInk : block.Heading ? headingInk : ink;
    SceneObject* shown = nullptr;
    if (!picture.empty()) {
        shown = Create("Picture", _content.Get());
        shown->Add<RawImage>();
        shown->Add<PagePicture>()->Load(picture, {block.Width, block.Height}, _pixels);
    } else if (block.Text.starts_with(HtmlBlock::Bullet)) {
        // Its further lines begin below the words, not below the bullet.
        SceneObject& row = *Create("Item", _content.Get());
        row.Add<Rectangle>();
        row.Add<RowLayout>();
        AddText(row, std::string(HtmlBlock::Bullet), block.Heading, color);
        shown = &AddText(row, block.Text.substr(HtmlBlock::Bullet.size()), block.Heading, color);
        shown->Add<LayoutElement>()->SetGrowth(1);
    } else if (!block.Text.empty()) {
        shown = &AddText(*_content, block.Text, block.Heading, color);
    }
    if (shown && !target.empty())
        shown->Add<PlainButton>()->OnClick.Add([this, target] { Load(target); }).Forever();
}

SceneObject& WebView::AddText(SceneObject& parent, std::string words, int heading, Color color) {
    SceneObject& object = *Create("Paragraph", &parent);
    PlainText& text = *object.Add<PlainText>();
    text.SetFont((heading ? headingFont : font).Shared());
    text.SetFontSize(s_sizes[heading]);
    text.SetText(std::move(words));
    text.SetColor(color);
    return object;
}

void WebView::Show(double fadeSeconds) {
    Object().SetActive(true);
    CanvasGroup& group = *Object().Get<CanvasGroup>();
    // An older fade would go on changing the same alpha.
    _fade.Kill();
    group.SetAlpha(0);
    group.SetTakesHits(true);
    _fade = AnimateAlpha(group, 1, fadeSeconds);
}

// The page and a running fetch are kept, so a later Show has them again.
void WebView::Hide() {
    _fade.Kill();
    Object().SetActive(false);
}

void WebView::Close() {
    if (ShouldClose().value_or(true)) Hide();
}

}
