#pragma once

#include "features/social/DescriptionOrders.h"
#include "features/social/characters/CharacterListWindow.h"
#include "features/social/characters/CharacterLists.h"
#include "features/social/circles/CircleSheet.h"
#include "features/social/circles/Circles.h"
#include "world/mediators/talk/TalkAgencyMediator.h"

namespace Tovanel::UI {

// Shows a party or a group as the servers have it when the window opens, with the buttons that fit how the
// player stands to it. Members see who comes and goes meanwhile.
class CircleDescription : public CharacterListWindow,
                          public IGroupIconIdGet,
                          public IGroupIconIdSet,
                          public IInviteOrderGet {
  public:
    int32_t GetGroupIconId() final { return _offeredIcon = _sheet->Icon(); }
    void SetGroupIconId(int32_t src) final;
    InviteOrder GetInviteOrder() final { return {_id, _sheet->Name(), _listModel, {}}; }

    void OnCreated() final;

    FIELDS_AFTER(CharacterListWindow, AS(_toSelectGroupIcon, "toIcon"), AS(_toCollectPlayer, "toInvite"),
                 _sheet, AS(_characterListController, "characterList"), _capacityText, _captions, _addButton,
                 _leaveButton, _acceptButton, _rejectButton);

  protected:
    using Relation = PartyDescriptionOrder::Relation;
    struct Circle {
        int64_t Id = 0;
        std::string Name, Comment;
        int32_t IconId = 0;
    };

    explicit CircleDescription(const CircleKind& kind) : _kind(kind) {}

    Routine<> Setup(Circle circle, std::vector<int64_t> memberIds, Relation relation);
    // The buttons that fit, and what it asks or says. Who can't join reads why in place of the question.
    // Nothing closes or moves then: his tap would meet something else.
    void ApplyRelation(Relation relation, std::optional<int32_t> whyNoJoining);
    // After another member has changed it.
    void Renew(const Circle& circle);
    // Asks how it is by now.
    virtual Routine<> RenewQuietly() = 0;
    // Quietly: whose profiles don't come are asked for next time.
    Routine<> RenewMembers(std::vector<int64_t> ids);
    void CloseWith(int32_t notificationId);

    virtual void OnClickCharacter(int64_t characterId) { ToProfile(characterId); }
    // What is absent stays as it is.
    virtual Routine<std::optional<Circle>> AskUpdate(std::optional<std::string> comment,
                                                     std::optional<int64_t> iconId) = 0;
    virtual Routine<bool> AskLeave() = 0;
    virtual Routine<bool> AskReject() = 0;
    // The notification that says why not; none for a success.
    virtual Routine<std::optional<int32_t>> AskJoin() = 0;

    std::optional<int32_t> JoinFailureOf(const auto& answer) const {
        if (answer) return {};
        return NotificationOf(answer.Error(), _kind.FirstJoinFailure).value_or(_kind.FirstJoinFailure);
    }

    const CircleKind& _kind;

  private:
    void SetMembers(const std::vector<int64_t>& ids);
    Routine<> LoadMembers(std::vector<int64_t> ids, bool isQuiet = false);
    void OnReceiveTalkNotify(World::TalkValue room, const World::ChatSubstance& line);
    Routine<> OnGroupCommentChanged(std::string text);
    Routine<> UpdateRoutine(std::optional<std::string> comment, std::optional<int64_t> iconId);
    Routine<> LeaveRoutine();
    Routine<> AcceptRoutine();
    Routine<> RejectRoutine();

    // Where there is no door to the icons, the icon stays.
    UITransitionDestination _toSelectGroupIcon, _toCollectPlayer;
    Ref<CircleSheet> _sheet;
    Ref<CharacterListViewController> _characterListController;
    Ref<UITextReferenceBind> _capacityText;
    // Each with the mask of who reads it: 1 members, 2 everybody else.
    std::vector<UITextReference::BindStringId> _captions;
    Ref<UIButton> _addButton, _leaveButton, _acceptButton, _rejectButton;

    int64_t _id = -1;
    bool _isJoining = false;
    // To choose another in its place.
    int32_t _offeredIcon = 0;
    // Without names until their profiles have come.
    CharacterList _listModel;
    World::Receiver<World::TalkAgencyMediator> _talk;
    RoutineSlot _renewing;
};

}
