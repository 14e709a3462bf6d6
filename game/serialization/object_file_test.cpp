#include "game/serialization/object_file.h"

#include <gtest/gtest.h>
#include <sys/resource.h>

#include <csignal>

#include "device/host.h"
#include "game/core/game_run_fixture.h"
#include "game/scene/proxies/proxy_descriptor.h"
#include "game/serialization/upgrader.h"
#include "object/log.h"
#include "object/type.h"

namespace {
const MessagePackSerializer s_serializer;
using Read = ObjectFileReadOperation<ProxyDescriptorList>;
using Write = ObjectFileWriteOperation<ProxyDescriptorList>;

ProxyDescriptorList ListOf(size_t count) {
  ProxyDescriptorList list;
  list.Items->resize(count, ProxyDescriptor{SerializableGuid::NewGuid(), {}});
  return list;
}

// Counts what is told, and drops the operation while being told.
struct Layer : Object {
  std::unique_ptr<Read> Load = std::make_unique<Read>(s_serializer);
  std::unique_ptr<Write> Save = std::make_unique<Write>(s_serializer);
  std::optional<FileOutcome> Loaded, Saved;
  size_t Count = 0;

  Layer() {
    Load->Completed.Add(this, &Layer::OnLoaded);
    Save->Completed.Add(this, &Layer::OnSaved);
  }
  void OnLoaded(Read& load) {
    Loaded = load.Outcome();
    Count = load.Result() ? load.Result()->Items->size() : 0;
    Load.reset();
  }
  void OnSaved(Write& save) {
    Saved = save.Outcome();
    Save.reset();
  }
};

struct LogCount : Object {
  int Exceptions = 0;
  LogCount() {
    Log::Written.Add(this, [this](const LogLine& line) { Exceptions += line.Kind == LogKind::Exception; });
  }
};
}  // namespace

TEST(ObjectFile, KeepsAListAcrossFoldersThatAreMissing) {
  GameRun game;
  const std::string path = Files::Path(Folder::Persistent) + "/rooms/kitchen/layer";
  Layer first, second;
  first.Load->Execute(path);
  EXPECT_EQ(first.Loaded, FileOutcome::Missing);  // inside the call
  first.Save->Execute(path, ListOf(3));
  EXPECT_FALSE(first.Saved);
  game.Frames(6);
  EXPECT_EQ(first.Saved, FileOutcome::Done);
  second.Load->Execute(path);
  EXPECT_FALSE(second.Loaded);
  game.Frames(6);
  EXPECT_EQ(second.Loaded, FileOutcome::Done);
  EXPECT_EQ(second.Count, 3u);
}

TEST(ObjectFile, TellsADamagedFileFromAMissingOneAndLeavesIt) {
  GameRun game;
  LogCount log;
  const std::string path = Files::Path(Folder::Persistent) + "/layer";
  Bytes damaged = s_serializer.ToBytes(ListOf(3));
  damaged.pop_back();
  Files::Write(path, damaged);
  Layer layer;
  layer.Load->Execute(path);
  game.Frames(6);
  EXPECT_EQ(layer.Loaded, FileOutcome::Failed);
  EXPECT_EQ(log.Exceptions, 1);
  EXPECT_EQ(Files::Read(path), damaged);
}

TEST(ObjectFile, ThatWasStoppedHasFailed) {
  GameRun game;
  const std::string path = Files::Path(Folder::Persistent) + "/layer";
  const Bytes old = s_serializer.ToBytes(ListOf(3));
  Files::Write(path, old);
  std::stop_source stop;
  stop.request_stop();
  Layer layer;
  layer.Save->Execute(path, ListOf(1), stop.get_token());
  layer.Load->Execute(path, stop.get_token());
  game.Frames(6);
  EXPECT_EQ(layer.Saved, FileOutcome::Failed);
  EXPECT_EQ(layer.Loaded, FileOutcome::Failed);
  EXPECT_EQ(Files::Read(path), old);
}

TEST(ObjectFile, KeepsTheOldBytesWhenTheDiskIsFull) {
  GameRun game;
  LogCount log;
  const std::string path = Files::Path(Folder::Persistent) + "/layer";
  Files::Write(path, s_serializer.ToBytes(ListOf(3)));
  rlimit before;
  getrlimit(RLIMIT_FSIZE, &before);
  const auto ignored = std::signal(SIGXFSZ, SIG_IGN);
  const rlimit small{1000, before.rlim_max};
  setrlimit(RLIMIT_FSIZE, &small);
  Layer layer;
  layer.Save->Execute(path, ListOf(100));
  game.Frames(6);
  setrlimit(RLIMIT_FSIZE, &before);
  std::signal(SIGXFSZ, ignored);
  EXPECT_EQ(layer.Saved, FileOutcome::Failed);
  EXPECT_EQ(log.Exceptions, 1);
  EXPECT_EQ(s_serializer.FromBytes<ProxyDescriptorList>(*Files::Read(path))->Items->size(), 3u);
}

namespace {
int s_steps = 0;
struct FailingUpgrade : ISerializationUpgrade {
  bool TryUpgrade() override { return ++s_steps, false; }
};
}  // namespace
TYPE(FailingUpgrade, "Test.FailingUpgrade") {}

TEST(Upgrader, RunsItsStepsOnceForEachNewerVersion) {
  GameRun game;
  const struct {
    const char *Installed, *App;
    int Steps;
    const char* After;
  } cases[] = {
      {"", "1.2.0", 1, "1.2.0"}, {"1.2.0", "1.3.0", 1, "1.3.0"}, {"1.3.0", "1.3.0", 0, "1.3.0"},
      {"2.0", "1.9", 0, "1.9"},  {"1.2", "1.2.0", 1, "1.2.0"},   {"1.2", "new", 0, ""},
  };
  for (const auto& [installed, app, steps, after] : cases) {
    SCOPED_TRACE(std::string(installed) + " -> " + app);
    SerializationVersionInfo::SetInstallVersion(Version::Parse(installed));
    Host::Current().Device->AppVersion.Fix(app);
    s_steps = 0;
    EXPECT_EQ(SerializationUpgrader::TryUpgrade(), steps == 0);
    EXPECT_EQ(s_steps, steps);
    EXPECT_EQ(SerializationVersionInfo::InstallVersion(), Version::Parse(after));
  }
}
