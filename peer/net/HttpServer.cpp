#include "peer/net/HttpServer.h"

#include "engine/core/Clock.h"
#include "engine/core/Text.h"

namespace {

// Splits a text at the first separator.
std::pair<std::string_view, std::string_view> splitAt(std::string_view text, char separator) {
  const auto end = std::min(text.find(separator), text.size());
  return {text.substr(0, end), text.substr(std::min(end + 1, text.size()))};
}

// Removes the first complete request from the received bytes, and returns it.
std::optional<HttpServer::Request> takeRequest(std::string& received) {
  const auto headEnd = received.find("\r\n\r\n");
  if (headEnd == received.npos) return std::nullopt;

  HttpServer::Request request;
  const auto lines = split(std::string_view(received).substr(0, headEnd), "\r\n");
  for (size_t i = 1; i < lines.size(); ++i) {
    const auto [name, value] = splitAt(lines[i], ':');
    request.headers[lower(name)] = trim(value);
  }
  const auto bodySize = size_t(toNumber(request.headers["content-length"]));
  if (received.size() < headEnd + 4 + bodySize) return std::nullopt;
  request.body = received.substr(headEnd + 4, bodySize);
  received.erase(0, headEnd + 4 + bodySize);

  auto words = split(lines[0], " ");
  words.resize(3);
  request.method = words[0];
  std::tie(request.path, request.query) = splitAt(words[1], '?');
  return request;
}

}  // namespace

HttpServer::HttpServer(Handler handler, int port) : handler_(std::move(handler)), server_(port) {
  server_.onData = [this](int client, std::string_view bytes) { receive(client, bytes); };
  server_.onClosed = [this](int client) { received_.erase(client); };
}

void HttpServer::receive(int client, std::string_view bytes) {
  auto& received = received_[client];
  received += bytes;
  while (auto request = takeRequest(received)) {
    auto response = handler_(*request);
    delayedResponses_.push_back({client, steadySeconds() + response.delay, std::move(response)});
  }
}

void HttpServer::poll() {
  server_.poll();
  std::erase_if(delayedResponses_, [this](auto& delayed) {
    if (steadySeconds() < delayed.sendAt) return false;
    send(delayed.client, delayed.response);
    return true;
  });
}

void HttpServer::send(int client, const Response& response) {
  auto text =
      textf("HTTP/1.1 %d -\r\nContent-Length: %zu\r\n", response.status, response.body.size());
  for (const auto& line : response.headers) text += line + "\r\n";
  text += "\r\n";
  text += response.body.substr(0, response.closeAfterBytes.value_or(response.body.size()));
  server_.send(client, text);
  if (!response.closeAfterBytes) return;
  server_.close(client);
  received_.erase(client);
}
