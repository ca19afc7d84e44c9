/*
 * Gives out single values of the game's data by key, and turns known keys into named accessors. A
 * getter such as GetInt asks its TryGet partner, which searches one of four lists through that
 * list's own index; Get then hands on the value, or logs the key and hands on a zero value. Two
 * macros build the accessors on these getters: one looks up at each call, the other keeps the
 * first answer in the table object. The lists therefore have to be loaded before the first
 * accessor is called.
 */
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "data/masterdata/DataTable.h"

namespace Data {

// Single values by their keys, in four lists: one key may stand in several. Texts have keys of their own
// kind. The log tells of a key that is not there; the answer is then 0 or the empty text.
template <class TextKey>
class ParameterTable {
  public:
    // One row of a list. The key type is open because texts may be keyed by number: in
    // ParameterTable<int32_t> a text has an int32_t key, while numbers and ids still go by
    // strings.
    template <class KeyType, class ValueType>
    struct Parameter {
        KeyType Key{};
        ValueType Value{};
        FIELDS(Key, Value);
    };
    using IntRecord = Parameter<std::string, int32_t>;
    using FloatRecord = Parameter<std::string, float>;
    using StringRecord = Parameter<TextKey, std::string>;
    using KeyOfText = std::conditional_t<std::is_same_v<TextKey, std::string>, std::string_view, TextKey>;

    // Int and id rows have the same type but are searched apart. A key that stands only in idItems
    // is missing for GetInt, so the kind named in an accessor decides where its value is looked
    // for.
    std::vector<IntRecord> intItems;
    std::vector<FloatRecord> floatItems;
    std::vector<IntRecord> idItems;
    std::vector<StringRecord> stringItems;

    // The middle argument only names the value's type in the log, as in "Failed to load Int32 key:
    // DRAW_COST". GetId passes Int32 too, so that line does not tell an int from an id.
    int32_t GetInt(std::string_view key) const { return Get(TryGetInt(key), "Int32", key); }
    float GetFloat(std::string_view key) const { return Get(TryGetFloat(key), "Single", key); }
    int32_t GetId(std::string_view key) const { return Get(TryGetId(key), "Int32", key); }
    // The text is not copied: the reference leads into stringItems or to the shared empty text, so
    // do not hold it across a change of that list.
    const std::string& GetString(KeyOfText key) const { return Get(TryGetString(key), "String", key); }

    // None, and no line in the log.
    const int32_t* TryGetInt(std::string_view key) const { return Value(_ints.First(intItems, key)); }
    const float* TryGetFloat(std::string_view key) const { return Value(_floats.First(floatItems, key)); }
    const int32_t* TryGetId(std::string_view key) const { return Value(_ids.First(idItems, key)); }
    const std::string* TryGetString(KeyOfText key) const { return Value(_strings.First(stringItems, key)); }

    // Expects the lists to be filled. Each is checked by itself, so a key that stands in both
    // intItems and idItems is no duplicate.
    void OnLoaded() {
        _ints.LogDuplicates(intItems);
        _floats.LogDuplicates(floatItems);
        _ids.LogDuplicates(idItems);
        _strings.LogDuplicates(stringItems);
    }

  private:
    // Turns a row into a pointer to its value and passes null on, so that callers can tell a
    // missing row from a stored 0.
    template <class Item>
    static auto Value(const Item* item) {
        return item ? &item->Value : nullptr;
    }
    template <class T, class Key>
    static const T& Get(const T* found, const char* kind, const Key& key) {
        // A reference is returned, so the fallback must outlive the call. The empty braces make it
        // 0 for numbers and the empty text for strings.
        static const T none{};
        if (!found) LogMissing(kind, key);
        return found ? *found : none;
    }
    // Defined in the source file, which instantiates the template for std::string and int32_t. A
    // table with another kind of text key needs its own line there, or it does not link.
    static void LogMissing(const char* kind, std::string_view key);
    static void LogMissing(const char* kind, int32_t key) { LogMissing(kind, std::to_string(key)); }

