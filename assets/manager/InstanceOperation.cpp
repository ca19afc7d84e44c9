/*
 * Has a provider make one scene object when the operation runs and gives it back when the
 * operation ends.
 */
#include "assets/manager/InstanceOperation.h"

#include "platform/scene/Scene.h"

namespace Foundation {

InstanceOperation::InstanceOperation(std::shared_ptr<InstanceProvider> provider,
                                     InstanceProvider::TemplateHandle original,
                                     const InstantiationParameters& parameters)
    : _provider(std::move(provider)), _original(original), _parameters(parameters) {}

void InstanceOperation::Execute() {
    SceneObject* const instance = _provider->Provide(_original, _parameters);
    _instance = instance;
    if (instance->GetScene()) _sceneNumber = instance->GetScene()->Number();
    Complete(instance, true);
}

void InstanceOperation::Destroy() {
    // The id outlives the object, so one that others destroyed still goes back. If none was made,
    // the template's reference is still here to release.
    if (_instance.Id()) {
        _provider->Release(_instance);
    } else if (_original.IsValid()) {
        _original.Release();
    }
}

}
