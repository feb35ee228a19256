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

constexpr std::string_view kRefusal = "_fail";  // some refusals have a message of their own
constexpr double kLongest = 30;                 // s to wait for a reply
constexpr double kHopeful = 10;  // s; after that, a reply is more likely for a newer request

std::string_view requestOf(std::string_view reply) {
  return reply.ends_with(kRefusal) ? reply.substr(0, reply.size() - kRefusal.size()) : reply;
}

}  // namespace

BaseMsg::BaseMsg(std::string_view descriptorFile) : tips(descriptorFile) {
  for (const auto& [id, name] : pbManager().join(descriptorFile, *this).names()) {
    const std::string plain = lower(name.substr(0, name.rfind('_')));
    if (name.ends_with("_REQC"))
      requests_[plain] = id;
    else
      replies_[id] = plain;
  }
  scheduler().every(this, kHopeful, [this] { logUnanswered(); });
}

BaseMsg::~BaseMsg() { pbManager().leave(*this); }

bool BaseMsg::PendingRequest::isWithin(double seconds) const {
  return connectionId == connectManager().connectionId && steadySeconds() - at < seconds;
}

bool BaseMsg::PendingRequest::isRepeatedBy(const Value& reply) const {
  bool isRepeated = false;
  for (const Field& field : reply.fields()) {
    if (!record.has(field.name)) continue;
    if (record[field.name] != field.value) return false;
    isRepeated = true;
  }
  return isRepeated;
}

BaseMsg::PendingRequest* BaseMsg::underWay(std::string_view request, const Value& given) {
  for (PendingRequest& one : pending_[std::string(request)])
    if (one.isOnce && one.given == given && one.isWithin(kLongest)) return &one;
  return nullptr;
}

void BaseMsg::await(std::string_view request, PendingRequest pending) {
  Queue& queue = pending_[std::string(request)];
  if (!std::ranges::count(kept_, request, &Kept::request))
    std::erase_if(queue, [](const PendingRequest& one) { return !one.isWithin(kLongest); });
  queue.push_back(std::move(pending));
}

// Logs requests without a reply, since the server may have another number for them. But it answers
// some requests only sometimes. So a request isn't logged if it ever got a reply.
void BaseMsg::logUnanswered() {
  // Just after a time in the background, some replies aren't read yet.
  if (vqsdk().secondsActive() < kHopeful) return;
  for (const auto& [request, queue] : pending_) {
    const bool isLate = std::ranges::any_of(queue, [](const PendingRequest& one) {
      return one.isWithin(kLongest) && !one.isWithin(kHopeful);
    });
    if (isLate && hasReply(request) && late_.insert(request).second)
      logWarn("no answer to %s", request.c_str());
  }
}

BaseMsg::Queue::iterator BaseMsg::findMatch(Queue& queue, const Value& reply) {
  return std::ranges::max_element(queue, {}, [&](const PendingRequest& one) {
    return std::pair(one.isRepeatedBy(reply), one.isWithin(kHopeful));
  });
}

void BaseMsg::send(std::string_view request, Value record, const Object* owner, Reply reply,
                   Sent sent) {
  if (record.isNull()) record = Value::record();  // a request without fields
  const bool isOnce = sent == Once || once_.contains(request);
  if (PendingRequest* same = isOnce ? underWay(request, record) : nullptr) {
    if (!same->isWithin(kHopeful)) newTip("网络较慢，请稍候...");
    if (!reply) return;
    // The new caller gets the reply, since the player may have closed and opened the screen again.
    same->owner = owner;
    same->reply = std::move(reply);
    return;
  }
  const Value given = record;
  if (const auto builder = builders_.find(request); builder != builders_.end()) {
    auto built = builder->second(record);
    if (!built) return;
    record = std::move(*built);
  }
  await(request, {steadySeconds(), connectManager().connectionId, given, record, owner,
                  std::move(reply), isOnce && connectManager().isConnect()});
  const int id = requests_.find(request)->second;
  if (const auto body = pbManager().encode(id, record)) {
    const auto kept = std::ranges::find(kept_, request, &Kept::request);
    if (kept == kept_.end())
      connectManager().send(id, *body);
    else
      outbox().put(id, kept->about(record), *body);
  }
}

