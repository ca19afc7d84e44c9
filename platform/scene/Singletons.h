#pragma once

#include "platform/core/Enum.h"
#include "platform/core/Fields.h"
#include "platform/frame/Loop.h"
#include "platform/scene/Scene.h"
#include "platform/scene/Search.h"

// Components of which there is one: found in the loaded scenes, or made when somebody asks. While the game
// ends there are none.
namespace Platform {

struct SingletonOptions {
    ENUM(Flags, (None, 0), (OrganizeInHierarchy, 1), (Persistent, 2), (CreateOnRequest, 4), (All, 7));

    bool OrganizeInHierarchy = false;  // below the object "Singletons" or "Persistent Singletons"
    bool Persistent = true;            // lives on through single loads
    bool CreateOnRequest = false;
    const char* Name = nullptr;  // of a new object; else the words of the class's name
    // What is made on request is a copy of this template of the resources, with the class at its top.
    const char* Template = nullptr;

    // Nothing but what the flags say. Nothing uses it yet.
    static constexpr SingletonOptions Of(Flags flags, const char* name = nullptr) {
        const auto has = [&](Flags flag) { return (int32_t(flags) & int32_t(flag)) != 0; };
        return {has(Flags::OrganizeInHierarchy), has(Flags::Persistent), has(Flags::CreateOnRequest), name};
    }
};

namespace Details {

void ApplyOptions(SceneObject& object, const SingletonOptions& options);
SceneObject& NewSingletonObject(const char* name, const std::type_info& type);
// None where the options name no template, or it is missing.
SceneObject* CopySingletonTemplate(const SingletonOptions& options);
void WarnOfQuitting(const std::type_info& type);
void WarnOfSeveral(const std::type_info& type);
void TellOfOlderForm(const std::type_info& type, size_t found);
void ReportSecond(const std::type_info& type);
void RememberGone(bool& gone);
void ForgetGoneSingletons();

// What hangs below a dying object gives way at once.
template <class T>
T* Living(const Ref<T>& instance) {
    return instance && !instance->Object().IsDying() ? instance.Get() : nullptr;
}

}

// class GameTime : public SingletonComponent<GameTime> {
//   public: static constexpr SingletonOptions Options{.Persistent = true}; ...
// One that overrides OnCreated calls this class's first.
template <class T>
class SingletonComponent : public Component {
  public:
    static constexpr SingletonOptions Options{.Persistent = false};

    // With `create` a new one is made where there is none, if the class allows it.
    static T* Get(bool create) {
        if (IsApplicationQuitting()) {
            if (create) Details::WarnOfQuitting(typeid(T));
            return nullptr;
        }
        if (T* living = Details::Living(s_instance)) return living;
        const std::vector<T*> found = FindAll<T>();
        if (found.size() > 1) Details::WarnOfSeveral(typeid(T));
        if (!found.empty()) {
            s_instance = found.front();
        } else if (create && T::Options.CreateOnRequest) {
            SceneObject* const copy = Details::CopySingletonTemplate(T::Options);
            s_instance = copy ? copy->Get<T>()
                              : Details::NewSingletonObject(T::Options.Name, typeid(T)).template Add<T>();
        }
        return Details::Living(s_instance);
    }

    // Never searches.
    static bool Exists() { return !IsApplicationQuitting() && Details::Living(s_instance); }
    static bool IsApplicationQuitting() { return Loop::IsQuitting(); }

    // The first one is the singleton; any other is reported and stays outside.
    void OnCreated() override {
        T* const self = static_cast<T*>(this);
        T* const living = Details::Living(s_instance);
        if (living && living != self) return Details::ReportSecond(typeid(T));
        s_instance = self;
        Details::ApplyOptions(Object(), T::Options);
    }

  private:
    friend T;
    SingletonComponent() = default;

    static inline Ref<T> s_instance;
};

// The older form: always made when it is missing, but never again once any object of the class was destroyed.
// Let no scene hold a second copy. One that overrides OnCreated or OnDestroyed calls this class's first.
template <class T>
class EngineSingleton : public Component {
  public:
    static T* Get() {
        if (s_gone || Loop::IsQuitting()) return nullptr;
        // Gone from the moment its destruction is asked for.
        if (s_instance.Id()) return s_instance.Get();
        const std::vector<T*> found = FindAll<T>();
        Details::TellOfOlderForm(typeid(T), found.size());
        s_instance =
            found.empty() ? Details::NewSingletonObject(nullptr, typeid(T)).template Add<T>() : found.front();
        return s_instance.Get();
    }
    static bool HasInstance() { return bool(s_instance); }

    // Lives on through single loads.
    void MakePersistent() { KeepAcrossScenes(Object()); }

    void OnCreated() override {
        if (!s_instance) s_instance = static_cast<T*>(this);
        if (isPersistent) MakePersistent();
        Object().SetActive(true);
    }
    void OnDestroyed() override {
        s_instance = nullptr;
        Details::RememberGone(s_gone);
    }

    bool isPersistent = false;
    FIELDS(isPersistent);

  private:
    friend T;
    EngineSingleton() = default;

    static inline Ref<T> s_instance;
    static inline bool s_gone = false;
};

}
