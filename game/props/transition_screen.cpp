// TransitionScreen: a television. Between two channels there is static for a moment.
//
//   "TransitionScreen": {
//     "TextureSwap": "Model/Screen/TextureSwap", "TransitionScreenTexture": "props/television/static",
//     "ChannelsData": [{ "Name": "Fish", "ChannelTextures": ["props/television/fish_1", "props/television/fish_2"] }] }
//   "wire": [{ "on": "ToggleState:fish.Entered", "call": "TransitionScreen.SetChannel", "with": 0 }]
//
// A channel of several pictures plays them in the order of their names, round and round.
#include <algorithm>

#include "game/visuals/swaps/texture_swap.h"
#include "object/type.h"

class TransitionScreen : public Component {
  DESCRIBED;

 public:
  struct ChannelData {
    std::string Name;
    std::vector<AssetRef<Texture>> ChannelTextures;
  };

  // One that there is not: the last picture stays.
  void SetChannel(int32_t index) {
    Clear();
    if (index < 0 || size_t(index) >= _channelsData.size()) return;
    _current = index;
    if (_isOn) _showing = StartRoutine(Show(_didStart));
  }

 protected:
  void OnEnabled() override {  // what it showed ended when it was switched off
    _isOn = true;
    if (_current >= 0) _showing = StartRoutine(Show(false));
  }
  void OnStart() override { _didStart = true; }
  void OnDisabled() override {
    _isOn = false;
    Release();
  }

 private:
  Routine Show(bool hasTransition) {
    const ChannelData& channel = _channelsData[size_t(_current)];
    if (hasTransition) {
      _textureSwap->SetTexture(_transitionScreenTexture);
      co_await Seconds(_transitionScreenDurationTime);
    }
    if (channel.ChannelTextures.size() < 2) {
      if (!channel.ChannelTextures.empty()) _textureSwap->SetTexture(channel.ChannelTextures[0]);
      co_return;
    }
    _loading = channel.ChannelTextures;
    std::vector<Handle<Texture>> pictures;
    for (const AssetRef<Texture>& reference : _loading) reference.Load();
    for (size_t i = 0; i < _loading.size(); ++i) {
      const Request<Handle<Texture>> load = _loading[i].Load();
      const Handle<Texture> picture = co_await load;
      if (picture) pictures.push_back(picture);
    }
    std::ranges::sort(pictures, {}, [](const Handle<Texture>& picture) { return picture->Name(); });
    for (size_t next = 0; !pictures.empty(); next = (next + 1) % pictures.size()) {
      _textureSwap->SetTexture(pictures[next]);
      co_await Seconds(_animatedScreenRefreshTime);
    }
  }

  void Clear() {
    _showing.Stop();
    _current = -1;
    Release();
  }
  void Release() {
    for (const AssetRef<Texture>& reference : std::exchange(_loading, {})) reference.Release();
  }

  std::vector<ChannelData> _channelsData;
  AssetRef<Texture> _transitionScreenTexture;
  Ref<TextureSwap> _textureSwap;
  float _transitionScreenDurationTime = 0.35f, _animatedScreenRefreshTime = 0.1f;  // seconds

  int _current = -1;
  bool _isOn = false, _didStart = false;
  RunningRoutine _showing;
  std::vector<AssetRef<Texture>> _loading;  // of the channel that is on
};

TYPE(TransitionScreen::ChannelData, "Vantor.VIX.Content.Television.ChannelData") {
  type.Field("Name", &TransitionScreen::ChannelData::Name);
  type.Field("ChannelTextures", &TransitionScreen::ChannelData::ChannelTextures);
}
TYPE(TransitionScreen, "Vantor.VIX.Content.Television.TransitionScreen") {
  type.Base<Component>();
  type.Field("ChannelsData", &TransitionScreen::_channelsData);
  type.Field("TransitionScreenTexture", &TransitionScreen::_transitionScreenTexture);
  type.Field("TextureSwap", &TransitionScreen::_textureSwap);
  type.Field("TransitionScreenDurationTime", &TransitionScreen::_transitionScreenDurationTime).NonNegative();
  type.Field("AnimatedScreenRefreshTime", &TransitionScreen::_animatedScreenRefreshTime).NonNegative();
  type.Method("SetChannel", &TransitionScreen::SetChannel);
}
