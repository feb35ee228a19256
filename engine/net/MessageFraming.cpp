#include "engine/net/MessageFraming.h"

#include "engine/core/Log.h"

namespace {

constexpr size_t kHead = 8;

void putNumber(std::string& out, int32_t number) {
  for (int shift = 24; shift >= 0; shift -= 8) out += char(uint32_t(number) >> shift);
}

int32_t numberAt(std::string_view bytes, size_t at) {
  uint32_t number = 0;
  for (size_t i = 0; i < 4; ++i) number = number << 8 | uint8_t(bytes[at + i]);
  return int32_t(number);
}

}  // namespace

std::string packFrame(int32_t id, std::string_view body) {
  std::string frame;
  frame.reserve(kHead + body.size());
  putNumber(frame, int32_t(body.size() + 4));
  putNumber(frame, id);
  return frame += body;
}

void FrameReader::take(std::string_view bytes, const Receiver& receive) {
  pending_ += bytes;
  std::string_view rest = pending_;
  while (rest.size() >= 4) {
    const int64_t length = int64_t(numberAt(rest, 0)) - 4;
    if (length < 0 || length > kLongestBody) {
      logError(
          "received a message with an invalid length of %lld bytes; dropped %zu received bytes",
          static_cast<long long>(length), rest.size());
      rest = {};
      break;
    }
    if (rest.size() < kHead + size_t(length)) break;
    receive(numberAt(rest, 4), rest.substr(kHead, size_t(length)));
    rest.remove_prefix(kHead + size_t(length));
  }
  pending_ = std::string(rest);
}
