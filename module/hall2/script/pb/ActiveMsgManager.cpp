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
  EventTopic topic;
  const char *switchKey, *requestName, *replyName, *refusalName, *statusName;
  // The name of the version's field in the player record and in a refusal.
  const char *savedVersionField, *refusalVersionField;
};
constexpr TopicMessages kTopicMessages[] = {
    {EventTopic::Main, "btnActiveTopic", "active_topic_info", "active_topic_info_succ",
     "active_topic_info_fail", "active_topic_open_or_close_push", "topicActiveVersion",
     "topicActiveVersion"},
    {EventTopic::Small, "btnTopicSmallActive", "active_small_topic_info", "active_small_topic_info",
     "active_small_topic_info_fail", "active_small_topic_status_push", "activeVersion",
     "topicActiveVersion"},
    {EventTopic::Elf, "btnElfTopicActive", "active_elf_century_info", "active_elf_century_info",
     "active_elf_century_info_fail", "active_elf_century_status_push", "activeVersion",
     "activeVersion"}};

const Value& infoOf(EventTopic topic, const Value& message) {
  return topic == EventTopic::Main ? message : message["baseInfo"];
}

}  // namespace

ActiveMsgManager::ActiveMsgManager() : BaseMsg("hall2/res/pb/PBActive.pb") {
  for (const TopicMessages& messages : kTopicMessages) {
    onWithDeferredAnswer(messages.replyName, [this, messages](const Value& reply) {
      data().eventTopics.update(messages.topic, infoOf(messages.topic, reply));
      answerCaller(messages.requestName, reply);
    });
    onWithDeferredAnswer(messages.refusalName, [this, messages](const Value& reply) {
      constexpr int kNewVersionResult = 2;
      if (reply["resultId"] == kNewVersionResult && reply.has(messages.refusalVersionField))
        data().eventTopics.update(
            messages.topic, {{messages.savedVersionField, reply[messages.refusalVersionField]}});
      answerCaller(messages.requestName, reply);
    });
    on(messages.statusName, [messages](const Value& notice) {
      constexpr int kOpened = 1, kClosed = 2;
      const Value& status = infoOf(messages.topic, notice);
      if (!status) return;
      data().eventTopics.update(messages.topic, status);
      const int64_t state = status["pushState"].toInt();
      if (state == kOpened || state == kClosed)
        data().switches.updateStateByKey(messages.switchKey, state == kOpened);
      // The cannon level that players need may have changed.
      data().switches.changed(messages.switchKey);
    });
  }
  // The oldest pages. Their requests call the entry's id "id", and two have replies with other
  // names. The server also sends their progress without a request.
  constexpr int kRebateType = 1, kTurntableType = 3;
  // The id of the entry that was requested last.
  const auto requestedEntryId = std::make_shared<Value>();
  for (const auto& [name, type] : {std::pair<std::string, int>("active_condition", kRebateType),
                                   {"active_turntablelottery", kTurntableType}})
    on(name + "_main", [=, this, request = name + "_seach_main"](const Value& reply) {
      const auto isSameEntry = [&](const Value& entry) {
        return entry["type"] == type && entry["id"] == reply["id"];
      };
      if (type == kRebateType && reply["id"] != *requestedEntryId &&
          std::ranges::any_of(data().activeData.getEntries(), isSameEntry))
        return;  // for another rebate, whose page has closed
      if (!answerCaller(request, reply)) data().activeData.unrequestedRecordReceived(type, reply);
    });
  // The server also sends these without a request, if something has changed.
  constexpr int kCarnivalType = 5, kChargeTorpedoType = 6;
  for (const auto& [name, type] : {std::pair("active_big_carnival", kCarnivalType),
                                   {"active_charge_torpedo", kChargeTorpedoType}})
    onWithDeferredAnswer(name, [=, this](const Value& reply) {
      if (!answerCaller(name, reply) && resultCode(reply) == 0)
        data().activeData.unrequestedRecordReceived(type, reply);
    });
  for (const char* request :
       {"active_condition_seach_main", "active_turntablelottery_seach_main", "active_big_carnival"})
    setRequestBuilder(request, [requestedEntryId](const Value& arguments) {
      *requestedEntryId = arguments["activityId"];
      return Value{{"id", arguments["activityId"]}, {"activityType", arguments["activityType"]}};
    });
  // The reply to a choice contains all that can be chosen. If the page has requested that too, the
  // first reply answers both requests, and only the second one contains the choice.
  onWithDeferredAnswer("active_optional_gift_info", [this](const Value& reply) {
    constexpr int kOptionalGiftType = 212;
    bool isAwaited = false;
    for (const char* request : {"active_optional_gift_choice", "active_optional_gift_info"})
      isAwaited = answerCaller(request, reply) || isAwaited;
    if (!isAwaited) data().newerTopic.unrequestedRecordReceived(kOptionalGiftType, reply);
  });
  on("active_push_module_type_red", [](const Value& notice) {
    constexpr int kActivityModule = 1, kNewcomerModule = 3;  // the others are timed topics: ignored
    const int type = int(notice["activityType"].toInt());
    if (notice["module"] == kActivityModule) data().activeData.setPushRedPointState(type);
    if (notice["module"] == kNewcomerModule) data().newerTopic.setPushRedPointState(type);
  });
  on("active_shop_info", [](const Value& reply) {
    if (reply["versionTime"].toInt() > 0)  // 0 if the client's version is current
      data().shop.setShopActiveData(reply);
  });
  setRequestBuilder("active_level_fund_award", [](const Value& arguments) {
    return Value{{"id", arguments["id"]}};  // there is only one such fund
  });
  setRequestBuilder("active_draw_lot_exchange", [](Value arguments) {
    if (!arguments.has("exchangeId"))
      arguments.set("exchangeId", -1);  // as much as the player can pay
    return arguments;
  });
  // After a purchase the saved replies are out of date, also those of closed pages.
  data().shop.goodsPaid.connect(this, [](const Value&, int) {
    for (const Value& entry : data().activeData.getEntries()) data().activeData.saveData(entry, {});
  });
}
