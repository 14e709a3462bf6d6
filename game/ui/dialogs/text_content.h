#pragma once
// VUITextContent: a long text below one another, line by line, in which whole lines may be pictures:
//
//   Thank you
//   <img src="screens/hints/sparkle"/>
//
// Lines are taken from two pools, each beside it or above.
#include "game/core/scene/scene_object_pool.h"
#include "game/ui/layout/canvas_element_events.h"
#include "render/texture.h"
#include "text/text_layout.h"

// Makes the labels or the pictures ahead of their use.
class VUIChildPool : public SceneObjectPool {
  DESCRIBED;

 protected:
  void OnWake() override;
  virtual void SetUp(SceneObject& instance) = 0;
  std::string _instanceName;
  bool _raycastTarget = false;

 private:
  void OnCreated(Ref<SceneObject> instance);
  int _fillCount = 0;
  float _fillInterval = 0.1f;  // seconds of real time
};

class VUIImagePool : public VUIChildPool {
  DESCRIBED;

 public:
  VUIImagePool() { _instanceName = "Image"; }

 protected:
  void SetUp(SceneObject& instance) override;

 private:
  bool _preserveAspect = true;
};

class VUITextPool : public VUIChildPool {
  DESCRIBED;

 public:
  VUITextPool() { _instanceName = "Text"; }
  TextStyle FontData;

 protected:
  void SetUp(SceneObject& instance) override;

 private:
  Color _color;
};

class VUITextContent : public Component {
  DESCRIBED;

 public:
  Event<> LayoutCompleted;
  void SetContent(const std::string& value);
  void SetFontData(TextStyle fontData);  // of lines that are made from now on; its alignment stays the authored one

 protected:
  void OnWake() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void OnLayoutCompleted() { LayoutCompleted(); }
  void AddText(const std::string& line);
  void AddImage(const std::string& path);

  Alignment _textAlignment = Alignment::MiddleCenter;
  TextStyle _fontData;
  Ref<VUIImagePool> _imagePool;
  Ref<VUITextPool> _textPool;
  Ref<CanvasElementEvents> _canvasElementEvents;
};
