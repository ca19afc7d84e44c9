/*
 * Checks how HTML becomes a flat list of blocks, how links are resolved, and what a WebView makes
 * of both. ReadHtml and ResolveLink are called directly with well-formed, damaged and oversized
 * input. The WebView tests load a page and then walk its child objects, where child 0 of the view
 * holds the page and its children are the blocks. One test runs an HTTP server for the pictures
 * and lets time pass so that they arrive.
 */
#include "platform/drawing/pictures/Picture.h"
#include "platform/text/PlainText.h"
#include "platform/ui/controls/HtmlText.h"
#include "platform/ui/controls/WebView.h"
#include "server/HttpServer.h"
#include "tests/Fixtures.h"
#include "tests/platform/ui/CanvasFixture.h"

namespace Platform {

namespace {

TEST(HtmlText, HoldsHeadingsParagraphsAndLinks) {
    // Title, script and comment leave no text, and the line break with its spaces shrinks to one
    // space. A link gets a block of its own, so the words after it begin another, without the
    // bullet.
    const std::vector<HtmlBlock> expected{{.Text = "お知らせ", .Heading = 1},
                                          {.Text = "剣 & 盾"},
                                          {.Text = "・詳しくは", .Link = "news?a=1&b=2"},
                                          {.Text = "こちら😀"}};
    EXPECT_EQ(ReadHtml("<html><head><title>x</title><script>if (a<b) run()</script></head>"
                       "<h1 class='a'>お知らせ</h1>\n<p>剣 &amp;\n  盾<!-- <p>no --></p>"
                       "<ul><li><a\nhref=\"news?a=1&amp;b=2\">詳しくは</a> こちら&#x1F600;</ul>"),
              expected);
}

TEST(HtmlText, APictureStandsBetweenTheParagraphsWithItsAnnouncedSize) {
    // The picture splits the paragraph in two and takes over the link around it. The last img has
    // no source and leaves no block.
    const std::vector<HtmlBlock> expected{
        {.Text = "前"}, {.Link = "a", .Picture = "b.jpg", .Width = 896, .Height = 504}, {.Text = "後"}};
    EXPECT_EQ(ReadHtml("<p>前<a href=a><img src=b.jpg width=896 height='504'></a>後<img>"), expected);
}

TEST(HtmlText, DamagedPagesAreReadToTheirEnd) {
    // Only the return from each call counts here, not the result. The list has tags, quotes and
    // comments cut off at the end, a number past the last Unicode character 0x10FFFF, and CDATA in
    // foreign elements inside a table.
    for (const char* html :
         {"<", "<a", "<a href=", "<a href='x", "<!--", "<script>", "&", "&#;", "&#x110000;", "</", "<h",
          "< >", "<a href=\"", "a<br", "<table><MATH><mi><![CDATA[y]]>x", "<table><svg><desc><![CDATA[y]]>x"})
        ReadHtml(html);
    EXPECT_EQ(ReadHtml("a<br"), (std::vector<HtmlBlock>{{.Text = "a"}}));
    // A < before a space is text, and the > inside the quotes does not end the tag.
    EXPECT_EQ(ReadHtml("1 < 2 <b title='>'>&copy;"), (std::vector<HtmlBlock>{{.Text = "1 < 2 ©"}}));
}

TEST(HtmlText, AHostilePageTakesNeitherTheStackNorAllMemory) {
    std::string deep = "a", swelling = "<p>";
    // 200,000 nested elements would use up the stack if one call handled each level.
    for (int i = 0; i < 200'000; ++i) deep += "<span>";
    EXPECT_EQ(ReadHtml(deep), (std::vector<HtmlBlock>{{.Text = "a"}}));
    // Every paragraph opens all that was left open once more.
    for (int i = 0; i < 1000; ++i) swelling += "<b id=" + std::to_string(i) + ">";
    // 9000 paragraphs that each reopen 1000 elements would make nine million. The ids differ
    // because HTML parsers reopen only three equal ones.
    for (int i = 0; i < 9000; ++i) swelling += "<p>a";
    // Such a page yields nothing at all, not its first part.
    EXPECT_EQ(ReadHtml(swelling).size(), 0u);
}

TEST(HtmlText, LinksLeadToWebPagesOnly) {
    const std::string page = "https://example.test:8080/news/list.html?x=1";
    // Covers links relative to the page's folder, the host's root, the folder above, the query and
    // the scheme. A space becomes %20, while escapes that are already there stay as they are.
    const std::pair<const char*, const char*> cases[] = {
        {"1.html", "https://example.test:8080/news/1.html"},
        {"/top", "https://example.test:8080/top"},
        {"../a b?c=%20&d=1", "https://example.test:8080/a%20b?c=%20&d=1"},
        {"?x=2", "https://example.test:8080/news/list.html?x=2"},
        {"//other.test/a", "https://other.test/a"},
        {"HTTP://other.test/%41?a=b&c=%2F#d", "http://other.test/%41?a=b&c=%2F#d"},
    };
    for (const auto& [link, target] : cases) EXPECT_EQ(ResolveLink(page, link), target);
    // Other schemes, a mere fragment and an empty link all give an empty target.
    for (const char* link : {"file:///etc/passwd", "javascript:run()", "#top", ""})
        EXPECT_EQ(ResolveLink(page, link), "") << link;
    // Without a page address a relative link has nothing to start from.
    EXPECT_EQ(ResolveLink("", "1.html"), "");
}

TEST_F(CanvasTest, AWebViewSetsTheFurtherLinesOfAnItemBelowItsWords) {
    WebView& view = *Area("web", {0, 0, 600, 800}).Object().Add<WebView>();
    // 300 letters without a space do not fit into one line of 600, so the first item has to wrap.
    view.LoadHtml("<ul><li>" + std::string(300, 'a') + "<li>b</ul>", "");
    const SceneObject& page = *view.Object().Child(0);
    // Part 0 of an item is its bullet and part 1 its words.
    const auto areaOf = [&](int item, int part) {
        return page.Child(item)->Child(part)->Get<Rectangle>()->WorldCorners();
    };
    // Corner 0 is taken as the lower left, 1 as the upper left and 3 as the lower right, with y
    // growing upwards. So the words start right of the bullet, and the second item lies below all
    // lines of the first.
    EXPECT_GE(areaOf(0, 1)[0].x, areaOf(0, 0)[3].x);
    EXPECT_GT(areaOf(0, 1)[0].y, areaOf(1, 1)[1].y);
}

TEST_F(CanvasTest, AWebPageShowsNoMorePicturesThanFitIntoMemory) {
    const int side = 4096;
    // Nearly 17 million pixels that are all zero pack into a small file, so only the unpacked size
    // is large.
    const auto png = EncodePng({side, side, PixelFormat::Alpha, std::vector<uint8_t>(size_t(side * side))});
    Server::HttpServer server;
    // The answer reads png by reference, which is declared before the server and so outlives it.
    server.Handle("/", [&](const Server::HttpRequest&) {
        return Server::HttpAnswer{.Body = std::string(png.begin(), png.end())};
    });
    WebView& view = *Area("web", {0, 0, 600, 800}).Object().Add<WebView>();
    view.LoadHtml("<img src=1.png><img src=2.png><img src=3.png>", server.Url() + "/");
    Fixtures::Pass(1, 0.05);
    const SceneObject& page = *view.Object().Child(0);
    ASSERT_EQ(page.ChildCount(), 3);
    int shown = 0;
    // Each picture has its object in any case; the one that does not fit is merely inactive.
    for (int i = 0; i < 3; ++i) shown += page.Child(i)->IsActive();
    EXPECT_EQ(shown, 2);
}

TEST_F(CanvasTest, AWebPageThatGoesOnAndOnIsCut) {
    WebView& view = *Area("web", {0, 0, 600, 800}).Object().Add<WebView>();
    // Two million letters use up what a page may show, so the paragraph after them gets no object
    // and the first is shortened.
    view.LoadHtml("<p>" + std::string(2 << 20, 'a') + "<p>b", "");
    const SceneObject& page = *view.Object().Child(0);
    ASSERT_EQ(page.ChildCount(), 1);
    EXPECT_LT(page.Child(0)->Get<PlainText>()->Text().size(), 100'000u);
}

TEST_F(CanvasTest, AWebViewShowsATextAndRefusesWhatIsNoWebPage) {
    WebView& view = *Area("web", {0, 0, 600, 800}).Object().Add<WebView>();
    // Looks the text up anew on each call, since loading replaces what is on the page.
    const auto first = [&] { return view.Object().Child(0)->Child(0)->Get<PlainText>()->Text(); };
    view.LoadHtml("<p>利用規約</p>", "");
    EXPECT_EQ(first(), "利用規約");
    view.Load("file:///etc/passwd");
    EXPECT_EQ(first(), "このページは開けません。");
    // Close asks the listener and stays open on false, while Hide does not ask.
    const Subscription answer = view.ShouldClose.Bind([] { return false; });
    view.Close();
    EXPECT_TRUE(view.Object().IsActive());
    view.Hide();
    EXPECT_FALSE(view.Object().IsActive());
}

}

}
