// Every way into the game server, and back to it when the line was lost. It holds the credentials
// in use; screens show what it tells.
#pragma once

#include <functional>
#include <string>

#include "engine/core/Scheduler.h"
#include "engine/core/Signal.h"
#include "engine/core/Value.h"

class LoginManager : public Object {
 public:
  LoginManager();

  enum class State { Init, Logining, Relogining, Succ, Fail };
  State state() const { return state_; }

  void login(const std::string& account, const std::string& password);
  void loginGuest();  // makes an account for this device and logs it in
  void registerAccount(const std::string& mobile, const std::string& password,
                       const std::string& code);

  Signal<const Value&> succeeded;     // with the login reply; also after a lost line
  Signal<const std::string&> failed;  // with what the server says, or "" without an answer
  Signal<int> reconnecting;           // the seconds that are left to come back
  Signal<> lost;                      // no way back: the login screen follows

 private:
  void connectAndSend(std::function<void()> send);
  void reply(const Value& reply);
  void reLogin(bool sync);
  void attempt();
  void tick();
  void giveUp();
  void endPhase();

  State state_ = State::Init;
  std::string name_, pwd_;
  int64_t reconnectionId_ = 0;
  // A phase of coming back: one attempt at a time, until the seconds are over.
  int secondsLeft_ = 0;
  bool attempting_ = false;
  TimerId timer_ = 0;
};

LoginManager& loginManager();
