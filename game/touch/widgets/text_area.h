#pragma once
// TextArea: a longer text of the room, with small pictures between its words. Its BoxCollider says how wide the lines
// are, and then grows as high as they are.
//
//   "TextArea": { "LocalizedKey": "THEATRE_PROGRAMME", "TextObjects": ["Bell", "Moon"] }
//
// In the text a word that begins with "/" ends the line, "^" begins further to the right, "@" is bold, and "#1" is the
// second picture. Each further blank between two words moves them apart.
#include <string>
#include <vector>

#include "assets/asset.h"
#include "scene/component.h"

class Font;

class TextArea : public Component {
  DESCRIBED;

 public:
  void SetText(std::string text);
  int LineCount() const { return _lineCount; }
  float GetFlowTextHeight() const { return _lineHeight * float(_lineCount + 1); }

 protected:
  void OnWake() override;
  void OnDestroyed() override;

  // For areas of your own.
  virtual std::string ParseAndReplaceText(std::string text) const { return text; }  // what is shown in its place
  virtual float GetLineBreakIndentation() const { return 0; }  // of a line that goes on with the one before

 private:
  struct Place;
  void Load();
  void Build();
  void PlaceWord(const std::string& word, Place& place);
  void PlacePicture(size_t index, Place& place);
  float WidthOf(const std::string& text) const;
  void Put(SceneObject& part, float width, Place& place);

  std::string _defaultText, _localizedKey, _text;
  Handle<Font> _letters;  // none: the font of the house
  float _characterSize = 32, _lineHeight = 50;
  Color _letterColor{0, 0, 0, 1};
  Vec3 _boldTextOffset;                        // by which a bold word is moved, and what follows it to the side
  std::vector<Ref<SceneObject>> _textObjects;  // the pictures
  float _textObjectOffsetY = 0;
  bool _shouldAlignCenter = false;            // each line in the middle
  std::vector<Ref<SceneObject>> _textMeshes;  // of the last layout
  int _lineCount = 0;
};
