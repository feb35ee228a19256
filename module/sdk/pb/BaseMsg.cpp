/*
 * Matches the messages of one protocol module to the requests waiting for them. send() looks for
 * an equal waiting request, lets a builder change the record, queues an entry and then passes the
 * encoded bytes to the connection or the outbox. handle() goes the other way: it turns the id into
 * a name, runs the handler, may forward the message to the game, and lets answerCaller() take the
 * entry from its queue. The setup methods fill the tables that both paths read, so they must run
 * before the messages they concern.
 */
#include "module/sdk/pb/BaseMsg.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/core/Scheduler.h"
#include "engine/core/Text.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/sdk/VQSDK.h"
#include "module/sdk/pb/ConnectManager.h"
#include "module/sdk/pb/Outbox.h"

namespace {

constexpr std::string_view kRefusalSuffix = "_fail";  // some refusals have a message of their own
constexpr double kReplyTimeout = 30;
constexpr double kUsualReplySeconds = 10;  // after that, a reply is more likely for a newer request

// Turns "fish_use_torpedo_fail" into "fish_use_torpedo" and leaves other names as they are. The
// result points into the argument, which must outlive it.
std::string_view requestOf(std::string_view replyName) {
  return replyName.ends_with(kRefusalSuffix)
             ? replyName.substr(0, replyName.size() - kRefusalSuffix.size())
             : replyName;
}

}  // namespace

BaseMsg::BaseMsg(std::string_view descriptorFile) : tipTable(descriptorFile) {
  for (const auto& [id, name] : pbManager().addManager(descriptorFile, *this).nameById()) {
    // Without the part after the last underscore, MODIFY_NICK_REQC becomes "modify_nick". A
    // request and its reply thus share a name, by which the reply finds its queue.
    const std::string baseName = lower(name.substr(0, name.rfind('_')));
    if (name.ends_with("_REQC"))
      requestIds_[baseName] = id;
    else
      replyNames_[id] = baseName;
  }
  scheduler().every(this, kUsualReplySeconds, [this] { logUnanswered(); });
}

BaseMsg::~BaseMsg() { pbManager().removeManager(*this); }

bool BaseMsg::PendingRequest::wasSentWithin(double seconds) const {
  // After a reconnect, an entry fails this test whatever its age, so it no longer holds back an
  // equal request.
  return connectionId == connectManager().connectionId && steadySeconds() - sentAt < seconds;
}

// Fields that the request didn't have are skipped, but one different value rules the request out.
// If {giftId: 5, count: 2} was sent, a reply with giftId 5 matches and one with giftId 6 doesn't.
// Without a common field the result is false.
bool BaseMsg::PendingRequest::hasSameValues(const Value& reply) const {
  bool hasCommonField = false;
  for (const Field& field : reply.fields()) {
    if (!sentRecord.has(field.name)) continue;
    if (sentRecord[field.name] != field.value) return false;
    hasCommonField = true;
  }
  return hasCommonField;
}

BaseMsg::PendingRequest* BaseMsg::findEqualRequest(std::string_view request,
                                                   const Value& arguments) {
  // Compares what the callers passed, not sentRecord, which a builder may have changed. The
  // returned pointer is valid only until the queue changes.
  for (PendingRequest& pending : pendingRequests_[std::string(request)])
    if (pending.preventsRepeats && pending.arguments == arguments &&
        pending.wasSentWithin(kReplyTimeout))
      return &pending;
  return nullptr;
}

void BaseMsg::addPending(std::string_view request, PendingRequest pending) {
  Queue& queue = pendingRequests_[std::string(request)];
  // Expired entries are dropped here, when the next request of that name is queued. Those with a
  // resend rule stay, since the outbox may send them again over a later connection, and the reply
  // must still find its caller.
  if (!std::ranges::count(resendRules_, request, &ResendRule::request))
    std::erase_if(queue,
                  [](const PendingRequest& other) { return !other.wasSentWithin(kReplyTimeout); });
  queue.push_back(std::move(pending));
}

// Logs requests without a reply, since the server may have another number for them. But it answers
// some requests only sometimes. So a request isn't logged if it ever got a reply.
void BaseMsg::logUnanswered() {
  // Just after a time in the background, some replies aren't read yet.
  if (vqsdk().secondsInForeground() < kUsualReplySeconds) return;
  for (const auto& [request, queue] : pendingRequests_) {
    // A request is late at an age of 10 to 30 s. The check runs every 10 s, so it normally meets a
    // late request before that time is over.
    const bool isLate = std::ranges::any_of(queue, [](const PendingRequest& pending) {
      return pending.wasSentWithin(kReplyTimeout) && !pending.wasSentWithin(kUsualReplySeconds);
    });
    if (isLate && protocolHasReply(request) && requestsNotToLog_.insert(request).second)
      logWarn("no answer to %s", request.c_str());
  }
}

