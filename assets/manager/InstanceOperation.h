#pragma once

#include <memory>

#include "assets/manager/InstanceProvider.h"
#include "assets/operations/AsyncOperation.h"

namespace Foundation {

// Makes one scene object of a template once that has loaded, and gives it back with its last reference.
class InstanceOperation final : public AsyncOperationBase<Ref<SceneObject>> {
  public:
    // Takes the template's handle over.
    InstanceOperation(std::shared_ptr<InstanceProvider> provider, InstanceProvider::TemplateHandle original,
                      const InstantiationParameters& parameters);

    // Of the scene in which the object was made.
    int SceneNumber() const { return _sceneNumber; }
    std::string DebugName() const override { return "Instance(" + _original.DebugName() + ")"; }

  private:
    void Execute() override;
    void Destroy() override;

    const std::shared_ptr<InstanceProvider> _provider;
    InstanceProvider::TemplateHandle _original;
    const InstantiationParameters _parameters;
    Ref<SceneObject> _instance;
    int _sceneNumber = 0;
};

}
