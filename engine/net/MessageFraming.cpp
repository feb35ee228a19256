/*
 * Turns messages into bytes with a length and an id in front, and cuts a received stream back into
 * such messages. The reader keeps an incomplete message in pendingBytes_ until a later call brings
 * the rest.
 */
#include "engine/net/MessageFraming.h"

#include "engine/core/Log.h"

namespace {

constexpr size_t kHeaderBytes = 8;

void appendNumber(std::string& bytes, int32_t number) {
  for (int shift = 24; shift >= 0; shift -= 8) bytes += char(uint32_t(number) >> shift);
}

int32_t numberAt(std::string_view bytes, size_t position) {
  uint32_t number = 0;
  for (size_t i = 0; i < 4; ++i) number = number << 8 | uint8_t(bytes[position + i]);
  return int32_t(number);
}

}  // namespace

std::string packMessage(int32_t id, std::string_view body) {
  std::string message;
  message.reserve(kHeaderBytes + body.size());
  appendNumber(message, int32_t(body.size() + 4));
  appendNumber(message, id);
  return message += body;
}

void MessageReader::readMessages(std::string_view bytes, const MessageHandler& handleMessage) {
  pendingBytes_ += bytes;
  std::string_view remainingBytes = pendingBytes_;
  while (remainingBytes.size() >= 4) {
    // The 64-bit arithmetic keeps the subtraction from overflowing for the lowest 32-bit length.
    const int64_t bodyLength = int64_t(numberAt(remainingBytes, 0)) - 4;
    if (bodyLength < 0 || bodyLength > kMaxBodyBytes) {
      logError(
          "received a message with an invalid length of %lld bytes; dropped %zu received bytes",
          static_cast<long long>(bodyLength), remainingBytes.size());
      remainingBytes = {};
      break;
    }
    // A body of 5 bytes has the length 9 and needs 13 bytes here; with 12, the loop stops and
    // waits.
    if (remainingBytes.size() < kHeaderBytes + size_t(bodyLength)) break;
    // The body is a view into pendingBytes_, so the handler must copy what it wants to keep.
    handleMessage(numberAt(remainingBytes, 4),
                  remainingBytes.substr(kHeaderBytes, size_t(bodyLength)));
    remainingBytes.remove_prefix(kHeaderBytes + size_t(bodyLength));
  }
  pendingBytes_ = std::string(remainingBytes);
}
