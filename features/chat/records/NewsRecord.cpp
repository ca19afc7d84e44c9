/*
 * Raises the unread flag when an article is published and lowers it when the news is read;
 * listeners are notified when the flag changes, not when it is set again.
 */
#include "features/chat/records/NewsRecord.h"

#include "platform/scene/ComponentFields.h"

namespace Tovanel::UI {

COMPONENT(NewsRecord);

void NewsRecord::OnCreated() {
    SingletonComponent::OnCreated();
    _news.Register();
    _news.Hear(&World::NewsMediator::NotifyNewsArticlePublish,
               Bind<&NewsRecord::OnReceiveNewsArticlePublishNotify>(this));
}

void NewsRecord::Get_Read() {
    if (NewsRecord* const record = Instance()) record->Read();
}

void NewsRecord::SetUnread(bool unread) {
    if (std::exchange(_unread, unread) != unread) Notify();
}

}
