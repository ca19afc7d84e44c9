/*
 * Keeps the one selected object, and tells objects when they become it or cease to be it. Selected
 * drops an object that can no longer be reached before it answers, and Update passes Return on to
 * what is selected.
 */
#include "platform/ui/controls/Selection.h"

#include "platform/ui/touch/Dispatch.h"
#include "platform/window/Input.h"

namespace Platform {

namespace {

Ref<SceneObject> s_selected;

}

SceneObject* Selection::Selected() {
    if (!Dispatch::IsReachable(s_selected.Get())) s_selected = nullptr;
    return s_selected.Get();
}

void Selection::Select(SceneObject* object) {
    SceneObject* const old = Selected();
    if (old == object) return;
    // Stored before the old one is told, so that a selection made in its handler is the later one
    // and stays.
    s_selected = object;
    Dispatch::Send<TakesDeselect>(old, [](TakesDeselect& taker) { taker.OnDeselect(); });
    // Whoever hears of it may select another.
    if (s_selected == object)
        Dispatch::Send<TakesSelect>(object, [](TakesSelect& taker) { taker.OnSelect(); });
}

void Selection::Update() {
    SceneObject* const selected = Selection::Selected();
    if (!selected) return;
    bool consumed = false;
    Dispatch::Send<TakesUpdateSelected>(
        selected, [&](TakesUpdateSelected& taker) { consumed |= taker.OnUpdateSelected(); });
    // Asked for again, since a handler of the update may have selected another.
    if (!consumed && Input::WentDown(Key::Return))
        Dispatch::Send<TakesSubmit>(Selection::Selected(), [](TakesSubmit& taker) { taker.OnSubmit(); });
}

}
