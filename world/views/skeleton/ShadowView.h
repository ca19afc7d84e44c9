/*
 * Declares what a unit's shadow can do and implements it on a scene object. The interface works on
 * visibility, position and scale; the component switches its sprite renderer and moves its own
 * object.
 */
#pragma once

#include "world/views/ViewTypes.h"

namespace Platform {
class SpriteRenderer;
}

namespace World {

class IShadowView {
  public:
    virtual bool IsActive() const = 0;
    virtual void SetActive(bool active) = 0;
    // Back to where its template has it.
    virtual void InitializePosition() = 0;
    // In the world.
    virtual void SetPositionX(float x) = 0;
    virtual void SetScale(const glm::vec3& scale) = 0;

  protected:
    // Protected and not virtual: nobody can delete a shadow through the interface.
    ~IShadowView() = default;
};

// The dark blob under a unit.
class ShadowView : public Component, public IShadowView {
  public:
    Ref<SpriteRenderer> shadow;
    FIELDS(shadow);

    bool IsActive() const override;
    void SetActive(bool active) override;
    void InitializePosition() override { Object().SetLocalPosition(_originLocalPosition); }
    void SetPositionX(float x) override;
    void SetScale(const glm::vec3& scale) override { Object().SetLocalScale(scale); }

    // Remembers the template's position before SetPositionX can change it; InitializePosition
    // returns to this value.
    void OnCreated() override { _originLocalPosition = Object().LocalPosition(); }

  private:
    glm::vec3 _originLocalPosition{};
};

}
