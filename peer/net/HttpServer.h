// A small HTTP server for tests. A handler gets each complete request and returns the response. It
// can delay the response, or close the connection in the middle of it.
#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "peer/net/TcpServer.h"

class HttpServer {
 public:
  struct Request {
    std::string method, path, query;
    std::map<std::string, std::string> headers;  // names in lower case
    std::string body;
  };
  struct Response {
    int status = 200;
    std::string body;
    std::vector<std::string> headerLines;   // complete lines
    double delay = 0;                       // seconds
    std::optional<size_t> closeAfterBytes;  // closes the connection after so many bytes of the body
  };
  using Handler = std::function<Response(const Request& request)>;

  explicit HttpServer(Handler handler, int port = 0);

  int port() const { return tcpServer_.port(); }
  std::string address() const { return "http://127.0.0.1:" + std::to_string(port()); }
  void poll();

 private:
  struct PendingResponse {
    int client;
    double sendAt;
    Response response;
  };
  void receive(int client, std::string_view bytes);
  void send(int client, const Response& response);

  Handler handler_;
  TcpServer tcpServer_;
  std::map<int, std::string> receivedBytes_;
  std::vector<PendingResponse> pendingResponses_;
};
