/*
 * Shows news articles in a virtual list and keeps them up to date. Follow loops for as long as the
 * page runs: it requests the list, pauses, and waits until the server's clock has passed
 * _updateTime. That moment is set by the answer, by a publish notification, or by the player
 * reopening the tab after a failure. Each row fills in its text at once and loads its pictures in
 * routines of its own, telling the list when its height changes.
 */
#include "data/events/Notices.h"
#include "features/chat/records/NewsRecord.h"
#include "features/menus/pages/WebViewPopup.h"
#include "features/profile/news/NewsRules.h"
#include "foundation/Chronicle.h"
#include "network/ServerTime.h"
#include "platform/core/Date.h"
#include "platform/core/GiveBack.h"
#include "platform/core/Log.h"
#include "platform/core/Waits.h"
#include "platform/drawing/pictures/Texture.h"
#include "platform/frame/Workers.h"
#include "platform/system/Apps.h"
#include "platform/system/Web.h"
#include "platform/text/TextElement.h"
#include "platform/ui/Layout.h"
#include "platform/ui/LayoutGroup.h"
#include "platform/ui/controls/VirtualList.h"
#include "ui/framework/UIBehaviour.h"
#include "ui/framework/overlays/BriefBlock.h"
#include "ui/widgets/AssetImage.h"
#include "ui/widgets/helpers/Listeners.h"
#include "world/mediators/Asking.h"
#include "world/mediators/menus/NewsMediator.h"

namespace Tovanel::UI {

namespace {

using Types::NewsArticle;

// Null where no picture came.
Routine<std::shared_ptr<Texture>> RequestTextureRoutine(std::string url) {
    if (!IsWebUrl(url)) co_return nullptr;
    WebCall call = Web::Send({.Url = std::move(url)});
    // Runs also when the routine is stopped during the wait below, so an unfinished download is
    // cancelled. It is declared after call and thus destroyed before it.
    const GiveBack end([&call] {
        if (!call.Done()) call.Cancel();
    });
    co_await Until([&call] { return call.Done(); });
    // The bytes are copied into the lambda, so the worker does not depend on the call's buffer.
    // Bytes that cannot be decoded give null.
    const std::optional<Picture> picture = co_await OnWorker(
        [file = std::vector(call.Bytes().begin(), call.Bytes().end())] { return DecodePicture(file); });
    co_return picture ? std::make_shared<Texture>(*picture) : nullptr;
}

void ShowTexture(RawImage& image, std::shared_ptr<Texture> texture) {
    image.SetEnabled(bool(texture));
    image.SetTexture(std::move(texture));
}

// One article: told by somebody with a face, or by the game itself.
class NewsListItemView final : public Component {
  public:
    struct BuiltInFace {
        std::string name, picture;
        FIELDS(name, picture);
    };

    void OnCreated() override { Wire(_buttonGo, Bind<&NewsListItemView::OnClick>(this)); }

    void Setup(const NewsArticle& article) {
        // Must be stored before LoadPictures, whose routines read the addresses from it.
        _article = article;
        _timeText->SetText(FormatDate("yyyy/MM/dd\nHH:mm", Clock::LocalTime(article.PublishedAt)));
        _titleText->SetText(article.Title);
        _contentText->SetText(article.Message);
        _contentText->Object().SetActive(!article.Message.empty());
        _buttonGo->Object().SetActive(article.LinkOpenWay.has_value());

        // Icon has three uses: empty shows the system icon, a name in _iconTable picks a built-in
        // picture, and a web address is downloaded by LoadFace.
        auto* const face = FirstWith(_iconTable, &BuiltInFace::name, article.Icon);
        _systemIcon->SetActive(article.Icon.empty());
        _builtInFace->Setup(face ? face->picture : "");
        // Rows are used again for other articles. Clearing both textures removes the old pictures
        // and makes LoadPictures fetch new ones, as it skips an image that has a texture.
        ShowTexture(*_faceImage, nullptr);
        ShowTexture(*_contentImage, nullptr);
        // Takes the size from the address, where it is given, so that the row has its height
        // before the picture comes.
        ReservePicture(AnnouncedPictureSize(article.ImageUrl));
        LoadPictures();
    }

