#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <tuple>
#include <type_traits>
#include <utility>

#include "platform/core/Event.h"
#include "platform/frame/Clock.h"

namespace Platform {

namespace Details {

// A pointer or an optional.
template <class R>
concept MayBeEmpty = requires(R result) {
    *result;
    !result;
};

// All of a request that does not depend on its signature.
class AnyRequest {
  public:
    AnyRequest() = default;
    AnyRequest(const AnyRequest&) = delete;
    AnyRequest& operator=(const AnyRequest&) = delete;
    ~AnyRequest();

    // Whether somebody answers.
    explicit operator bool() const;

  protected:
    Subscription BindAny(AnyDelegate&& handler);
    // A copy: the answerer may bind another while it runs.
    AnyDelegate Answerer() const;

  private:
    struct Bound;
    Bound* _bound = nullptr;
};

}

// A question with one answerer. When nobody is bound, calling it gives false or an empty result: an optional,
// unless the result can be empty by itself.
template <class R, class... Args>
class Request<R(Args...)> : public Details::AnyRequest {
  public:
    using Handler = Delegate<R(Args...)>;

    // Replaces the former handler, whose subscription then ends nothing.
    Subscription Bind(Handler handler) { return BindAny(static_cast<Details::AnyDelegate&&>(handler._any)); }

    // Binds for as long as the request and the handler's object live.
    void operator=(Handler handler) { BindAny(static_cast<Details::AnyDelegate&&>(handler._any)).Forever(); }

    auto operator()(Args... args) const {
        const Details::AnyDelegate answerer = Answerer();
        if constexpr (std::is_void_v<R>) {
            if (!answerer) return false;
            Handler::CallOf(answerer)(answerer.target, static_cast<Args&&>(args)...);
            return true;
        } else if constexpr (Details::MayBeEmpty<R>) {
            if (!answerer) return R();
            return Handler::CallOf(answerer)(answerer.target, static_cast<Args&&>(args)...);
        } else {
            if (!answerer) return std::optional<R>();
            return std::optional<R>(Handler::CallOf(answerer)(answerer.target, static_cast<Args&&>(args)...));
        }
    }
};

// A request that only reads. Nothing has changed when its answer is late, so whoever asks may go on without
// it.
template <class Signature>
class Query : public Request<Signature> {
  public:
    using Request<Signature>::operator=;
};

// The values of a success callback, or the code of the failure: -1 where it has none, or nobody answered.
template <class Code, class... T>
class Answer {
  public:
    explicit operator bool() const { return _values.has_value(); }
    Code Error() const { return _code; }

    // The one value, or a tuple of several: const auto& [party, failedIds] = *answer;
    auto& operator*() {
        if constexpr (sizeof...(T) == 1) {
            return Value();
        } else {
            return Values();
        }
    }
    const auto& operator*() const { return *const_cast<Answer&>(*this); }
    auto* operator->() { return &**this; }
    const auto* operator->() const { return &**this; }

    template <size_t I = 0>
    auto& Value() {
        return std::get<I>(Values());
    }

  private:
    template <class, class...>
    friend class Question;

    std::tuple<T...>& Values() {
        if (!_values) throw InvalidOperation("A failed answer has no value");
        return *_values;
    }

    std::optional<std::tuple<T...>> _values;
    Code _code = Code(-1);
};

// Something that was asked; awaiting it gives the Answer. Only the first answer counts, and one that comes
// after the question has gone is dropped.
template <class Code, class... T>
class Question {
  public:
    // Fails with -1 as soon as no answer can come any more.
    Question Unless(Delegate<bool()> hopeless) && {
        _hopeless = std::move(hopeless);
        return std::move(*this);
    }

    bool Ready() {
        if ((_deadline && Clock::RealTime() >= *_deadline) || _hopeless()) GiveUp();
        return _state->done;
    }
    Answer<Code, T...> Result() { return std::move(_state->answer); }

    // For whoever answers. A failure's code is the last of its values.
    template <class... P>
    Delegate<void(P...)> Success() const {
        return Bind<&State::template Succeed<P...>>(_state.get());
    }
    template <class... P>
    Delegate<void(P...)> Failure() const {
        return Bind<&State::template Fail<P...>>(_state.get());
    }
    void GiveUp() { _state->done = true; }

  protected:
    std::optional<double> _deadline;

  private:
    struct State : Alive {
        template <class... P>
        void Succeed(P... values) {
            if (!std::exchange(done, true)) answer._values.emplace(static_cast<P&&>(values)...);
        }
        template <class... P>
        void Fail(P... values) {
            if (std::exchange(done, true)) return;
            if constexpr (sizeof...(P) > 0) answer._code = std::get<sizeof...(P) - 1>(std::tie(values...));
        }
        Answer<Code, T...> answer;
        bool done = false;
    };

    std::unique_ptr<State> _state{new State};
    Delegate<bool()> _hopeless;
};

// What a Query was asked. A change has no such patience: it may have been made, whatever its asker then says.
template <class Code, class... T>
class Inquiry : public Question<Code, T...> {
  public:
    // Fails with -1 when no answer has come in this real time.
    Inquiry Within(double seconds) && {
        this->_deadline = Clock::RealTime() + seconds;
        return std::move(*this);
    }
};

// Waits for a callback that somebody else is given:
//     Reply<int64_t> reply;
//     store.Count(reply.Callback());
//     auto answer = co_await reply;
template <class... T>
class Reply : public Inquiry<int64_t, std::decay_t<T>...> {
  public:
    Delegate<void(T...)> Callback() const { return this->template Success<T...>(); }
};

namespace Details {

template <template <class...> class Kind, class Success, class Failure>
struct Callbacks;
template <template <class...> class Kind, class... S, class... F>
struct Callbacks<Kind, Delegate<void(S...)>, Delegate<void(F...)>> {
    using Code = std::decay_t<std::tuple_element_t<sizeof...(F), std::tuple<int64_t, F...>>>;
    using Asked = Kind<Code, std::decay_t<S>...>;
    static auto Success(const Asked& question) { return question.template Success<S...>(); }
    static auto Failure(const Asked& question) { return question.template Failure<F...>(); }
};

template <template <class...> class Kind, class R, class... P, class... Args>
auto AskAs(const Request<R(P...)>& request, Args&&... args) {
    constexpr size_t given = sizeof...(Args), callbacks = sizeof...(P) - given;
    static_assert(callbacks == 1 || callbacks == 2, "Give all arguments but the callbacks");
    using Parameters = std::tuple<std::decay_t<P>..., Delegate<void()>>;
    using Both =
        Callbacks<Kind, std::tuple_element_t<given, Parameters>, std::tuple_element_t<given + 1, Parameters>>;
    typename Both::Asked question;
    if (!request) {
        question.GiveUp();
    } else if constexpr (callbacks == 2) {
        request(std::forward<Args>(args)..., Both::Success(question), Both::Failure(question));
    } else {
        request(std::forward<Args>(args)..., Both::Success(question));
    }
    return question;
}

}

// Asks a request whose arguments end in a success callback and perhaps a failure callback:
//     auto answer = co_await Ask(request, id);
// An unbound request fails at once with -1.
template <class Signature, class... Args>
auto Ask(const Request<Signature>& request, Args&&... args) {
    return Details::AskAs<Question>(request, std::forward<Args>(args)...);
}
template <class Signature, class... Args>
auto Ask(const Query<Signature>& query, Args&&... args) {
    return Details::AskAs<Inquiry>(query, std::forward<Args>(args)...);
}

}
