#pragma once
// Takes the body of a download into its working file, piece by piece: what a try has brought is the next one's start.
#include <vector>

#include "net/http.h"

class AssetDownloadHandler : public IHttpSink {
 public:
  // `request` is the one that it belongs to. `present`: bytes that the working file has already, and that are not asked
  // for again. `expected`: bytes of the whole file; more are never taken.
  AssetDownloadHandler(const HttpRequest& request, std::string workingPath, uint64_t present, uint64_t expected);

  void Length(uint64_t bytes) override { _length = bytes; }
  bool IsReady() override;  // the disk keeps up with the server
  bool Data(ByteView chunk) override;
  float Progress() const override;

  bool IsWriting();
  bool IsLengthKnown() const { return _length > 0; }
  bool HasFailedToWrite() const { return _hasFailedToWrite; }
  bool IsTooLong() const { return _isTooLong; }

 private:
  const HttpRequest& _request;
  const std::string _workingPath;
  uint64_t _present, _expected, _length = 0;
  std::vector<Request<>> _writes;
  bool _hasFailedToWrite = false, _isTooLong = false;
};
