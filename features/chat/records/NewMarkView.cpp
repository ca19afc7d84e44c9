/*
 * Switches a set of images on while the unread counts of the chosen kinds add up to more than
 * zero. On creation it subscribes to the records that its flags call for. Their listeners pass new
 * numbers to Set, which stores them and sets the images by the sum of all four counts. The
 * subscriptions are kept in _listening until the component is destroyed.
 */
#include <algorithm>

#include "features/chat/records/NewsRecord.h"
#include "features/chat/records/ReceivedInvitationRecords.h"
#include "features/chat/records/TalkRecord.h"
#include "platform/scene/ComponentFields.h"
#include "platform/ui/Graphic.h"

namespace Tovanel::UI {

namespace {

using World::TalkType;
using Ids = std::vector<int64_t>;

// A mark on a tab or button, seen while anything of the kinds that its template names is unread.
class NewMarkView final : public Component {
  public:
    void OnCreated() override {
        if (_enableInviteGroups)
            Listen<ReceivedGroupInvitationRecord>([this](const Ids& ids) { Set(_inviteGroups, ids.size()); });
        if (_enableInvitePartys)
            Listen<ReceivedPartyInvitationRecord>([this](const Ids& ids) { Set(_invitePartys, ids.size()); });
        if (_enablePartyTalk || _enableGroupTalk || _enableDirectTalk)
            Listen<TalkRecord>(Bind<&NewMarkView::OnReceiveTalkNotify>(this));
        if (_enableNews) Listen<NewsRecord>([this](const bool& unread) { Set(_news, unread); });
    }
    // The listeners hold this, so their subscriptions are given up with the component.
    void OnDestroyed() override { _listening.clear(); }

    FIELDS(AS(_imagesNewMark, "images"), AS(_enableInvitePartys, "invitePartys"),
           AS(_enableInviteGroups, "inviteGroups"), AS(_enablePartyTalk, "partyTalk"),
           AS(_enableGroupTalk, "groupTalk"), AS(_enableDirectTalk, "directTalk"), AS(_enableNews, "news"));

  private:
    template <class Record>
    void Listen(auto listener) {
        // A record that does not exist at this moment is not tried again, and its count stays 0.
        if (Record* const record = Record::Instance()) _listening.push_back(record->Listen(listener));
    }

    // The three kinds of talk share one subscription and one count, which is of rooms and not of
    // messages. Two unread party rooms and a group room give 2 if partyTalk is on and groupTalk is
    // off.
    void OnReceiveTalkNotify(const std::vector<World::TalkValue>& rooms) {
        const auto counts = [this](World::TalkValue room) {
            return (room.Type == TalkType::Party && _enablePartyTalk) ||
                   (room.Type == TalkType::Group && _enableGroupTalk) ||
                   (room.Type == TalkType::Direct && _enableDirectTalk);
        };
        Set(_talks, size_t(std::ranges::count_if(rooms, counts)));
    }

    // The first argument is one of the four count fields, and it must be written before Count sums
    // them. If the news goes to 0 while two talks are unread, the sum is 2 and the images stay on.
    void Set(size_t& count, size_t value) {
        count = value;
        for (const Ref<Graphic>& image : _imagesNewMark)
            if (image) image->SetEnabled(Count() > 0);
    }
    size_t Count() const { return _invitePartys + _inviteGroups + _talks + _news; }

    std::vector<Ref<Graphic>> _imagesNewMark;
    bool _enableInvitePartys = false, _enableInviteGroups = false, _enableNews = false;
    bool _enablePartyTalk = false, _enableGroupTalk = false, _enableDirectTalk = false;
    // Until the first Set the images are left as they were.
    size_t _invitePartys = 0, _inviteGroups = 0, _talks = 0, _news = 0;
    std::vector<Subscription> _listening;
};
COMPONENT(NewMarkView);

}

}