BaseMsg::Queue::iterator BaseMsg::findAnsweredRequest(Queue& queue, const Value& reply) {
  // Equal values count first, then an age below 10 s. On a tie, max_element returns the first
  // entry, which is the oldest. Without equal values, ages of 8 s and 3 s give the one of 8 s, but
  // 12 s and 3 s give the one of 3 s. An empty queue gives end().
  return std::ranges::max_element(queue, {}, [&](const PendingRequest& pending) {
    return std::pair(pending.hasSameValues(reply), pending.wasSentWithin(kUsualReplySeconds));
  });
}

void BaseMsg::send(std::string_view request, Value record, const Object* owner, ReplyCallback done,
                   SendMode sendMode) {
  if (record.isNull()) record = Value::record();  // a request without fields
  const bool preventsRepeats =
      sendMode == PreventRepeats || requestsPreventingRepeats_.contains(request);
  if (PendingRequest* equalRequest =
          preventsRepeats ? findEqualRequest(request, record) : nullptr) {
    if (!equalRequest->wasSentWithin(kUsualReplySeconds)) newTip("网络较慢，请稍候...");
    if (!done) return;
    // The new caller gets the reply, since the player may have closed and opened the screen again.
    equalRequest->owner = owner;
    // This replaces the earlier callback, so the first caller isn't called any more.
    equalRequest->done = std::move(done);
    return;
  }
  const Value arguments = record;
  if (const auto builder = requestBuilders_.find(request); builder != requestBuilders_.end()) {
    auto builtRecord = builder->second(record);
    if (!builtRecord) return;
    record = std::move(*builtRecord);
  }
  // Without a connection, send() drops the message. Such an entry must not prevent repeats, or the
  // player's next try would be held back although nothing was sent.
  addPending(request, {steadySeconds(), connectManager().connectionId, arguments, record, owner,
                       std::move(done), preventsRepeats && connectManager().isConnect()});
  const int id = requestIds_.find(request)->second;
  if (const auto body = pbManager().encode(id, record)) {
    const auto resendRule = std::ranges::find(resendRules_, request, &ResendRule::request);
    if (resendRule == resendRules_.end())
      connectManager().send(id, *body);
    else
      outbox().sendAndKeep(id, resendRule->keyOf(record), *body);
  }
}

bool BaseMsg::handle(const Message& message) {
  const auto replyEntry = replyNames_.find(message.msgId);
  if (replyEntry == replyNames_.end()) return false;
  const std::string& replyName = replyEntry->second;
  const std::string request(requestOf(replyName));
  Queue& queue = pendingRequests_[request];
  requestsNotToLog_.insert(request);
  const auto answeredRequest = findAnsweredRequest(queue, message.data);
  pbManager().setRequestSentAt(answeredRequest != queue.end() &&
                                       answeredRequest->wasSentWithin(kReplyTimeout)
                                   ? answeredRequest->sentAt
                                   : 0);
  if (message.data.isNull()) {  // couldn't be decoded, which is logged
    // The caller isn't called, but erasing the entry also deletes its callback, and with it the
    // screen block that askServer() stored there.
    if (answeredRequest != queue.end()) queue.erase(answeredRequest);
    newTip(tipTable.text(replyName, {}), 2);
    return true;
  }
  for (const ResendRule& resendRule : resendRules_)
    if (resendRule.replyName == replyName)
      outbox().removeAnswered(requestIds_.find(resendRule.request)->second,
                              resendRule.keyOf(message.data));
  const auto found = handlers_.find(replyName);
  // A message without an entry still answers its caller, and goes to the game only after
  // forwardToGame() without a name. The entry is a copy, so a handler may change handlers_ while
  // it runs.
  const HandlerEntry entry =
      found == handlers_.end() ? HandlerEntry{.forwardsToGame = forwardsUnhandled_} : found->second;
  if (!entry.onlyOnSuccess || resultCode(message.data) == 0) {
    // If the handler throws, the caller still gets the reply.
    if (entry.handler) runAndReportErrors([&] { entry.handler(message.data); });
    if (entry.forwardsToGame) vqsdk().sendToGame(replyName, message.data);
  }
  if (replyName.ends_with(kRefusalSuffix)) newTip(tipTable.text(replyName, message.data), 3);
  if (entry.answersCaller) answerCaller(replyName, message.data);
  return true;
}

