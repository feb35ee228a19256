// Splits a byte stream into messages. A message has a 4-byte length (of the body, plus 4), a 4-byte
// message id and the body. Both numbers are big-endian and signed.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

std::string packMessage(int32_t id, std::string_view body);

// Finds the messages in the received bytes of one connection, which may be split anywhere.
class MessageReader {
 public:
  static constexpr int64_t kMaxBodyBytes = 1 << 20;
  using MessageHandler = std::function<void(int32_t id, std::string_view body)>;

  // Calls 'handleMessage' for each message that is complete. If a length is invalid, logs an error
  // and drops all received bytes. A new message must begin with the next ones.
  void readMessages(std::string_view bytes, const MessageHandler& handleMessage);

 private:
  std::string pendingBytes_;
};
