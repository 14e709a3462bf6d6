/*
 * Runs a session on a journal of unfinished changes made of the fuzzer's bytes: each record the
 * store then lists is read, and all is finished, so that recovery, reading and writing meet the
 * same input.
 */
#include "data/files.h"
#include "data/fuzz_fixture.h"
#include "data/message_pack.h"
#include "game/persistence/records/kept_file.h"
#include "game/persistence/records/record_store.h"
#include "loop/session.h"
#include "object/log.h"

namespace {
// What an earlier run left to be finished, for three files of a room.
FuzzSeeds SampleRoomJournal() {
  PackWriter out;
  // One sealed file, one without a seal and one nil; the header's 3 must match their number.
  out.Map(3);
  out.Text("ObjectProxyData/a.bytes"), out.Binary(KeptFile::Seal(Bytes(70, 1)));
  out.Text("ProxyDescriptorList/b.bytes"), out.Binary(Bytes(9, 2));
  out.Text("ObjectProxyData/c.bytes"), out.Nil();
  return {out.Take()};
}

void ReadRoomJournal(ByteView data) {
  const Session session;
  Log::Print = Log::Printing::Nothing;
  Files::Write(Files::Path(Folder::Persistent) + "/Unfinished.bytes", data);
  for (const std::string& name : RecordStore::List("")) RecordStore::Read(name);
  RecordStore::Finish();
  Log::Print = Log::Printing::All;
}

const FuzzSubject s_roomJournal(
    {.Name = "RoomJournal", .Read = ReadRoomJournal, .Seeds = SampleRoomJournal, .HasOwnSessions = true});
}  // namespace
