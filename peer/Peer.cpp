#include "peer/Peer.h"

#include "engine/file/Files.h"
#include "engine/file/Json.h"

Peer::Peer(std::string folder, int configPort, int gamePort)
    : game(folder + "/answers", gamePort), folder_(std::move(folder)), port_(configPort) {
  comeUp();
  const std::string location = web_->address() + "/files/";
  config = files().readJson(folder_ + "/config.json");
  config.set("game_server_port", game.port());
  config.set("config_url", location);
  config.set("active_ad_url", location);
  config.set("sms_code_url", location + "sms.json");
  config.at("hall").set("where", location);
  config.at("bin").at("popup").set("where_is_content", location + "notice.txt");
  addRules();
}

std::string Peer::configServer() const { return "127.0.0.1:" + std::to_string(port_); }

void Peer::poll() {
  if (web_) web_->poll();
  game.poll();
}

void Peer::goDown() {
  web_.reset();
  game.goDown();
}

void Peer::comeUp() {
  if (!web_)
    web_ = std::make_unique<HttpServer>([this](const auto& request) { return answer(request); },
                                        port_);
  port_ = web_->port();
  game.comeUp();
}

std::optional<std::string> Peer::find(const std::string& path) const {
  if (const auto body = served.find(path); body != served.end()) return body->second;
  const bool inside = path.starts_with("/files/") && path.find("..") == std::string::npos;
  return inside ? files().read(folder_ + path) : std::nullopt;
}

HttpServer::Answer Peer::answer(const HttpServer::Request& request) {
  const std::string& path = request.path;
  ++fetched[path];
  if (path == "/ConfigServer/AppConfig") return {.body = toJson(config)};
  if (const auto body = find(path)) return {.body = *body};
  const auto original =
      path.ends_with(".sig") ? find(path.substr(0, path.size() - 4)) : std::nullopt;
  const std::string name =
      original ? path.substr(std::string("/files/").size(), path.size() - 11) : "";
  return original ? HttpServer::Answer{.body = signer.sign(name + "\n" + *original)}
                  : HttpServer::Answer{.status = 404};
}

// Whoever comes with an account is let in; only a second password for the same account is wrong.
void Peer::addRules() {
  const auto enter = [this](const Value& login, Value replies) {
    const std::string account = login["account"].toText(), password = login["pw"].toText();
    const auto [known, isNew] = passwords_.emplace(account, password);
    if (known->second == password) return replies;
    return Value{{"LOGIN_ACKC", Value{{"result", false}, {"msg", "账号或密码错误"}}}};
  };
  game.rules["login"] = enter;
  game.rules["register"] = [this, enter](const Value& request, const Value&) {
    passwords_.erase(request["register"]["account"].toText());
    return enter(request["register"], game.answersTo("login"));
  };
  game.rules["change_pw"] = [this](const Value& request, Value replies) {
    passwords_[request["mobile"].toText()] = request["newPw"].toText();
    return replies;
  };
  game.rules["operation_mail"] = [](const Value& request, Value replies) {
    if (request["operation"] == "getMailReward")
      replies.at("OPERATION_MAIL_ACKC")
          .merge({{"gold", 25000}, {"rewards", "100001,5000;100010,10"}});
    return replies;
  };
  game.rules["quick_register"] = [this](const Value&, Value replies) {
    const std::string account = "guest" + std::to_string(1000 + passwords_.size());
    passwords_[account] = "pw" + account;
    replies.at("QUICK_REGISTER_ACKC").set("account", account);
    replies.at("QUICK_REGISTER_ACKC").set("pw", passwords_[account]);
    return replies;
  };
}
