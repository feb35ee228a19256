#include "module/sdk/pb/BaseMsg.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/core/Scheduler.h"
#include "engine/core/Text.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/sdk/VQSDK.h"
#include "module/sdk/network/ConnectManager.h"
#include "module/sdk/pb/Outbox.h"

namespace {

constexpr std::string_view kRefusalSuffix = "_fail";  // some refusals have a message of their own
constexpr double kReplyTimeout = 30;
constexpr double kUsualReplySeconds = 10;  // after that, a reply is more likely for a newer request

std::string_view requestOf(std::string_view reply) {
  return reply.ends_with(kRefusalSuffix) ? reply.substr(0, reply.size() - kRefusalSuffix.size())
                                         : reply;
}

}  // namespace

BaseMsg::BaseMsg(std::string_view descriptorFile) : tips(descriptorFile) {
  for (const auto& [id, name] : pbManager().join(descriptorFile, *this).names()) {
    const std::string baseName = lower(name.substr(0, name.rfind('_')));
    if (name.ends_with("_REQC"))
      requestIds_[baseName] = id;
    else
      replyNames_[id] = baseName;
  }
  scheduler().every(this, kUsualReplySeconds, [this] { logUnanswered(); });
}

BaseMsg::~BaseMsg() { pbManager().leave(*this); }

bool BaseMsg::PendingRequest::wasSentWithin(double seconds) const {
  return connectionId == connectManager().connectionId && steadySeconds() - sentAt < seconds;
}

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
                                                   const Value& passedRecord) {
  for (PendingRequest& pending : pending_[std::string(request)])
    if (pending.isOnce && pending.passedRecord == passedRecord &&
        pending.wasSentWithin(kReplyTimeout))
      return &pending;
  return nullptr;
}

void BaseMsg::addPending(std::string_view request, PendingRequest pending) {
  Queue& queue = pending_[std::string(request)];
  if (!std::ranges::count(resentRequests_, request, &ResentRequest::request))
    std::erase_if(queue,
                  [](const PendingRequest& other) { return !other.wasSentWithin(kReplyTimeout); });
  queue.push_back(std::move(pending));
}

// Logs requests without a reply, since the server may have another number for them. But it answers
// some requests only sometimes. So a request isn't logged if it ever got a reply.
void BaseMsg::logUnanswered() {
  // Just after a time in the background, some replies aren't read yet.
  if (vqsdk().secondsActive() < kUsualReplySeconds) return;
  for (const auto& [request, queue] : pending_) {
    const bool isLate = std::ranges::any_of(queue, [](const PendingRequest& pending) {
      return pending.wasSentWithin(kReplyTimeout) && !pending.wasSentWithin(kUsualReplySeconds);
    });
    if (isLate && hasReply(request) && silentRequests_.insert(request).second)
      logWarn("no answer to %s", request.c_str());
  }
}

BaseMsg::Queue::iterator BaseMsg::findMatch(Queue& queue, const Value& reply) {
  return std::ranges::max_element(queue, {}, [&](const PendingRequest& pending) {
    return std::pair(pending.hasSameValues(reply), pending.wasSentWithin(kUsualReplySeconds));
  });
}

void BaseMsg::send(std::string_view request, Value record, const Object* owner, Reply reply,
                   Sent sent) {
  if (record.isNull()) record = Value::record();  // a request without fields
  const bool isOnce = sent == Once || onceRequests_.contains(request);
  if (PendingRequest* equalRequest = isOnce ? findEqualRequest(request, record) : nullptr) {
    if (!equalRequest->wasSentWithin(kUsualReplySeconds)) newTip("网络较慢，请稍候...");
    if (!reply) return;
    // The new caller gets the reply, since the player may have closed and opened the screen again.
    equalRequest->owner = owner;
    equalRequest->reply = std::move(reply);
    return;
  }
  const Value passedRecord = record;
  if (const auto builder = builders_.find(request); builder != builders_.end()) {
    auto built = builder->second(record);
    if (!built) return;
    record = std::move(*built);
  }
  addPending(request, {steadySeconds(), connectManager().connectionId, passedRecord, record, owner,
                       std::move(reply), isOnce && connectManager().isConnect()});
  const int id = requestIds_.find(request)->second;
  if (const auto body = pbManager().encode(id, record)) {
    const auto resent = std::ranges::find(resentRequests_, request, &ResentRequest::request);
    if (resent == resentRequests_.end())
      connectManager().send(id, *body);
    else
      outbox().put(id, resent->keyOf(record), *body);
  }
}

