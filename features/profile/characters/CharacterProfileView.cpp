/*
 * Shows the profile of one character in a modal window, with panels for relation and party and a
 * button to warp there. SetCharacterId starts TurnTo, which commits the relation of the character
 * before, clears the window and loads profile, party and relation side by side. _target says whom
 * the window is about now; LoadProfile compares against it to drop answers that come too late. The
 * figure follows in a routine of its own, once the rest is ready. Close stops these routines,
 * waits for a teleport that is under way and commits the relation before the window goes.
 */
#include "app/session/AccountAgent.h"
#include "app/session/ProcessingScreen.h"
#include "features/equipment/avatar/AvatarPreviewRenderObject.h"
#include "features/profile/characters/BackToField.h"
#include "features/profile/characters/FriendWarp.h"
#include "features/profile/characters/ProfilePartyView.h"
#include "features/profile/characters/ProfileRelationView.h"
#include "features/profile/characters/ProfileViews.h"
#include "foundation/EventBus.h"
#include "network/SystemEvents.h"
#include "platform/core/Waits.h"
#include "ui/cards/UiCommonText.h"
#include "ui/framework/windows/CharacterIdTransition.h"
#include "ui/framework/windows/ModalWindowViewBase.h"
#include "ui/framework/windows/SaveBeforeQuitting.h"
#include "ui/widgets/input/UISearchId.h"
#include "world/mediators/Asking.h"
#include "world/mediators/equipment/AvatarDataConverter.h"
#include "world/mediators/social/CharacterProfileCacheMediator.h"

