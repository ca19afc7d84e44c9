/*
 * Checks that services are found by interface for as long as their object lives, and that a
 * singleton is made on first use. The registry refers to objects which the tests own on the stack,
 * so it must notice when one is destroyed. Both registry and singletons outlive a test and are
 * reset by the fixture.
 */
#include <gtest/gtest.h>

#include "foundation/Reset.h"
#include "foundation/ServiceRegistry.h"
#include "foundation/Singleton.h"

using namespace Platform;
using Foundation::ServiceRegistry;

namespace {

struct IQuests {
    virtual ~IQuests() = default;
    virtual int Quests() = 0;
};
struct IMissions {
    virtual ~IMissions() = default;
    virtual int Missions() = 0;
};
// The two interfaces are separate bases at different addresses, so a pointer must be kept as the
// interface it was registered for; calling through the wrong one would reach the wrong function.
struct Mediator : Alive, IQuests, IMissions {
    int Quests() override { return 1; }
    int Missions() override { return 2; }
};

class Downloads : public Foundation::Singleton<Downloads> {
    // The constructor and destructor are private, so the base needs friendship to make and delete
    // the one instance.
    friend Singleton;
    Downloads() = default;
    ~Downloads() = default;

  public:
    int Count = 0;
};

struct ServiceTest : testing::Test {
    ~ServiceTest() override { Foundation::ResetForTests(); }
};

}

TEST_F(ServiceTest, IsFoundByEachOfItsInterfaces) {
    Mediator mediator;
    ServiceRegistry::RegisterService<IQuests>(&mediator);
    ServiceRegistry::RegisterService<IMissions>(&mediator);
    EXPECT_EQ(ServiceRegistry::GetService<IQuests>()->Quests(), 1);
    EXPECT_EQ(ServiceRegistry::GetService<IMissions>()->Missions(), 2);
    Mediator second;
    // A taken interface is refused rather than replaced; it has to be unregistered before second
    // can have it.
    EXPECT_THROW(ServiceRegistry::RegisterService<IQuests>(&second), ArgumentError);
    ServiceRegistry::UnregisterService<IQuests>();
    EXPECT_FALSE(ServiceRegistry::IsRegistered<IQuests>());
    ServiceRegistry::RegisterService<IQuests>(&second);
    ServiceRegistry::UnregisterAll();
    EXPECT_FALSE(ServiceRegistry::GetService<IMissions>());
}

TEST_F(ServiceTest, IsNoMoreThereOnceItsObjectHasGone) {
    {
        Mediator brief;
        ServiceRegistry::RegisterService<IQuests>(&brief);
    }
    EXPECT_FALSE(ServiceRegistry::IsRegistered<IQuests>());
    EXPECT_FALSE(ServiceRegistry::GetService<IQuests>());
    Mediator next;
    // The entry of the dead object does not block the interface: this registers without the
    // ArgumentError a living one would cause.
    ServiceRegistry::RegisterService<IQuests>(&next);
    EXPECT_EQ(ServiceRegistry::GetService<IQuests>(), &next);
}

TEST_F(ServiceTest, ASingletonIsMadeWhenItIsFirstAskedFor) {
    // Asking whether there is an instance must not make one.
    EXPECT_FALSE(Downloads::HasInstance());
    ++Downloads::Get().Count;
    EXPECT_EQ(Downloads::Get().Count, 1);
}
