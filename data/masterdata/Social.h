/*
 * Holds the rows for emotes, chat stamps, group icons and profile questions with their answers.
 * Rows refer to each other by number: an emote names its category and its kit, a stamp its
 * category, an answer its question. Emotes, stamps and answers can be listed by that number
 * through a RowsBy member that is told which field to compare. Emote kits are found through a
 * cache instead, which OnLoaded fills, so the lookup by race belongs after loading.
 */
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "data/masterdata/DataTable.h"
#include "data/masterdata/UnitParts.h"
#include "network/records/Characters.h"
#include "network/records/Decks.h"

namespace Data {

// Emotes with their categories, and the animation of each for each race.
struct EmotionTable : DataTable<EmotionTable> {
    struct Emotion {
        int32_t ID = 0;
        int32_t Category = 0;  // ID of an EmotionCategory
        std::string Icon;
        Types::EmotionLoopType LoopType{};
        int32_t VisualKitId = 0;  // ID of an EmotionKit
        FIELDS(ID, Category, Icon, LoopType, VisualKitId);
    };

    struct EmotionCategory {
        int32_t ID = 0;
        std::string Icon;
        FIELDS(ID, Icon);
    };

    // One way to perform an emote. A Race of None makes it the fallback for races without an entry
    // of their own.
    struct EmotionKitData {
        std::string EmotionKitPath;
        Types::Race Race{};
        float EmotionDuration = 0;
        FIELDS(EmotionKitPath, Race, EmotionDuration);
    };

    // The variants of one emote; ForRace picks among them, so their order matters when several
    // have the same race.
    struct EmotionKit {
        int32_t ID = 0;
        std::vector<EmotionKitData> EmotionKits;
        FIELDS(ID, EmotionKits);
    };

    std::vector<EmotionCategory> categories;
    std::vector<EmotionKit> emotionKits;
    std::vector<Emotion> items;
    FIELDS(categories, emotionKits, items);

    auto GetItems(int32_t category) const { return _ofCategory.All(items, category); }
    // How that race does it, or every race.
    const EmotionKitData* TryFindEmotionKitData(Types::Race race, int32_t id) const {
        // Two steps can fail, an unknown kit id and a kit with no entry for the race or for all
        // races; both give null.
        const EmotionKit* const kit = _emotionKitCache.Find(emotionKits, id);
        return kit ? ForRace(kit->EmotionKits, race) : nullptr;
    }
    // The base's own work is done first, as this method takes the place of the one in DataTable.
    // Then the kits are entered in the cache.
    void OnLoaded() {
        DataTable::OnLoaded();
        _emotionKitCache.Fill(emotionKits);
    }

  private:
    // Keyed by Category, not by ID, so one key can give several rows.
    RowsBy<Emotion, int32_t> _ofCategory{&Emotion::Category};
    // Belongs to emotionKits alone; Find is handed the same vector that Fill was given.
    DataCache _emotionKitCache;
};

// Chat stamps with their categories.
struct StampTable : DataTable<StampTable> {
    struct StampRecord {
        int32_t ID = 0;
        std::string Sprite;
        int32_t Category = 0;  // ID of a StampCategoryRecord
        FIELDS(ID, Sprite, Category);
    };

    struct StampCategoryRecord {
        int32_t ID = 0;
        std::string Sprite;
        FIELDS(ID, Sprite);
    };

    std::vector<StampRecord> items;
    std::vector<StampCategoryRecord> categories;
    FIELDS(items, categories);

    auto GetItems(int32_t category) const { return _ofCategory.All(items, category); }

  private:
    RowsBy<StampRecord, int32_t> _ofCategory{&StampRecord::Category};
};

// Icons that players choose from for a group.
struct GroupIconTable : DataTable<GroupIconTable> {
    struct GroupIconRecord {
        int32_t ID = 0;
        std::string Icon;
        FIELDS(ID, Icon);
    };

    std::vector<GroupIconRecord> items;
    FIELDS(items);
};

// Questions of the character profile.
struct ProfileQuestionTable : DataTable<ProfileQuestionTable> {
    struct QuestionRecord {
        int32_t ID = 0;
        // A limit on the answers whose questionId is the ID of this row.
        int32_t SelectableNum = 0;  // how many answers may be chosen
        std::string Sprite;
        std::string Name;
        FIELDS(ID, SelectableNum, Sprite, Name);
    };

    std::vector<QuestionRecord> items;
    FIELDS(items);
};

// Answers to choose from for each profile question.
struct ProfileAnswerTable : DataTable<ProfileAnswerTable> {
    struct AnswerRecord {
        int32_t ID = 0;
        int32_t questionId = 0;
        std::string Sprite;
        FIELDS(ID, questionId, Sprite);
    };

    std::vector<AnswerRecord> items;
    FIELDS(items);

    auto GetItems(int32_t questionId) const { return _ofQuestion.All(items, questionId); }

  private:
    RowsBy<AnswerRecord, int32_t> _ofQuestion{&AnswerRecord::questionId};
};

}
