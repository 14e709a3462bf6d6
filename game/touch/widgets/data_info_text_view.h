#pragma once
// DataInfoTextView: shows a number or a word in a text of the room. Derived ones say how it reads.
//
//   "WorldText": {}, "DataInfoTextView": { "TextMesh": "WorldText" }
//   view->UpdateView(3);
#include <string>

#include "scene/component.h"

class WorldText;

class DataInfoTextView : public Component {
  DESCRIBED;

 public:
  virtual void UpdateView(int data) { UpdateText(FormatData(data)); }
  virtual void UpdateView(const std::string& data) { UpdateText(FormatData(data)); }
  virtual void UpdateView(float data) { UpdateText(FormatData(data)); }
  void UpdateText(const std::string& text);

 protected:
  virtual std::string FormatData(int data) const;
  virtual std::string FormatData(const std::string& data) const { return data; }
  virtual std::string FormatData(float data) const;

 private:
  Ref<WorldText> _textMesh;
};
