// Messages on a byte stream: a 4-byte length (the body's plus 4), a 4-byte message id, the body;
// both numbers big-endian and signed. Nothing stands between two frames.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

std::string packFrame(int32_t id, std::string_view body);

// Puts the frames of one connection together again, wherever the network has cut them.
class FrameReader {
 public:
  static constexpr int64_t kLongestBody = 1 << 20;
  using Receiver = std::function<void(int32_t id, std::string_view body)>;

  // Hands on every frame that is whole by now. A length that cannot be true throws away what has
  // been received, with a logged error; the next bytes are read as if a frame began with them.
  void take(std::string_view bytes, const Receiver& receive);

 private:
  std::string pending_;
};
