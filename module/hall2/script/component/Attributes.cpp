#include "module/hall2/script/component/Attributes.h"

#include "engine/core/Text.h"
#include "engine/file/Files.h"
#include "engine/ui/Progress.h"
#include "module/hall2/script/data/Data.h"
#include "module/public/script/mvc/Parts.h"
#include "module/public/script/utils/MessageBox.h"

namespace {

Value rowOf(const char* config, const char* key, int growId) {
  const std::string name(config);
  const Value table = files().readJson("hall2/res/json/" + name + "_config.json");
  for (const Value& row : table[name + "List"])
    if (row[key].toInt() == growId) return row;
  return {};
}

Value textsOf(const Value& row, const Value& kinds) {
  Value texts = Value::list();
  for (const Value& kind : kinds)
    if (const int value = int(row[kind["field"].toText()].toInt()); value > 0)
      texts.push(textf(kind["text"].toText().c_str(), value));
  return texts;
}

Value shotsOf(const Value& row, const std::string& prop, const Value& kinds) {
  Value shots = Value::list();
  for (Value kind : kinds) {
    kind.set("value", row[prop + kind["field"].toText()]);
    if (kind["value"].toInt() > 0) shots.push(kind);
  }
  return shots;
}

void showShots(const Parts& node, const char* panel, const Value& shots) {
  constexpr float kMost = 150;
  node.fillPanel(
      panel, "Panel_shot", shots,
      [](const Row& row, const Value& shot) {
        row.setText("Text_shot", shot["name"]);
        row.part<LoadingBar>("Bar_shot").setPercent(100 * float(shot["value"].toDouble()) / kMost);
        row.click(SoundCue::Open, [about = shot["about"].toText()] { newTip(about, 3); });
      },
      0);
}

}  // namespace

Attributes attributesOf(int growId) {
  const Value kinds = files().readJson("hall2/res/json/attributes.json");
  if (const Value gun = rowOf("CannonConfig", "id", growId))
    return {gun["level"].toText(), textsOf(gun, kinds["gun"]), shotsOf(gun, "lock", kinds["shots"]),
            shotsOf(gun, "fury", kinds["shots"])};
  Value wing = rowOf("FishWingConfig", "wingId", growId);
  if (!wing) return {};
  const int unlocked = int(wing["wingUnlockId"].toInt());
  const bool isLocked = data().player.hasGrow(unlocked) && data().player.grow(unlocked) == 0;
  if (isLocked) wing.set(wing["lock"].toText(), 0);
  Value texts = textsOf(wing, kinds["wing"]);
  if (isLocked) texts.push("隐藏技能");
  return {wing["level"].toText(), texts, {}, {}, isLocked, int(wing["unlockSpend"].toInt())};
}

void showAttributes(const Parts& node, int growId) {
  const Attributes has = attributesOf(growId);
  node.setText("Text_grade", has.grade.empty() ? "" : upper(has.grade) + "级");
  node.fillList("ListView_texts", "Panel_text", has.texts,
                [](const Row& row, const Value& text) { row.setText("Text_line", text, 400); });
  node.setShown("Panel_props", !has.lock.empty());
  showShots(node, "Panel_lock", has.lock);
  showShots(node, "Panel_fury", has.fury);
}
