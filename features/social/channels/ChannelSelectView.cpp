/*
 * Shows a window of channels to move to, with marks for fullness and the faces of followed and
 * recommended players. On start it requests the channel list, then fills the rows twice, first
 * from character ids alone and again when the profiles arrive. The filter toggles only choose
 * among models already built, without a new request. A click on a row leads through a confirming
 * dialog to the switch request. _list has to be filled before any models are built, since they are
 * made from it.
 */
#include "app/session/AccountAgent.h"
#include "app/session/ProcessingScreen.h"
#include "data/events/Notices.h"
#include "features/social/channels/ChannelModel.h"
#include "network/http/AccountEndpoints.h"
#include "network/tcp/FieldFamilies.h"
#include "network/tcp/ServerConnection.h"
#include "platform/core/Log.h"
#include "platform/ui/controls/Toggle.h"
#include "ui/framework/windows/ModalWindowViewBase.h"
#include "ui/widgets/FaceIconView.h"
#include "ui/widgets/UITextReference.h"
#include "ui/widgets/lists/GridLayoutListViewController.h"
#include "world/mediators/Answers.h"
#include "world/mediators/Asking.h"
#include "world/mediators/Provider.h"
#include "world/mediators/quests/QuestInprogressMediator.h"
#include "world/mediators/social/CharacterProfileCacheMediator.h"

namespace Tovanel::UI {

namespace {

using App::AccountAgent;
using Types::SimpleProfile;
using World::OrEmpty;

constexpr int32_t ConfirmDialog = 30020000, CancelButton = 30000000, ConfirmButton = 30010001;
constexpr int32_t FullNotification = 30000000, ErrorNotification = 30000001;
constexpr int32_t TitleText = 10010010, TitleInQuestText = 10010011;

// The face of somebody who is in a channel.
class CharacterView final : public Component {
  public:
    void Setup(const Types::Avatar& avatar, bool isFollow) {
        _faceIcon->Setup(avatar);
        _imageFollow->SetActive(isFollow);
    }

    FIELDS(_faceIcon, AS(_imageFollow, "followMark"));

  private:
    Ref<FaceIconView> _faceIcon;
    Ref<SceneObject> _imageFollow;
};

// A channel's row. The faces of those whom the player follows come first.
class ChannelView final : public ListViewItem<ChannelModel> {
  public:
    Delegate<void(const ChannelModel&)> OnClickAction;

    void Setup(const ChannelModel& src) override {
        ListViewItem::Setup(src);
        // The enum's value is the index, so the marks must be laid out as Full, Crowded, Vacant.
        for (size_t i = 0; i < _statusMarks.size(); ++i) _statusMarks[i]->SetActive(i == size_t(src.Status));
        _textId->Format(src.ChannelNumber);
        const size_t follows = src.Follows.size();
        // There may be more players than icons, and then the last ones are dropped. With 2
        // follows, 3 recommends and 4 icons, icons 0 and 1 take the follows with the mark, and
        // icons 2 and 3 take recommends 0 and 1.
        for (size_t i = 0; i < _characterIcons.size(); ++i) {
            const bool isUsed = i < follows + src.Recommends.size();
            _characterIcons[i]->Object().SetActive(isUsed);
            if (!isUsed) continue;
            const SimpleProfile& profile = i < follows ? src.Follows[i] : src.Recommends[i - follows];
            _characterIcons[i]->Setup(profile.Avatar, i < follows);
        }
    }

    void OnCreated() override {
        // Data() is read at the click, so the handler gets what the row holds then and not what it
        // held when it was made.
        Wire(_button, [this] { OnClickAction(Data()); });
    }

    FIELDS(_button, _statusMarks, _textId, _characterIcons);

  private:
    Ref<UIButton> _button;
    std::vector<Ref<SceneObject>> _statusMarks;  // by ChannelStatus
    Ref<UITextReferenceBind> _textId;
    std::vector<Ref<CharacterView>> _characterIcons;
};

class ChannelListViewController final
    : public KeepPositionGridLayoutViewController<ChannelModel, ChannelView> {};

class ChannelSelectFilterView final : public Component {
  public:
    Event<> OnFilterUpdated;