    // Each index goes with one list. _ints and _ids have the same type, so the compiler would not
    // notice one being given the other's list.
    RowsBy<IntRecord, std::string> _ints{&IntRecord::Key}, _ids{&IntRecord::Key};
    RowsBy<FloatRecord, std::string> _floats{&FloatRecord::Key};
    RowsBy<StringRecord, TextKey> _strings{&StringRecord::Key};
};

// The kind is pasted onto Get: PARAMETER(Int, DrawCost, "DRAW_COST") makes DrawCost(), which
// returns GetInt("DRAW_COST"). decltype(auto) keeps the reference of GetString, where plain auto
// would copy the text.
#define PARAMETER(Kind, Accessor, key) \
    decltype(auto) Accessor() const { return Get##Kind(key); }

// Asked for all the time: looked up once.
#define KEPT_PARAMETER(Kind, Accessor, key)             \
    int32_t Accessor() const {                          \
        if (!_##Accessor) _##Accessor = Get##Kind(key); \
        return *_##Accessor;                            \
    }                                                   \
    mutable std::optional<int32_t> _##Accessor;

// The game's tunable numbers: speeds, limits, volumes, frame rates, well-known ids.
struct CommonParametersTable : ParameterTable<std::string> {
    FIELDS(intItems, floatItems, idItems, stringItems);

    // Kept accessors also keep the 0 of a missing key, with one line in the log, while the others
    // look up and log each time. Kept values are int32_t, so a Float or Percent would lose its
    // fraction.
    PARAMETER(Float, DefaultCharacterMoveSpeed, "DEFAULT_PLAYER_VELOCITY")
    KEPT_PARAMETER(Id, DefaultMasterAreaId, "DEFAULT_TELEPORT_AREA")
    KEPT_PARAMETER(Id, DownloadWaitingMasterAreaId, "DOWNLOAD_WAITING_AREA_V2")
    PARAMETER(Int, DrawCost, "DRAW_COST")
    PARAMETER(Int, MaxAnimaCount, "MAX_ANIMA_COUNT")
    PARAMETER(Float, MentionTextFeedSpeed, "MENTION_TEXT_FEED_SPEED")
    PARAMETER(Float, MentionTextWaitDuration, "MENTION_TEXT_WAIT_DURATION")
    PARAMETER(Int, PlayerMaxMp, "PLAYER_MAX_MP")
    PARAMETER(String, StarterCharacterName, "STARTER_CHARACTER_NAME")
    KEPT_PARAMETER(Id, ReviewGuidanceQuestId, "REVIEW_GUIDANCE_QUEST_ID")
    KEPT_PARAMETER(Int, TouchBlockerDefaultTimeoutSec, "TOUCH_BLOCKER_TIMEOUT_SEC")
    PARAMETER(Percent, DefaultMusicVolumeRatio, "DEFAULT_MUSIC_VOLUME")
    PARAMETER(Percent, DefaultEffectVolumeRatio, "DEFAULT_EFFECT_VOLUME")
    PARAMETER(Percent, DefaultVoiceVolumeRatio, "DEFAULT_VOICE_VOLUME")
    PARAMETER(Int, DefaultFpsLevel, "DEFAULT_CLIENT_FRAME_RATE_LEVEL")
    PARAMETER(Fps, FpsInFullScreenGUI, "CLIENT_FRAME_RATE_IN_FULL_SCREEN_GUI")
    PARAMETER(Id, NoviceJobId, "NOVICE_JOB_ID")
    KEPT_PARAMETER(Int, DropProductionMaxNum, "TICKET_DROP_PRODUCTION_MAX_NUM")

    int32_t TitleMusicTrackId() const;
    // Both ids are kept after their first lookup, which makes this cheap to ask often. A missing
    // key makes its id 0, and 0 then counts as a town.
    bool IsTownAreaId(int32_t masterAreaId) const {
        return masterAreaId == DefaultMasterAreaId() || masterAreaId == DownloadWaitingMasterAreaId();
    }
    // How many characters are shown at a level from 1 to 5; any other counts as 3.
    int32_t GetCharacterViewDisplayLevel(int32_t level) const;
    // Frames a second at a level from 1 to 3; any other counts as the default one.
    int32_t GetFpsLevel(int32_t level) const;

  private:
    // Converts before dividing: 75 gives 0.75, where whole numbers would give 0. Nothing is
    // clamped, so 150 gives 1.5, and a missing key gives 0.
    float GetPercent(std::string_view key) const { return float(GetInt(key)) / 100; }
    // A game needs some frames, whatever the data says.
    int32_t GetFps(std::string_view key) const;
};

// What the tutorial shows: its quests, the speech and the cursor of each step.
struct TutorialParameterTable : ParameterTable<int32_t> {
    // Texts are asked for by number, everything else by string key. No value is kept here, so each
    // call searches anew, and a missing text comes back empty with its number in the log.
    FIELDS(floatItems, idItems, intItems, stringItems);

    // The first quest: walking, fighting, drawing cards.
    PARAMETER(Float, Stage1TriggerPositionX, "STAGE_1_TRIGGER_POSITION_X")
    PARAMETER(String, Stage1TellToMoveCharacterCursorText, 10100)
    PARAMETER(String, Stage1TellToTargetEnemyCursorText, 10101)
    PARAMETER(String, Stage1TellToUseSkillCursorText, 10102)
    PARAMETER(String, Stage1TellToDrawWeaponCursorText, 10103)
    PARAMETER(Id, Stage1TellToMoveCharacterMentionId, "STAGE1_MOVE_CHARACTER_MENTION_ID_V2")
    PARAMETER(Id, Stage1SuccessMoveCharacterMentionId, "STAGE1_SUCCESS_MOVE_CHARACTER_MENTION_ID_V2")
    PARAMETER(Id, Stage1RemainMoveCharacterMentionId, "STAGE1_REMIND_MOVE_CHARACTER_MENTION_ID_V2")
    PARAMETER(Id, Stage1TellToTargetEnemyMentionId, "STAGE1_TARGET_ENEMY_MENTION_ID_V2")
    PARAMETER(Id, Stage1SuccessTargetEnemyMentionId, "STAGE1_SUCCESS_TARGET_ENEMY_MENTION_ID_V2")
    PARAMETER(Id, Stage1TellToUseSkillMentionId, "STAGE1_USE_SKILL_MENTION_ID_V2")
    PARAMETER(Id, Stage1TellToUseSkillNowMentionId, "STAGE1_USE_SKILL_NOW_MENTION_ID_V2")
    PARAMETER(Id, Stage1SuccessUseSkillMentionId, "STAGE1_SUCCESS_USE_SKILL_MENTION_ID_V2")
    PARAMETER(Id, Stage1TellToDrawWeaponMentionId, "STAGE1_DRAW_MENTION_ID_V2")
    PARAMETER(Id, Stage1TellToDrawWeaponNowMentionId, "STAGE1_DRAW_NOW_MENTION_ID_V2")
    PARAMETER(Id, Stage1SuccessDrawWeaponCardMentionId, "STAGE1_SUCCESS_DRAW_MENTION_ID_V2")
    PARAMETER(Id, Stage1TellToReviveMentionId, "STAGE1_REVIVE_MENTION_ID_V2")
    PARAMETER(Id, Stage1TellAboutLeaveBattleMentionId, "STAGE1_LEAVE_BATTLE_MENTION_ID_V2")
    PARAMETER(Id, Stage1ShowMoveCharacterCursorWordId, "STAGE1_SHOW_MOVE_CHARACTER_CURSOR_WORD_ID_V2")
    PARAMETER(Id, Stage1ShowTargetEnemyCursorWordId, "STAGE1_SHOW_TARGET_ENEMY_CURSOR_WORD_ID_V2")

    // The quest map.
    PARAMETER(String, QuestMapStageTellToTapQuestIconCursorText, 10200)

    // The second quest.
    PARAMETER(String, Stage2TellToTargetEnemyCursorText, 10300)
    PARAMETER(Id, Stage2TellToTargetEnemyMentionId, "STAGE2_TARGET_ENEMY_MENTION_ID_V2")
    PARAMETER(Id, Stage2ShowTargetEnemyCursorWordId, "STAGE2_SHOW_TARGET_ENEMY_CURSOR_WORD_ID_V2")
    PARAMETER(Id, Stage2SuccessKillEnemyMentionId, "STAGE2_SUCCESS_KILL_ENEMY_MENTION_ID_V2")

    // Talking and looking around while the game downloads.
    PARAMETER(String, AssetDownloadStageTellToTapChatCursorText, 10400)
    PARAMETER(String, AssetDownloadStageTellToTapStampCursorText, 10401)
    PARAMETER(String, AssetDownloadStageTellToTapEmotionCursorText, 10402)
    PARAMETER(String, AssetDownloadStageTellToMoveCameraCursorText, 10403)
    PARAMETER(String, AssetDownloadStageTellToPinchCameraCursorText, 10404)
    PARAMETER(Id, AssetDownloadStageTellToMoveCameraMentionId,
              "ASSET_DOWNLOAD_STAGE_MOVE_CAMERA_MENTION_ID_V2")
    PARAMETER(Id, AssetDownloadStageSuccessMoveCameraMentionId,
              "ASSET_DOWNLOAD_STAGE_SUCCESS_MOVE_CAMERA_MENTION_ID_V2")
    PARAMETER(Id, AssetDownloadStageTellToPinchCameraMentionId,
              "ASSET_DOWNLOAD_STAGE_PINCH_CAMERA_MENTION_ID_V2")
    PARAMETER(Id, AssetDownloadStageSuccessPinchCameraMentionId,
              "ASSET_DOWNLOAD_STAGE_SUCCESS_PINCH_CAMERA_MENTION_ID_V2")
    PARAMETER(Id, AssetDownloadStageTellToChatMentionId, "ASSET_DOWNLOAD_STAGE_CHAT_MENTION_ID_V2")
    PARAMETER(Id, AssetDownloadStageSuccessTellToChatMentionId,
              "ASSET_DOWNLOAD_STAGE_SUCCESS_CHAT_MENTION_ID_V2")
    PARAMETER(Id, AssetDownloadStageShowChatCursorWordId, "ASSET_DOWNLOAD_STAGE_SHOW_CHAT_CURSOR_WORD_ID_V2")
    PARAMETER(Id, AssetDownloadStageShowMoveCameraCursorWordId,
              "ASSET_DOWNLOAD_STAGE_SHOW_MOVE_CAMERA_CURSOR_WORD_ID_V2")
    PARAMETER(Id, AssetDownloadStageShowPinchCameraCursorWordId,
              "ASSET_DOWNLOAD_STAGE_SHOW_PINCH_CAMERA_CURSOR_WORD_ID_V2")

    PARAMETER(Id, FirstJobId, "FIRST_JOB_ID")
    PARAMETER(Id, AdventurerGuildIntroductionSkitId, "ADVENTURER_GUILD_INTRODUCTION_SKIT_ID")
    PARAMETER(Id, PortTownIntroductionSkitId, "PORT_TOWN_INTRODUCTION_SKIT_ID")
    PARAMETER(Id, TutorialMasterQuestGroupId, "TUTORIAL_QUEST_GROUP_ID_V2")
    PARAMETER(Id, TutorialStage1MasterQuestId, "TUTORIAL_STAGE_1_QUEST_ID_V2")
    PARAMETER(Id, TutorialStage2MasterQuestId, "TUTORIAL_STAGE_2_QUEST_ID_V2")
    PARAMETER(Id, WorldIntroductionSkitId, "WORLD_INTRODUCTION_SKIT_ID")
    PARAMETER(String, DownloadingText, 10600)
    PARAMETER(String, DownloadProgressTextFormat, 10601)
    PARAMETER(String, StartAdventureText, 10602)
    PARAMETER(String, WaitDownloadText, 10603)
    PARAMETER(String, PushQuestBoardText, 10604)
};

#undef PARAMETER
#undef KEPT_PARAMETER

}
