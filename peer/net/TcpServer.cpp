/*
 * Serves all clients from one thread, without waiting, each time poll() is called. It accepts new
 * clients, then sends and receives for each one, and at the end removes those marked as closed.
 * Callbacks run in the middle of this, so close() only sets a mark.
 */
#include "peer/net/TcpServer.h"

#include <arpa/inet.h>
#include <netinet/in.h>
#include <sys/socket.h>

#include <stdexcept>

#include "engine/core/Text.h"

TcpServer::TcpServer(int port) : listeningSocket_(::socket(AF_INET, SOCK_STREAM, 0)) {
  int canReusePort = 1;  // a restarted server can use the same port immediately
  setsockopt(listeningSocket_.handle(), SOL_SOCKET, SO_REUSEADDR, &canReusePort,
             sizeof canReusePort);
  sockaddr_in address{};
  address.sin_family = AF_INET;
  address.sin_port = htons(uint16_t(port));
  address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  socklen_t addressSize = sizeof address;
  auto* genericAddress = reinterpret_cast<sockaddr*>(&address);
  // getsockname comes last because it writes the real port into `address`, which matters if port 0
  // asked for a free one.
  if (bind(listeningSocket_.handle(), genericAddress, addressSize) != 0 ||
      listen(listeningSocket_.handle(), SOMAXCONN) != 0 ||
      getsockname(listeningSocket_.handle(), genericAddress, &addressSize) != 0)
    throw std::runtime_error(textf("can't listen on port %d: another program may use it", port));
  port_ = ntohs(address.sin_port);
}

void TcpServer::poll() {
  accept();
  for (auto& [id, client] : clients_) serve(id, client);
  // Clients are removed after the loop, since erasing one inside it would break the iteration.
  std::erase_if(clients_, [](auto& entry) { return entry.second.isClosed; });
}

void TcpServer::accept() {
  // The listening socket must not block, or the last call would wait for another client.
  while (Socket socket{::accept(listeningSocket_.handle(), nullptr, nullptr)}) {
    clients_[++lastClientId_].socket = std::move(socket);
    if (onConnected) onConnected(lastClientId_);
  }
}

void TcpServer::serve(int id, Client& client) {
  client.socket.flush();
  // A callback can call close() during this loop, which then stops reading.
  while (!client.isClosing) {
    const auto bytes = client.socket.receive();
    if (!bytes) {
      client.isClosed = true;
      if (onClosed) onClosed(id);
      return;
    }
    if (bytes->empty()) return;
    if (onData) onData(id, *bytes);
  }
  // Only a closing client gets here. It stays until a later poll() has flushed its remaining
  // bytes.
  client.isClosed = !client.socket.hasUnsentBytes();
}

void TcpServer::send(int client, std::string_view bytes) {
  const auto found = clients_.find(client);
  if (found != clients_.end() && !found->second.isClosing) found->second.socket.send(bytes);
}

void TcpServer::close(int client) {
  const auto found = clients_.find(client);
  if (found != clients_.end()) found->second.isClosing = true;
}
