#pragma once
// CharacterProxy: the placeholder of a doll. It has one as soon as four things are there: the content that all dolls
// share and that fingers meet, the doll itself, built in the clothes that it wears now, the rig that corrects its
// poses, and the clips that the rig plays for this doll.
//
//   "CharacterProxy": { "CharacterId": "Velvetine", "AssetReference": "dolls/doll.content",
//                       "PrefabReference": "dolls/velvetine/velvetine", "IKRigReference": "dolls/rig" }
//
// A doll lives in one room at a time. A placeholder that its record does not allow here goes; the record stays.
#include "animation/controller.h"
#include "game/scene/proxies/composite_object_proxy.h"

class CharacterProxyData;
class ICharacterHandle;
class ICharacterInstance;

class CharacterProxy : public CompositeObjectProxy {
  DESCRIBED;

 public:
  CharacterProxy();
  Ref<ICharacterInstance> CharacterInstance() const;  // while it is loaded

 protected:
  bool CanKeep(const ObjectProxyData& data) const override;
  void OnDataRead(const ObjectProxyData& before, const Pose& place) override;
  void LoadContent() override;
  bool IsContentLoading() override;
  void UnloadContent() override;
  void OnContentLoaded() override;
  void OnDestroyed() override;

 private:
  CharacterProxyData& Record() const;
  std::string CharacterId() const;
  void SetCharacterId(const std::string& id);
  void TakeRoom();
  void BeginBuilding();
  void DisposeCharacter();
  void AddRig(ICharacterInstance& character);

  AssetRef<Template> _ikRigReference;
  AssetRef<Controller> _ikAnimatorControllerReference;
  Ref<ICharacterHandle> _character;
  bool _isControllerLoading = false, _isBuilding = false;
};
