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
  std::string fileField, filePath;

  std::vector<std::string> headers;  // whole lines, "Name: value"
  Value cookies;                     // by name
  std::string proxy;                 // "host:port"
  double timeout = 1000;             // seconds for the whole request
  double idleTimeout = 15;           // seconds without any data in either direction

  // Saves the body of a 2xx response to this file, which exists only when it is complete. Other
  // bodies are ignored.
  std::string saveTo;
  size_t maxBodyBytes = 16 << 20;  // bytes; a longer one fails

  // Called with the received bytes of the response body. The total is 0 if the server doesn't send
  // it.
  std::function<void(int64_t received, int64_t total)> progress;
};

struct HttpReply {
  static constexpr int kNotSaved = 23;  // the error if the body couldn't be saved or was too long

  std::string errorText;        // the reason if there is no complete response, otherwise empty
  int error = 0;                // libcurl's code for it
  bool mayHaveArrived = false;  // a part was sent: the server may have received the request
  int status = 0;
  std::string body;                            // empty if it was saved
  std::map<std::string, std::string> headers;  // names in lower case

  std::string reason() const;  // for logs: why there is no usable response
};

class Http {
 public:
  using Done = std::function<void(const HttpReply& reply)>;

  Http();
  ~Http();

  // 'done' is called once, in a later frame. It isn't called if the owner has been deleted.
  HttpId send(HttpRequest request, const Object* owner, Done done);
  void cancel(HttpId id);  // 'done' isn't called; does nothing if the request has ended
  bool has(HttpId id) const { return transfers_.count(id) > 0; }
  // If true, frames should be frequent, since each one receives a part of the data.
  bool isBusy() const { return !transfers_.empty(); }

  void poll();

 private:
  struct Shared;
  struct Transfer;

  void finish(HttpId id, int error);

  std::unique_ptr<Shared> shared_;
  std::map<HttpId, std::unique_ptr<Transfer>> transfers_;
  HttpId lastId_ = 0;
};

Http& http();
