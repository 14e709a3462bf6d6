/*
 * Turns a thing or a place into the stereo pan of a sound, written into one shared source, so a
 * later call overwrites what an earlier one returned.
 */
#include "audio/audio_source.h"
#include "canvas/canvas_rect.h"
#include "game/audio_video/service/audio_service.h"
#include "scene/scene_object.h"
#include "scene/scenes.h"

Ref<AudioSource> HeardAt(const SceneObject& thing) {
  return thing.GetComponent<CanvasRect>() ? Ref<AudioSource>() : HeardAt(thing.Position());
}

Ref<AudioSource> HeardAt(Vec3 place) {
  static Ref<AudioSource> s_settings;  // whoever plays copies them
  // Empty on first use, or once that object is destroyed.
  if (!s_settings) {
    SceneObject& object = SceneObject::Create("HeardAt");
    Scenes::KeepAcrossLoads(object);
    s_settings = object.AddComponent<AudioSource>();
    s_settings->Settings.PlayOnActivation = false;
  }
  s_settings->Settings.Pan = AudioListener::PanOf(place);
  return s_settings;
}
