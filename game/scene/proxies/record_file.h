#pragma once
// RecordFile: the file of one thing, as the one who keeps its record sees it: what he has written himself is no news.
#include <functional>

#include "game/scene/proxies/object_proxy_data.h"
#include "loop/request.h"

class RecordFile {
 public:
  bool IsKnown() const { return _known != 0; }     // it has been read or written
  bool HasNews(const SerializableGuid& id) const;  // somebody else has written it since

  void BeginReading(const SerializableGuid& id);
  bool IsReading() const { return _reading.IsValid(); }  // until somebody takes it
  bool HasArrived() const { return _reading.IsDone(); }
  // What was read. A damaged file, or one of somebody else, gives way to what the room came with, but for all that can
  // still be read; null if there is nothing of the kind.
  std::shared_ptr<ObjectProxyData> Take(const SerializableGuid& id,
                                        const std::function<bool(const ObjectProxyData&)>& isMine);

  void Write(const ObjectProxyData& data);  // a root's, with all below it

 private:
  uint64_t _known = 0;  // the version that was read or written last
  Request<std::optional<Bytes>> _reading;
};
