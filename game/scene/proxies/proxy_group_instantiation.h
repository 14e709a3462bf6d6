#pragma once
// ProxyGroupInstantiationOperation: makes the placeholders that descriptors name, all at the same time.
//
//   _things = std::make_unique<ProxyGroupInstantiationOperation>(*list.Items);      // also reads their records
//   if (_things->IsDone()) for (const Ref<ObjectProxy>& thing : _things->Output()) ...    // asked once a frame
//
// What cannot be made is logged, and its place stays empty.
#include <functional>
#include <map>
#include <vector>

#include "game/scene/proxies/object_proxy.h"

class ProxyGroupInstantiationOperation : public Object {
 public:
  using Made = std::function<void(size_t index, ObjectProxy& proxy)>;

  explicit ProxyGroupInstantiationOperation(std::vector<ProxyDescriptor> input);
  // `made` is told of each placeholder, instead of reading its record.
  ProxyGroupInstantiationOperation(std::vector<ProxyDescriptor> input, Made made);
  ~ProxyGroupInstantiationOperation() override;  // nothing more comes

  bool IsDone() const;  // all stand, and none reads its record any more
  const std::vector<Ref<ObjectProxy>>& Output() const { return _output; }  // one place for each descriptor, in order

 private:
  static Ref<ObjectProxy> Living(const ProxyDescriptor& descriptor);
  static void LogLoss(const ProxyDescriptor& descriptor, const std::string& why);
  void OnInstantiated(size_t index);
  void Take(size_t index, ObjectProxy& proxy);

  std::vector<ProxyDescriptor> _input;
  std::vector<Ref<ObjectProxy>> _output;
  Made _made;
  std::map<size_t, Request<Ref<SceneObject>>> _coming;
};
