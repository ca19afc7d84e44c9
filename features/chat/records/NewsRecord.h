#pragma once

#include "features/chat/records/UnreadRecord.h"
#include "platform/scene/Singletons.h"
#include "world/mediators/menus/NewsMediator.h"

namespace Tovanel::UI {

// Whether an article has come out since the player last looked at the news. It is not saved.
class NewsRecord final : public SingletonComponent<NewsRecord>, public UnreadRecord<NewsRecord, bool> {
  public:
    // Marks the news as read; does nothing where there is no record.
    static void Get_Read();
    void Read() { SetUnread(false); }
    bool Unreads() const override { return _unread; }

    void OnCreated() override;

  private:
    void OnReceiveNewsArticlePublishNotify(std::optional<int64_t>) { SetUnread(true); }
    void SetUnread(bool unread);

    World::Receiver<World::NewsMediator> _news;
    bool _unread = false;
};

}
