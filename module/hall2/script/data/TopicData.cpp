#include "module/hall2/script/data/TopicData.h"

#include "engine/file/Files.h"
#include "module/config/Version.h"
#include "module/hall2/script/data/Data.h"

namespace {

struct Kind {
  const char *recordField, *versionField, *groupField, *folder;
  int gameId, minCannonLevel;
};

const Kind& kindOf(Topic topic) {
  static constexpr Kind kinds[] = {
      {"activeTopicBaseInfo", "topicActiveVersion", "topicActiveGroup", "activetopic", 997, 800},
      {"smallBaseInfo", "activeVersion", "activeGroupId", "actsmalltopic", 1100, 1000},
      {"elfCenturyInfo", "activeVersion", "", "elftopic", 1200, 800}};
  return kinds[int(topic)];
}

const Value& recordOf(Topic topic) { return data().player.getPlayer()[kindOf(topic).recordField]; }

Value packageInfo(int gameId, const std::string& folder, const std::string& versionText) {
  const Version version = Version::parse(versionText);
  return {{"gameId", gameId},       {"gameName", folder},    {"gameType", 0},
          {"gameOpen", true},       {"gamePeople", 0},       {"tag", 0},
          {"major", version.major}, {"minor", version.minor}};
}

}  // namespace

void TopicData::update(Topic topic, const Value& fields) {
  Value record = recordOf(topic);
  record.merge(fields);
  data().player.setPlayer({{kindOf(topic).recordField, record}});
  changed(topic);
}

std::string TopicData::getVersion(Topic topic) {
  return recordOf(topic)[kindOf(topic).versionField].toText("0.0");
}

int TopicData::getGroup(Topic topic) {
  if (topic == Topic::Elf) return 1;
  return std::max(1, int(recordOf(topic)[kindOf(topic).groupField].toInt()));
}

int TopicData::getMinCannonLevel(Topic topic) {
  const Kind& kind = kindOf(topic);
  if (topic == Topic::Active) return kind.minCannonLevel;
  return int(recordOf(topic)["minCannonLevel"].toInt(kind.minCannonLevel));
}

int TopicData::getCoinSkin() { return int(recordOf(Topic::Active)["topicCoinSkin"].toInt(1)); }

std::string TopicData::getFolderName(Topic topic) {
  const std::string folder = kindOf(topic).folder;
  const int group = getGroup(topic);
  // The folder of the first main topic has no number.
  if (topic == Topic::Elf || (topic == Topic::Active && group == 1)) return folder;
  return folder + "_" + std::to_string(group);
}

Value TopicData::getFigure(Topic topic) {
  if (getVersion(topic) == "0.0") return {};
  return files().readJson(getFolderName(topic) + "/res/figure.json");
}

Value TopicData::getVersionInfo(Topic topic, const std::string& version) {
  const int gameId = kindOf(topic).gameId + (topic == Topic::Active ? getGroup(topic) : 0);
  return packageInfo(gameId, getFolderName(topic), version.empty() ? getVersion(topic) : version);
}

Value TopicData::getVdqInfo() {
  return packageInfo(997, "vdq", data().player.getPlayer()["smallGameVersion"].toText());
}
