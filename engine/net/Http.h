// HTTP requests. They run beside the frames and are polled once in each, and once a second in the
// background; any number at once.
// Cookies that servers set are kept and sent back for as long as the program runs. Redirects are
// not followed: the caller sees the status and decides.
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

  // What a POST carries: a body as it stands, or fields by name, with or without a file among them.
  std::string body;
  Value form;
  std::string fileField, filePath;

  std::vector<std::string> headers;  // whole lines, "Name: value"
  Value cookies;                     // by name
  std::string proxy;                 // "host:port"
  double timeout = 1000;             // seconds for the whole request
  double idleTimeout = 15;           // seconds in which not a byte went either way

  // A 2xx body goes into this file, which is there only when it is whole. No other body is read.
  std::string saveTo;
  size_t longestBody = 16 << 20;  // bytes; a longer one fails

  // Of the answer's body, in bytes; the total is 0 when the server does not announce it.
  std::function<void(int64_t received, int64_t total)> progress;
};

struct HttpReply {
  static constexpr int kNotSaved = 23;  // the error of a body that arrived and had no room here

  std::string failed;    // why there is no whole answer; empty when it arrived
  int error = 0;         // the transfer's code for that
  bool hasLeft = false;  // some of the request: even without an answer it may have arrived
  int status = 0;
  std::string body;                            // empty when it was saved
  std::map<std::string, std::string> headers;  // names in lower case
};

class Http {
 public:
  using Done = std::function<void(const HttpReply& reply)>;

  Http();
  ~Http();

  // The answer comes once, in a later frame, and not at all when its owner is gone by then.
  HttpId send(HttpRequest request, const Object* owner, Done done);
  void cancel(HttpId id);  // nobody hears of it; an ended request is nothing to do
  bool has(HttpId id) const { return transfers_.count(id) > 0; }
  bool isBusy() const { return !transfers_.empty(); }  // each frame brings some of a large file

  void poll();

 private:
  struct Shared;
  struct Transfer;

  void finish(HttpId id, int error);

  std::unique_ptr<Shared> shared_;
  std::map<HttpId, std::unique_ptr<Transfer>> transfers_;
  HttpId last_ = 0;
};

Http& http();
