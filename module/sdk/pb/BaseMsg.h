// The base class of the message managers. Each manager sends the requests of one protocol module,
// such as PBMail, and handles the server's messages of that module. Messages are used by name.
//
// Most requests need no code: the record is sent as it is, and the caller gets the reply of the
// same name. The constructor of a manager defines the exceptions. Here a reply changes a store:
//   on("mail_info", [](const Value& reply) { data().mail.setMails(reply["mails"]); });
#pragma once

#include <functional>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Object.h"
#include "module/sdk/pb/PBManager.h"
#include "module/sdk/pb/Tips.h"

class BaseMsg : public Object {
 public:
  explicit BaseMsg(std::string_view descriptorFile);
  ~BaseMsg() override;

  using ReplyCallback = std::function<void(const Value& reply)>;

  // Sends a request. `done` is called once, with the reply, unless the owner was deleted before.
  //
  // A reply doesn't say which request it belongs to. If several requests are waiting, it belongs to
  // the one with the same values, such as an id. Otherwise it belongs to the oldest one, but a
  // request that is older than 10 s comes last. If the owner of that request was deleted because
  // the player closed the screen and opened it again, the reply goes to the new screen.
  //
  // With PreventRepeats, the request isn't sent while an equal one waits for its reply, see
  // preventRepeats(). The new caller then gets that reply.
  enum SendMode { AllowRepeats, PreventRepeats };
  void send(std::string_view request, Value record, const Object* owner, ReplyCallback done,
            SendMode sendMode = AllowRepeats);
  const std::map<std::string, int, std::less<>>& requestIds() const { return requestIds_; }
  bool handle(const Message& message);  // false: the message belongs to another module
  const TipTable tipTable;              // the texts for refusals

  using Handler = std::function<void(const Value& reply)>;
  using RequestBuilder = std::function<std::optional<Value>(const Value& arguments)>;

  // Sets the handler of a message. It is called before the caller of the request gets the reply.
  void on(std::string_view replyName, Handler handler);
  // Like on(), but if the server refuses, neither the handler nor the game is called. The caller
  // then tells the player why, see Ask.h. A message that is always a refusal, such as
  // fish_use_torpedo_fail, is shown to the player as soon as it arrives.
  void onSuccess(std::string_view replyName, Handler handler);
  // Like on(), but the caller gets the reply only when the handler calls answerCaller().
  void onWithDeferredAnswer(std::string_view replyName, Handler handler);
  bool answerCaller(std::string_view request, const Value& reply);  // false: nobody waits for it
  // Sets a function that makes the record to send from the one that the caller passes. If it
  // returns nothing, nothing is sent.
  void setRequestBuilder(std::string_view request, RequestBuilder builder);
  // Adds another name for a request.
  void addAlias(std::string_view alias, std::string_view request);

  void forwardToGame(std::string_view replyName);  // also forwards the message to the open game
  void forwardToGame();                            // also forwards all messages without a handler

  // For a request that costs or claims something: prevents that the player pays twice. An equal
  // request isn't sent again until the reply arrives, 30 s have passed, or the connection was
  // replaced. askServer() always does this, so only requests sent by cmd() need preventRepeats().
  void preventRepeats(std::string_view request);
  // True while a different request of this name prevents its repeats.
  bool isOtherPending(std::string_view request, const Value& arguments);

  // For a request that must not get lost with the connection. It is sent again after each login
  // until the reply arrives, see Outbox.h. If several such requests can wait at a time, `keyField`
  // is the name of a field, such as an order number, that both messages have.
  void resendUntilAnswered(std::string_view request, std::string_view replyName,
                           std::string_view keyField = {});

 private:
  struct PendingRequest {
    double sentAt;     // steady clock
    int connectionId;  // the connection over which it was sent
    Value arguments, sentRecord;
    AliveCheck owner;
    ReplyCallback done;                        // empty if the caller doesn't need it
    bool preventsRepeats;                      // an equal request isn't sent meanwhile
    bool wasSentWithin(double seconds) const;  // sent so recently, over this connection
    bool hasSameValues(const Value& reply) const;
  };
  using Queue = std::vector<PendingRequest>;  // the oldest first
  struct HandlerEntry {
    Handler handler;
    bool answersCaller = true, forwardsToGame = false, onlyOnSuccess = false;
  };

  bool protocolHasReply(std::string_view name) const;
  // These return the name, and log an error if the protocol has no such message.
  std::string checkedReplyName(std::string_view name) const;
  std::string checkedRequestName(std::string_view name) const;
  PendingRequest* findEqualRequest(std::string_view request, const Value& arguments);
  void addPending(std::string_view request, PendingRequest pending);
  void logUnanswered();
  static Queue::iterator findAnsweredRequest(Queue& queue, const Value& reply);

  bool forwardsUnhandled_ = false;
  std::map<std::string, int, std::less<>> requestIds_;
  std::map<int, std::string> replyNames_;
  std::map<std::string, HandlerEntry, std::less<>> handlers_;
  std::map<std::string, RequestBuilder, std::less<>> requestBuilders_;
  std::map<std::string, Queue, std::less<>> pendingRequests_;  // by name: those without a reply
  std::set<std::string> requestsNotToLog_;  // by logUnanswered(): got a reply once, or were logged
  std::set<std::string, std::less<>> requestsPreventingRepeats_;
  struct ResendRule {  // see resendUntilAnswered()
    std::string request, replyName, keyField;
    std::string keyOf(const Value& record) const {
      return keyField.empty() ? "" : record[keyField].toText();
    }
  };
  std::vector<ResendRule> resendRules_;
};
