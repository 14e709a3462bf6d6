// BookMagicBehaviour: something rises out of a book as long as that is open.
//
//   "BookMagicBehaviour": { "VfxParent": "Pages", "Vfx": "props/books/stars" }
//   "wire": [{ "on": "Cover/Container.Opened", "call": "BookMagicBehaviour.PlayVFX" },
//            { "on": "Cover/Container.Closed", "call": "BookMagicBehaviour.StopVFX" }]
#include "game/interaction/containers/container.h"
#include "game/visuals/particles/async_particle_effect.h"
#include "object/type.h"

class BookMagicBehaviour : public Component {
  DESCRIBED;

 public:
  void PlayVFX() {
    if (_vfxParent) _vfx.Play(_vfxParent, false);
  }
  // At once: between its covers nothing goes on flying.
  void StopVFX() { _vfx.Stop(); }

 protected:
  // A book that was left open lies open in the next game, and nobody tells of it.
  void OnStart() override {
    const auto cover = GetBelow<Container>();
    if (cover && cover->IsOpen()) PlayVFX();
  }
  void OnDestroyed() override { _vfx.Stop(); }

 private:
  Ref<SceneObject> _vfxParent;
  AddressedAsyncParticleEffect _vfx;
};
TYPE(BookMagicBehaviour, "Vantor.VIX.Content.Books.BookMagicBehaviour") {
  type.Base<Component>();
  type.Field("VfxParent", &BookMagicBehaviour::_vfxParent);
  type.Field("Vfx", &BookMagicBehaviour::_vfx);
  type.Method("PlayVFX", &BookMagicBehaviour::PlayVFX);
  type.Method("StopVFX", &BookMagicBehaviour::StopVFX);
}
