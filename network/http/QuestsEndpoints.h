/*
 * Describes the calls that fetch quest groups, their summaries, and the conditions for accepting
 * and releasing a quest. Groups are asked for by map and summaries by category, both for one
 * character. The two condition calls take one quest at a time, so a list of quests needs a request
 * for each.
 */
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "network/http/Endpoint.h"
#include "network/records/Quests.h"

namespace Network {

struct QuestGroupList {
    static constexpr const char* Uri = "/quest/group/list";
    struct Arguments {
        int64_t CharacterId = 0;
        int64_t MasterQuestMapId = 0;
        FIELDS(CharacterId, MasterQuestMapId);
    };
    struct ResponseData {
        std::optional<std::vector<Types::QuestGroup>> QuestGroups;
        /* None is kept apart from an id of 0, so test it before comparing it with a quest. */
        std::optional<int64_t> LastClearedMasterQuestId;
        FIELDS(QuestGroups, LastClearedMasterQuestId);
    };
    /* Two errors of its own come after the common 0 to 5. A header with 1001 gives BeforeEvent
       here, while an endpoint with only the common ones gives none for it. */
    ENUM(Error, COMMON_ERRORS, (BeforeEvent, 1001), (RandomQuestLotteryRequiredAtLeast, 1002));
};
ENDPOINT(QuestGroupList);

struct QuestGroupSummaryList {
    static constexpr const char* Uri = "/quest/group_summary/list";
    struct Arguments {
        int64_t CharacterId = 0;
        Types::QuestGroupCategory QuestGroupCategory{};
        FIELDS(CharacterId, QuestGroupCategory);
    };
    struct ResponseData {
        std::optional<std::vector<Types::QuestGroupSummary>> QuestGroupSummaries;
        FIELDS(QuestGroupSummaries);
    };
    ENUM(Error, COMMON_ERRORS);
};
ENDPOINT(QuestGroupSummaryList);

/* Declares no Error, so judge its response by GetResult; a call of ErrorCode() does not compile. */
struct QuestAcceptanceConditionGet {
    static constexpr const char* Uri = "/quest/acceptance_condition/get";
    struct Arguments {
        int64_t CharacterId = 0;
        int64_t MasterQuestId = 0;
        FIELDS(CharacterId, MasterQuestId);
    };
    struct ResponseData {
        std::shared_ptr<Types::QuestAcceptanceCondition> QuestAcceptanceCondition;
        FIELDS(QuestAcceptanceCondition);
    };
};
ENDPOINT(QuestAcceptanceConditionGet);

/* Also without an Error. Its arguments are those of QuestAcceptanceConditionGet, but the types do
   not convert into each other. */
struct QuestReleaseConditionGet {
    static constexpr const char* Uri = "/quest/release_condition/get";
    struct Arguments {
        int64_t CharacterId = 0;
        int64_t MasterQuestId = 0;
        FIELDS(CharacterId, MasterQuestId);
    };
    struct ResponseData {
        std::shared_ptr<Types::QuestReleaseCondition> QuestReleaseCondition;
        FIELDS(QuestReleaseCondition);
    };
};
ENDPOINT(QuestReleaseConditionGet);

}
