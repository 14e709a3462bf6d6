#pragma once
// What testers see of benchmarks: a screen that hides them while they run, and all scores.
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
  void MeasureAgain();
  void MeasureEverything();

 protected:
  void OnWake() override;

 private:
  void Show();
  Ref<Label> _line;  // switched off: each benchmark gets a copy, which stands beside it
  std::vector<Ref<SceneObject>> _lines;
};
