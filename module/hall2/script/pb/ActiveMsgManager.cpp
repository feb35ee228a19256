#include "module/hall2/script/pb/ActiveMsgManager.h"

#include <algorithm>
#include <memory>

#include "module/hall2/script/data/ActiveData.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/ShopData.h"
#include "module/hall2/script/data/SwitchData.h"
#include "module/hall2/script/data/TopicData.h"

namespace {

// The messages of the timed topics. In those of the oldest topic the fields aren't in a "baseInfo".
struct TopicMessages {
  Topic topic;
  const char *key, *request, *reply, *refusal, *status;
  const char *version, *newVersion;  // the field's name in the store and in a refusal
};
constexpr TopicMessages kTopics[] = {
    {Topic::Active, "btnActiveTopic", "active_topic_info", "active_topic_info_succ",
     "active_topic_info_fail", "active_topic_open_or_close_push", "topicActiveVersion",
     "topicActiveVersion"},
    {Topic::Small, "btnTopicSmallActive", "active_small_topic_info", "active_small_topic_info",
     "active_small_topic_info_fail", "active_small_topic_status_push", "activeVersion",
     "topicActiveVersion"},
    {Topic::Elf, "btnElfTopicActive", "active_elf_century_info", "active_elf_century_info",
     "active_elf_century_info_fail", "active_elf_century_status_push", "activeVersion",
     "activeVersion"}};

const Value& infoOf(Topic topic, const Value& message) {
  return topic == Topic::Active ? message : message["baseInfo"];
}

}  // namespace

ActiveMsgManager::ActiveMsgManager() : BaseMsg("hall2/res/pb/PBActive.pb") {
  for (const TopicMessages& topic : kTopics) {
    onDeferred(topic.reply, [this, topic](const Value& reply) {
      data().topics.update(topic.topic, infoOf(topic.topic, reply));
      answer(topic.request, reply);
    });
    onDeferred(topic.refusal, [this, topic](const Value& reply) {
      constexpr int kNewVersion = 2;
      if (reply["resultId"] == kNewVersion && reply.has(topic.newVersion))
        data().topics.update(topic.topic, {{topic.version, reply[topic.newVersion]}});
      answer(topic.request, reply);
    });
    on(topic.status, [topic](const Value& push) {
      constexpr int kOpened = 1, kClosed = 2;
      const Value& status = infoOf(topic.topic, push);
      if (!status) return;
      data().topics.update(topic.topic, status);
      const int64_t state = status["pushState"].toInt();
      if (state == kOpened || state == kClosed)
        data().switches.updateStateByKey(topic.key, state == kOpened);
    });
  }
  // The oldest pages. Their requests call the entry's id "id", and two have replies with other
  // names. The server also sends their progress without a request.
  constexpr int kRebate = 1, kTurntable = 3;
  const auto shown = std::make_shared<Value>();  // the id of the entry that was requested last
  for (const auto& [name, type] : {std::pair<std::string, int>("active_condition", kRebate),
                                   {"active_turntablelottery", kTurntable}})
    on(name + "_main", [=, this, question = name + "_seach_main"](const Value& reply) {
      const auto isNamed = [&](const Value& entry) {
        return entry["type"] == type && entry["id"] == reply["id"];
      };
      if (type == kRebate && reply["id"] != *shown &&
          std::ranges::any_of(data().activeData.getEntries(), isNamed))
        return;  // for another rebate, whose page has closed
      if (!answer(question, reply)) data().activeData.recordReceived(type, reply);
    });
  for (const char* question :
       {"active_condition_seach_main", "active_turntablelottery_seach_main", "active_big_carnival"})
    setBuilder(question, [shown](const Value& entry) {
      *shown = entry["activityId"];
      return Value{{"id", entry["activityId"]}, {"activityType", entry["activityType"]}};
    });
  // The reply to a choice contains all that can be chosen. If the page has requested that too, the
  // first reply answers both requests, and only the second one contains the choice.
  onDeferred("active_optional_gift_info", [this](const Value& reply) {
    constexpr int kOptionalGift = 212;
    bool isAwaited = false;
    for (const char* question : {"active_optional_gift_choice", "active_optional_gift_info"})
      isAwaited = answer(question, reply) || isAwaited;
    if (!isAwaited) data().newerTopic.recordReceived(kOptionalGift, reply);
  });
  on("active_push_module_type_red", [](const Value& push) {
    constexpr int kActivities = 1, kNewcomers = 3;  // the others are timed topics: ignored
    const int type = int(push["activityType"].toInt());
    if (push["module"] == kActivities) data().activeData.setPushRedPointState(type);
    if (push["module"] == kNewcomers) data().newerTopic.setPushRedPointState(type);
  });
  on("active_shop_info", [](const Value& reply) {
    if (reply["versionTime"].toInt() > 0)  // 0 if the client's version is current
      data().shop.setShopActiveData(reply);
  });
  setBuilder("active_level_fund_award", [](const Value& claim) {
    return Value{{"id", claim["id"]}};  // there is only one such fund
  });
  setBuilder("active_draw_lot_exchange", [](Value record) {
    if (!record.has("exchangeId")) record.set("exchangeId", -1);  // as much as the player can pay
    return record;
  });
  // After a purchase the saved replies are out of date, also those of closed pages.
  data().shop.paid.connect(this, [](const Value&, int) {
    for (const Value& entry : data().activeData.getEntries()) data().activeData.saveData(entry, {});
  });
}
