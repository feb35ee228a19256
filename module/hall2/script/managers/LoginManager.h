// Every way into the game server, and back to it when the line was lost. It holds the credentials
// in use and covers the screen while the player has to wait; screens hear how it ended.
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
  void init();             // the login screen opens: whatever was under way is over
  static bool isClosed();  // the servers let nobody in; the player is told why

  // --- With an account of ours. The type is the way it came to be: "VQ", or "GUEST". ---
  void login(const std::string& account, const std::string& password,
             const std::string& type = "VQ");
  void loginGuest();  // with the account used last; a new device gets one of its own
  void loginAuto();   // the way the player came in last
  void registerAccount(const std::string& mobile, const std::string& password,
                       const std::string& code);
  void findPassword(const std::string& mobile, const std::string& newPassword,
                    const std::string& code);
  double nextCode = 0;  // when the player may ask for another one, by the steady clock

  // --- On the channel of a store, whose guests can be tied to an account of the store later ---
  void loginThird(const std::string& kind = {});  // "QQ" or "WX" where the store has both
  void loginThirdGuest();
  void loginWx();
  void third_bind(std::function<void()> bound = {});
  bool isneedthird_bind() const;  // plays as a guest whom nobody would know on another device
  bool isHaveThirdLogin() const;  // this device has been in with the store's account
  bool comesBack() const { return loginType_ == 1; }  // into the game that was left

  Signal<const Value&> entered;              // somebody has come in, with the login reply
  Signal<const Value&> succeeded;            // the same next, and also after a lost line
  Signal<const std::string&> failed;         // with what the server says, or "" without an answer
  Signal<const std::string&> needsPassword;  // with the account that the server made
  Signal<int> reconnecting;                  // the seconds that are left to come back

 private:
  using Reply = std::function<void(const Value& reply)>;
  using Failed = std::function<void(const char* reason)>;

  struct Attempt : Object {};

  void connect(const char* request, const Value& record, double patience, Reply answered,
               Failed failed);
  void ask(const char* request, const Value& record, Reply answered);
  void registerGuest();
  void answered(const Value& reply);
  void loginSucc(const Value& reply);
  void loginFail(const Value& reply);
  static std::string reasonOf(const Value& refusal);
  void saveAccount(const Value& reply, bool isBack);
  void closeConn();

  void reLogin(bool sync);
  Value credentials() const;
  void sync();
  void doBreakReconnect();
  void tick();
  void attempt();
  void comeBack(const Value& reply);
  void giveUp(const std::string& text, const Value& refusal = {});

  void enterThird(const Value& thirdLogin);
  void askWx(const Object* owner, std::function<void(const Value& thirdLogin)> done);
  void bind(const Value& thirdLogin, const std::function<void()>& bound);

  State state_ = State::Init;
  std::string type_, name_, pwd_;
  int64_t reconnectionId_ = 0;
  std::string guestAccount_, bandAccount_, bandPw_;
  bool isSavedGuest_ = false;  // who is logging in, without having typed anything
  int loginType_ = 1;

  Ref<Attempt> attempt_;  // owns all that waits for an answer, so only the newest attempt is heard
  int secondsLeft_ = 0;   // of the phase in which a lost line may come back
  TimerId tick_ = 0;
};

LoginManager& loginManager();
