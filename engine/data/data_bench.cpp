#pragma GCC diagnostic ignored "-Wmismatched-new-delete"  // msgpack-cxx pairs them rightly, but far apart
#include <msgpack.hpp>

#include "data/crypto.h"
#include "data/files.h"
#include "data/json.h"
#include "data/message_pack.h"
#include "data/picture.h"
#include "data/preferences.h"
#include "loop/frame_loop.h"
#include "loop/session.h"
#include "tools/bench/bench.h"

namespace {
// What a room keeps of one prop.
void WriteProp(PackWriter& out, int number) {
  out.Map(6);
  out.Text("AssetReference"), out.Map(1), out.Text("AssetGUID"), out.Text("0123456789abcdef0123456789abcdef");
  out.Text("Name"), out.Text("Mug");
  out.Text("Index"), out.Int(number);
  out.Text("Position"), out.Array(3), out.Float(1.5f), out.Float(0.5f), out.Float(0.25f);
  out.Text("IsPersistent"), out.Bool(true);
  out.Text("Tags"), out.Array(2), out.Text("DrinkingVessel"), out.Text("Kitchen");
}

void WritePropPlainly(msgpack::packer<msgpack::sbuffer>& out, int number) {
  out.pack_map(6);
  out.pack("AssetReference"), out.pack_map(1), out.pack("AssetGUID"), out.pack("0123456789abcdef0123456789abcdef");
  out.pack("Name"), out.pack("Mug");
  out.pack("Index"), out.pack(number);
  out.pack("Position"), out.pack_array(3), out.pack(1.5f), out.pack(0.5f), out.pack(0.25f);
  out.pack("IsPersistent"), out.pack(true);
  out.pack("Tags"), out.pack_array(2), out.pack("DrinkingVessel"), out.pack("Kitchen");
}
}  // namespace

BENCH("writing MessagePack against msgpack-cxx") {
  bench.Ratio(
      1.2,
      [] {
        PackWriter out;
        for (int i = 0; i < 100; ++i) WriteProp(out, i);
        KeepResult(out);
      },
      [] {
        msgpack::sbuffer buffer;
        msgpack::packer<msgpack::sbuffer> out(buffer);
        for (int i = 0; i < 100; ++i) WritePropPlainly(out, i);
        KeepResult(buffer);
      });
}

BENCH("reading MessagePack against msgpack-cxx") {
  PackWriter out;
  for (int i = 0; i < 100; ++i) WriteProp(out, i);
  const Bytes bytes = out.Take();
  struct Prop {
    std::string Guid, Name;
    std::vector<std::string> Tags;
    int Index = 0;
    float Position[3];
    bool IsPersistent = false;
  };
  const auto read = [&] {
    PackReader in(bytes);
    while (!in.AtEnd()) {
      Prop prop;
      for (uint32_t left = in.Map(); left; --left) {
        const std::string_view key = in.Text();
        if (key == "Name")
          prop.Name = in.Text();
        else if (key == "Index")
          prop.Index = in.Int();
        else if (key == "IsPersistent")
          prop.IsPersistent = in.Bool();
        else if (key == "AssetReference")
          in.Map(), in.Text(), prop.Guid = in.Text(), in.Leave();
        else if (key == "Position")
          in.Array(), prop.Position[0] = in.Float(), prop.Position[1] = in.Float(), prop.Position[2] = in.Float(),
                      in.Leave();
        else if (key == "Tags") {
          for (uint32_t tags = in.Array(); tags; --tags) prop.Tags.emplace_back(in.Text());
          in.Leave();
        }
      }
      in.Leave();
      KeepResult(prop);
    }
  };
  const auto readPlainly = [&] {
    for (size_t offset = 0; offset < bytes.size();) {
      const auto handle = msgpack::unpack(reinterpret_cast<const char*>(bytes.data()), bytes.size(), offset);
      Prop prop;
      const msgpack::object_map& map = handle->via.map;
      for (const auto& [name, value] : std::span(map.ptr, map.size)) {
        const std::string_view key(name.via.str.ptr, name.via.str.size);
        if (key == "Name")
          value.convert(prop.Name);
        else if (key == "Index")
          value.convert(prop.Index);
        else if (key == "IsPersistent")
          value.convert(prop.IsPersistent);
        else if (key == "AssetReference")
          value.via.map.ptr->val.convert(prop.Guid);
        else if (key == "Position")
          value.convert(prop.Position);
        else if (key == "Tags")
          value.convert(prop.Tags);
      }
      KeepResult(prop);
    }
  };
  bench.Ratio(1.2, read, readPlainly);
}

BENCH("encoding 100 prop records and queuing them") {
  Session session;
  const std::string folder = Files::Path(Folder::Persistent) + "/ObjectProxyData/";
  double fastest = 1e9;
  for (int round = 0; round < (bench.IsOnce() ? 1 : 10); ++round) {
    const auto start = std::chrono::steady_clock::now();
    for (int i = 0; i < 100; ++i) {
      PackWriter out;
      WriteProp(out, i);
      Files::WriteAsync(folder + std::to_string(i) + ".bytes", out.Take());
    }
    const std::chrono::duration<double, std::milli> taken = std::chrono::steady_clock::now() - start;
    fastest = std::min(fastest, taken.count());
    Files::Finish();
  }
  bench.Amount(1, "ms", fastest);
}

BENCH("a frame with nothing pending") {
  Session session;
  bench.Microseconds(20, [] { FrameLoop::RunFrame(1 / 60.0f); });
}

BENCH("preferences with 2000 keys") {
  Session session;
  for (int i = 0; i < 2000; ++i) Preferences::Set("Some.Setting." + std::to_string(i), i);
  int change = 0;
  bench.Microseconds(1500, [&] {
    Preferences::Set("Some.Setting.0", --change);
    Preferences::Save();
  });
  Files::Finish();
}

BENCH("SHA-256 of a file against openssl dgst") {
  Session session;
  const std::string path = Files::Path(Folder::Cache) + "/large";
  Files::Write(path, Bytes(size_t(bench.IsOnce() ? 1 : 32) << 20, 7));
  const std::string command = "openssl dgst -sha256 " + path + " > /dev/null";
  bench.Ratio(
      1.1, [&] { KeepResult(HashFile(Digest::Sha256, path)); }, [&] { KeepResult(std::system(command.c_str())); });
}

BENCH("PNG of 1024 x 1024") {
  Picture picture{1024, 1024, 4, Bytes(4 << 20)};
  for (size_t i = 0; i < picture.Pixels.size(); ++i) picture.Pixels[i] = uint8_t(i / 4096 + i % 4 * 60 + i / 64 % 3);
  const Bytes file = EncodePicture(picture, PictureFormat::Png);
  bench.Microseconds(40'000, [&] { KeepResult(EncodePicture(picture, PictureFormat::Png)); });
  bench.Microseconds(40'000, [&] { KeepResult(DecodePicture(file)); });
}
