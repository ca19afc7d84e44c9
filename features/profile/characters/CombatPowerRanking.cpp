#include "app/session/AccountAgent.h"
#include "app/session/ProcessingScreen.h"
#include "data/events/Notices.h"
#include "platform/core/Date.h"
#include "platform/text/TextElement.h"
#include "platform/ui/Plate.h"
#include "platform/ui/controls/VirtualList.h"
#include "ui/cards/UiCommonText.h"
#include "ui/framework/windows/ModalWindowViewBase.h"
#include "ui/framework/windows/OpenWindow.h"
#include "ui/widgets/FaceIconView.h"
#include "world/mediators/Asking.h"
#include "world/mediators/social/CharacterProfileCacheMediator.h"
#include "world/mediators/social/RankingMediator.h"

namespace Tovanel::UI {

namespace {

using Types::CharacterRankingRecord, Types::SimpleProfile;
using Text = UiCommunicationText;

enum RankingTextId : int32_t {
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
        int32_t start = 0, end = 0, index = 0;
        Shades medal;
        FIELDS(start, end, index, medal);
    };

    void OnCreated() override {
        Wire(Object().Get<UIButton>(),
             WhileAlive(*this, [this] { ShowWindow("CharacterProfileUI", nullptr, _characterId); }));
    }

    void Setup(const CharacterRankingRecord& record, const SimpleProfile* profile) {
        _characterId = record.CharacterId;
        _textName->SetText(profile ? profile->CharacterName : "");
        if (profile) {
            _viewFaceIcon->Setup(profile->Avatar);
        } else {
            _viewFaceIcon->Unsetup();
        }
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
    void OnStart() override { Start(Setup()); }
    bool IsInitialized() const override { return _listView->IsInitialized(); }
    void OnCloseTriggered() override { CloseWindow(); }

    FIELDS_AFTER(ModalWindowViewBase, _listView, _ownItem, AS(_textLastUpdate, "lastUpdate"), _noData);

  private:
    Routine<> Setup() {
        const Busy busy;
        World::Receiver<World::RankingMediator> rankings;
        rankings.Register();
        const auto ranking =
            co_await Ask(rankings->RequestRankingCharacterGet, Types::CharacterRankingKind::DailyOverallPower)
                .Within(World::AnswerSeconds);
        if (!ranking) Events::NotifyNotLoaded();
        const bool hasData = ranking &&
                             ranking->ResultCode == Types::RankingCharacterGetResultCode::Success &&
                             co_await LoadProfiles(ranking->Leaderboard);
        if (hasData) _records = ranking->Leaderboard;

        _noData->SetActive(!hasData);
        _listView->Init(int(_records.size()), Bind<&Self::OnGetItemByIndex>(this));
        _ownItem->Object().SetActive(hasData && ranking->Ranking);
        if (hasData && ranking->Ranking) Fill(*_ownItem, *ranking->Ranking);
        _textLastUpdate->SetText(
            ranking && ranking->LastUpdatedAt
                ? FormatDate(Text::Reference(RankingTimePattern), Clock::LocalTime(*ranking->LastUpdatedAt))
                : Text::Reference(NoRankingYet));
    }

    Routine<bool> LoadProfiles(std::vector<CharacterRankingRecord> records) {
        std::vector<int64_t> ids;
        for (const CharacterRankingRecord& record : records) ids.push_back(record.CharacterId);
        ids.push_back(App::AccountAgent::CurrentCharacterId());
        World::Receiver<World::CharacterProfileCacheMediator> cache;
        cache.Register();
        const auto profiles = co_await Ask(cache->RequestSimpleProfile, ids).Within(World::AnswerSeconds);
        if (profiles) _simples = *profiles;
        co_return bool(profiles);
    }

    void Fill(RankingListItemView& row, const CharacterRankingRecord& record) const {
        auto* const profile = FirstWith(_simples, &SimpleProfile::CharacterId, record.CharacterId);
        row.Setup(record, profile);
    }

    VirtualRow* OnGetItemByIndex(VirtualList& list, int index) {
        VirtualRow* const row = list.NewRow(0);
        Fill(Need(row->Object().Get<RankingListItemView>()), _records.at(size_t(index)));
        return row;
    }

    Ref<VirtualList> _listView;
    Ref<RankingListItemView> _ownItem;
    Ref<TextElement> _textLastUpdate;
    Ref<SceneObject> _noData;

    std::vector<CharacterRankingRecord> _records;
    std::vector<SimpleProfile> _simples;
};
COMPONENT(CombatPowerRankingStationaryState);

}

}
