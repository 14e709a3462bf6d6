// All servers of the game on this machine, for playing online features by hand:
//
//   test-servers [--configurations FOLDER] [--content FOLDER]... > servers.settings
//   ./play --settings servers.settings            (./play --online does both)
//
// Prints the settings that lead the game to them, and runs until it is interrupted. How to make one misbehave:
// local_server.h.
#include <csignal>
#include <cstdio>
#include <filesystem>
#include <string_view>
#include <vector>

#include "assets/assets.h"
#include "assets/data_asset.h"
#include "data/files.h"
#include "data/json.h"
#include "loop/session.h"
#include "tests/servers/account_server.h"
#include "tests/servers/attribution_server.h"
#include "tests/servers/config_server.h"
#include "tests/servers/content_server.h"
#include "tests/servers/time_server.h"

namespace {
// Whatever the folder does not change is served as it is packaged, beside this program. Lists are no configurations.
void ServePackaged(ConfigServer& server, const std::string& changed) {
  Files::UsePackaged((std::filesystem::canonical("/proc/self/exe").parent_path() / "data").string());
  for (const Handle<DataAsset>& file : Packaged::FindAll<DataAsset>("Configs"))
    if (Packaged::Find<DataAsset>("Configs/" + file->Name()) == file && ParseJson(file->Text()).Get<ValueMap>() &&
        !Files::Exists(changed + "/" + file->Name() + ".json"))
      server.Set(file->Name(), std::string(file->Text()));
}
}  // namespace

int main(int count, char** arguments) {
  sigset_t ending;
  sigemptyset(&ending);
  sigaddset(&ending, SIGINT);
  sigaddset(&ending, SIGTERM);
  sigprocmask(SIG_BLOCK, &ending, nullptr);  // also for the servers' threads

  std::string configurations;
  std::vector<std::string> content;
  for (int i = 1; i + 1 < count; i += 2) {
    const std::string_view option = arguments[i];
    if (option == "--configurations")
      configurations = arguments[i + 1];
    else if (option == "--content")
      content.push_back(arguments[i + 1]);
    else
      return std::fprintf(stderr, "Unknown option %s\n", arguments[i]), 2;
  }

  const Session session;
  ConfigServer configServer;
  configServer.SetFolder(configurations);
  ServePackaged(configServer, configurations);
  const AccountServer accountServer;
  const ContentServer contentServer(content);
  const AttributionServer attributionServer;
  const TimeServer timeServer;
  std::printf("configuration_server = %s\n", configServer.Url().c_str());
  std::printf("configuration_key = %s\n", configServer.PublicKeyXml().c_str());
  std::printf("account_server = %s\n", accountServer.Url().c_str());
  std::printf("content_server = %s\n", contentServer.Url().c_str());
  std::printf("apple_lookup = %slookup.json\n", contentServer.Url().c_str());
  std::printf("attribution_server = %s\n", attributionServer.Url().c_str());
  std::printf("network = on\n");  // these servers need no way out of the machine
  std::printf("time_server = 127.0.0.1:%d\n", timeServer.Port());
  std::fflush(stdout);

  int signal;
  sigwait(&ending, &signal);
}
