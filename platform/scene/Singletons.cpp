/*
 * Holds what the singleton templates can do without knowing their class at compile time.
 * SingletonComponent comes here from OnCreated to apply its options and from Get to have an object
 * made; EngineSingleton also leaves its gone flags here, which stay set until
 * ForgetGoneSingletons.
 */
#include "platform/scene/Singletons.h"

#include <vector>

#include "platform/core/Log.h"
#include "platform/core/Words.h"
#include "platform/scene/Template.h"
#include "platform/system/Resources.h"

namespace Platform::Details {

namespace {

std::vector<bool*> s_gone;

std::string Named(const std::type_info& type) { return "[" + ShortTypeName(type) + "] "; }

// Sees active objects only, so a root that is switched off is passed over and another is created.
SceneObject& Root(const char* name) {
    SceneObject* const found = FindByName(name);
    return found ? *found : *Create(name);
}

}

void ApplyOptions(SceneObject& object, const SingletonOptions& options) {
    if (options.Persistent) KeepAcrossScenes(object);
    if (!options.OrganizeInHierarchy) return;
    SceneObject& root = Root(options.Persistent ? "Persistent Singletons" : "Singletons");
    if (options.Persistent) KeepAcrossScenes(root);
    object.SetParent(&root, Keep::Local);
}

SceneObject& NewSingletonObject(const char* name, const std::type_info& type) {
    return *Create(name ? name : Titleize(ShortTypeName(type)));
}

// On null, SingletonComponent::Get makes a bare object and adds the class to it.
SceneObject* CopySingletonTemplate(const SingletonOptions& options) {
    if (!options.Template) return nullptr;
    const Asset<SceneObject> original = Resources::Load<SceneObject>(options.Template);
    return original ? Instantiate(*original) : nullptr;
}

void WarnOfQuitting(const std::type_info& type) {
    Log::Warning(Named(type) + "application is quitting but something is still calling Get()");
}
void WarnOfSeveral(const std::type_info& type) { Log::Warning(Named(type) + "found multiple instances."); }
void TellOfOlderForm(const std::type_info& type, size_t found) {
    if (found == 0) Log::Info("No instances of " + ShortTypeName(type));
    if (found > 1) Log::Warning("Multiple instances of the singleton " + ShortTypeName(type) + ".");
}
void ReportSecond(const std::type_info& type) { Log::Error(Named(type) + "multiple instances detected."); }

// The address is stored, so the flag must outlive the list, as EngineSingleton's static one does.
// Each destroyed object of a class adds it again.
void RememberGone(bool& gone) {
    gone = true;
    s_gone.push_back(&gone);
}

void ForgetGoneSingletons() {
    for (bool* gone : std::exchange(s_gone, {})) *gone = false;
}

}
