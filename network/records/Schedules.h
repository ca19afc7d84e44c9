#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "platform/core/Enum.h"
#include "platform/core/Fields.h"

namespace Types {

ENUM(DayOfWeek, (Sunday, 0), (Monday, 1), (Tuesday, 2), (Wednesday, 3), (Thursday, 4), (Friday, 5),
     (Saturday, 6));

// Hours of a day, as hh:mm:ss. A close before the open falls on the next day.
struct EventScheduleOpenPeriod {
    std::optional<std::string> OpenTime;
    std::optional<std::string> CloseTime;
    FIELDS(OpenTime, CloseTime);
};

// Open from start to end, within the hours and on the days of the week that it names.
struct EventSchedule {
    int64_t StartAt = 0;
    int64_t EndAt = 0;
    std::vector<EventScheduleOpenPeriod> OpenPeriods;
    std::vector<Types::DayOfWeek> DayOfWeek;
    bool NoticeDisplay = false;
    FIELDS(StartAt, EndAt, OpenPeriods, DayOfWeek, NoticeDisplay);
};

ENUM(ContentStopState, (Opened, 0), (Closed, 1));

// Whether something is stopped for now.
struct ContentStop {
    Types::ContentStopState ContentStopState{};
    FIELDS(ContentStopState);
};

// Parts of the game that open one by one.
ENUM(ContentCategory, (FoodCreate, 0), (FoodRecipe, 1), (QuestEvent, 2), (GachaMenu, 3), (JobIcon, 4),
     (ShopMenu, 5), (QuestBoardClick, 6));

ENUM(SealReason, (NotReleased, 0));

// A part of the game that is still closed to the character.
struct SealContent {
    Types::ContentCategory ContentCategory{};
    Types::SealReason SealReason{};
    FIELDS(ContentCategory, SealReason);
};

// The step that the account has reached.
ENUM(TutorialProgress, (Unstarted, 0), (SkitDescTheWorld, 10), (TutorialQuestMap, 20), (TutorialQuest, 30),
     (ProcCharaMake, 40), (SkitDescTheWorldV2, 43), (TutorialQuestMapV2, 46), (TutorialQuestV2, 49),
     (SkitDescHunter, 50), (TutorialCommunication, 60), (ProcAssetsDownload, 70), (SkitDescPortCity, 80),
     (SkitDescGuild, 90), (Completed, 100));

struct Maintenance {
    std::string Title;
    std::string Description;
    int64_t StartAt = 0;
    std::optional<int64_t> EndAt;
    std::string AnnounceUrl;
    FIELDS(Title, Description, StartAt, EndAt, AnnounceUrl);
};

// The head of every HTTP answer; error code 0 is success.
struct ResponseHeader {
    int64_t ErrorCode = 0;
    std::string ErrorMessage;
    std::optional<Types::Maintenance> Maintenance;
    int64_t Version = 0;
    FIELDS(ErrorCode, ErrorMessage, Maintenance, Version);
};

}
