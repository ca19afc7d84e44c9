#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "platform/core/Color.h"
#include "platform/core/Request.h"
#include "platform/motion/Animation.h"
#include "platform/scene/Asset.h"
#include "platform/scene/OptionalRef.h"
#include "platform/scene/SceneObject.h"
#include "platform/system/Web.h"

namespace Platform {

class Font;
class Rectangle;
class ScrollBar;
struct HtmlBlock;

// Shows web pages inside the game: their text with headings, links and pictures, no scripts. Links lead on in
// here, and only to web pages.
class WebView final : public Component {
  public:
    // Whether it may close: answered by the window around it.
    Request<bool()> ShouldClose;
    // A page has come.
    Event<> Loaded;

    void Load(const std::string& url);
    // Its links start from the base.
    void LoadHtml(const std::string& html, const std::string& base);

    void Show(double fadeSeconds);
    void Hide();
    // Hides it if nobody objects.
    void Close();

    void OnCreated() override;
    void OnDestroyed() override { Stop(); }

    // Pages bring no look of their own. Without fonts they are set in the system's.
    Asset<Font> font, headingFont;
    Color ink{0.15f, 0.15f, 0.18f, 1}, headingInk = ink, linkInk{0.1f, 0.35f, 0.8f, 1};
    OptionalRef<ScrollBar> bar;
    FIELDS(font, headingFont, ink, headingInk, linkInk, bar);

  private:
    void Stop();
    void Receive(const WebCall& call);
    void ShowBlocks(const std::vector<HtmlBlock>& blocks);
    void ShowBlock(const HtmlBlock& block);
    SceneObject& AddText(SceneObject& parent, std::string words, int heading, Color color);

    Ref<SceneObject> _content;
    std::string _page;
    std::shared_ptr<int64_t> _pixels;  // of the page's pictures
    WebCall _call;
    Animation _fade;
};

}
