/*
 * Describes how the fields of three sound classes are shown for editing: headings, list titles, a
 * warning and buttons. Each table ties its marks to members by name, and one member may have
 * several marks.
 */
#include "foundation/FieldMarks.h"

#include "data/sound/SoundConfig.h"
#include "data/sound/SoundDefs.h"
#include "data/sound/SoundDucker.h"

using namespace Foundation::FieldMarks;

namespace {

// The quoted names repeat those in FIELDS of the class, so a field renamed there has to be renamed
// here too.
const Marked<Tovanel::Sound::SoundConfig> s_soundConfig{
    CustomEditClass{},
    {"TrackFadeInTime", FoldoutHeader{"Music"}},
    {"DuckingDefs", FoldoutHeader{"Categories"}},
    {"DuckingDefs", ReorderableListOptions{.Title = "Lowers others while it is heard"}},
    {"RestrictedSoundDefs", ReorderableListOptions{.Title = "Starts a clip only now and then"}},
    {"UISoundDefs", ReorderableListOptions{.Title = "Played by name", .Draggable = true}},
};

const Marked<Tovanel::Sound::SoundEntry> s_soundEntry{
    CustomEditClass{},
    {"Clips", NoLabel{}},
    {"Clips", ReorderableListOptions{.Title = "One of these each time", .Foldout = false}},
};

// The warning matches SoundDucker::Ducked, which builds its own list when DuckEverything is set.
// The buttons name methods from CALLS.
const Marked<Tovanel::Sound::SoundDucker> s_soundDucker{
    CustomEditClass{},
    {"DuckEverything",
     Message{"where it is true, all categories are lowered alike, and DuckedCategoryDefs is not read",
             Message::MessageType::Warning}},
    {"DuckedCategoryDefs", ReorderableListOptions{.Title = "Lowered categories"}},
    {"StartDucking", Button{"Start ducking", true}},
    {"StopDucking", Button{"Stop ducking", true}},
};

}
