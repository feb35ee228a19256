#include "engine/net/Socket.h"

#include <fcntl.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cerrno>

namespace {

bool isForLater(int error) {
  return error == EAGAIN || error == EWOULDBLOCK || error == EINTR || error == EINPROGRESS;
}

}  // namespace

Socket::Socket(int handle) : handle_(handle) {
  if (handle < 0) return;
  fcntl(handle, F_SETFL, fcntl(handle, F_GETFL) | O_NONBLOCK);
  fcntl(handle, F_SETFD, FD_CLOEXEC);
  int on = 1;  // sends small messages such as shots immediately
  setsockopt(handle, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
}

Socket::~Socket() {
  if (handle_ >= 0) close(handle_);
}

void Socket::send(std::string_view bytes) {
  waiting_ += bytes;
  flush();
}

void Socket::flush() {
  size_t sent = 0;
  while (sent < waiting_.size()) {
    const auto taken =
        ::send(handle_, waiting_.data() + sent, waiting_.size() - sent, MSG_NOSIGNAL);
    if (taken < 0 && isForLater(errno)) break;
    // The connection is closed. receive() still returns what has arrived before, and then its end.
    if (taken < 0) return waiting_.clear();
    sent += size_t(taken);
  }
  waiting_.erase(0, sent);
}

std::optional<std::string> Socket::receive() {
  char run[64 * 1024];
  const auto size = recv(handle_, run, sizeof run, 0);
  if (size > 0) return std::string(run, size_t(size));
  if (size < 0 && isForLater(errno)) return "";
  return std::nullopt;
}
