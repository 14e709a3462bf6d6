#include "render/pass_times.h"

#include <deque>
#include <utility>

#include "render/gl.h"

PassTimes::Milliseconds PassTimes::Here{};
PassTimes::Milliseconds PassTimes::OnDevice{};
bool PassTimes::AsksDevice = false;
int PassTimes::Frames = 0;

namespace {
struct Question {
  GLuint Query = 0;
  size_t Pass = 0;
  int Frame = 0;
};
std::deque<Question> s_questions;  // without an answer yet, oldest first
PassTimes::Milliseconds s_answers{};
int s_answeredFrame = 0;
bool s_isAsking = false;  // the device measures one thing at a time

void TakeAnswers() {
  while (!s_questions.empty()) {
    const Question oldest = s_questions.front();
    GLuint isAnswered = 0;
    glGetQueryObjectuiv(oldest.Query, GL_QUERY_RESULT_AVAILABLE, &isAnswered);
    if (!isAnswered) return;
    if (std::exchange(s_answeredFrame, oldest.Frame) != oldest.Frame)
      PassTimes::OnDevice = std::exchange(s_answers, {});
    GLuint64 nanoseconds = 0;
    glGetQueryObjectui64vEXT(oldest.Query, GL_QUERY_RESULT, &nanoseconds);
    s_answers[oldest.Pass] += double(nanoseconds) / 1e6;
    glDeleteQueries(1, &oldest.Query);
    s_questions.pop_front();
  }
}
}  // namespace

void PassTimes::BeginFrame() {
  Here = {};
  ++Frames;
  TakeAnswers();
}

PassTimer::PassTimer(Pass pass) : _pass(size_t(pass)) {
  _asks = PassTimes::AsksDevice && !s_isAsking && Gl::Has("GL_EXT_disjoint_timer_query");
  if (!_asks) return;
  s_isAsking = true;
  GLuint query = 0;
  glGenQueries(1, &query);
  glBeginQuery(GL_TIME_ELAPSED_EXT, query);
  s_questions.push_back({query, _pass, PassTimes::Frames});
}

PassTimer::~PassTimer() {
  using Milliseconds = std::chrono::duration<double, std::milli>;
  PassTimes::Here[_pass] += Milliseconds(std::chrono::steady_clock::now() - _start).count();
  if (!_asks) return;
  glEndQuery(GL_TIME_ELAPSED_EXT);
  s_isAsking = false;
}
