/*
 * Makes a timetable out of the articles and plays it in a banner, one article at a time. Lists
 * come by request and by notice, each replacing the one before, and wait until the server's time
 * is known. Then they are ranked and trimmed into a queue, whose front is started and stopped by
 * its own times. While the banner is up, it is moved each frame to stay below the information
 * panel, and an article of several lines shows them in turn.
 */
#include "features/notices/Telop.h"

#include <algorithm>
#include <deque>

#include "foundation/Chronicle.h"
#include "network/ServerTime.h"
#include "platform/core/Waits.h"
#include "platform/text/TextElement.h"
#include "platform/ui/Rectangle.h"
#include "ui/framework/UIBehaviour.h"
#include "ui/framework/UIManager.h"
#include "world/mediators/Asking.h"
#include "world/mediators/menus/TelopMediator.h"

// The line of the operators' messages over the field.
namespace Tovanel::UI {

using Types::TelopArticle;

// Goes from the highest rank down, so that each article gives way only to those already accepted.
// Rank is priority, then the later start, then the greater id.
std::vector<TelopArticle> ScheduleTelops(std::vector<TelopArticle> articles, int64_t now) {
    std::ranges::stable_sort(articles, std::greater(), [](const TelopArticle& article) {
        return std::tuple(article.Priority, article.PublishedAt, article.Id);
    });
    std::vector<TelopArticle> accepted;
    for (TelopArticle& article : articles) {
        int64_t &start = article.PublishedAt, &end = article.PublishedEndAt;
        if (end < now) continue;
        // Both bounds are excluded: an article that ends at 10 and one that starts at 10 do not
        // touch each other's times.
        const auto isInside = [&](int64_t time) { return start < time && time < end; };
        // With a higher article from 10 to 20, one from 5 to 15 ends at 10, and one from 15 to 30
        // starts at 20. One from 5 to 30 keeps only 5 to 10, as its end is cut first. One from 12
        // to 18 passes uncut, but it sorts behind the higher one and is over when its turn comes.
        for (const TelopArticle& higher : accepted)
            if (isInside(higher.PublishedAt)) end = higher.PublishedAt;
        for (const TelopArticle& higher : accepted)
            if (isInside(higher.PublishedEndAt)) start = higher.PublishedEndAt;
        if (start < end) accepted.push_back(std::move(article));
    }
    // Stable, so that of two with the same start the higher rank stays in front.
    std::ranges::stable_sort(accepted, {}, &TelopArticle::PublishedAt);
    return accepted;
}

namespace {

// Shows the lines of a message in turn.
class TelopItemView final : public Component {
  public:
    Ref<TextElement> viewText;
    FIELDS(viewText);

    void Set(const TelopArticle& article) {
        std::vector<std::string> lines(1);
        for (const char letter : article.Message) {
            if (letter == '\n' || letter == '\r') {
                lines.emplace_back();
            } else {
                lines.back().push_back(letter);
            }
        }
        // Drops blank lines, and also the empty one that "\r\n" leaves between its two characters.
        // If nothing remains the timer must not start, for ShowInTurn divides by the number of
        // lines.
        std::erase(lines, "");
        if (!lines.empty()) _lineTimer.Start(*this, ShowInTurn(std::move(lines)));
    }

    void UnSet() {
        _lineTimer.Stop();
        viewText->SetText({});
    }

  private:
    static constexpr double MultipleViewMessageSeconds = 10;

    // Runs until UnSet stops it, also with a single line. It takes the lines by value, as they
    // must outlive the call to Set.
    Routine<> ShowInTurn(std::vector<std::string> lines) {
        for (size_t line = 0;; line = (line + 1) % lines.size()) {
            viewText->SetText(lines[line]);
            co_await RealSeconds(MultipleViewMessageSeconds);
        }
    }

    RoutineSlot _lineTimer;
};
COMPONENT(TelopItemView);

// The banner, which gives way to the information panel.
class TelopView final : public Component {
  public:
    Ref<TelopItemView> telopItem;
    FIELDS(telopItem);

    bool IsViewing() const { return telopItem->Object().IsActive(); }

    // An empty message leaves the banner inactive, so OnUpdate calls again each frame until that
    // article is over.
    void StartTelopView(const TelopArticle& article) {
        StopTelopView();
        if (article.Message.empty()) return;
        telopItem->Object().SetActive(true);
        telopItem->Set(article);
    }

