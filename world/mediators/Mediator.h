#pragma once

#include <concepts>
#include <cstdint>
#include <typeinfo>
#include <vector>

#include "platform/core/Request.h"

// Engines, providers and screens never call one another: they meet in a mediator, one struct whose
// notifications are Events and whose requests are Requests. The provider assigns the requests and raises the
// notifications.
namespace World {

using namespace Platform;

using SuccessResponse = Delegate<void()>;
// The server's code, or -1 where its answer carried none.
using FailedResponse = Delegate<void(int64_t error)>;
// A FailedResponse whose codes are one enumeration.
template <class Code>
using Failed = Delegate<void(Code error)>;
// A request that is answered on this side has failed.
using LogicFailedResponse = Delegate<void()>;

class Mediator : public Alive {
  public:
    Mediator(const Mediator&) = delete;
    virtual ~Mediator() = default;

    // False where it takes only one receiver and has it.
    bool TakeReceiver() { return !_takesOne || !std::exchange(_taken, true); }
    void LetReceiverGo() { _taken = false; }

  protected:
    explicit Mediator(bool takesOne) : _takesOne(takesOne) {}

  private:
    const bool _takesOne;
    bool _taken = false;
};

// Takes any number of receivers.
struct UIMediator : Mediator {
    UIMediator() : Mediator(false) {}
};

// Takes one receiver: the engine that gets it, or else the first screen that registers.
struct NetworkMediator : Mediator {
    NetworkMediator() : Mediator(true) {}
};

// The service through which screens find what the present world has published.
class IMediators {
  public:
    virtual Mediator* FindPublished(const std::type_info& type) = 0;

  protected:
    ~IMediators() = default;
};

// The part of a Receiver that is the same for all mediators.
class AnyReceiver {
  public:
    AnyReceiver(const AnyReceiver&) = delete;
    ~AnyReceiver() { Unregister(); }

    // False while the mediator is not published. A second time changes nothing.
    bool Register();
    // Leaves a request in flight alive.
    void Unregister();
    explicit operator bool() const { return _mediator && _life; }

    // co_await receiver.Registered(): for a panel that is there before its world.
    struct Wait {
        AnyReceiver* receiver;
        bool Ready() const { return receiver->Register(); }
    };
    Wait Registered() { return {this}; }

  protected:
    explicit AnyReceiver(const std::type_info& type) : _type(type) {}
    bool Hears(const void* event) const;
    void Keep(const void* event, Subscription subscription);

    Mediator* _mediator = nullptr;

  private:
    struct Heard {
        const void* event;
        Subscription subscription;
    };

    const std::type_info& _type;
    Life _life;
    std::vector<Heard> _heard;
};

// A screen's end of a mediator. Unregistered, it hears nothing and its requests are unbound; it unregisters
// when it goes or the world does.
template <class M>
class Receiver : public AnyReceiver {
  public:
    Receiver() : AnyReceiver(typeid(M)) {}

    const M* operator->() const {
        static const M nobody;
        return *this ? static_cast<const M*>(_mediator) : &nobody;
    }

    // _party.Hear(&PartyCacheMediator::NotifyPartyCreate, Bind<&Talk::OnReceivePartyCreateNotify>(this));
    template <class E, class Owner>
    void Hear(E Owner::* notification, typename E::Handler handler) {
        if (!*this) return;
        E& event = static_cast<M*>(_mediator)->*notification;
        if (!Hears(&event)) Keep(&event, event.Add(std::move(handler)));
    }
};

void Register(std::derived_from<AnyReceiver> auto&... receivers) { (receivers.Register(), ...); }
void Unregister(std::derived_from<AnyReceiver> auto&... receivers) { (receivers.Unregister(), ...); }

// What a world needs to know of a mediator's class in order to own one.
struct MediatorType {
    const std::type_info& info;
    Mediator* (*make)();
    // Ends all wiring and leaves a new, unjoined one in the same place: engines keep their references.
    void (*renew)(Mediator&);
};

template <std::derived_from<Mediator> M>
inline constexpr MediatorType MediatorTypeOf = {
    typeid(M),
    []() -> Mediator* { return new M; },
    [](Mediator& mediator) {
        M* const place = static_cast<M*>(&mediator);
        place->~M();
        new (place) M;
    },
};

}
