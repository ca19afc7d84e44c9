/*
 * Declares the messages for a character's decks, jobs, looks, profile and tutorial steps, built on
 * Side in the same way as the battle families. Requests change something and bring back a result,
 * often with the new state, while notifications bring state without an answer. Some results are
 * enums and others bare int64_t numbers, so look at each declaration before comparing.
 */
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "network/records/Characters.h"
#include "network/records/Decks.h"
#include "network/records/Items.h"
#include "network/records/Obtained.h"
#include "network/records/Profiles.h"
#include "network/records/Schedules.h"
#include "network/tcp/Family.h"

namespace Network::Families {

using namespace Types;

template <class Side>
struct CharacterProtocol : Side::Family {
    FAMILY(Character, 0x02F88DA0);
    /* Both deck parts of the answer are optional, so test them before use, whatever the result is. */
    REQUEST(DeckUpdate, (Deck deck),
            (int64_t result, std::optional<JobWithDeck> jobWithDeck,
             std::optional<GmclActiveDeck> activeDeck));
    /* The job is not optional: the answer carries one even when the result is a failure, so look
       at the result first. */
    REQUEST(JobChange, (int64_t masterJobId), (int64_t result, Job job));
    REQUEST(AvatarSetUpdate, (AvatarSet avatarSet), (int64_t result, AvatarSet avatarSet));
    /* Declares an answer without the parameters of a call, unlike the REQUEST lines around it. */
    ANSWER_ONLY(AvatarSetNameUpdate, (AvatarSetNameUpdateResultCode result));
    REQUEST(CurrentAvatarSetChange, (int64_t avatarSetNumber), (int64_t result));
    REQUEST(CharacterMake, (std::string name, Race race, CharacterShape characterShape),
            (CharacterMakeResultCode result));
    /* The caller sends the experience and level it expects along with the material. Both item
       parts of the answer may be absent. */
    REQUEST(ExperienceMaterialWeaponConsume,
            (int64_t targetMasterWeaponId, int64_t expectExp, int64_t expectLevel,
             ExperienceMaterial experienceMaterial),
            (WeaponExperienceMaterialConsumeResultCode resultCode,
             std::optional<ObtainedItemSet> obtainedItemSet,
             std::optional<ExperienceMaterial> consumedExperienceMaterial));
    NOTIFICATION(StatusUpdate, (int64_t characterId, int64_t overallPower, CollectionBonus collectionBonus,
                                UnitStatus status));
    NOTIFICATION(MainDeck, (JobWithDeck jobWithDeck, GmclActiveDeck activeDeck));
    NOTIFICATION(DeckReload, (GmclActiveDeck activeDeck));
    /* Has the same name as the request above but parameters of its own. The level is 32 bits wide,
       the ids 64. */
    NOTIFICATION(JobChange, (int64_t characterId, int64_t masterJobId, int32_t level));
    NOTIFICATION(JobLevelUp, (int64_t characterId, int64_t masterJobId, int32_t level));
    NOTIFICATION(AvatarUpdate, (int64_t id, std::string name, Avatar avatar));
    NOTIFICATION(SealContentsList, (std::vector<SealContent> sealContents));
    /* Carries bare categories, while SealContentsList gives a reason with each one. */
    NOTIFICATION(ReleaseContentsList, (std::vector<ContentCategory> releaseContents));
    NOTIFICATION(SystemInvincibleStart, ());
    NOTIFICATION(SystemInvincibleEnd, ());
};

template <class Side>
struct CharacterDeckProtocol : Side::Family {
    FAMILY(CharacterDeck, 0x145EEC69);
    REQUEST(FavoriteDeckSave, (int64_t slotNumber), (int64_t result));
    REQUEST(FavoriteDeckNameUpdate, (int64_t slotNumber, std::string name),
            (FavoriteDeckNameUpdateResultCode result));
    /* Unlike in DeckUpdate, both deck parts are always in the answer. */
    REQUEST(FavoriteDeckLoad, (int64_t slotNumber),
            (int64_t result, JobWithDeck jobWithDeck, GmclActiveDeck activeDeck));
};

template <class Side>
struct CharacterProfileProtocol : Side::Family {
    FAMILY(CharacterProfile, 0x15C704B5);
    /* In the request an absent comment differs from an empty one; the answer has a plain string
       and can't tell the two apart. */
    REQUEST(AnswerUpdate,
            (int64_t characterId, std::optional<std::string> comment,
             std::vector<ProfileAnswer> profileAnswers),
            (CharacterProfileAnswerUpdateResultCode resultCode, std::string comment,
             std::vector<ProfileAnswer> profileAnswers));
};

template <class Side>
struct TutorialProtocol : Side::Family {
    FAMILY(Tutorial, 0x2C4633FF);
    /* The numbers of TutorialProgress rise with gaps, the V2 steps 43, 46 and 49 lying between 40
       and 50, so don't count on steps of ten. */
    REQUEST(TutorialProgressUpdate, (TutorialProgress progress), (int64_t resultCode));
};

}

/* A new family in this header must be added here as well, or CharactersFamilies.cpp passes it by. */
#define CHARACTERS_FAMILIES Character, CharacterDeck, CharacterProfile, Tutorial