    void StopTelopView() {
        telopItem->UnSet();
        telopItem->Object().SetActive(false);
    }

    // The place given in the scene is the highest that the banner takes later on.
    void OnCreated() override { _originPosition = Area().AnchoredPosition(); }
    void OnLateUpdate() override {
        if (IsViewing()) UpdateTelopPosition();
    }

  private:
    static constexpr float AdjusterSpace = 30;
    static constexpr const char* PanelKey = "GeneralInformationWindow";

    Rectangle& Area() const { return Need(telopItem->Object().Get<Rectangle>()); }

    void UpdateTelopPosition() {
        const UIManager& manager = Need(UIManager::Get());
        // The panel may come later than the banner, so it is looked for each frame until found.
        // Until then the banner stays where it is.
        if (!_adjusterAnchor && manager.HasUIRootInstance(PanelKey))
            if (auto* panel =
                    manager.GetUIRoot(PanelKey)->Object().GetBelow<IAdjusterAnchor>(Inactive::Include))
                _adjusterAnchor = &panel->AdjusterAnchor();
        if (!_adjusterAnchor) return;
        SceneObject& banner = telopItem->Object();
        const float highest =
            banner.Parent()->ToLocal(_adjusterAnchor->Object().WorldPosition()).y - AdjusterSpace;
        // Turns a height in the parent's space into an anchored one by adding the distance still
        // to go. With the panel's edge at 180, highest is 150; a banner at local 200 and anchored
        // -40 goes to -40 + 150 - 200 = -90.
        const float y = Area().AnchoredPosition().y + highest - banner.LocalPosition().y;
        Area().SetAnchoredPosition({_originPosition.x, std::min(y, _originPosition.y)});
    }

    Ref<Rectangle> _adjusterAnchor;
    glm::vec2 _originPosition{0};
};
COMPONENT(TelopView);

// Fetches the articles, hears of new ones, and shows each in its time.
class TelopStationaryState final : public UIBehaviour, public IUpdatableBehaviour {
  public:
    Ref<TelopView> telopView;
    FIELDS_AFTER(UIBehaviour, telopView);

    void OnStart() override { _listening.Start(*this, Listen()); }

    void OnEnd() override {
        _listening.Stop();
        _telops.Unregister();
        // An empty list clears the queue and takes the banner down.
        if (telopView) OnReceiveTelopNotify({});
    }

    void OnUpdate() override {
        const std::optional<int64_t> time = App::TryServerNow();
        if (!time) return;
        const int64_t now = *time;
        // A list is scheduled once, with the first server time at hand; the exchange leaves
        // nothing for the next frame.
        if (!_arrived.empty()) {
            const std::vector<TelopArticle> schedule = ScheduleTelops(std::exchange(_arrived, {}), now);
            _queue.assign(schedule.begin(), schedule.end());
        }
        // Several may have run out since the last frame. This comes before the start below, so
        // that the next article can follow in the same frame.
        for (; !_queue.empty() && now >= _queue.front().PublishedEndAt; _queue.pop_front())
            telopView->StopTelopView();
        if (!_queue.empty() && now >= _queue.front().PublishedAt && !telopView->IsViewing())
            telopView->StartTelopView(_queue.front());
    }

  private:
    Routine<> Listen() {
        co_await _telops.Registered();
        // Listens before it asks, so that a notice that comes during the request is heard too.
        _telops.Hear(&World::TelopMediator::NotifyTelopArticleList,
                     [this](const std::vector<TelopArticle>& articles) {
                         _news.Tell([=, this] { OnReceiveTelopNotify(articles); });
                     });
        const auto asked = _news.Ask();
        const auto listed =
            co_await World::KeepAsking([this] { return Ask(_telops->RequestTelopArticleHandler); });
        if (listed) _news.Answer(asked, [=, this] { OnReceiveTelopNotify(*listed); });
    }

    // Also takes down an article that is in the new list again. It then starts anew with its first
    // line at the next update.
    void OnReceiveTelopNotify(const std::vector<TelopArticle>& articles) {
        _arrived = articles;
        _queue.clear();
        telopView->StopTelopView();
    }

    World::Receiver<World::TelopMediator> _telops;
    RoutineSlot _listening;
    Foundation::Chronicle _news;
    // They wait for the server's clock.
    std::vector<TelopArticle> _arrived;
    // The first is shown, or waited for.
    std::deque<TelopArticle> _queue;
};
COMPONENT(TelopStationaryState);

}

}
