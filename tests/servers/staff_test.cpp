#include <cstdio>

#include <gtest/gtest.h>

#include "data/files.h"
#include "device/host.h"
#include "game/core/game_run_fixture.h"
#include "game/platform/network/internet_reachability.h"
#include "game/platform/system/legacy_authentication_service.h"
#include "tests/servers/content_server.h"
#include "tests/servers/eventually.h"

namespace {
// A certificate of one's own, and the digest of its key.
std::string MakeCertificate(const std::string& folder, const std::string& name) {
  const std::string make =
      "mkdir -p " + folder + " && cd " + folder + " && openssl req -x509 -newkey rsa:2048 -nodes -keyout " + name +
      ".key -out " + name + ".pem -subj /CN=studio 2>/dev/null && openssl pkey -in " + name +
      ".key -pubout -outform der 2>/dev/null | openssl dgst -sha256 -binary | openssl base64 > " + name + ".digest";
  EXPECT_EQ(std::system(make.c_str()), 0);
  std::string digest = Files::ReadText(folder + "/" + name + ".digest").value_or("");
  while (digest.ends_with('\n')) digest.pop_back();
  return "sha256//" + digest;
}
}  // namespace

TEST(LegacyStaffCheck, BelievesOnlyTheStudiosOwnServerOnItsOwnNetwork) {
  constexpr int carrier = 1, local = 2;
  GameRun game;
  const std::string folder = Files::Path(Folder::Cache);
  const std::string key = MakeCertificate(folder, "studio"), other = MakeCertificate(folder, "other");
  const struct {
    const char* Name;
    std::string Key;
    bool HasFile;
    int Network;
    size_t Requests;
    bool IsStaff;
  } cases[] = {{"the file is there", key, true, local, 1, true},
               {"it is not", key, false, local, 1, false},
               {"somebody else's server", other, true, local, 0, false},
               {"no key is known", "", true, local, 0, false},
               {"through the carrier", key, true, carrier, 0, false}};
  for (const auto& one : cases) {
    SCOPED_TRACE(one.Name);
    const std::string files = folder + "/" + (one.HasFile ? "staff" : "nobody");
    Files::WriteText(files + "/" + (one.HasFile ? LegacyAuthenticationService::FileName : "x"), "{}");
    const ContentServer server(files, {folder + "/studio.pem", folder + "/studio.key"});
    std::string host = server.Url().substr(std::string("https://").size());
    host.pop_back();
    Host::Current().Settings.Set("staff_host", host);
    Host::Current().Settings.Set("staff_host_key", one.Key);
    VantorInternetReachability::Instance().SetNetworkReachability(one.Network);

    LegacyAuthenticationService staff;
    bool isTold = false;
    staff.Updated.Add(&staff, [&] { isTold = true; });
    staff.Refresh();
    const bool isAsked = !one.Key.empty() && one.Network == local;
    EXPECT_EQ(isAsked ? Eventually([&] { return isTold; }) : (GameRun::Frames(30), isTold), isAsked);
    EXPECT_EQ(staff.IsAuthenticated(), one.IsStaff);
    EXPECT_EQ(server.Requests().size(), one.Requests);
  }
}
