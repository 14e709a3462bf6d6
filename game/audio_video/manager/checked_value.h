#pragma once
// CheckedValue: a number that keeps to its range, whatever it is set to.
//
//   CheckedValue MusicVolume{CheckedValue::Share};
//   MusicVolume = 1.5f;                                // stays 1
class CheckedValue {
 public:
  enum Range {
    Share,         // 0 to 1; others are ignored
    NearestShare,  // 0 to 1; others become the nearest
    Positive       // others are ignored
  };
  explicit CheckedValue(Range range) : _range(range) {}
  CheckedValue(const CheckedValue&) = delete;
  CheckedValue& operator=(float value) {
    const float nearest = value > 1 ? 1.0f : value > 0 ? value : 0.0f;
    if (_range == NearestShare || (_range == Positive ? value > 0 : value == nearest))
      _value = _range == Positive ? value : nearest;
    return *this;
  }
  operator float() const { return _value; }

 private:
  Range _range;
  float _value = 1;
};
