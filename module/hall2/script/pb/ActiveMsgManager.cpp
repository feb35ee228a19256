#include "module/hall2/script/pb/ActiveMsgManager.h"

#include "module/hall2/script/data/Data.h"

namespace {

// The timed topics by their messages. The oldest one tells of itself without a record around it.
struct TopicNews {
  Topic topic;
  const char *key, *question, *answer, *refusal, *status;
  const char *version, *newVersion;  // as the store and the refusal call it
};
constexpr TopicNews kTopics[] = {
    {Topic::Active, "btnActiveTopic", "active_topic_info", "active_topic_info_succ",
     "active_topic_info_fail", "active_topic_open_or_close_push", "topicActiveVersion",
     "topicActiveVersion"},
    {Topic::Small, "btnTopicSmallActive", "active_small_topic_info", "active_small_topic_info",
     "active_small_topic_info_fail", "active_small_topic_status_push", "activeVersion",
     "topicActiveVersion"},
    {Topic::Elf, "btnElfTopicActive", "active_elf_century_info", "active_elf_century_info",
     "active_elf_century_info_fail", "active_elf_century_status_push", "activeVersion",
     "activeVersion"}};

const Value& infoOf(Topic topic, const Value& news) {
  return topic == Topic::Active ? news : news["baseInfo"];
}

}  // namespace

ActiveMsgManager::ActiveMsgManager() : BaseMsg("hall2/res/pb/PBActive.pb") {
  for (const TopicNews& topic : kTopics) {
    onThenAnswer(topic.answer, [this, topic](const Value& reply) {
      data().topics.update(topic.topic, infoOf(topic.topic, reply));
      answer(topic.question, reply);
    });
    onThenAnswer(topic.refusal, [this, topic](const Value& reply) {
      constexpr int kNewVersion = 2;
      if (reply["resultId"] == kNewVersion && reply.has(topic.newVersion))
        data().topics.update(topic.topic, {{topic.version, reply[topic.newVersion]}});
      answer(topic.question, reply);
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
  on("active_shop_info", [](const Value& reply) { data().shop.setShopActiveData(reply); });
}
