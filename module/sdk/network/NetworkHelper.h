// What the client fetches over HTTP beside the game: answers, files, the remote configuration
// tables and the adverts. A request whose owner is gone tells nobody.
#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "engine/core/Object.h"
#include "engine/core/Signal.h"
#include "engine/core/Value.h"
#include "engine/net/Http.h"

class NetworkHelper : public Object {
 public:
  enum class Tip { None, Show };  // whether the player is told of an answer other than 200
  using Body = std::function<void(const std::optional<std::string>& body)>;

  // Asks again, up to three times in all, while the network fails or is silent for that long, each
  // time with more patience; an answer other than 200 is final.
  static constexpr double kPatience = 10;  // seconds
  void get(const std::string& url, const Object* owner, Body done, Tip tip = Tip::None,
           double patience = kPatience);
  void post(const std::string& url, const std::string& body, const Object* owner = nullptr,
            Body done = {});

  // The tables that a server may renew without an update. They are fetched anew after each start.
  static const std::vector<std::string>& configNames();
  void getJsonConf(const std::string& name, const Object* owner,
                   std::function<void(bool usable)> done);
  const Value& configList(std::string_view name) const;  // as served last; null when never
  Signal<> renewed;                                      // one of them came

  void getAdConf(const Object* owner, std::function<void(const Value& adverts)> done);
  // A PNG or JPG, fetched once after each start. "" when it cannot be had.
  void getAdImage(const std::string& name, const Object* owner,
                  std::function<void(const std::string& path)> done);

 private:
  void attempt(const HttpRequest& request, int attemptsLeft, const Object* owner, Body done,
               Tip tip);

  std::map<std::string, Value, std::less<>> lists_;
  Value adverts_;
};

NetworkHelper& networkHelper();
