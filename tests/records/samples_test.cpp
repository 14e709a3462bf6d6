/*
 * Sends JSON through MessagePack into a record and back again, so that short JSON texts show what
 * the record serializers read, skip, default and write. Most tests compare the text that comes
 * out; the last one reads with the JSON serializer and expects MessagePack to refuse the same
 * type.
 */
#include "tests/records/samples.h"

#include <gtest/gtest.h>

#include "data/json.h"
#include "data/message_pack.h"
#include "game/serialization/json/json_serializer.h"
#include "game/serialization/type_names.h"
#include "tests/records/records.h"

namespace {
const MessagePackSerializer s_serializer;

template <class T>
T Read(std::string_view json) {
  // The JSON is repacked as untyped MessagePack first, so the typed reader is what gets tested.
  PackWriter out;
  out.Untyped(ParseJson(json));
  return *s_serializer.FromBytes<T>(out.Take());
}
template <class T>
std::string Write(const T& record) {
  return WriteJson(PackReader(s_serializer.ToBytes(record)).Untyped());
}
}  // namespace

TEST(GeneratedRecords, ReadOrWriteAMemberThatGoesOneWay) {
  const auto record = Read<OneWay>(R"({"Read": 7, "Written": 8, "Both": 9})");
  EXPECT_EQ(record.WrittenValue, 8);
  // The 7 for Read is ignored and its getter's 3 is written; Written was taken in but isn't
  // written.
  EXPECT_EQ(Write(record), R"({"Both":9,"Read":3})");
}

TEST(GeneratedRecords, AreMadeOnceTheirPartsAreRead) {
  EXPECT_EQ(Write(Read<MadeLate>(R"({"Size": 2})")), R"({"Color":"red","Size":2,"_weight":20})");
  // The constructor needs Size, which comes last here. It makes the weight 20, and the 5 read
  // earlier must still win. A null Color replaces the default, where a missing one keeps it.
  EXPECT_EQ(Write(Read<MadeLate>(R"({"_weight": 5, "Color": null, "Size": 2})")),
            R"({"Color":null,"Size":2,"_weight":5})");
}

TEST(GeneratedRecords, WithNumbersAsKeysAreArrays) {
  const auto record = Read<Numbered>(R"([4, {"a": 1}, "x", [], 5])");
  // Entries beyond the record's three are dropped, and missing ones become null.
  EXPECT_EQ(Write(record), R"([4,null,"x"])");
  EXPECT_EQ(Write(Read<Numbered>("[4]")), "[4,null,null]");
}

TEST(GeneratedRecords, AreToldWhenTheyAreReadAndWritten) {
  // The read mark is part of the record, and the written mark is added before the text is made.
  EXPECT_EQ(Write(Read<Told>(R"({"Calls": "kept"})")), R"({"Calls":"kept read written"})");
  EXPECT_EQ(Write(Read<Blank>(R"({"Calls": "kept"})")), "{}");
}

TEST(GeneratedRecords, ThatOnlyJsonHasAreUnknownToSavedFiles) {
  const auto record = JsonSerializer().FromBytes<Configured>(
      AsBytes(std::string_view(R"({"$type": "Samples.Configured, Samples", "Rows": {"a": {"First": 4}}})")));
  EXPECT_EQ(record->Rows->Get("a").First, 4);
  EXPECT_THROW(Write(*record), NotSupportedError);
  EXPECT_FALSE(TypeNames::Find("Samples.Configured, Samples"));
}
