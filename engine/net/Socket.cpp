/*
 * Wraps a socket so that sending and receiving return at once instead of blocking a frame. Unsent
 * data waits in unsentBytes_ in its order, and a later flush() carries on with it.
 */
#include "engine/net/Socket.h"

#include <fcntl.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cerrno>

namespace {

bool isTemporary(int error) {
  return error == EAGAIN || error == EWOULDBLOCK || error == EINTR || error == EINPROGRESS;
}

}  // namespace

Socket::Socket(int handle) : handle_(handle) {
  if (handle < 0) return;
  fcntl(handle, F_SETFL, fcntl(handle, F_GETFL) | O_NONBLOCK);
  fcntl(handle, F_SETFD, FD_CLOEXEC);
  int enabled = 1;  // sends small messages such as shots immediately
  setsockopt(handle, IPPROTO_TCP, TCP_NODELAY, &enabled, sizeof enabled);
}

Socket::~Socket() {
  if (handle_ >= 0) close(handle_);
}

void Socket::send(std::string_view bytes) {
  unsentBytes_ += bytes;
  flush();
}

void Socket::flush() {
  size_t sentCount = 0;
  while (sentCount < unsentBytes_.size()) {
    // MSG_NOSIGNAL turns a send on a closed connection into an error; by default, SIGPIPE would
    // end the process.
    const auto count = ::send(handle_, unsentBytes_.data() + sentCount,
                              unsentBytes_.size() - sentCount, MSG_NOSIGNAL);
    if (count < 0 && isTemporary(errno)) break;
    // The connection is closed. receive() still returns what has arrived before, and then its end.
    if (count < 0) return unsentBytes_.clear();
    sentCount += size_t(count);
  }
  // If 3000 of 5000 bytes were accepted, the other 2000 stay for the next call.
  unsentBytes_.erase(0, sentCount);
}

std::optional<std::string> Socket::receive() {
  char buffer[64 * 1024];
  const auto size = recv(handle_, buffer, sizeof buffer, 0);
  if (size > 0) return std::string(buffer, size_t(size));
  if (size < 0 && isTemporary(errno)) return "";
  // A size of 0 means that the other side has finished sending; lasting errors end up here, too.
  return std::nullopt;
}