    ChannelFilter Filter() const {
        // Filled by position, so the order must be that of ChannelFilter's fields; all four are
        // bool and a swap would still compile.
        return {_followToggle->IsOn(), _recommendsToggle->IsOn(), _crowdedToggle->IsOn(),
                _vacantToggle->IsOn()};
    }

    void OnCreated() override {
        for (const auto& toggle : {_followToggle, _recommendsToggle, _crowdedToggle, _vacantToggle})
            toggle->Changed += [this](bool) { OnFilterUpdated.Raise(); };
    }

    FIELDS(_followToggle, _recommendsToggle, _crowdedToggle, _vacantToggle);

  private:
    Ref<Toggle> _followToggle, _recommendsToggle, _crowdedToggle, _vacantToggle;
};

// Lists the other channels of the field, and asks the server to move the player into one. It closes with
// "GoExit" when that is done, or when there is no list.
class ChannelSelectView final : public ModalWindowViewBase, public ICloseTriggerReceiver {
  public:
    bool IsInitialized() const override { return _isInitialized; }
    void OnCloseTriggered() override { CloseWindow(); }

    void OnCreated() override {
        _filterView->OnFilterUpdated += Bind<&ChannelSelectView::ApplySortSettings>(this);
        _controllerChannelList->BuildItemFunc = [this](const ChannelView& original, SceneObject& parent) {
            ChannelView* const row = Instantiate(original, &parent);
            row->OnClickAction = Bind<&ChannelSelectView::OnClickItem>(this);
            return row;
        };
    }

    void OnStart() override {
        // Both receivers are used by the routines that Open() sets going, so they are registered
        // before it.
        Register(_quest, _profiles);
        Start(Open());
    }

    FIELDS_AFTER(ModalWindowViewBase, _title, _sameField, _nowItemView, _filterView,
                 AS(_controllerChannelList, "channelList"), AS(_goZeroContentsText, "zeroContents"));

  private:
    Routine<> Open() {
        const Busy busy;
        _isInitialized = co_await Setup();
        if (_isInitialized) co_return;
        Events::NotifyNotLoaded();
        CloseWindow("GoExit");
    }

    // False when no answer comes in time or the server reports anything but success. Open() then
    // tells the player and closes the window.
    Routine<bool> Setup() {
        _masterAreaId = AccountAgent::CurrentMasterAreaId();
        Reply<const Network::ChannelSelectionListResponse&> reply;
        Network::ChannelSelectionListRequest(
            {AccountAgent::CurrentCharacterId(), AccountAgent::CurrentMasterFieldId()})
            .Send(reply.Callback());
        const auto response = co_await std::move(reply).Within(World::AnswerSeconds);
        if (!response) co_return false;
        if (const auto result = World::ResultOf(*response); result != Network::ResponseResult::Succeed) {
            Log::Error(Format("ChannelListRequest failed : {0}", result));
            co_return false;
        }
        _list = *response->Data;
        // Started and not awaited, so the window can open without waiting for the profiles. It
        // reads _list, which is why the copy above comes first.
        Start(ShowFaces());
        _sameField->SetActive(bool(_list.OwnChannel));
        _title->SetText(UiText::Format(UiTextType::UiCommunicationText,
                                       _quest->TryGetAcceptedQuestMasterId() ? TitleInQuestText : TitleText));
        co_return true;
    }

    // Nobody has to see them to change the channel.
    Routine<> ShowFaces() {
        std::vector<int64_t> ids;
        // Entries with an id and nothing else. ProfilesIn() leaves out whoever has no entry, so
        // without these the first pass would show no one in any channel, and the follow and
        // recommend filters would match nothing.
        std::vector<SimpleProfile> faceless;
        for (const auto& characters : {_list.FollowedCharacters, _list.RecommendedCharacters}) {
            for (const auto& character : OrEmpty(characters)) {
                ids.push_back(character.CharacterId);
                faceless.push_back({.CharacterId = character.CharacterId});
            }
        }
        ShowChannels(faceless);
        const auto profiles = co_await Ask(_profiles->RequestSimpleProfile, ids);
        // On failure the first pass stays on screen. On success the models are rebuilt, and a
        // player for whom the answer has no profile is no longer shown.
        if (profiles) ShowChannels(*profiles);
    }

