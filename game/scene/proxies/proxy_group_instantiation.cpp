/*
 * Turns a list of descriptors into placeholders, some at once and others when their template's
 * request completes. The constructor takes living objects directly and starts requests for the
 * rest. OnInstantiated ends a request, and both ways meet in Take, which fills the slot and calls
 * the callback. One index ties descriptor, pending request and output together.
 */
#include "game/scene/proxies/proxy_group_instantiation.h"

#include <algorithm>

#include "object/log.h"

ProxyGroupInstantiationOperation::ProxyGroupInstantiationOperation(std::vector<ProxyDescriptor> input)
    : ProxyGroupInstantiationOperation(std::move(input), [](size_t, ObjectProxy& proxy) { proxy.LoadData(); }) {}

ProxyGroupInstantiationOperation::ProxyGroupInstantiationOperation(std::vector<ProxyDescriptor> input, Made made)
    : _input(std::move(input)), _output(_input.size()), _made(std::move(made)) {
  for (size_t i = 0; i < _input.size(); ++i) {
    const ProxyDescriptor& descriptor = _input[i];
    if (const Ref<ObjectProxy> living = Living(descriptor)) {
      // The callback can therefore run before the constructor returns.
      Take(i, *living);
      continue;
    }
    const Request<Ref<SceneObject>> placeholder = descriptor.PrefabReference.Instantiate();
    if (!placeholder.IsValid()) {
      LogLoss(descriptor, "its template has no key");
      continue;
    }
    // Stored before the handler is added: OnInstantiated extracts this entry and needs it there
    // even if the call comes at once.
    _coming[i] = placeholder;
    placeholder.Completed().Add(this, [this, i] { OnInstantiated(i); });
  }
}

ProxyGroupInstantiationOperation::~ProxyGroupInstantiationOperation() {
  for (const auto& [index, placeholder] : _coming) placeholder.Release();
}

Ref<ObjectProxy> ProxyGroupInstantiationOperation::Living(const ProxyDescriptor& descriptor) {
  return descriptor.ID ? ObjectProxy::TryGetInstance(*descriptor.ID) : Ref<ObjectProxy>();
}

void ProxyGroupInstantiationOperation::LogLoss(const ProxyDescriptor& descriptor, const std::string& why) {
  Log::Error("The placeholder of " + (descriptor.ID ? descriptor.ID->Value() : "a thing without ID") +
             " cannot be made from " + descriptor.PrefabReference.Text().value_or("nothing") + ": " + why);
}

void ProxyGroupInstantiationOperation::OnInstantiated(size_t index) {
  // Taking the entry out first lets IsDone get ahead after a failure too, and leaves the
  // destructor just the requests still pending.
  const Request<Ref<SceneObject>> request = _coming.extract(index).mapped();
  const ProxyDescriptor& descriptor = _input[index];
  const Ref<SceneObject>& object = request.Result();
  if (!object) return LogLoss(descriptor, request.Error() ? ErrorText(request.Error()) : "it is gone");
  const Ref<ObjectProxy> proxy = object->GetComponent<ObjectProxy>();
  // Looked up again, since an object with this ID may have appeared while the request ran, for
  // example from a second descriptor with the same ID.
  const Ref<ObjectProxy> living = Living(descriptor);
  if (proxy && !living) return Take(index, *proxy);
  DestroyNow(object);  // before it has the ID
  // If there is a proxy here, living is set too, or Take would have been called above.
  LogLoss(descriptor, proxy ? "there is " + living->Name() + " with that ID" : "it is no placeholder");
}

void ProxyGroupInstantiationOperation::Take(size_t index, ObjectProxy& proxy) {
  const ProxyDescriptor& descriptor = _input[index];
  if (descriptor.ID) proxy.SetID(*descriptor.ID);
  proxy.SetPrefabReference(descriptor.PrefabReference);
  _output[index] = proxy;
  _made(index, proxy);
}

bool ProxyGroupInstantiationOperation::IsDone() const {
  return _coming.empty() && std::none_of(_output.begin(), _output.end(),
                                         [](const Ref<ObjectProxy>& proxy) { return proxy && proxy->IsLoadingData(); });
}
