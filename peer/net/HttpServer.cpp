/*
 * Turns the byte stream of each client into requests and queues the handler's responses until they
 * are due. Bytes from the TCP server collect per client until a request is complete. poll() drives
 * both halves: it first receives, then sends what is due, so a response without delay leaves in
 * the same call.
 */
#include "peer/net/HttpServer.h"

#include "engine/core/Clock.h"
#include "engine/core/Text.h"

namespace {

// Splits a text at the first separator.
std::pair<std::string_view, std::string_view> splitAt(std::string_view text, char separator) {
  const auto separatorIndex = std::min(text.find(separator), text.size());
  // Without a separator the second part is empty. The limit keeps substr from throwing when the
  // index is past the end.
  return {text.substr(0, separatorIndex), text.substr(std::min(separatorIndex + 1, text.size()))};
}

// Removes the first complete request from the received bytes, and returns it.
std::optional<HttpServer::Request> takeRequest(std::string& receivedBytes) {
  const auto headEnd = receivedBytes.find("\r\n\r\n");
  if (headEnd == receivedBytes.npos) return std::nullopt;

  HttpServer::Request request;
  const auto lines = split(std::string_view(receivedBytes).substr(0, headEnd), "\r\n");
  for (size_t i = 1; i < lines.size(); ++i) {
    const auto [name, value] = splitAt(lines[i], ':');
    request.headers[lower(name)] = trim(value);
  }
  const auto bodySize = size_t(toNumber(request.headers["content-length"]));
  // The 4 is the length of the blank line's "\r\n\r\n". A head of 50 bytes and a body of 10 need
  // 64 bytes.
  if (receivedBytes.size() < headEnd + 4 + bodySize) return std::nullopt;
  request.body = receivedBytes.substr(headEnd + 4, bodySize);
  receivedBytes.erase(0, headEnd + 4 + bodySize);

  auto requestLineParts = split(lines[0], " ");
  // A short request line gets empty parts, so the indexes below exist.
  requestLineParts.resize(3);
  request.method = requestLineParts[0];
  std::tie(request.path, request.query) = splitAt(requestLineParts[1], '?');
  return request;
}

}  // namespace

HttpServer::HttpServer(Handler handler, int port) : handler_(std::move(handler)), tcpServer_(port) {
  // The callbacks keep `this`, so the server must stay at its address.
  tcpServer_.onData = [this](int client, std::string_view bytes) { receive(client, bytes); };
  tcpServer_.onClosed = [this](int client) { receivedBytes_.erase(client); };
}

void HttpServer::receive(int client, std::string_view bytes) {
  auto& clientBytes = receivedBytes_[client];
  clientBytes += bytes;
  while (auto request = takeRequest(clientBytes)) {
    auto response = handler_(*request);
    pendingResponses_.push_back({client, steadySeconds() + response.delay, std::move(response)});
  }
}

void HttpServer::poll() {
  tcpServer_.poll();
  std::erase_if(pendingResponses_, [this](auto& pendingResponse) {
    if (steadySeconds() < pendingResponse.sendAt) return false;
    send(pendingResponse.client, pendingResponse.response);
    return true;
  });
}

void HttpServer::send(int client, const Response& response) {
  auto text =
      textf("HTTP/1.1 %d -\r\nContent-Length: %zu\r\n", response.status, response.body.size());
  for (const auto& line : response.headerLines) text += line + "\r\n";
  text += "\r\n";
  // Content-Length still states the full size, so the client can tell that the body was cut off.
  text += response.body.substr(0, response.closeAfterBytes.value_or(response.body.size()));
  tcpServer_.send(client, text);
  if (!response.closeAfterBytes) return;
  tcpServer_.close(client);
  // onClosed isn't called after close(), so the bytes are dropped here.
  receivedBytes_.erase(client);
}
