/*
 * Shows the daily ranking by overall power as a scrolling list, with the player's own place in a
 * separate row. Open gives Load a limited time; Load first asks for the ranking and then for the
 * short profiles of everyone in it, and keeps both. The list fetches its rows by index, and each
 * record is joined with its profile by character id at that moment. If no list has been set up
 * when the wait ends, Open shows an empty one and a mark that nothing was loaded.
 */
#include "app/session/AccountAgent.h"
#include "app/session/ProcessingScreen.h"
#include "platform/core/Date.h"
#include "platform/text/TextElement.h"
#include "platform/ui/Plate.h"
#include "platform/ui/controls/VirtualList.h"
#include "ui/cards/UiCommonText.h"
#include "ui/framework/windows/ModalWindowViewBase.h"
#include "ui/framework/windows/OpenWindow.h"
#include "ui/widgets/FaceIconView.h"
#include "ui/widgets/lists/ScrollListExt.h"
#include "world/mediators/Asking.h"
#include "world/mediators/social/CharacterProfileCacheMediator.h"
#include "world/mediators/social/RankingMediator.h"

namespace Tovanel::UI {

namespace {

using Types::CharacterRankingRecord, Types::SimpleProfile;
using Text = UiCommunicationText;

enum RankingTextId : int32_t {
    // The first of a row of texts: the index of a rank's template is added to it, so index 2 gives
    // 10212002.
    FirstRankText = 10212000,
    ScoreText = 10212100,
    NoRankingYet = 10219000,
    RankingTimePattern = 10219001
};

// One place of the ranking. With a button it leads to that character's profile.
class RankingListItemView final : public Component {
  public:
    // The ranks that have one medal, and one of the texts for ranks.
    struct RankTemplateDesc {
        // start and end are both inclusive. The index is added to FirstRankText.
        int32_t start = 0, end = 0, index = 0;
        Shades medal;
        FIELDS(start, end, index, medal);
    };

    void OnCreated() override {
        // The id is read at the tap, not here, so a row that has been set up for another record
        // leads to the character it shows now.
        Wire(Object().Get<UIButton>(),
             WhileAlive(*this, [this] { ShowWindow("CharacterProfileUI", nullptr, _characterId); }));
    }

    // A row can be set up more than once, so each part is written every time, and a missing
    // profile clears name and face rather than leaving those of the record before.
    void Setup(const CharacterRankingRecord& record, const SimpleProfile* profile) {
        _characterId = record.CharacterId;
        _textName->SetText(profile ? profile->CharacterName : "");
        if (profile) {
            _viewFaceIcon->Setup(profile->Avatar);
        } else {
            _viewFaceIcon->Unsetup();
        }
        // The first range that holds the rank wins. With a range from 4 to 10 and index 3, rank 7
        // gets text 10212003; a rank outside all ranges gets the default medal and text 10212000.
        const auto range = std::ranges::find_if(_ranks, [&](const RankTemplateDesc& ranks) {
            return ranks.start <= record.Rank && record.Rank <= ranks.end;
        });
        const RankTemplateDesc look = range == _ranks.end() ? RankTemplateDesc() : *range;
        _medal->SetFill(look.medal);
        _textRank->SetText(Text::Format(FirstRankText + look.index, record.Rank));
        _textScore->SetText(Text::Format(ScoreText, record.Score));
    }

    FIELDS(_ranks, _medal, _textRank, _textName, _textScore, AS(_viewFaceIcon, "faceIcon"));

  private:
    std::vector<RankTemplateDesc> _ranks;
    Ref<Plate> _medal;
    Ref<TextElement> _textRank, _textName, _textScore;
    Ref<FaceIconView> _viewFaceIcon;

    int64_t _characterId = 0;
};
COMPONENT(RankingListItemView);

// The strongest characters of the day, and the player's own place.
class CombatPowerRankingStationaryState final : public ModalWindowViewBase, public ICloseTriggerReceiver {
    using Self = CombatPowerRankingStationaryState;

