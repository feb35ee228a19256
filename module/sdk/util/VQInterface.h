// Calls the host application: functions of the device, stores and payment services. The operations
// are defined in sdk/res/operations.json, the stores in sdk/res/stores.json. See
// docs/host-calls.md.
#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "engine/core/Signal.h"
#include "host/Host.h"

class VQInterface : public Object {
 public:
  VQInterface();

  // --- Operations ---
  //   vqInterface().call("getNetworkName").toText()
  //   vqInterface().call("keepScreenOn", {{"flag", true}})
  // If the host doesn't support an operation, call() returns the table's "else" value, and
  // tryCall() returns nothing. The callback is then never called.
  Value call(std::string_view operation, const Value& arguments = {}, const Object* owner = nullptr,
             const Host::Callback& callback = {});
  std::optional<Value> tryCall(std::string_view operation, const Value& arguments = {},
                               const Object* owner = nullptr, const Host::Callback& callback = {});

  void exitApp();
  bool copyToClipboard(const std::string& text, const std::string& tip = "复制成功");
  // Saves a picture of the package in the player's photo album. A toast shows the result.
  void savePicture(const std::string& picture, const std::string& fileName);
  void ApplyVideoAdv(const Object* owner, std::function<void()> onReward);

  // The target is "Wechat" (a friend) or "WechatMoments". An image is a file of the package.
  // `onShared` is called only if the player has really shared it.
  using SharedCallback = std::function<void()>;
  void shareText(const std::string& target, const std::string& text, const Object* owner,
                 SharedCallback onShared);
  void shareImage(const std::string& target, const std::string& image, const Object* owner,
                  SharedCallback onShared);
  void shareWeb(const std::string& target, const std::string& link, const std::string& title,
                const std::string& text, const std::string& image, const Object* owner,
                SharedCallback onShared);

  // --- The store whose SDK is in this build: stores/VQInterfaceStores.cpp ---
  // The channel's band selects it. A band is a family of stores.
  //
  // login() and bind() open the store's login. Its answer becomes the thirdLogin record of the
  // request to the game server. They return false if there is no such login; `done` is then never
  // called. Stores with two ways to log in need the kind, "QQ" or "WX". With a loginType other than
  // 1, the player continues in the lobby.
  using StoreLoginCallback = std::function<void(const Value& thirdLogin, int loginType)>;
  bool login(const std::string& accountKind, const Object* owner, StoreLoginCallback done);
  // Links the guest account to the store's.
  bool bind(const Object* owner, StoreLoginCallback done);
  bool canBind() const { return store().has("login"); }
  bool reportsLoginFailure() const { return store()["reportsFailure"].toBool(); }
  // Reports an event to the store and to the channel's analytics:
  //   "reply"     a successful reply to a login or reconnection; with that reply
  //   "login"     a login with the store's account, but no reconnection; with the reply
  //   "bound"     a guest account was linked to the store's account; with the reply
  //   "levelUp", "purchase" {price in fen}, "agreed" to the user agreement, "quit" the program,
  //   "logout", "switchAccount"
  void report(const std::string& event, const Value& details = {});
  // Lets the store handle the back key of the login screen. If it returns false, the program has to
  // ask the player whether to quit.
  bool exitThroughStore();

  // --- Payment: stores/VQInterfacePay.cpp ---
  // The label of a payment method, by the name under which the server offers it. "" if unknown.
  std::string payMethodLabel(std::string_view offeredName) const {
    return findPayMethod("offeredAs", offeredName)["label"].toText();
  }
  // Starts a payment. The order contains the payment methods that the server offers, {PayWay: […]}.
  // `methodNumber` selects one of them, counted from 1. The server reports the goods later, in a
  // message. `done` is called only for Alipay, when the player is back, whether he has paid or not.
  //
  // Returns false if nothing was started: this is the second tap of a double tap, or a toast tells
  // the player that the method isn't available here, or that an earlier order is still pending.
  bool GamePay(int methodNumber, const Value& order, const Object* owner = nullptr,
               std::function<void()> done = {});
  Signal<> orderRefused;  // the server refused to create the order of the current payment
  // Ignores later answers to the current payment. The next payment does this, too.
  void cancelPayment() { payment_ = nullptr; }
  std::string getWXAppID();
  void verfiyReceiptAgain();  // App Store purchases that the server has not confirmed yet

 private:
  bool isSupported(const Value& operationRow);  // by this version of the host
  const Value& store() const;                   // the row of the channel's band
  // For `callDescription` and `facts`, see HostCall.h.
  void notifyStore(const std::string& callDescription, const Value& facts);
  static std::optional<Value> callStore(const Value& callDescription, const Value& facts = {},
                                        const Object* owner = nullptr,
                                        const Host::Callback& callback = {});
  bool openStoreLogin(const Value& store, const Value& loginAnswerSeparator,
                      const std::string& accountKind, const Object* owner, StoreLoginCallback done);

  // Each returns false if the payment method isn't available here. The facts are about the player
  // and the payment method.
  bool pay(Value paymentFacts, const Object* owner, std::function<void()> done);
  bool payWeixin(const Value& paymentFacts);
  void WXgetPayOrder(const Value& signedOrder);  // the reply to charge_order_sigin
  bool payAlipay(const Value& store, Value paymentFacts, const Object* owner,
                 std::function<void()> done);
  bool payApple(const Value& paymentFacts);
  bool payWithServerOrder(const Value& store, const Value& paymentFacts);
  void createOrder(const Value& store, const Value& paymentFacts, const Value& params);
  bool cancelIfOtherOrderPending(std::string_view request, const Value& order = {});
  const Value& findPayMethod(std::string_view field, const Value& name) const;

  struct Payment : Object {};
  Ref<Payment> payment_;      // owns the callbacks of the current payment until the store opens
  double nextPaymentAt_ = 0;  // steady clock; earlier taps are ignored
  Value operations_, stores_;
  std::map<std::string, Value, std::less<>> cachedAnswers_;  // answers to operations with "once"
};

VQInterface& vqInterface();

// Information about the player and the channel, for reports and payments. Defined by the lobby.
Value playerAndChannelFacts();
