#pragma once

#include <functional>

namespace Platform {

// The frame, from top to bottom. Each module takes its turns in it.
enum class Stage {
    ByHand,      // in a loop stepped by hand: what has a thread of its own otherwise
    Input,       // pointers, keys, pause, resume, low memory
    Finished,    // web requests, bundles, worker results, in the order they finished
    Posted,      // actions posted to the main thread
    SceneStart,  // a scene that is ready to start
    FixedUpdate,
    Start,
    Update,
    States,    // state machines: the current state's update
    Routines,  // of components
    Tasks,     // of nobody
    Links,     // state changes asked for in this frame
    Navigation,
    Clips,       // authored animation
    Motion,      // value animation
    LateUpdate,  // with the start hooks of what is new
    Layout,
    Draw,
    EndOfFrame,  // routines that wait for it
    EndOfFrameTasks,
    LateLinks,  // state changes asked for since
    Destruction,
    // Once, when the game ends.
    Quit,  // quit, disabled and destroyed hooks
    Join,  // threads
};

// The game's one loop. Stepped by hand it plays ten minutes in a moment: nothing then has a thread.
namespace Loop {

// A module's turn in every frame: static const Loop::Turn s_turn(Stage::Clips, &AdvanceClips);
class Turn {
  public:
    Turn(Stage stage, void (*run)());
};

// One frame with this time step.
void Step(double seconds);

// Runs on the system's clock until Quit.
void Run();

// Ends the run after the current frame; by hand, plays the end at once when no frame is under way.
void Quit();
// From the end of that frame on.
bool IsQuitting();
// While one exists, quitting between two frames waits for the next one.
struct PutOffQuitting {
    PutOffQuitting();
    ~PutOffQuitting();
};

// Sleeps as the game wants it, after all else in a frame of Run.
void SetPacer(std::function<void()> pacer);

// Whether the loop is stepped by hand, without threads.
bool ByHand();
bool InFrame();

void ResetForTests();

}

}