bool BaseMsg::handle(const Message& message) {
  const auto reply = replies_.find(message.msgId);
  if (reply == replies_.end()) return false;
  const std::string& name = reply->second;
  const std::string request(requestOf(name));
  Queue& queue = pending_[request];
  late_.insert(request);
  const auto match = findMatch(queue, message.data);
  pbManager().setRequestTime(match != queue.end() && match->isWithin(kLongest) ? match->at : 0);
  if (message.data.isNull()) {  // couldn't be decoded, which is logged
    if (match != queue.end()) queue.erase(match);
    newTip(tips.text(name, {}), 2);
    return true;
  }
  for (const Kept& kept : kept_)
    if (kept.reply == name)
      outbox().answered(requests_.find(kept.request)->second, kept.about(message.data));
  const auto found = actions_.find(name);
  const Action action = found == actions_.end() ? Action{.toGame = isForGame_} : found->second;
  if (!action.ifGranted || resultCode(message.data) == 0) {
    // If the handler throws, the caller still gets the reply.
    if (action.handler) guarded([&] { action.handler(message.data); });
    if (action.toGame) vqsdk().sendToGame(name, message.data);
  }
  if (name.ends_with(kRefusal)) newTip(tips.text(name, message.data), 2);
  if (action.answers) answer(name, message.data);
  return true;
}

bool BaseMsg::answer(std::string_view request, const Value& reply) {
  if (request.ends_with(kRefusal)) {
    Value refused = reply;
    refused.set("result", false);
    refused.set("msg", tips.text(request, reply));
    return answer(requestOf(request), refused);
  }
  Queue& queue = pending_[std::string(request)];
  const auto match = findMatch(queue, reply);
  if (match == queue.end()) return false;
  PendingRequest pending = std::move(*match);
  queue.erase(match);
  if (!pending.owner.alive()) {  // but the player may have opened the same screen again
    const auto again = std::ranges::find_if(queue, [&](const PendingRequest& one) {
      return one.reply && one.owner.alive() && one.given == pending.given;
    });
    if (again != queue.end()) pending = *again;
  }
  if (pending.reply && pending.owner.alive()) pending.reply(reply);
  return bool(pending.reply);
}

bool BaseMsg::hasReply(std::string_view name) const {
  return std::ranges::any_of(replies_, [&](const auto& known) { return known.second == name; });
}

std::string BaseMsg::replyNamed(std::string_view name) const {
  if (!hasReply(name)) logError("no such reply: %s", std::string(name).c_str());
  return std::string(name);
}

std::string BaseMsg::requestNamed(std::string_view name) const {
  if (!requests_.contains(name)) logError("no such request: %s", std::string(name).c_str());
  return std::string(name);
}

void BaseMsg::on(std::string_view reply, Handler handler) {
  actions_[replyNamed(reply)].handler = std::move(handler);
}

void BaseMsg::onSuccess(std::string_view reply, Handler handler) {
  on(reply, std::move(handler));
  actions_.find(reply)->second.ifGranted = true;
}

void BaseMsg::onDeferred(std::string_view reply, Handler handler) {
  on(reply, std::move(handler));
  actions_.find(reply)->second.answers = false;
}

void BaseMsg::forwardToGame(std::string_view reply) { actions_[replyNamed(reply)].toGame = true; }

void BaseMsg::forwardToGame() { isForGame_ = true; }

void BaseMsg::preventRepeats(std::string_view request) { once_.insert(requestNamed(request)); }

void BaseMsg::resendUntilAnswered(std::string_view request, std::string_view reply,
                                  std::string_view field) {
  if (requests_.contains(requestNamed(request)))
    kept_.push_back({std::string(request), replyNamed(reply), std::string(field)});
}

void BaseMsg::setBuilder(std::string_view request, Builder builder) {
  builders_[requestNamed(request)] = std::move(builder);
}

void BaseMsg::alias(std::string_view request, std::string_view message) {
  const auto known = requests_.find(requestNamed(message));
  if (known != requests_.end()) requests_[std::string(request)] = known->second;
}
