#include "engine/net/MessageFraming.h"

#include "engine/core/Log.h"

namespace {

constexpr size_t kHeaderBytes = 8;

void putNumber(std::string& bytes, int32_t number) {
  for (int shift = 24; shift >= 0; shift -= 8) bytes += char(uint32_t(number) >> shift);
}

int32_t numberAt(std::string_view bytes, size_t position) {
  uint32_t number = 0;
  for (size_t i = 0; i < 4; ++i) number = number << 8 | uint8_t(bytes[position + i]);
  return int32_t(number);
}

}  // namespace

std::string packFrame(int32_t id, std::string_view body) {
  std::string frame;
  frame.reserve(kHeaderBytes + body.size());
  putNumber(frame, int32_t(body.size() + 4));
  putNumber(frame, id);
  return frame += body;
}

void FrameReader::take(std::string_view bytes, const Receiver& receiver) {
  pendingBytes_ += bytes;
  std::string_view remaining = pendingBytes_;
  while (remaining.size() >= 4) {
    const int64_t length = int64_t(numberAt(remaining, 0)) - 4;
    if (length < 0 || length > kMaxBodyBytes) {
      logError(
          "received a message with an invalid length of %lld bytes; dropped %zu received bytes",
          static_cast<long long>(length), remaining.size());
      remaining = {};
      break;
    }
    if (remaining.size() < kHeaderBytes + size_t(length)) break;
    receiver(numberAt(remaining, 4), remaining.substr(kHeaderBytes, size_t(length)));
    remaining.remove_prefix(kHeaderBytes + size_t(length));
  }
  pendingBytes_ = std::string(remaining);
}
