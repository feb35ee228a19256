// Compares decoding a message to a Value with the protobuf library parsing the same bytes.
#include <google/protobuf/dynamic_message.h>

#include <cstdio>

#include "bench/Measure.h"
#include "engine/codec/Protobuf.h"
#include "test/DescriptorSet.h"

namespace pb = google::protobuf;

namespace {

// Encodes one room record, then has the engine and the library decode the same bytes in turn. Both
// learn the message types from the same descriptor bytes, so they agree on fields and numbers. A
// round times 5,000 decodings on both sides and yields one ratio; the median of nine ratios
// decides the exit code.
constexpr int kMessageCount = 5000;

const std::string kDescriptorBytes = descriptorSet(R"(
message Fish {
  optional int32 id = 1;
  optional int32 kind = 2;
  optional int64 born = 3;
  optional float x = 4;
  optional float y = 5;
  repeated int32 path = 6;
}
message Seat {
  optional int64 userId = 1;
  optional string nick = 2;
  optional string head = 3;
  optional int64 gold = 4;
  optional bool robot = 5;
  repeated int32 growId = 6;
  repeated int64 growValue = 7;
}
message Room {
  optional int32 id = 1;
  repeated Seat seats = 2;
  repeated Fish fish = 3;
})");

// Mixes small numbers, text, repeated fields and numbers such as born, which needs more than 32
// bits.
Value roomRecord() {
  Value seats, fish;
  for (int i = 0; i < 4; ++i)
    seats.push({{"userId", 10'000'000 + i},
                {"nick", "来宾" + std::to_string(i)},
                {"head", "https://pictures.example/heads/" + std::to_string(i) + ".png"},
                {"gold", 123'456'789},
                {"robot", i == 3},
                {"growId", Value::list({1, 2, 3, 4, 5, 6})},
                {"growValue", Value::list({100, 2000, 30000, 4, 5, 6})}});
  for (int i = 0; i < 40; ++i)
    fish.push({{"id", 1000 + i},
               {"kind", i % 17},
               {"born", 1'700'000'000'000 + i},
               {"x", i * 31.5},
               {"y", i * 17.25},
               {"path", Value::list({i, i + 1, i + 2})}});
  return {{"id", 7}, {"seats", seats}, {"fish", fish}};
}

// Aborts on a failed parse, since one that gives up early would look fast.
double measureParseMillis(const auto& parse) {
  return measureMillis([&] {
    for (int i = 0; i < kMessageCount; ++i)
      if (!parse()) std::abort();
  });
}

}  // namespace

int main() {
  protobuf().addTypes(kDescriptorBytes);
  const std::string bytes = protobuf().encode("Room", roomRecord()).value();

  pb::FileDescriptorSet fileSet;
  fileSet.ParseFromString(kDescriptorBytes);
  // The order matters: the prototype uses the factory and the pool's descriptors, so both must
  // outlive the messages, and the factory must be destroyed before the pool.
  pb::DescriptorPool pool;
  pb::DynamicMessageFactory factory;
  const auto* prototype =
      factory.GetPrototype(pool.BuildFile(fileSet.file(0))->FindMessageTypeByName("Room"));

  std::vector<double> ratios;
  for (int round = 0; round < 9; ++round) {
    const double engineMillis =
        measureParseMillis([&] { return protobuf().decode("Room", bytes).has_value(); });
    // Creates a message for each parse, as decode() also starts from nothing but the bytes.
    // Parsing into one reused message would let the library keep its memory, and tilt the ratio.
    ratios.push_back(engineMillis / measureParseMillis([&] {
                       const std::unique_ptr<pb::Message> message(prototype->New());
                       return message->ParseFromString(bytes);
                     }));
  }
  const double ratio = median(ratios);
  std::printf("decoding a message to a Value: %.2f x the time of protobuf (limit 2)\n", ratio);
  return ratio > 2;
}
