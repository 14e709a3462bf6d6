#pragma once
// FileFetcher: how one file is fetched: is it current? is there room? where did the last try end? what has come, and is
// it that? The AssetDownloader says when.
//
// Its routines leave their outcome in the request. Aborting that stops them wherever they wait, so none has to ask.
#include <memory>

#include "game/content/downloads/download_request.h"
#include "scene/component.h"

class AssetDownloadHandler;

class FileFetcher : public Component {
  DESCRIBED;

 public:
  using RequestHandle = std::shared_ptr<AssetDownloadRequest>;

  Routine Fetch(RequestHandle request);

  // Questions to the server: see AssetDownloadRequest.
  Request<std::shared_ptr<HttpRequest>> RequestHeaders(const RequestHandle& request);
  Request<bool> ValidateUpToDate(const RequestHandle& request);

 private:
  struct ExpectedFile;
  Routine Ask(RequestHandle request, Promise<std::shared_ptr<HttpRequest>> answer);
  Routine Validate(RequestHandle request, Promise<bool> isToFetch);
  Routine Bring(RequestHandle request, ExpectedFile expected);
  Routine Transfer(RequestHandle request, std::shared_ptr<HttpRequest> transfer,
                   std::shared_ptr<AssetDownloadHandler> handler);
};
