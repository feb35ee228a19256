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
  void init();                        // for the login screen: cancels any login or reconnection
  static bool warnIfInMaintenance();  // true during maintenance; also shows the player the reason

  // --- Login with an account of the game's own servers ---
  // The type is "VQ" if the player registered the account, or "GUEST" if it was created for a
  // guest.
  void login(const std::string& account, const std::string& password,
             const std::string& type = "VQ");
  void loginGuest();  // with the last account of this device, or a new guest account
  void loginAuto();   // in the same way as the last time
  void registerAccount(const std::string& mobile, const std::string& password,
                       const std::string& smsCode);
  // Sets a new password, and logs in with it.
  void findPassword(const std::string& mobile, const std::string& newPassword,
                    const std::string& smsCode);
  // When the player may request the next SMS code, in steady-clock seconds.
  double nextSmsCodeAt = 0;

  // --- Login through a store ---
  // Guests can bind their game account to a store account later. "Third" in a name means the store,
  // as a third party.
  void loginThird(const std::string& accountKind = {});  // "QQ" or "WX" if the store has both
  void loginThirdGuest();
  void loginWx();
  void third_bind(std::function<void()> onBound = {});
  // True for a guest without a store account, who would lose everything with this device.
  bool isneedthird_bind() const;
  bool isHaveThirdLogin() const;  // true if a store account has logged in on this device
  // True if the login resumes the last game.
  bool resumesLastGame() const { return storeLoginType_ == 1; }

  Signal<const Value&> newLoginSucceeded;  // with the server's reply
  // Sent after `newLoginSucceeded`, and after each reconnection.
  Signal<const Value&> loggedInOrReconnected;
  Signal<const std::string&> failed;          // the server's reason, or "" if it didn't answer
  Signal<const std::string&> passwordNeeded;  // the name of a new account that has no password yet
  Signal<int> reconnecting;                   // the seconds left to reconnect

 private:
  using ReplyCallback = std::function<void(const Value& reply)>;
  using FailureCallback = std::function<void(const char* reason)>;

  struct Attempt : Object {};

  void connectAndSend(const char* request, const Value& requestFields, double timeout,
                      ReplyCallback onAnswered, FailureCallback onConnectionFailed);
  void sendLoginRequest(const char* request, const Value& requestFields, ReplyCallback onAnswered);
  void registerGuest();
  void handleLoginReply(const Value& reply);
  void loginSucc(const Value& reply);
  void loginFail(const Value& reply);
  static std::string reasonOf(const Value& refusal);
  void saveAccount(const Value& reply, bool isReconnected);
  void closeConn();  // ends the attempt, and closes the views that cover the screen

  void reLogin(bool isSync);
  Value credentials() const;
  void sync();              // logs in again to get the current state
  void doBreakReconnect();  // after a lost connection
  void countDown();
  void tryToReconnect();
  void returnToRoom(const Value& reply);
  void giveUp(const std::string& text, const Value& refusal = {});

  void loginWithStoreAccount(const Value& thirdLogin);
  void requestWxLogin(const Object* owner, std::function<void(const Value& thirdLogin)> done);
  void bindGuest(const Value& thirdLogin, const std::function<void()>& onBound);

  State state_ = State::Init;
  std::string accountType_, accountName_, password_;
  int64_t reconnectionId_ = 0;
  std::string guestAccount_, storeAccountName_, storePassword_;
  bool usesSavedGuest_ = false;  // the current login uses a guest account saved on this device
  int storeLoginType_ = 1;       // from the store's login; 1 resumes the last game

  Ref<Attempt> attempt_;  // owns the callbacks of the current attempt: a new one cancels them
  int secondsLeft_ = 0;   // to reconnect
  TimerId reconnectTimer_ = 0;
};

LoginManager& loginManager();

// Calls `callback` in a later frame, because a screen may be closing now. Doesn't call it after a
// logout.
void runWhenLoggedIn(std::function<void()> callback, double delay = 0);
