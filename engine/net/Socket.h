// A non-blocking TCP connection, for the client and for the test servers.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <utility>

class Socket {
 public:
  Socket() = default;
  explicit Socket(int handle);  // takes over an open file descriptor
  Socket(Socket&& other) noexcept
      : handle_(std::exchange(other.handle_, -1)), unsentBytes_(std::move(other.unsentBytes_)) {}
  Socket& operator=(Socket other) noexcept {
    std::swap(handle_, other.handle_);
    std::swap(unsentBytes_, other.unsentBytes_);
    return *this;
  }
  ~Socket();

  explicit operator bool() const { return handle_ >= 0; }
  int handle() const { return handle_; }

  // Data that the system doesn't accept immediately is sent by later calls of flush().
  void send(std::string_view bytes);
  void flush();
  bool hasUnsentBytes() const { return !unsentBytes_.empty(); }

  // Returns the received bytes, "" if there are none yet, or nothing if the connection has ended.
  std::optional<std::string> receive();

 private:
  int handle_ = -1;
  std::string unsentBytes_;
};
