#include "module/hall2/script/component/Attributes.h"

#include "engine/core/Text.h"
#include "engine/file/Files.h"
#include "engine/ui/Progress.h"
#include "module/hall2/script/data/Data.h"
#include "module/public/script/mvc/Parts.h"
#include "module/public/script/utils/MessageBox.h"

namespace {

Value rowOf(const char* tableName, const char* idColumn, int growId) {
  const std::string name(tableName);
  const Value table = files().readJson("hall2/res/json/" + name + "_config.json");
  for (const Value& row : table[name + "List"])
    if (row[idColumn].toInt() == growId) return row;
  return {};
}

Value textsOf(const Value& row, const Value& effects) {
  Value texts = Value::list();
  for (const Value& effect : effects)
    if (const int value = int(row[effect["field"].toText()].toInt()); value > 0)
      texts.push(textf(effect["text"].toText().c_str(), value));
  return texts;
}

Value shotsOf(const Value& row, const std::string& prop, const Value& shotKinds) {
  Value shots = Value::list();
  for (Value shot : shotKinds) {
    shot.set("value", row[prop + shot["field"].toText()]);
    if (shot["value"].toInt() > 0) shots.push(shot);
  }
  return shots;
}

void showShots(const Parts& node, const char* panel, const Value& shots) {
  constexpr float kMaxShotValue = 150;
  node.fillPanel(
      panel, "Panel_shot", shots,
      [](const Row& row, const Value& shot) {
        row.setText("Text_shot", shot["name"]);
        row.part<LoadingBar>("Bar_shot")
            .setPercent(100 * float(shot["value"].toDouble()) / kMaxShotValue);
        row.click(SoundCue::Open, [about = shot["about"].toText()] { newTip(about, 3); });
      },
      0);
}

}  // namespace

Attributes attributesOf(int growId) {
  const Value effects = files().readJson("hall2/res/json/attributes.json");
  if (const Value gun = rowOf("CannonConfig", "id", growId))
    return {gun["level"].toText(), textsOf(gun, effects["gun"]),
            shotsOf(gun, "lock", effects["shots"]), shotsOf(gun, "fury", effects["shots"])};
  Value wing = rowOf("FishWingConfig", "wingId", growId);
  if (!wing) return {};
  const int unlockId = int(wing["wingUnlockId"].toInt());
  const bool isLocked = data().player.hasGrow(unlockId) && data().player.grow(unlockId) == 0;
  if (isLocked) wing.set(wing["lock"].toText(), 0);
  Value texts = textsOf(wing, effects["wing"]);
  if (isLocked) texts.push("隐藏技能");
  return {wing["level"].toText(), texts, {}, {}, isLocked, int(wing["unlockSpend"].toInt())};
}

void showAttributes(const Parts& node, int growId) {
  const Attributes attributes = attributesOf(growId);
  node.setText("Text_grade", attributes.grade.empty() ? "" : upper(attributes.grade) + "级");
  node.fillList("ListView_texts", "Panel_text", attributes.texts,
                [](const Row& row, const Value& text) { row.setText("Text_line", text, 400); });
  node.setShown("Panel_props", !attributes.lock.empty());
  showShots(node, "Panel_lock", attributes.lock);
  showShots(node, "Panel_fury", attributes.fury);
}
