#pragma once
// What is seen of benchmarks, with the setting "benchmarks=all" only: a screen that hides them, and one with all
// scores.
#include <functional>

#include "scene/component.h"

class Label;

class BenchmarkingSplashScreen : public Component {
  DESCRIBED;

 public:
  void Show();
  void Destroy();  // a second later

 protected:
  void OnUpdate() override;

 private:
  Ref<SceneObject> _root;
  Ref<Label> _readOut;  // of the benchmark that runs
};

class BenchmarksSummary : public Component {
  DESCRIBED;

 public:
  static void Load(std::function<void()> onDismissed);
  void Dismiss();

 protected:
  void OnWake() override;

 private:
  Ref<Label> _line;  // switched off: each benchmark gets a copy, which stands beside it
};
