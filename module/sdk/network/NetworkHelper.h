// HTTP requests to web services, and what the configuration server offers: newer tables and
// adverts. No callback is called after its owner was deleted. To download large files, see
// DownloadManager.h.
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
  enum class ErrorTip { None, Show };  // whether to show a toast if the status isn't 200
  using BodyCallback = std::function<void(const std::optional<std::string>& body)>;

  // Sends a request. If the network fails, or if nothing arrives for `idleTimeout` seconds, it is
  // sent again, up to three times in total. Each time it waits longer. Any HTTP status ends this.
  // `done` gets the body only if the status is 200.
  static constexpr double kIdleTimeout = 10;
  void get(const std::string& url, const Object* owner, BodyCallback done,
           ErrorTip errorTip = ErrorTip::None, double idleTimeout = kIdleTimeout);
  void post(const std::string& url, const std::string& body, const Object* owner = nullptr,
            BodyCallback done = {});

  // The tables that the configuration server can replace without an update. They are downloaded
  // again after each start.
  static const std::vector<std::string>& replaceableTableNames();
  void getJsonConf(const std::string& name, const Object* owner,
                   std::function<void(bool isUsable)> done);
  const Value& tableRows(std::string_view name) const;  // null until getJsonConf() has loaded it
  Signal<> onTableLoaded;

  void getAdConf(const Object* owner, std::function<void(const Value& adverts)> done);
  // Downloads the picture of an advert (PNG or JPG), once after each start. Passes its path to
  // `done`, or "" if there is none.
  void getAdImage(const std::string& name, const Object* owner,
                  std::function<void(const std::string& path)> done);

  // Lets the SMS service send a code to a mobile number. `done` gets the service's reply
  // {result, tip}. It gets null if the number is invalid, or if there is no reply.
  void getMobileCode(const std::string& mobileNumber, const Object* owner,
                     std::function<void(const Value& answer)> done);

 private:
  void sendRequest(const HttpRequest& request, int attemptsLeft, const Object* owner,
                   BodyCallback done, ErrorTip errorTip);

  std::map<std::string, Value, std::less<>> tableRows_;
  Value adverts_;
};

NetworkHelper& networkHelper();
