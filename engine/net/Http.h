// HTTP requests. Any number can run at the same time. They are processed in each frame, and once a
// second in the background.
// Cookies from servers are kept and sent back until the program ends. Redirects aren't followed:
// the caller gets the status and decides.
//   http().send({.url = address}, this, [this](const HttpReply& reply) { … });
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/Object.h"
#include "engine/core/Value.h"

using HttpId = uint64_t;  // 0 is never a request

enum class HttpMethod { Get, Post };

struct HttpRequest {
  std::string url;
  HttpMethod method = HttpMethod::Get;

  // The content of a POST request: either a body, or form fields, which may include a file.
  std::string body;
  Value form;
  std::string uploadFieldName, uploadPath;

  std::vector<std::string> headers;  // whole lines, "Name: value"
  Value cookies;                     // by name
  std::string proxy;                 // "host:port"
  double timeout = 1000;             // seconds for the whole request
  double idleTimeout = 15;           // seconds without any data in either direction

  // Saves the body of a 2xx response to this file, which exists only when it is complete. Other
  // bodies are ignored.
  std::string savePath;
  size_t maxBodyBytes = 16 << 20;  // a request with a longer response fails

  // Called with the received bytes of the response body. The total is 0 if the server doesn't send
  // it.
  std::function<void(int64_t receivedBytes, int64_t totalBytes)> onProgress;
};

struct HttpReply {
  // The error if the body couldn't be saved or was too long.
  static constexpr int kNotSavedError = 23;

  std::string errorText;  // the reason if there is no complete response, otherwise empty
  int errorCode = 0;      // libcurl's code for it
  bool requestMayHaveArrived = false;  // a part was sent: the server may have received the request
  int status = 0;
  std::string body;                            // empty if it was saved
  std::map<std::string, std::string> headers;  // names in lower case

  std::string failureReason() const;  // for logs: why there is no usable response
};

class Http {
 public:
  using Done = std::function<void(const HttpReply& reply)>;

  Http();
  ~Http();

  // 'done' is called once, in a later frame. It isn't called if the owner has been deleted.
  HttpId send(HttpRequest request, const Object* owner, Done done);
  void cancel(HttpId id);  // 'done' isn't called; does nothing if the request has ended
  bool isRunning(HttpId id) const { return transfers_.count(id) > 0; }
  // If true, frames should be frequent, since each one receives a part of the data.
  bool isBusy() const { return !transfers_.empty(); }

  void poll();

 private:
  struct CurlHandles;
  struct Transfer;

  void finish(HttpId id, int errorCode);

  std::unique_ptr<CurlHandles> curlHandles_;
  std::map<HttpId, std::unique_ptr<Transfer>> transfers_;
  HttpId lastId_ = 0;
};

Http& http();
