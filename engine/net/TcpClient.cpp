#include "engine/net/TcpClient.h"

#include <netdb.h>
#include <poll.h>
#include <sys/socket.h>

#include <atomic>
#include <cstring>
#include <vector>

#include "engine/core/Clock.h"
#include "engine/core/Work.h"

namespace {

constexpr double kConnectTimeout = 3;
constexpr double kNextAddressDelay = 0.25;  // seconds until the next address is tried, too
constexpr int kMaxReadsPerFrame = 64;       // in case the server sends without a pause

struct Address {
  sockaddr_storage storage{};
  socklen_t size = 0;
};

// Shared with the worker thread that looks up the name, since the client may be deleted before that
// ends.
struct Lookup {
  std::vector<Address> addresses;  // empty if the name is unknown
  std::atomic<bool> isDone = false;

  bool resolve(const std::string& host, int port, int flags) {
    addrinfo hints{}, *results = nullptr;
    hints.ai_socktype = SOCK_STREAM;
    hints.ai_flags = flags | AI_NUMERICSERV;
    if (getaddrinfo(host.c_str(), std::to_string(port).c_str(), &hints, &results) != 0)
      return false;
    for (auto* result = results; result; result = result->ai_next) {
      auto& address = addresses.emplace_back();
      address.size = result->ai_addrlen;
      std::memcpy(&address.storage, result->ai_addr, result->ai_addrlen);
    }
    freeaddrinfo(results);
    return true;
  }
};

std::shared_ptr<Lookup> startLookup(const std::string& host, int port) {
  const auto lookup = std::make_shared<Lookup>();
  if ((lookup->isDone = lookup->resolve(host, port, AI_NUMERICHOST))) return lookup;
  startWork([=](auto) {
    lookup->resolve(host, port, 0);
    lookup->isDone = true;
  }).detach();
  return lookup;
}

Socket startConnecting(const Address& address) {
  Socket socket(::socket(address.storage.ss_family, SOCK_STREAM, 0));
  if (socket) ::connect(socket.handle(), (const sockaddr*)&address.storage, address.size);
  return socket;
}

enum class Outcome { Pending, Reached, Refused };

Outcome outcomeOf(const Socket& socket) {
  pollfd pollState{socket.handle(), POLLOUT, 0};
  if (::poll(&pollState, 1, 0) == 0) return Outcome::Pending;
  int error = 0;
  socklen_t size = sizeof error;
  getsockopt(socket.handle(), SOL_SOCKET, SO_ERROR, &error, &size);
  // If there is no route to the address, the socket reports no error, but POLLHUP.
  return error == 0 && !(pollState.revents & POLLHUP) ? Outcome::Reached : Outcome::Refused;
}

}  // namespace

struct TcpClient::Connector {
  std::string host;
  int port;
  std::vector<std::shared_ptr<Lookup>> lookups;
  const Lookup* successfulLookup = nullptr;  // the first one that found an address
  double timeoutStartedAt = steadySeconds(), lastTryAt = timeoutStartedAt - kNextAddressDelay,
         lastLookupAt = timeoutStartedAt - kConnectTimeout;
  std::vector<Socket> sockets;  // one for each address
  size_t tryCount = 0;

  // A lookup may be lost while the network is coming back, so further ones follow. The time limit
  // for connecting begins when the first lookup has ended, since names can take longer.
  void lookUpHost() {
    const double now = steadySeconds();
    if (now - lastLookupAt >= kConnectTimeout) {
      lastLookupAt = now;
      lookups.push_back(startLookup(host, port));
    }
    for (const auto& candidate : lookups)
      if (candidate->isDone && !candidate->addresses.empty()) successfulLookup = candidate.get();
    if (successfulLookup || !lookups.front()->isDone) timeoutStartedAt = now;
  }

  // Returns the first connection that is established. If an address refuses, it is tried again
  // after the others. So a server that is just starting is reached as soon as it listens.
  Socket tryAddresses() {
    if (!successfulLookup) lookUpHost();
    if (!successfulLookup) return {};
    sockets.resize(successfulLookup->addresses.size());
    if (steadySeconds() - lastTryAt >= kNextAddressDelay) {
      lastTryAt = steadySeconds();
      const auto nextIndex = tryCount++ % sockets.size();
      if (!sockets[nextIndex])
        sockets[nextIndex] = startConnecting(successfulLookup->addresses[nextIndex]);
    }
    for (auto& socket : sockets) {
      if (!socket) continue;
      const auto outcome = outcomeOf(socket);
      if (outcome == Outcome::Reached) return std::move(socket);
      if (outcome != Outcome::Refused) continue;
      socket = {};
      if (tryCount < sockets.size())
        lastTryAt -= kNextAddressDelay;  // the other addresses need not wait
    }
    return {};
  }
};

TcpClient::TcpClient(const std::string& host, int port, const Object* owner, Listener listener)
    : owner_(owner),
      listener_(std::move(listener)),
      connector_(std::make_unique<Connector>(host, port)) {
  timer_ = scheduler().everyFrame(this, [this](double) { poll(); });
}

TcpClient::~TcpClient() = default;

void TcpClient::send(std::string_view bytes) {
  if (socket_) socket_.send(bytes);
}

void TcpClient::close() {
  scheduler().cancel(timer_);
  connector_ = nullptr;
  socket_ = {};
}

void TcpClient::poll() {
  if (!owner_.isAlive()) return close();
  if (connector_) return continueConnecting();
  receive();
}

void TcpClient::continueConnecting() {
  socket_ = connector_->tryAddresses();
  if (socket_) {
    connector_ = nullptr;
    callListenerAndCheckOpen(Event::Connected);
  } else if (steadySeconds() - connector_->timeoutStartedAt >= kConnectTimeout) {
    close();
    callListenerAndCheckOpen(Event::ConnectFailed);
  }
}

void TcpClient::receive() {
  socket_.flush();
  for (int readCount = 0; readCount < kMaxReadsPerFrame; ++readCount) {
    const auto bytes = socket_.receive();
    if (!bytes) {
      close();
      callListenerAndCheckOpen(Event::Closed);
      return;
    }
    if (bytes->empty() || !callListenerAndCheckOpen(Event::Data, *bytes)) return;
  }
}

bool TcpClient::callListenerAndCheckOpen(Event event, std::string_view bytes) {
  const AliveCheck self(this);
  const auto listener = listener_;  // a copy, since it may delete this client and itself
  listener(event, bytes);
  return self.isAlive() && owner_.isAlive() && socket_;
}
