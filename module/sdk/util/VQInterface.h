// The one road to the shell that the program runs in: what the device is and does, the stores and
// the payment services. What can be called by name stands in sdk/res/operations.json, the stores
// and publishers whose SDKs builds carry in sdk/res/stores.json; see docs/host-calls.md.
#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "host/Host.h"

class VQInterface : public Object {
 public:
  VQInterface();

  // --- Anything the host can do ---
  //   vqInterface().call("getNetworkName").toText()
  //   vqInterface().call("keepScreenOn", {{"flag", true}})
  // Where the host cannot, call() gives what the table has for that and ask() nothing; the callback
  // is never called then.
  Value call(std::string_view operation, const Value& arguments = {}, const Object* owner = nullptr,
             const Host::Callback& callback = {});
  std::optional<Value> ask(std::string_view operation, const Value& arguments = {},
                           const Object* owner = nullptr, const Host::Callback& callback = {});

  void exitApp();
  bool copyToClipboard(const std::string& text, const std::string& tip = "复制成功");
  // Into the player's photo album, for a picture of the package; says itself how it went.
  void savePicture(const std::string& picture, const std::string& name);
  void ApplyVideoAdv(const Object* owner, std::function<void()> onReward);

  // The target is "Wechat", a friend, or "WechatMoments"; an image is a file of the package. Tells
  // only of what was really shared.
  using Shared = std::function<void()>;
  void shareText(const std::string& target, const std::string& text, const Object* owner,
                 Shared shared);
  void shareImage(const std::string& target, const std::string& image, const Object* owner,
                  Shared shared);
  void shareWeb(const std::string& target, const std::string& link, const std::string& title,
                const std::string& text, const std::string& image, const Object* owner,
                Shared shared);

  // Has a code sent to a mobile phone. The answer is {result, tip}, null for what is no mobile
  // number; without an answer of the service the caller hears nothing.
  void getMobileCode(const std::string& mobile, const Object* owner,
                     std::function<void(const Value& answer)> answered);

  // --- The store whose SDK this build carries, by the channel's band ---
  // Both have the player log in with the store; its answer becomes the thirdLogin record of the
  // request to the game server. False: there is no such login here, and nobody will be told. Stores
  // with two ways to log in need the kind, "QQ" or "WX". A loginType other than 1 starts in the
  // lobby.
  using StoreLogin = std::function<void(const Value& thirdLogin, int loginType)>;
  bool login(const std::string& kind, const Object* owner, StoreLogin done);
  bool bind(const Object* owner, StoreLogin done);  // ties the guest account in use to the store's
  bool canBind() const { return store().has("login"); }
  bool reportsFailure() const { return store()["reportsFailure"].toBool(); }  // of its login
  // Tells the store, and whoever else the channel reports to, what happened:
  //   "reply"     a successful login reply, also after a lost line; with that reply
  //   "login"     a login with the store's account that is no return after a lost line; the same
  //   "bound"     a guest account was tied to the store's; with the reply
  //   "levelUp", "purchase" {price in fen}, "agreed" to the user agreement, "quit" the program,
  //   "logout", "switchAccount"
  void report(const std::string& event, const Value& news = {});
  // Leaves the back key of the login screen to the store. False: the program asks the player
  // itself.
  bool exit();

  // --- Payment ---
  // The label that a way has here when the server offers it by that name; "" for an unknown one.
  std::string payLabel(std::string_view offered) const {
    return payStore("offeredAs", offered)["label"].toText();
  }
  // Pays an order {PayWay: the ways that the server allows, in its order} by the way at the index,
  // counted from 1. The goods come with the server's charge notice and never from here; "done" only
  // says that the player is back from Alipay, paid or not. False: nothing began, as the way does
  // not exist here, which the player is told, or this is a second tap.
  bool GamePay(int index, const Value& order, const Object* owner = nullptr,
               std::function<void()> done = {});
  std::string getWXAppID();
  void WXgetPayOrder(const Value& signedOrder);  // the reply to charge_order_sigin
  void verfiyReceiptAgain();  // App Store purchases that the server has not confirmed yet

 private:
  bool isOffered(const Value& row);
  const Value& store() const;  // the row of the channel's band
  void tell(const std::string& line, const Value& facts);
  static std::optional<Value> callStore(const Value& line, const Value& facts = {},
                                        const Object* owner = nullptr,
                                        const Host::Callback& callback = {});
  bool enterStore(const Value& store, const Value& separator, const std::string& kind,
                  const Object* owner, StoreLogin done);

  // Each false where that way does not exist here. The facts are those of the player and of the
  // way.
  bool pay(Value facts, const Object* owner, std::function<void()> done);
  bool payWeixin(const Value& way);
  bool payAlipay(const Value& store, Value facts, const Object* owner, std::function<void()> done);
  bool payApple(const Value& way);
  bool payOrder(const Value& store, const Value& facts);
  void createOrder(const Value& store, const Value& facts, const Value& params);
  const Value& payStore(std::string_view field, const Value& name) const;

  double nextPayment_ = 0;  // by the steady clock
  Value operations_, stores_;
  std::map<std::string, Value, std::less<>> kept_;  // what is asked of the host only once
};

VQInterface& vqInterface();

// Who plays and on which channel, as the lobby knows it: what reports and payments are made of.
Value roleFacts();
