/*
 * Describes each topic from two sources: a fixed table row, which names the fields to read and
 * gives base values, and the server's record inside the player record. Nothing is cached, so the
 * getters follow the record directly. The folder name depends on the package number, and both the
 * button's animation and the version info depend on the folder name.
 */
#include "module/hall2/script/data/TopicData.h"

#include "engine/file/Files.h"
#include "module/config/Version.h"
#include "module/hall2/script/data/Data.h"

namespace {

struct TopicInfo {
  // The records name their version and package fields differently, so the names are kept as data
  // and the getters can share one way of reading.
  const char *recordField, *versionField, *packageIdField, *folder;
  int gameId, minCannonLevel;
};

const TopicInfo& topicInfo(EventTopic topic) {
  // The rows are picked by the number of the EventTopic, so they must stay in the order of that
  // enum.
  static constexpr TopicInfo topicInfos[] = {
      {"activeTopicBaseInfo", "topicActiveVersion", "topicActiveGroup", "activetopic", 997, 800},
      {"smallBaseInfo", "activeVersion", "activeGroupId", "actsmalltopic", 1100, 1000},
      {"elfCenturyInfo", "activeVersion", "", "elftopic", 1200, 800}};
  return topicInfos[int(topic)];
}

const Value& recordOf(EventTopic topic) {
  return data().player.getPlayer()[topicInfo(topic).recordField];
}

Value packageInfo(int gameId, const std::string& folder, const std::string& versionText) {
  const Version version = Version::parse(versionText);
  return {{"gameId", gameId},       {"gameName", folder},    {"gameType", 0},
          {"gameOpen", true},       {"gamePeople", 0},       {"tag", 0},
          {"major", version.major}, {"minor", version.minor}};
}

}  // namespace

void TopicData::update(EventTopic topic, const Value& fields) {
  Value record = recordOf(topic);
  // Merging into a copy keeps the fields that the server didn't send. The record is written back
  // before the signal, so receivers read the new values.
  record.merge(fields);
  data().player.setPlayer({{topicInfo(topic).recordField, record}});
  changed(topic);
}

std::string TopicData::getVersion(EventTopic topic) {
  return recordOf(topic)[topicInfo(topic).versionField].toText("0.0");
}

int TopicData::getPackageId(EventTopic topic) {
  // This topic has no package field in the table, so it must return before the lookup below.
  if (topic == EventTopic::Elf) return 1;
  return std::max(1, int(recordOf(topic)[topicInfo(topic).packageIdField].toInt()));
}

int TopicData::getMinCannonLevel(EventTopic topic) {
  const TopicInfo& info = topicInfo(topic);
  // The main topic always uses the table's 800; for the others the table is only the fallback when
  // the record has no level.
  if (topic == EventTopic::Main) return info.minCannonLevel;
  return int(recordOf(topic)["minCannonLevel"].toInt(info.minCannonLevel));
}

int TopicData::getCoinPictureNumber() {
  return int(recordOf(EventTopic::Main)["topicCoinSkin"].toInt(1));
}

std::string TopicData::getFolderName(EventTopic topic) {
  const std::string folder = topicInfo(topic).folder;
  const int packageId = getPackageId(topic);
  // The folder of the first main topic has no number.
  if (topic == EventTopic::Elf || (topic == EventTopic::Main && packageId == 1)) return folder;
  // Package 3 of the main topic gives "activetopic_3", while the small topic has a number even for
  // package 1: "actsmalltopic_1".
  return folder + "_" + std::to_string(packageId);
}

Value TopicData::getButtonAnimation(EventTopic topic) {
  if (getVersion(topic) == "0.0") return {};
  return files().readJson(getFolderName(topic) + "/res/figure.json");
}

Value TopicData::getVersionInfo(EventTopic topic, const std::string& version) {
  // Each main package has its own game id: package 3 gives 997 + 3 = 1000. The other topics keep
  // the id of their row.
  const int gameId =
      topicInfo(topic).gameId + (topic == EventTopic::Main ? getPackageId(topic) : 0);
  return packageInfo(gameId, getFolderName(topic), version.empty() ? getVersion(topic) : version);
}

Value TopicData::getVdqInfo() {
  // Main packages count from 1, so their ids begin at 998 and leave 997 free for this event.
  return packageInfo(997, "vdq", data().player.getPlayer()["smallGameVersion"].toText());
}
