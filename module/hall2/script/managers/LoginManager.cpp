#include "module/hall2/script/managers/LoginManager.h"

#include "module/public/script/core/MainController.h"
#include "module/public/script/pb/Cmd.h"

namespace {

constexpr int kPhase = 15;  // seconds to come back in

}  // namespace

LoginManager::LoginManager() {
  mainController().isLogin = [this] { return state_ == State::Succ; };
  mainController().reLogin = [this](bool sync) { reLogin(sync); };
}

void LoginManager::login(const std::string& account, const std::string& password) {
  name_ = account;
  pwd_ = password;
  reconnectionId_ = 0;
  connectAndSend([this] {
    cmd("login", {{"account", name_}, {"pw", pwd_}}, this,
        [this](const Value& answer) { reply(answer); });
  });
}

void LoginManager::loginGuest() {
  connectAndSend([this] {
    cmd("quick_register", {}, this, [this](const Value& answer) {
      if (answer["result"].toBool())
        return login(answer["account"].toText(), answer["pw"].toText());
      reply(answer);
    });
  });
}

void LoginManager::registerAccount(const std::string& mobile, const std::string& password,
                                   const std::string& code) {
  name_ = mobile;
  pwd_ = password;
  connectAndSend([this, code] {
    cmd("register", {{"account", name_}, {"pw", pwd_}, {"code", code}}, this,
        [this](const Value& answer) { reply(answer); });
  });
}

void LoginManager::connectAndSend(std::function<void()> send) {
  state_ = State::Logining;
  mainController().startConnect(std::move(send), [this] {
    state_ = State::Fail;
    failed("");
  });
}

void LoginManager::reply(const Value& reply) {
  if (!reply["result"].toBool()) {
    state_ = State::Fail;
    return failed(reply["msg"].toText());
  }
  state_ = State::Succ;
  reconnectionId_ = reply["playerInfo"]["reconnectionId"].toInt();
  succeeded(reply);
}

// A sync after a long absence has one attempt behind it, a lost line as many as fit into the phase;
// to the player both are the same.
void LoginManager::reLogin(bool) {
  if (state_ != State::Succ && state_ != State::Fail) return;
  state_ = State::Relogining;
  secondsLeft_ = kPhase;
  reconnecting(secondsLeft_);
  timer_ = scheduler().every(this, 1, [this] { tick(); });
  attempt();
}

void LoginManager::attempt() {
  attempting_ = true;
  mainController().startConnect(
      [this] {
        const Value again{{"account", name_}, {"pw", pwd_}, {"reconnectionId", reconnectionId_}};
        cmd("login", again, this, [this](const Value& answer) {
          if (!answer["result"].toBool()) return giveUp();
          endPhase();
          reply(answer);
          const auto& recent = mainController().recentGame;
          mainController().dispatch("reconn_succ",
                                    {{"gameId", recent.gameId}, {"zoneId", recent.zoneId}});
        });
      },
      [this] { attempting_ = false; });
}

void LoginManager::tick() {
  if (--secondsLeft_ <= 0) return giveUp();
  reconnecting(secondsLeft_);
  if (!attempting_) attempt();
}

void LoginManager::giveUp() {
  endPhase();
  state_ = State::Fail;
  mainController().disconnect();
  mainController().dispatch("reconn_fail", {});
  lost();
}

void LoginManager::endPhase() {
  scheduler().cancel(std::exchange(timer_, 0));
  attempting_ = false;
  mainController().breakReconnect = false;
}