  public:
    void OnStart() override { Start(Open()); }
    // The window is ready only once the list is, so either Load or Open has to call ShowRecords.
    bool IsInitialized() const override { return _listView->IsInitialized(); }
    void OnCloseTriggered() override { CloseWindow(); }

    FIELDS_AFTER(ModalWindowViewBase, _listView, _ownItem, AS(_textLastUpdate, "lastUpdate"), _noData,
                 _notLoaded);

  private:
    Routine<> Open() {
        const Busy busy;
        co_await World::InTime(Start(Load()));
        // Load sets up the list only after both answers have come, so an initialized list means
        // that it succeeded.
        if (_listView->IsInitialized()) co_return;
        ShowRecords({});
        _notLoaded->SetActive(true);
    }

    Routine<> Load() {
        using enum Types::RankingCharacterGetResultCode;
        // Both receivers belong to this routine and last only as long as it does.
        World::Receiver<World::RankingMediator> rankings;
        World::Receiver<World::CharacterProfileCacheMediator> profiles;
        World::Register(rankings, profiles);
        const auto ranking = co_await Ask(rankings->RequestRankingCharacterGet,
                                          Types::CharacterRankingKind::DailyOverallPower);
        // Leaves the window untouched, so that Open shows it as not loaded. A code other than
        // Failure and Success counts as loaded but without data.
        if (!ranking || ranking->ResultCode == Failure) co_return;
        const bool hasData = ranking->ResultCode == Success;
        // The player may be missing from the leaderboard, yet his own row needs his name and face.
        std::vector<int64_t> ids{App::AccountAgent::CurrentCharacterId()};
        for (const CharacterRankingRecord& record : ranking->Leaderboard) ids.push_back(record.CharacterId);
        const auto named = co_await Ask(profiles->RequestSimpleProfile, ids);
        if (!named) co_return;

        // Has to be set before ShowRecords, as the rows take names and faces from it.
        _simples = *named;
        ShowRecords(hasData ? ranking->Leaderboard : std::vector<CharacterRankingRecord>());
        _notLoaded->SetActive(false);
        _noData->SetActive(!hasData);
        // The player's row needs a place of his own as well as a ranking; he may have none.
        _ownItem->Object().SetActive(hasData && ranking->Ranking);
        if (hasData && ranking->Ranking) Fill(*_ownItem, *ranking->Ranking);
        _textLastUpdate->SetText(
            ranking->LastUpdatedAt
                ? FormatDate(Text::Reference(RankingTimePattern), Clock::LocalTime(*ranking->LastUpdatedAt))
                : Text::Reference(NoRankingYet));
    }

    void ShowRecords(std::vector<CharacterRankingRecord> records) {
        // Stored before the list is initialized, because OnGetItemByIndex reads from it.
        _records = std::move(records);
        ScrollListExt::Initialize(*_listView, int(_records.size()), Bind<&Self::OnGetItemByIndex>(this));
    }

    void Fill(RankingListItemView& row, const CharacterRankingRecord& record) const {
        // Null if the servers sent no profile for this character; the row then shows rank and
        // score without name or face.
        auto* const profile = FirstWith(_simples, &SimpleProfile::CharacterId, record.CharacterId);
        row.Setup(record, profile);
    }

    VirtualRow* OnGetItemByIndex(VirtualList& list, int index) {
        VirtualRow* const row = list.NewRow(0);
        // The row's template must carry a RankingListItemView. The index has to lie within
        // _records, as at() throws otherwise.
        Fill(Need(row->Object().Get<RankingListItemView>()), _records.at(size_t(index)));
        return row;
    }

    Ref<VirtualList> _listView;
    Ref<RankingListItemView> _ownItem;
    Ref<TextElement> _textLastUpdate;
    Ref<SceneObject> _noData, _notLoaded;

    std::vector<CharacterRankingRecord> _records;
    std::vector<SimpleProfile> _simples;
};
COMPONENT(CombatPowerRankingStationaryState);

}

}
