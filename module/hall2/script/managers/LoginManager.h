// Logs the player in to the game server: with an account, as a guest or through a store's login.
// Also reconnects after a lost connection.
//
// LoginManager keeps the credentials in use and covers the screen while the player has to wait. Its
// signals report the result.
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
  void init();             // for the login screen: cancels any login or reconnection
  static bool isClosed();  // true during maintenance; also shows the player the reason

  // --- Login with an account of the game's own servers ---
  // The type is "VQ" if the player registered the account, or "GUEST" if it was created for a
  // guest.
  void login(const std::string& account, const std::string& password,
             const std::string& type = "VQ");
  void loginGuest();  // with the last account of this device, or a new guest account
  void loginAuto();   // in the same way as the last time
  void registerAccount(const std::string& mobile, const std::string& password,
                       const std::string& code);
  void findPassword(const std::string& mobile, const std::string& newPassword,
                    const std::string& code);
  double nextCodeAt = 0;  // when the player may request the next SMS code, in steady-clock seconds

  // --- Login through a store ---
  // Guests can bind their game account to a store account later.
  void loginThird(const std::string& kind = {});  // "QQ" or "WX" if the store has both
  void loginThirdGuest();
  void loginWx();
  void third_bind(std::function<void()> bound = {});
  // True for a guest without a store account, who would lose everything with this device.
  bool isneedthird_bind() const;
  bool isHaveThirdLogin() const;  // true if a store account has logged in on this device
  // True if the login resumes the last game.
  bool resumesLastGame() const { return loginType_ == 1; }

  Signal<const Value&> newLogin;             // a new login has succeeded: the server's reply
  Signal<const Value&> loggedIn;             // sent after `newLogin`, and after each reconnection
  Signal<const std::string&> failed;         // the server's reason, or "" if it didn't answer
  Signal<const std::string&> needsPassword;  // the name of a new account that has no password yet
  Signal<int> reconnecting;                  // the seconds left to reconnect

 private:
  using Reply = std::function<void(const Value& reply)>;
  using Failed = std::function<void(const char* reason)>;

  struct Attempt : Object {};

  void connect(const char* request, const Value& record, double timeout, Reply answered,
               Failed connectionFailed);
  void ask(const char* request, const Value& record, Reply answered);
  void registerGuest();
  void handleReply(const Value& reply);
  void loginSucc(const Value& reply);
  void loginFail(const Value& reply);
  static std::string reasonOf(const Value& refusal);
  void saveAccount(const Value& reply, bool isReconnected);
  void closeConn();

  void reLogin(bool isSync);
  Value credentials() const;
  void sync();
  void doBreakReconnect();
  void tick();
  void tryToReconnect();
  void returnToRoom(const Value& reply);
  void giveUp(const std::string& text, const Value& refusal = {});

  void enterThird(const Value& thirdLogin);
  void askWx(const Object* owner, std::function<void(const Value& thirdLogin)> done);
  void bind(const Value& thirdLogin, const std::function<void()>& bound);

  State state_ = State::Init;
  std::string type_, name_, pwd_;
  int64_t reconnectionId_ = 0;
  std::string guestAccount_, bandAccount_, bandPw_;
  bool isSavedGuest_ = false;  // the current login uses a guest account saved on this device
  int loginType_ = 1;

  Ref<Attempt> attempt_;  // owns the callbacks of the current attempt: a new one cancels them
  int secondsLeft_ = 0;   // to reconnect
  TimerId reconnectTimer_ = 0;
};

LoginManager& loginManager();
