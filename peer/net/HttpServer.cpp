#include "peer/net/HttpServer.h"

#include "engine/core/Clock.h"
#include "engine/core/Text.h"

namespace {

// Splits a text at the first separator.
std::pair<std::string_view, std::string_view> cut(std::string_view text, char separator) {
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
    const auto [name, value] = cut(lines[i], ':');
    request.headers[lower(name)] = trim(value);
  }
  const auto bodySize = size_t(toNumber(request.headers["content-length"]));
  if (received.size() < headEnd + 4 + bodySize) return std::nullopt;
  request.body = received.substr(headEnd + 4, bodySize);
  received.erase(0, headEnd + 4 + bodySize);

  auto words = split(lines[0], " ");
  words.resize(3);
  request.method = words[0];
  std::tie(request.path, request.query) = cut(words[1], '?');
  return request;
}

}  // namespace

HttpServer::HttpServer(Handler handler, int port) : handler_(std::move(handler)), server_(port) {
  server_.onData = [this](int client, std::string_view bytes) { take(client, bytes); };
  server_.onClosed = [this](int client) { received_.erase(client); };
}

void HttpServer::take(int client, std::string_view bytes) {
  auto& received = received_[client];
  received += bytes;
  while (auto request = takeRequest(received)) {
    auto answer = handler_(*request);
    waiting_.push_back({client, steadySeconds() + answer.delay, std::move(answer)});
  }
}

void HttpServer::poll() {
  server_.poll();
  std::erase_if(waiting_, [this](auto& one) {
    if (steadySeconds() < one.due) return false;
    send(one.client, one.answer);
    return true;
  });
}

void HttpServer::send(int client, const Response& answer) {
  auto text = textf("HTTP/1.1 %d -\r\nContent-Length: %zu\r\n", answer.status, answer.body.size());
  for (const auto& line : answer.headers) text += line + "\r\n";
  text += "\r\n";
  text += answer.body.substr(0, answer.breakOff.value_or(answer.body.size()));
  server_.send(client, text);
  if (!answer.breakOff) return;
  server_.close(client);
  received_.erase(client);
}