    void ShowChannels(const std::vector<SimpleProfile>& profiles) {
        const auto modelOf = [&](const Types::Channel& channel) {
            ChannelModel model(channel, _list.MaximumNumberOfConnections);
            model.Follows = ProfilesIn(model, OrEmpty(_list.FollowedCharacters), profiles);
            model.Recommends = ProfilesIn(model, OrEmpty(_list.RecommendedCharacters), profiles);
            return model;
        };
        // Cleared because this runs a second time; otherwise each channel would be listed twice.
        _selectableRooms.clear();
        for (const Types::Channel& channel : OrEmpty(_list.Channels))
            if (channel.Source.Number != AccountAgent::CurrentChannelNumber())
                _selectableRooms.push_back(modelOf(channel));
        ApplySortSettings();
        if (_list.OwnChannel) _nowItemView->Setup(modelOf(*_list.OwnChannel));
    }

    // Follows the order of characters, not of profiles, so the order of the faces does not depend
    // on how the profiles come back.
    static std::vector<SimpleProfile> ProfilesIn(const ChannelModel& channel,
                                                 const std::vector<Types::CharacterWithPosition>& characters,
                                                 const std::vector<SimpleProfile>& profiles) {
        std::vector<SimpleProfile> found;
        for (const auto& character : characters) {
            auto* const profile = FirstWith(profiles, &SimpleProfile::CharacterId, character.CharacterId);
            if (profile && character.Position.ChannelNumber == channel.ChannelNumber)
                found.push_back(*profile);
        }
        return found;
    }

    // Listed() gets a copy, so _selectableRooms keeps all its channels and turning a toggle on
    // again brings them back.
    void ApplySortSettings() {
        _controllerChannelList->SetData(Listed(_selectableRooms, _filterView->Filter()));
        _goZeroContentsText->SetActive(_controllerChannelList->DataCount() == 0);
    }

    void OnClickItem(const ChannelModel& model) {
        // One choice at a time: clicks are ignored until the dialog has been answered and, if
        // confirmed, the request is done. Only the number is passed on, since the models may be
        // rebuilt meanwhile when the profiles arrive.
        if (!_choice.Running()) _choice.Start(*this, Choose(model.ChannelNumber));
    }

    Routine<> Choose(int32_t channelNumber) {
        using Code = Types::SwitchChannelResultCode;
        const int32_t button = co_await Events::DialogEvent::ShowAsync({
            .MasterDialogNotificationId = ConfirmDialog,
            .CommentFormatParameter = {channelNumber},
            .MasterButtonIds = {CancelButton, ConfirmButton},
            .DefaultButton = CancelButton,
            .AutoCloseWhenQuestEnd = true,
        });
        if (button != ConfirmButton) co_return;
        // Created after the dialog, so it covers the request and not the time the player takes to
        // decide.
        const Busy busy;
        const auto answer =
            co_await Network::GameServer::Instance().TeleportProtocol().SendSwitchChannelRequest(
                _masterAreaId, channelNumber);
        // No answer counts as BadRequest and so ends in ErrorNotification. Only Full has a notice
        // of its own; after either one the window stays open and another channel can be chosen.
        const Code code = answer ? *answer : Code::BadRequest;
        if (code == Code::Success) co_return CloseWindow("GoExit");
        Log::Error(Format("SwitchChannelRequest failed({0}).", code));
        Events::SimpleNotificationEvent::Post(code == Code::Full ? FullNotification : ErrorNotification);
    }

    Ref<TextElement> _title;
    Ref<SceneObject> _sameField, _goZeroContentsText;
    Ref<ChannelView> _nowItemView;
    Ref<ChannelSelectFilterView> _filterView;
    Ref<ChannelListViewController> _controllerChannelList;

    World::Receiver<World::QuestInprogressMediator> _quest;
    World::Receiver<World::CharacterProfileCacheMediator> _profiles;
    Network::ChannelSelectionList::ResponseData _list;
    // The channels before filtering, full ones included.
    std::vector<ChannelModel> _selectableRooms;
    int32_t _masterAreaId = 0;
    bool _isInitialized = false;
    RoutineSlot _choice;
};

COMPONENT(CharacterView);
COMPONENT(ChannelView);
COMPONENT(ChannelListViewController);
COMPONENT(ChannelSelectFilterView);
COMPONENT(ChannelSelectView);

}

}
