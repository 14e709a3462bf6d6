#pragma once
// Request: something that ends later; a load, a file, a reply, work on another thread. Copies are the same request.
//
//   Request<Handle<Texture>> load = picture.Load();
//   load.Completed().Add(this, &Frame::OnLoaded);        // once, in a later frame
//   Handle<Texture> texture = co_await load;             // empty if it failed or was released
//
// It completes in step 2 of a frame after the one that started it, whoever kept it; requests that are ready together
// complete in the order they were made. Promise is the other end, for whoever answers.
#include <atomic>
#include <coroutine>
#include <cstdint>
#include <exception>
#include <functional>
#include <memory>
#include <optional>

#include "object/event.h"

enum class RequestState { Running, Succeeded, Failed };
struct RoutinePromise;
struct RoutineRun;
template <class T = void>
class Request;

namespace detail {
struct RequestBody;
template <class T>
struct ResultBody;
}  // namespace detail

// Any request, whatever its result.
template <>
class Request<void> {
 public:
  Request() = default;

  bool IsValid() const;  // started and not released
  bool IsDone() const;   // nothing more will come: succeeded, failed, released or never started
  RequestState State() const;
  std::exception_ptr Error() const;

  // A listener that comes to a finished request is told in the next frame.
  Event<Request<>>& Completed() const;

  // Finishes it inside the call; its listeners still run in the next frame.
  void Wait() const;

  // Ends it: listeners are dropped, and the result is let go, also one still to come. Who awaits it goes on.
  void Release() const;

  template <class T>
  Request<T> As() const;  // invalid when its result is no T

  friend bool operator==(const Request& a, const Request& b) { return a._body == b._body; }
  size_t Hash() const { return std::hash<const void*>()(_body.get()); }

  bool await_ready() const { return !IsValid(); }
  void await_suspend(std::coroutine_handle<RoutinePromise> waiter) const;
  void await_resume() const {}

 protected:
  template <class>
  friend class Promise;
  friend struct detail::RequestBody;
  explicit Request(std::shared_ptr<detail::RequestBody> body) : _body(std::move(body)) {}
  std::shared_ptr<detail::RequestBody> _body;
};

template <>
struct std::hash<Request<>> {
  size_t operator()(const Request<>& request) const { return request.Hash(); }
};

namespace detail {
struct RequestBody : std::enable_shared_from_this<RequestBody> {
  RequestBody();
  virtual ~RequestBody() = default;

  // Any thread, once: from here on the main thread owns the body.
  static void Answer(std::shared_ptr<RequestBody> body, std::exception_ptr error);
  void Settle();          // the answer becomes the state
  void Tell();            // listeners, then waiting routines
  void TellLateComers();  // those who come after that hear of it in the next frame
  void Release();
  void Wait();
  virtual void Keep() {}  // moves the answered result to where the main thread reads it
  virtual void LetGo() {}

  RequestState State = RequestState::Running;
  bool IsReleased = false, IsTold = false;
  std::exception_ptr Failure, AnsweredFailure;
  std::atomic<bool> IsAnswered = false;
  int StartFrame;
  uint64_t Number;
  Event<Request<>> Listeners;
  std::vector<std::weak_ptr<RoutineRun>> Waiters;
  std::function<void()> OnReleased;  // for whoever answers: cancel, destroy the instance
  std::function<void()> OnWaited;    // for answers that need the main thread: makes progress, called until answered
};

template <class T>
struct ResultBody : RequestBody {
  void Keep() override {
    if (Answered) Result = std::move(*Answered);
    Answered.reset();
  }
  void LetGo() override {
    Answered.reset();
    Result = T();
  }
  std::optional<T> Answered;
  T Result{};
};

template <>
struct ResultBody<void> : RequestBody {};
}  // namespace detail

template <class T>
class Request : public Request<> {
 public:
  Request() = default;

  // Empty until it succeeds, and after its release.
  const T& Result() const {
    static const T s_empty{};
    return _body ? static_cast<detail::ResultBody<T>&>(*_body).Result : s_empty;
  }
  T await_resume() const { return Result(); }

 private:
  friend class Request<>;
  template <class>
  friend class Promise;
  explicit Request(std::shared_ptr<detail::RequestBody> body) : Request<>(std::move(body)) {}
};

template <class T>
Request<T> Request<void>::As() const {
  return dynamic_cast<detail::ResultBody<T>*>(_body.get()) ? Request<T>(_body) : Request<T>();
}

// The answering end. Copies answer the same request; it can be answered once, from any thread. If the last copy goes
// without an answer the request fails, so that nobody waits for ever.
template <class T = void>
class Promise {
 public:
  Promise() : _end(std::make_shared<End>()) {}

  Request<T> Get() const { return Request<T>(_end->Seen.lock()); }

  template <class U = T>
  requires(!std::is_void_v<U>) void Succeed(std::type_identity_t<U> result) const {
    auto body = Take();
    if (!body) return;
    static_cast<detail::ResultBody<T>&>(*body).Answered = std::move(result);
    detail::RequestBody::Answer(std::move(body), nullptr);
  }
  void Succeed() const requires(std::is_void_v<T>) {
    if (auto body = Take()) detail::RequestBody::Answer(std::move(body), nullptr);
  }
  void Fail(std::exception_ptr error) const {
    if (auto body = Take()) detail::RequestBody::Answer(std::move(body), std::move(error));
  }

  // Main thread, before the answer: what Release and Wait mean to whoever answers.
  void WhenReleased(std::function<void()> released) const { _end->Open->OnReleased = std::move(released); }
  void WhenWaited(std::function<void()> progress) const { _end->Open->OnWaited = std::move(progress); }

 private:
  struct End {
    ~End() {
      if (Open)
        detail::RequestBody::Answer(std::move(Open),
                                    std::make_exception_ptr(InvalidOperationError("The request was given up")));
    }
    std::shared_ptr<detail::RequestBody> Open = std::make_shared<detail::ResultBody<T>>();
    std::weak_ptr<detail::RequestBody> Seen = Open;
  };
  std::shared_ptr<detail::RequestBody> Take() const { return std::move(_end->Open); }

  std::shared_ptr<End> _end;
};

// For the loop and the areas of the engine that answer requests.
namespace Requests {
void Complete();  // step 2 of a frame: all answered requests of earlier frames, in the order they were made
// Ends when all members have ended, after their own listeners. Owns nothing: releasing it leaves them alone.
Request<> WhenAll(std::vector<Request<>> members);
}  // namespace Requests
