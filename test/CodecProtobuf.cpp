/*
 * Tests the encoding of records as Protobuf messages whose types are only known at run time, from
 * a descriptor set. Records are encoded and decoded again, and Google's library serves as the
 * reference for the bytes. Both directions return an optional that is empty on failure, and the
 * reason goes to the log. takeErrors() returns the errors since its last call, so a test has to
 * fetch those of one step before it checks the next.
 */
#include <google/protobuf/dynamic_message.h>
#include <gtest/gtest.h>

#include <random>

#include "engine/codec/Protobuf.h"
#include "engine/core/Log.h"
#include "engine/core/Schema.h"
#include "test/DescriptorSet.h"

namespace pb = google::protobuf;

namespace {

// Seat contains itself, so messages can be nested to any depth. Lists occur in both forms: "path"
// is packed, "fish" is not.
const std::string kTypes = descriptorSet(R"(
  message Seat {
    optional int64 userId = 1;
    optional string nick = 2;
    optional Seat guest = 3;
  }
  message Room {
    optional int32 id = 1;
    optional int64 gold = 2;
    optional uint32 mask = 3;
    optional sint32 drift = 4;
    optional sint64 debt = 5;
    optional fixed32 colour = 6;
    optional fixed64 key = 7;
    optional sfixed32 low = 8;
    optional sfixed64 deep = 9;
    optional float speed = 10;
    optional double time = 11;
    optional bool open = 12;
    optional bytes blob = 13;
    repeated Seat seats = 20;
    repeated int32 fish = 21;
    repeated int64 path = 1000; packed
    repeated string names = 1001;
  })");

struct ProtobufTest : testing::Test {
  ProtobufTest() {
    EXPECT_TRUE(types.addTypes(kTypes));
    takeErrors();
  }
  // A failed decoding becomes an empty value, so that the comparison in the test fails instead of
  // the program.
  Value decode(const char* type, const std::string& bytes) {
    return types.decode(type, bytes).value_or(Value());
  }
  Protobuf types;
};

// Values at the edges of their types: the gold is 2^53 + 1, which a double can't hold, and the
// mask is too large for a signed 32-bit number. Zero, false and empty texts are set on purpose, as
// they must not be dropped like missing fields.
const Value kRoom{
    {"id", -1},
    {"gold", 9'007'199'254'740'993},
    {"mask", 4'000'000'000},
    {"drift", -2},
    {"debt", INT64_MIN},
    {"colour", 0xFF000000},
    {"key", INT64_MAX},
    {"low", -7},
    {"deep", -8},
    {"speed", 0.5},
    {"time", 1e100},
    {"open", false},
    {"blob", std::string("\0\xFF", 2)},
    {"seats", Value::list({{{"userId", 0}, {"nick", "安"}}, {{"guest", {{"nick", ""}}}}})},
    {"fish", Value::list({1, 0, -3})},
    {"path", Value::list({1, 300, -1})},
    {"names", Value::list({"a", ""})}};

// The library must read the bytes and write exactly the same ones. This also pins the order of the
// fields and the form of the lists, which a round trip through the same class would not reveal.
TEST_F(ProtobufTest, MatchesProtobufLibrary) {
  const std::string bytes = types.encode("Room", kRoom).value();
  EXPECT_EQ(describe(decode("Room", bytes)), describe(kRoom));

  pb::FileDescriptorSet set;
  set.ParseFromString(kTypes);
  pb::DescriptorPool pool;
  // The message uses the factory and the pool, so it is declared after them and destroyed first.
  pb::DynamicMessageFactory factory;
  const auto* type = pool.BuildFile(set.file(0))->FindMessageTypeByName("Room");
  const std::unique_ptr<pb::Message> message(factory.GetPrototype(type)->New());
  ASSERT_TRUE(message->ParseFromString(bytes));
  EXPECT_EQ(message->SerializeAsString(), bytes);
}

TEST_F(ProtobufTest, MissingFieldIsNotZero) {
  // A null field is left out, while 0 and false are written. After decoding, has() can therefore
  // tell them apart.
  const Value room =
      decode("Room", *types.encode("Room", {{"id", 0}, {"gold", nullptr}, {"open", false}}));
  EXPECT_TRUE(room.has("id"));
  EXPECT_TRUE(room.has("open"));
  EXPECT_FALSE(room.has("gold"));
  EXPECT_EQ(room["seats"].size(), 0u);
  EXPECT_EQ(decode("Room", "").kind(), Value::Kind::Record);
  EXPECT_EQ(takeErrors(), "");
}

// A decoded record knows its schema, so a misspelt field is logged when it is read. has() is
// milder: it stays silent about "nick", which another type has, but reports "glod", which none
// has.
TEST_F(ProtobufTest, UnknownFieldNamesAreErrors) {
  const Value room = decode("Room", *types.encode("Room", kRoom));
  EXPECT_EQ(room.schema()->name(), "Room");
  room["glod"].toInt();
  room["seats"][0]["name"].toText();
  EXPECT_EQ(takeErrors(), "Room has no field glod\nSeat has no field name\n");
  EXPECT_FALSE(room.has("nick")) << "Only seats have this field.";
  EXPECT_EQ(takeErrors(), "");
  EXPECT_FALSE(room.has("glod"));
  EXPECT_EQ(takeErrors(), "Room has no field glod\n");
  // An unknown field doesn't stop the encoding. It is logged and skipped, and the rest is written:
  // 08 is the tag of field 1, and 01 its value.
  EXPECT_EQ(*types.encode("Seat", {{"name", "x"}, {"userId", 1}}), "\x08\x01");
  EXPECT_EQ(takeErrors(), "Seat has no field name\n");
}

TEST_F(ProtobufTest, InvalidValuesAreNotEncoded) {
  const Value cases[] = {{{"id", 5'000'000'000}},
                         {{"mask", -1}},
                         {{"id", "gold"}},
                         {{"open", "maybe"}},
                         {{"speed", "fast"}},
                         {{"fish", 1}},
                         {{"blob", Value::list()}},
                         {{"seats", Value::list({1})}},
                         "no record"};
  for (const Value& record : cases) {
    EXPECT_FALSE(types.encode("Room", record)) << describe(record);
    EXPECT_NE(takeErrors(), "") << describe(record);
  }
  EXPECT_FALSE(types.encode("Fish", Value::record()));
  EXPECT_FALSE(types.decode("Fish", ""));
  EXPECT_EQ(takeErrors(), "unknown message type: Fish\nunknown message type: Fish\n");
  // Values that can be converted without loss are accepted: a number as text, a whole number as a
  // double, and a number for bytes.
  EXPECT_TRUE(types.encode("Room", {{"id", "12"}, {"gold", 3.0}, {"blob", 5}}));
}

// A tag is the field number times 8 plus the wire type. F8 06 is 888, so field 111 with type 0. A8
// 01 is 168, field 21 with a single number, and AA 01 is 170, the same field with a packed list.
// Both forms must end up in one list, and the later id wins.
TEST_F(ProtobufTest, DecodesBytesOfOtherEncoders) {
  // An unknown field, a known one with another wire type, a list with packed and unpacked items,
  // and a field that occurs twice.
  const std::string bytes(
      "\xF8\x06\x05"
      "\x0A\x01x"
      "\xA8\x01\x07"
      "\xAA\x01\x02\x08\x09"
      "\x10\x01"
      "\x08\x01"
      "\x08\x02",
      20);
  std::string log;
  setLogSink([&log](LogLevel, const std::string& line) { log += line + "\n"; });
  EXPECT_EQ(describe(decode("Room", bytes)), "{fish: [7, 8, 9], gold: 1, id: 2}");
  decode("Room", bytes);
  // The sink refers to the local "log", so it has to be removed before the test ends.
  setLogSink({});
  EXPECT_EQ(log,
            "Room: received the unknown field 111\n"
            "Room: received field 1 with a type that doesn't fit id\n")
      << "Each must be logged only once.";
}

TEST_F(ProtobufTest, DescriptorSetReplacesOnlyItsOwnTypes) {
  pb::FileDescriptorSet set;  // it also has older versions of the types that it uses
  set.ParseFromString(descriptorSet("message Seat {\n}"));
  set.add_file()->set_name("mail.proto");
  EXPECT_TRUE(types.addTypes(set.SerializeAsString()));
  // The Seat in the set has no fields. Had it replaced the known one, userId would be unknown and
  // the result empty.
  EXPECT_EQ(types.encode("Seat", {{"userId", 1}}), "\x08\x01");
  EXPECT_EQ(takeErrors(), "");
}

TEST_F(ProtobufTest, InvalidBytesAreRejected) {
  const std::string secret = "pass\xFFword";
  EXPECT_FALSE(types.decode("Room", secret));
  EXPECT_EQ(takeErrors(), "9 bytes aren't a valid Room\n") << "The log must not contain the bytes.";

  std::string deep;
  // Wraps a Seat 300 times as the guest (field 3, tag 1A) of another. A length from 128 on takes
  // two bytes, the low seven bits first. The text grows to 836 bytes, so two are enough. The bytes
  // are well-formed, but must be rejected for their depth, as recursion without a limit could
  // exhaust the stack.
  for (int i = 0; i < 300; ++i)
    deep = "\x1A" +
           (deep.size() < 128 ? std::string(1, char(deep.size()))
                              : std::string{char(deep.size() | 0x80), char(deep.size() >> 7)}) +
           deep;
  EXPECT_FALSE(types.decode("Seat", deep));

  const std::string validBytes = *types.encode("Room", kRoom);
  // The fixed seed makes each run use the same bytes, so a failure can be repeated.
  std::mt19937 random(1);
  // Every other pass cuts the message at a random place, and each pass overwrites up to three
  // bytes. Nothing is expected of the result, as damaged bytes may still be a valid message.
  // Decoding, and encoding what was decoded, just must not crash.
  for (int i = 0; i < 20'000; ++i) {
    std::string bytes =
        validBytes.substr(0, i % 2 ? random() % validBytes.size() : validBytes.size());
    for (size_t n = random() % 4; n > 0 && !bytes.empty(); --n)
      bytes[random() % bytes.size()] = char(random());
    if (const auto room = types.decode("Room", bytes)) types.encode("Room", *room);
  }
  takeErrors();
  EXPECT_FALSE(types.addTypes("no descriptor set"));
}

}  // namespace
