#pragma once
// Work on other threads, and the way back.
//
//   auto sum = RunInBackground([data = std::move(bytes)] { return Sum(data); });     // touches only what it was given
//   int result = co_await sum;
#include <functional>
#include <stop_token>
#include <type_traits>

#include "loop/request.h"

void Post(std::function<void()> function);  // from any thread: runs in the next frame's step 2, in order

namespace detail {
void QueueTask(std::function<void()> task);
}

// `work` may take a std::stop_token, which the request's release triggers.
template <class F>
auto RunInBackground(F work) {
  constexpr bool IsStoppable = std::is_invocable_v<F&, std::stop_token>;
  using Result =
      typename std::conditional_t<IsStoppable, std::invoke_result<F&, std::stop_token>, std::invoke_result<F&>>::type;
  Promise<Result> promise;
  Request<Result> request = promise.Get();
  std::stop_source stop;
  if constexpr (IsStoppable) promise.WhenReleased([stop]() mutable { stop.request_stop(); });
  auto run = [work = std::make_shared<F>(std::move(work)), promise, token = stop.get_token()]() mutable {
    auto call = [&] {
      if constexpr (IsStoppable) {
        return (*work)(token);
      } else {
        return (*work)();
      }
    };
    try {
      if constexpr (std::is_void_v<Result>) {
        call();
        work.reset();
        promise.Succeed();
      } else {
        Result result = call();
        work.reset();
        promise.Succeed(std::move(result));
      }
    } catch (...) {
      work.reset();
      promise.Fail(std::current_exception());
    }
  };
  detail::QueueTask(std::move(run));
  return request;
}