namespace Tovanel::UI {

namespace {

using App::AccountAgent;

// Another character's profile. It can be given a second character while it is open.
class CharacterProfileView final : public ModalWindowViewBase,
                                   public ICloseTriggerReceiver,
                                   public ICharacterIdSet {
    using Self = CharacterProfileView;

  public:
    void OnCreated() override {
        WireRoutine(_warpButton, Bind<&Self::OnClickWarp>(this));
        _party->OnBackToParty = Bind<&Self::OnCloseTriggered>(this);
        _party->OnOutdated = Bind<&Self::ReadAnew>(this);
    }

    void OnStart() override {
        _profiles.Register();
        // Close waits for this flag, so the teleport's completion is what lets a window closed
        // during a warp go.
        _teleport = App::SystemEvents::Get().OnTeleportCompleted.Add(
            WhileAlive(*this, [this] { _awaitsTeleport = false; }));
        _quitting = SaveBeforeQuitting(*this, Bind<&ProfileRelationView::Commit>(_relation.Get()));
    }

    void OnEnd() override {
        _profiles.Unregister();
        _teleport.End();
        _quitting.End();
    }

    bool IsInitialized() const override { return _isInitialized; }

    void SetCharacterId(int64_t id) override {
        // The same character is not loaded twice, and a window that is closing takes no new one.
        if (id != _target.CharacterId && !_closing.Running()) _setup.Start(*this, TurnTo(id));
    }

    void OnCloseTriggered() override {
        // The close trigger and the party's way back both come here; the check keeps a second one
        // from starting Close again.
        if (!_closing.Running()) _closing.Start(*this, Close());
    }

    FIELDS_AFTER(ModalWindowViewBase, _preview, _nameText, AS(_viewStatus, "status"), _searchId, _commentText,
                 _noComment, _unread, _questions, _relation, _party, _warpButton, _warpText,
                 _questConditionWindow);

  private:
    // Building the figure would make the window's entrance stutter.
    static constexpr double FigureDelaySeconds = 1;

    Routine<> TurnTo(int64_t characterId) {
        const Busy busy;
        // What was switched for the one before is his.
        co_await _relation->Commit();
        Clear(characterId);
        co_await World::InTime(_loading.Start(*this, Load()));
        // Shown if no profile has come by now. Show hides it again when one arrives later, for
        // example through ReadAnew.
        _unread->SetActive(!_isRead);
        // Set even when the loading failed, so the window still opens, with the unread mark in
        // place of the profile. ShowFigure waits for it as well.
        _isInitialized = true;
    }

    // Rereads only the profile, not party or relation, in a slot apart from the first loading.
    void ReadAnew() { _reading.Start(*this, LoadProfile()); }

    Routine<> Load() { co_await All(LoadProfile(), _party->Load(), _relation->Load()); }

    Routine<> LoadProfile() {
        // Kept because _target can change during the wait. If the window is opened for 7 and
        // turned to 9 before the answer for 7 comes, 7 no longer matches and the answer is
        // dropped.
        const int64_t id = _target.CharacterId;
        const auto profile =
            co_await Ask(_profiles->RequestCharacterProfileGet, AccountAgent::CurrentCharacterId(), id);
        if (!profile || id != _target.CharacterId) co_return;
        Show(*profile);
        const auto look = World::AvatarDataConverter::BuildCharacterViewInformation(profile->Avatar);
        // Reading the same profile again leaves a figure with an unchanged avatar alone instead of
        // building it anew.
        if (_look && _look->IsSameAvatar(look)) co_return;
        _look = look;
        _figure.Start(*this, ShowFigure());
    }

    Routine<> ShowFigure() {
        co_await Until([this] { return _isInitialized; });
        co_await Seconds(FigureDelaySeconds);
        _preview->UpdateCharacter(*_look, true);
    }

    // Nothing of the character before may be taken for this one's, whichever answers fail to come.
    void Clear(int64_t characterId) {
        // Stopped before _look is reset, because ShowFigure dereferences _look after its waits.
        _figure.Stop();
        _preview->HideCharacter();
        _look.reset();
        // Assigns the whole value, so login state and quests of the character before fall back to
        // their defaults.
        _target = {.CharacterId = characterId};
        _isRead = false;
        _relation->Reset(characterId);
        _party->Reset(characterId);
        _viewStatus->Clear();
        _searchId->Apply("");
        _questions->Show({});
        for (const Ref<TextElement>& text : {_nameText, _commentText}) text->SetText("");
        _warpText->SetText(UnknownText());
        _noComment->SetActive(false);
        _unread->SetActive(false);
        _warpButton->SetInteractable(false);
    }

    void Show(const World::CharacterProfileGetResponseData& profile) {
        _isRead = true;
        _unread->SetActive(false);
        _party->SetCharacter({profile.Name, profile.IsLoggedIn});
        _target.IsLoggedIn = profile.IsLoggedIn;
        _target.QuestId = profile.AcceptingQuestMasterId;
        // Show can run again for the same character, so an earlier drawn quest must go first. It
        // is kept only beside an accepted quest and from 1 upwards; with 0 it stays empty.
        _target.LottedQuestId.reset();
        if (_target.QuestId && profile.LottedMasterQuestId >= 1)
            _target.LottedQuestId = profile.LottedMasterQuestId;
        _warpText->SetText(_target.Text());
        // No warp to a character who is logged out, nor to the player's own.
        _warpButton->SetInteractable(profile.IsLoggedIn &&
                                     _target.CharacterId != AccountAgent::CurrentCharacterId());
        _nameText->SetText(profile.Name);
        _viewStatus->Show(profile);
        _searchId->Apply(profile.SearchCode);
        _commentText->SetText(profile.Comment);
        _noComment->SetActive(profile.Comment.empty());
        _questions->Show(ProflieAnswerModelExt::ToModels(profile.ProfileAnswers));
    }

    Routine<> OnClickWarp() {
        // Called with true before the servers are asked and with false if no teleport will follow.
        // The window may be gone by then, hence WhileAlive.
        const auto expectTeleport = WhileAlive(*this, [this](bool comes) { _awaitsTeleport = comes; });
        if (co_await FriendWarp::WarpRoutine(_target, _questConditionWindow, expectTeleport))
            co_return Foundation::EventBus::Post(BackToFieldEvent{});
        // The other may have gone on since his profile was read.
        ReadAnew();
    }

    Routine<> Close() {
        const Waiting waiting;
        // Stopped before the figure is released, so that none of them can put it back or fill a
        // window that is going.
        for (RoutineSlot* running : {&_setup, &_loading, &_reading, &_figure}) running->Stop();
        co_await Until([this] { return !_awaitsTeleport; });
        _preview->ReleaseCharacter();
        co_await _relation->Commit();
        CloseWindow();
    }

    Ref<AvatarPreviewRenderObject> _preview;
    Ref<TextElement> _nameText, _commentText, _warpText;
    Ref<SceneObject> _noComment, _unread;
    Ref<ProfileStatusView> _viewStatus;
    Ref<UISearchId> _searchId;
    Ref<QuestionListView> _questions;
    Ref<ProfileRelationView> _relation;
    Ref<ProfilePartyView> _party;
    Ref<UIButton> _warpButton;
    Door _questConditionWindow;

    World::Receiver<World::CharacterProfileCacheMediator> _profiles;
    Subscription _teleport, _quitting;
    Whereabouts _target;
    std::optional<World::CharacterAvatarInformation> _look;  // of the figure
    bool _isInitialized = false, _isRead = false, _awaitsTeleport = false;
    RoutineSlot _setup, _loading, _reading, _figure, _closing;
};
COMPONENT(CharacterProfileView);

}

}