bool BaseMsg::answerCaller(std::string_view request, const Value& reply) {
  if (request.ends_with(kRefusalSuffix)) {
    // The caller gets a refusal under the name of its request, with "result" and "msg" filled in,
    // so it needs no separate case for messages ending in "_fail".
    Value refusal = reply;
    refusal.set("result", false);
    refusal.set("msg", tipTable.text(request, reply));
    return answerCaller(requestOf(request), refusal);
  }
  Queue& queue = pendingRequests_[std::string(request)];
  const auto answeredRequest = findAnsweredRequest(queue, reply);
  if (answeredRequest == queue.end()) return false;
  // The entry leaves the queue before the callback runs, because the callback may send the same
  // request again and so change the queue.
  PendingRequest pending = std::move(*answeredRequest);
  queue.erase(answeredRequest);
  if (!pending.owner.isAlive()) {  // but the player may have opened the same screen again
    const auto repeatedRequest = std::ranges::find_if(queue, [&](const PendingRequest& other) {
      return other.done && other.owner.isAlive() && other.arguments == pending.arguments;
    });
    if (repeatedRequest != queue.end()) pending = *repeatedRequest;
  }
  if (pending.done && pending.owner.isAlive()) pending.done(reply);
  return bool(pending.done);
}

bool BaseMsg::protocolHasReply(std::string_view name) const {
  return std::ranges::any_of(replyNames_, [&](const auto& entry) { return entry.second == name; });
}

std::string BaseMsg::checkedReplyName(std::string_view name) const {
  if (!protocolHasReply(name)) logError("no such reply: %s", std::string(name).c_str());
  return std::string(name);
}

std::string BaseMsg::checkedRequestName(std::string_view name) const {
  if (!requestIds_.contains(name)) logError("no such request: %s", std::string(name).c_str());
  return std::string(name);
}

void BaseMsg::on(std::string_view replyName, Handler handler) {
  // Only the handler is replaced. Flags set earlier, such as by forwardToGame(), are kept, so the
  // order of these calls doesn't matter.
  handlers_[checkedReplyName(replyName)].handler = std::move(handler);
}

void BaseMsg::onSuccess(std::string_view replyName, Handler handler) {
  on(replyName, std::move(handler));
  handlers_.find(replyName)->second.onlyOnSuccess = true;
}

void BaseMsg::onWithDeferredAnswer(std::string_view replyName, Handler handler) {
  on(replyName, std::move(handler));
  handlers_.find(replyName)->second.answersCaller = false;
}

void BaseMsg::forwardToGame(std::string_view replyName) {
  handlers_[checkedReplyName(replyName)].forwardsToGame = true;
}

void BaseMsg::forwardToGame() { forwardsUnhandled_ = true; }

void BaseMsg::preventRepeats(std::string_view request) {
  requestsPreventingRepeats_.insert(checkedRequestName(request));
}

bool BaseMsg::isOtherPending(std::string_view request, const Value& arguments) {
  // If {giftId: 5} is waiting, the result is true for giftId 6 and false for giftId 5. Entries
  // that don't prevent repeats are ignored.
  return std::ranges::any_of(pendingRequests_[std::string(request)],
                             [&](const PendingRequest& pending) {
                               return pending.preventsRepeats && pending.arguments != arguments &&
                                      pending.wasSentWithin(kReplyTimeout);
                             });
}

void BaseMsg::resendUntilAnswered(std::string_view request, std::string_view replyName,
                                  std::string_view keyField) {
  // An unknown request gets no rule, since handle() uses the id of each rule's request without
  // checking that it exists.
  if (requestIds_.contains(checkedRequestName(request)))
    resendRules_.push_back(
        {std::string(request), checkedReplyName(replyName), std::string(keyField)});
}

void BaseMsg::setRequestBuilder(std::string_view request, RequestBuilder builder) {
  requestBuilders_[checkedRequestName(request)] = std::move(builder);
}

// Entries are queued under the name that the caller used, but a reply looks in the queue of its
// own name. If the two differ, an alias equal to the reply's name brings them together.
void BaseMsg::addAlias(std::string_view alias, std::string_view request) {
  const auto found = requestIds_.find(checkedRequestName(request));
  if (found != requestIds_.end()) requestIds_[std::string(alias)] = found->second;
}