    // Switching the row off ends its downloads.
    void OnEnabled() override { LoadPictures(); }

    FIELDS(_iconTable, _systemIcon, _builtInFace, _faceImage, _contentImage, _textureNode, _timeText,
           _titleText, _contentText, _buttonGo);

  private:
    static constexpr float NodeMaxWidth = 728;

    void LoadPictures() {
        // Setup may meet a row that is switched off. OnEnabled then starts the loading.
        if (!IsActiveAndEnabled()) return;
        if (!_faceImage->GetTexture()) _faceLoad.Start(*this, LoadFace());
        if (!_contentImage->GetTexture()) _pictureLoad.Start(*this, LoadPicture());
    }

    Routine<> LoadFace() {
        auto face = co_await RequestTextureRoutine(_article.Icon);
        ShowTexture(*_faceImage, std::move(face));
    }

    Routine<> LoadPicture() {
        const auto picture = co_await RequestTextureRoutine(_article.ImageUrl);
        if (!picture) co_return;
        ShowTexture(*_contentImage, picture);
        ReservePicture(glm::vec2(picture->Width(), picture->Height()));
        // The layout must be settled before the list is told, so that the new height is there for
        // it to read.
        LayoutNow(Object());
        Need(Object().GetAbove<VirtualList>()).RowSizeChanged(Need(Object().Get<VirtualRow>()).Index());
    }

    // Hides the node if no size is known. Wide pictures shrink to NodeMaxWidth with their
    // proportions kept, and small ones are not enlarged: 1456 by 600 becomes 728 by 300, 400 by
    // 200 stays.
    void ReservePicture(std::optional<glm::vec2> size) {
        _textureNode->Object().SetActive(size.has_value());
        if (!size) return;
        *size *= std::min(1.0f, NodeMaxWidth / size->x);
        _contentImage->GetRectangle().SetSize(*size);
        _textureNode->SetFixed(1, size->y);
    }

    void OnClick() {
        if (!IsWebUrl(_article.LinkUrl)) return Log::Warning("The link of an article is no web address");
        if (_article.LinkOpenWay != Types::NewsLinkOpenWay::Browser) return ShowWebPage(_article.LinkUrl);
        Apps::Open(_article.LinkUrl);
    }

    std::vector<BuiltInFace> _iconTable;
    Ref<SceneObject> _systemIcon;
    Ref<AssetImage> _builtInFace;
    Ref<RawImage> _faceImage, _contentImage;
    Ref<LayoutElement> _textureNode;
    Ref<TextElement> _timeText, _titleText, _contentText;
    Ref<UIButton> _buttonGo;

    NewsArticle _article;
    RoutineSlot _faceLoad, _pictureLoad;
};
COMPONENT(NewsListItemView);

// The information panel's tab of news. It fetches them at its start, and again whenever the server says.
class NewsMainState final : public UIBehaviour {
    using Self = NewsMainState;

  public:
    void OnCreated() override {
        // An _updateTime of 0 lies before any server time, so the wait in Follow ends. The
        // exchange clears the flag, so one failure leads to one new request.
        _enableListener->OnEnable += [this] {
            NewsRecord::Get_Read();
            // Who looks for news that could not be had has them asked for again.
            if (std::exchange(_areMissing, false)) _updateTime = 0;
        };
        _enableListener->OnDisable += [] { NewsRecord::Get_Read(); };
    }

    void OnStart() override { _following.Start(*this, Follow()); }

    void OnEnd() override {
        _following.Stop();
        _news.Unregister();
    }

    FIELDS_AFTER(UIBehaviour, _listView, AS(_goZeroContentsText, "zeroContents"), _unread, _enableListener);