bool BaseMsg::handle(const Message& message) {
  const auto reply = replyNames_.find(message.msgId);
  if (reply == replyNames_.end()) return false;
  const std::string& name = reply->second;
  const std::string request(requestOf(name));
  Queue& queue = pending_[request];
  silentRequests_.insert(request);
  const auto match = findMatch(queue, message.data);
  pbManager().setRequestTime(
      match != queue.end() && match->wasSentWithin(kReplyTimeout) ? match->sentAt : 0);
  if (message.data.isNull()) {  // couldn't be decoded, which is logged
    if (match != queue.end()) queue.erase(match);
    newTip(tips.text(name, {}), 2);
    return true;
  }
  for (const ResentRequest& resent : resentRequests_)
    if (resent.reply == name)
      outbox().answered(requestIds_.find(resent.request)->second, resent.keyOf(message.data));
  const auto found = actions_.find(name);
  const Action action =
      found == actions_.end() ? Action{.forwardsToGame = forwardsAll_} : found->second;
  if (!action.onlyOnSuccess || resultCode(message.data) == 0) {
    // If the handler throws, the caller still gets the reply.
    if (action.handler) guarded([&] { action.handler(message.data); });
    if (action.forwardsToGame) vqsdk().sendToGame(name, message.data);
  }
  if (name.ends_with(kRefusalSuffix)) newTip(tips.text(name, message.data), 2);
  if (action.answersCaller) answer(name, message.data);
  return true;
}

bool BaseMsg::answer(std::string_view request, const Value& reply) {
  if (request.ends_with(kRefusalSuffix)) {
    Value refusal = reply;
    refusal.set("result", false);
    refusal.set("msg", tips.text(request, reply));
    return answer(requestOf(request), refusal);
  }
  Queue& queue = pending_[std::string(request)];
  const auto match = findMatch(queue, reply);
  if (match == queue.end()) return false;
  PendingRequest pending = std::move(*match);
  queue.erase(match);
  if (!pending.owner.alive()) {  // but the player may have opened the same screen again
    const auto repeated = std::ranges::find_if(queue, [&](const PendingRequest& other) {
      return other.reply && other.owner.alive() && other.passedRecord == pending.passedRecord;
    });
    if (repeated != queue.end()) pending = *repeated;
  }
  if (pending.reply && pending.owner.alive()) pending.reply(reply);
  return bool(pending.reply);
}

bool BaseMsg::hasReply(std::string_view name) const {
  return std::ranges::any_of(replyNames_, [&](const auto& entry) { return entry.second == name; });
}

std::string BaseMsg::checkedReply(std::string_view name) const {
  if (!hasReply(name)) logError("no such reply: %s", std::string(name).c_str());
  return std::string(name);
}

std::string BaseMsg::checkedRequest(std::string_view name) const {
  if (!requestIds_.contains(name)) logError("no such request: %s", std::string(name).c_str());
  return std::string(name);
}

void BaseMsg::on(std::string_view reply, Handler handler) {
  actions_[checkedReply(reply)].handler = std::move(handler);
}

void BaseMsg::onSuccess(std::string_view reply, Handler handler) {
  on(reply, std::move(handler));
  actions_.find(reply)->second.onlyOnSuccess = true;
}

void BaseMsg::onDeferred(std::string_view reply, Handler handler) {
  on(reply, std::move(handler));
  actions_.find(reply)->second.answersCaller = false;
}

void BaseMsg::forwardToGame(std::string_view reply) {
  actions_[checkedReply(reply)].forwardsToGame = true;
}

void BaseMsg::forwardToGame() { forwardsAll_ = true; }

void BaseMsg::preventRepeats(std::string_view request) {
  onceRequests_.insert(checkedRequest(request));
}

void BaseMsg::resendUntilAnswered(std::string_view request, std::string_view reply,
                                  std::string_view field) {
  if (requestIds_.contains(checkedRequest(request)))
    resentRequests_.push_back({std::string(request), checkedReply(reply), std::string(field)});
}

void BaseMsg::setRequestBuilder(std::string_view request, Builder builder) {
  builders_[checkedRequest(request)] = std::move(builder);
}

void BaseMsg::alias(std::string_view request, std::string_view message) {
  const auto found = requestIds_.find(checkedRequest(message));
  if (found != requestIds_.end()) requestIds_[std::string(request)] = found->second;
}
