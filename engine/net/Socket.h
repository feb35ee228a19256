// One end of a TCP connection that never blocks: the client's, and that of the stand-in servers.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <utility>

class Socket {
 public:
  Socket() = default;
  explicit Socket(int handle);  // takes over what the system opened
  Socket(Socket&& other) noexcept
      : handle_(std::exchange(other.handle_, -1)), waiting_(std::move(other.waiting_)) {}
  Socket& operator=(Socket other) noexcept {
    std::swap(handle_, other.handle_);
    std::swap(waiting_, other.waiting_);
    return *this;
  }
  ~Socket();

  explicit operator bool() const { return handle_ >= 0; }
  int handle() const { return handle_; }

  // What the system does not take at once waits, and goes with flush().
  void send(std::string_view bytes);
  void flush();
  bool isSending() const { return !waiting_.empty(); }

  // The next run of bytes, empty when none is there yet; nothing once the connection has ended.
  std::optional<std::string> receive();

 private:
  int handle_ = -1;
  std::string waiting_;
};
