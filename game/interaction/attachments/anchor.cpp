#include "game/interaction/attachments/anchor.h"

#include <algorithm>

#include "game/core/services/core_services.h"
#include "game/interaction/attachments/attachments_extensions.h"
#include "game/scene/destruction/destruction_service.h"
#include "game/scene/things.h"
#include "object/log.h"
#include "object/type.h"
#include "physics/body.h"

TYPE(Anchor, "Vantor.Game.Attachments.Anchor") {
  type.Base<Component>();
  type.Field("ID", &Anchor::_id);
  type.Field("IDTags", &Anchor::_idTags);
  type.Field("CanReplace", &Anchor::_canReplace);
  type.Field("DestroyReplacedAttachment", &Anchor::_destroyReplacedAttachment);
  type.Field("ReplacementTagsComparison", &Anchor::_replacementTagsComparison);
  type.Field("MaxAttachmentCount", &Anchor::_maxAttachmentCount).NonNegative();
  type.Field("Rigidbody", &Anchor::_rigidbody);
  type.Field("Root", &Anchor::_root);
  type.Field("AttachingHandler", &Anchor::_attachingHandler);
  type.Event("AttachmentAdded", &Anchor::AttachmentAdded);
  type.Event("AttachmentRemoved", &Anchor::AttachmentRemoved);
  type.Event("AttachmentReplaced", &Anchor::AttachmentReplaced);
  type.Event("ChildAdded", &Anchor::_childAdded);
  type.Event("ChildRemoved", &Anchor::_childRemoved);
  type.Method("SetEnabled", &Anchor::SetEnabled);
  type.Method("RemoveAttachments", &Anchor::RemoveAttachments);
}

void Anchor::FindAttachments() const {
  if (std::exchange(_hasFoundAttachments, true)) return;
  auto& self = const_cast<Anchor&>(*this);
  for (const Ref<SceneObject>& child : Root()->Children())
    PutFreeThingInto(AttachmentsExtensions::GetChildAttachment(*child), self);
  if (_attachingHandler) _attachingHandler->Initialize(self);
}

// What has been destroyed meanwhile blocks no hook.
const Anchor::Held& Anchor::Living() const {
  FindAttachments();
  std::erase_if(_attachments, [](const Ref<IAttachment>& attachment) { return !attachment; });
  return _attachments;
}

std::vector<Ref<IAttachment>> Anchor::Attachments() const { return Living(); }
bool Anchor::AttachmentsAtCapacity() const { return int(Living().size()) == MaxAttachmentCount(); }
bool Anchor::IsAttached(const IAttachment& attachment) const {
  return std::any_of(Living().begin(), Living().end(), [&](auto& held) { return held.Get() == &attachment; });
}

bool Anchor::CanReplaceOldest() const {
  if (!_canReplace || Living().empty() || !_attachments[0]->Root()) return false;
  return _replacementTagsComparison.AreTagsMatching(*_attachments[0]->Root());
}

std::optional<AttachmentPlace> Anchor::IsAttachable(IAttachment& attachment) const {
  const bool hasRoom = int(Living().size()) < MaxAttachmentCount();
  if (!_isTaking || !_attachingHandler || IsAttached(attachment) || !(hasRoom || CanReplaceOldest())) return {};
  return _attachingHandler->CanAttach(const_cast<Anchor&>(*this), attachment);
}

void Anchor::AddAttachment(IAttachment& attachment) {
  if (MaxAttachmentCount() == 0 || !_attachingHandler || IsAttached(attachment) ||
      !_attachingHandler->CanAttach(*this, attachment))
    return;
  if (_canReplace && AttachmentsAtCapacity()) {
    const Ref<IAttachment> replaced = _attachments[0];
    RemoveAttachment(*replaced);
    AttachmentReplaced(this, replaced, attachment);
    if (_destroyReplacedAttachment && replaced) DestroyStack(*replaced);
  }
  _showsIDTags = true;
  _attachingHandler->Attach(*this, attachment);
  _attachments.push_back(attachment);
  attachment.OnAttached(*this);
  _showsIDTags = false;
  AttachmentAdded(this, attachment);
  TellParents(&IAnchor::OnChildAdded, attachment);
}

void Anchor::RemoveAttachment(IAttachment& attachment) {
  if (!IsAttached(attachment)) return;
  if (_attachingHandler) _attachingHandler->Detach(*this, attachment);
  std::erase(_attachments, Ref<IAttachment>(attachment));
  LetGo(attachment);
}

void Anchor::RemoveAttachments(bool destroy) {
  for (const Ref<IAttachment>& attachment : Attachments()) {
    if (!attachment) continue;
    RemoveAttachment(*attachment);
    if (destroy && attachment) DestroyStack(*attachment);
  }
}

void Anchor::LetGo(IAttachment& attachment) {
  _showsIDTags = true;
  attachment.OnDetached(*this);
  _showsIDTags = false;
  AttachmentRemoved(this, attachment);
  TellParents(&IAnchor::OnChildRemoved, attachment);
}

void Anchor::TellParents(void (IAnchor::*tell)(IAnchor&, IAttachment&), IAttachment& attachment) {
  const Ref<IAttachment> told = attachment;
  for (Ref<IAnchor> above = AttachmentsExtensions::GetParent(*this); above && told;
       above = AttachmentsExtensions::GetParent(*above))
    (above.Get()->*tell)(*this, *told);
}

void Anchor::DestroyStack(IAttachment& attachment) {
  const auto service = CoreServices::Get<IDestructionService>();
  if (service && attachment.Root()) service->HandleStackDestruction(*attachment.Root());
}

void Anchor::OnChildAdded(IAnchor& anchor, IAttachment& attachment) {
  ChildAdded(anchor, attachment);
  _childAdded(anchor, attachment);
}
void Anchor::OnChildRemoved(IAnchor& anchor, IAttachment& attachment) {
  ChildRemoved(anchor, attachment);
  _childRemoved(anchor, attachment);
}

void Anchor::OnDestroyed() { _attachments.clear(); }