  private:
    // Touches are blocked during a reload: a moment that the server keeps naming in the past must not lock
    // the game.
    static constexpr double ShortestPauseSeconds = 5;

    Routine<> Follow() {
        co_await _news.Registered();
        // Listening begins before the first request, so a notification during it is heard.
        _news.Hear(&World::NewsMediator::NotifyNewsArticlePublish,
                   Bind<&Self::OnReceiveNewsArticlePublishNotify>(this));
        while (true) {
            // Forgets the moment that has just passed; otherwise a request that fails would be
            // repeated after each pause.
            _updateTime.reset();
            co_await RequestNewsRoutine();
            co_await RealSeconds(ShortestPauseSeconds);
            // An empty _updateTime waits until somebody sets it. While the server's time is
            // unknown the comparison is false, so the wait goes on.
            co_await Until([this] { return _updateTime && _updateTime < App::TryServerNow(); });
        }
    }

    void OnReceiveNewsArticlePublishNotify(std::optional<int64_t> nextReloadAt) {
        // Both sources of the next reload time go through _told. The answer in RequestNewsRoutine
        // brings along the mark it took before asking.
        _told.Tell([=, this] { _updateTime = nextReloadAt; });
    }

    Routine<> RequestNewsRoutine() {
        _isAwaited = true;
        // Asked for anew, "none" is not known.
        _goZeroContentsText->SetActive(false);
        _unread->SetActive(false);
        // The touch block and the busy sign both end when _isAwaited turns false, so it must be
        // set before they start and cleared as soon as the answer is in.
        const Until told([this] { return !_isAwaited; });
        Start(BlockBriefly(told));
        Start(BusyWhileSeen(_enableListener->Object(), told));
        const auto asked = _told.Ask();
        auto answer = co_await World::Loaded(Ask(_news->RequestNewsArticleList), [this] {
            if (_enableListener->IsActiveAndEnabled()) Events::NotifyNotLoaded();
        });
        _isAwaited = false;
        if (answer) _told.Answer(asked, [this, next = answer.Value<1>()] { _updateTime = next; });
        // Filtering needs the server's time, and the dereference below relies on this wait.
        co_await Until([] { return App::TryServerNow().has_value(); });
        // Set before ApplyArticles, which reads it. After a failure the old articles are passed in
        // as a copy and stay on show.
        _areMissing = !answer;
        ApplyArticles(answer ? PublishedArticles(std::move(answer.Value()), *App::TryServerNow())
                             : _articles);
    }

    void ApplyArticles(std::vector<NewsArticle> articles) {
        _articles = std::move(articles);
        // With no articles, exactly one of the two notes shows: "none" after a good answer,
        // "unread" after a failure. Articles kept from before hide both.
        _goZeroContentsText->SetActive(!_areMissing && _articles.empty());
        _unread->SetActive(_areMissing && _articles.empty());
        const int count = int(_articles.size());
        // The list is set up once. Later the rows are refreshed as well as counted, since other
        // articles may come in the same number.
        if (!_listView->IsInitialized()) return _listView->Init(count, Bind<&Self::OnGetItemByIndex>(this));
        _listView->SetCount(count, true);
        _listView->RefreshAll();
    }

    VirtualRow* OnGetItemByIndex(VirtualList& list, int index) {
        VirtualRow* const row = list.NewRow(0);
        // Reads _articles by index, so they must be replaced before the list hears of a new count.
        Need(row->Object().Get<NewsListItemView>()).Setup(_articles.at(size_t(index)));
        return row;
    }

    Ref<VirtualList> _listView;
    Ref<SceneObject> _goZeroContentsText, _unread;
    Ref<EnableListener> _enableListener;

    World::Receiver<World::NewsMediator> _news;
    std::vector<NewsArticle> _articles;
    std::optional<int64_t> _updateTime;
    Foundation::Chronicle _told;
    bool _isAwaited = false, _areMissing = false;
    RoutineSlot _following;
};
COMPONENT(NewsMainState);

}

}
