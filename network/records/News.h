/*
 * Carries what the player is told: news articles, running messages and the switches for
 * notifications. A message without an end is possible for an article, whose end is optional, but
 * not for a telop.
 */
#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "platform/core/Enum.h"
#include "platform/core/Fields.h"

namespace Types {

ENUM(NewsLinkOpenWay, (Webview, 1), (Browser, 2));
ENUM(NewsPriority, (Normal, 0), (Pinned, 100));

struct NewsArticle {
    int64_t Id = 0;
    std::string Icon;
    std::string Title;
    std::string Message;
    int64_t PublishedAt = 0;
    std::optional<int64_t> PublishedEndAt;
    std::string ImageUrl;
    std::string LinkUrl;
    // The enum has no name for 0, so an absent value is the way to say that no way of opening was
    // given.
    std::optional<NewsLinkOpenWay> LinkOpenWay;
    NewsPriority Priority{};
    FIELDS(Id, Icon, Title, Message, PublishedAt, PublishedEndAt, ImageUrl, LinkUrl, LinkOpenWay, Priority);
};

ENUM(TelopPriority, (Scheduled, 10), (Realtime, 100));

// A message that runs across the screen.
struct TelopArticle {
    int64_t Id = 0;
    std::string Message;
    int64_t PublishedAt = 0;
    int64_t PublishedEndAt = 0;
    // Starts as 0, which TelopPriority does not name, so a sender has to set it.
    TelopPriority Priority{};
    FIELDS(Id, Message, PublishedAt, PublishedEndAt, Priority);
};

// Categories for outside the game begin at 101, with no counterpart there for the party chat.
ENUM(NotificationSettingCategory, (FolloweeInGame, 1), (GroupChatInGame, 2), (PartyGroupChatInGame, 3),
     (FolloweeOutsideGame, 101), (GroupChatOutsideGame, 102));

struct NotificationSetting {
    NotificationSettingCategory SettingCategory{};
    bool CanReceive = false;
    FIELDS(SettingCategory, CanReceive);
};

// The system of a device that gets push notifications.
ENUM(PushPlatform, (Ios, 0), (Android, 1), (Etc, 99));

}
