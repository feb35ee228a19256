/*
 * Collects what a cannon or wing can do from the JSON tables and shows it. attributesOf() finds
 * the row by id and turns its columns into texts and ratings, guided by the definitions in
 * attributes.json. showAttributes() then fills the panels of a view with the result.
 */
#include "module/hall2/script/component/Attributes.h"

#include "engine/core/Text.h"
#include "engine/file/Files.h"
#include "engine/ui/Progress.h"
#include "module/hall2/script/data/Data.h"
#include "module/public/script/mvc/Parts.h"
#include "module/public/script/utils/MessageBox.h"

namespace {

// The table name gives both the file and the list in it: "CannonConfig" reads
// "CannonConfig_config.json" and searches "CannonConfigList". The first row with the id wins, and
// an unknown id gives an empty value. The file is read on each call.
Value findWearable(const char* tableName, const char* idColumn, int growId) {
  const std::string name(tableName);
  const Value table = files().readJson("hall2/res/json/" + name + "_config.json");
  for (const Value& row : table[name + "List"])
    if (row[idColumn].toInt() == growId) return row;
  return {};
}

// A level "s" becomes "S级". Without a level the text stays empty, so the suffix never stands
// alone.
std::string gradeOf(const Value& wearable) {
  const std::string level = wearable["level"].toText();
  return level.empty() ? "" : upper(level) + "级";
}

Value effectTextsOf(const Value& wearable, const Value& effects) {
  Value effectTexts = Value::list();
  // Each definition names a column and a text with a place for one whole number. Columns that are
  // missing, zero or negative give no line.
  for (const Value& effect : effects)
    if (const int value = int(wearable[effect["field"].toText()].toInt()); value > 0)
      effectTexts.push(textf(effect["text"].toText().c_str(), value));
  return effectTexts;
}

Value shotRatingsOf(const Value& wearable, const std::string& propName, const Value& ratingKinds) {
  Value ratings = Value::list();
  for (Value rating : ratingKinds) {
    // The column name is put together from the prop and the field, so one list of definitions
    // serves both "lock" and "fury".
    rating.set("value", wearable[propName + rating["field"].toText()]);
    if (rating["value"].toInt() > 0) ratings.push(rating);
  }
  return ratings;
}

void showShotRatings(const Parts& parts, const char* panelName, const Value& ratings) {
  constexpr float kMaxRating = 150;
  parts.fillPanel(
      panelName, "Panel_shot", ratings,
      [](const Row& row, const Value& rating) {
        row.setText("Text_shot", rating["name"]);
        // A rating of 75 fills half of the bar, and 150 fills it.
        row.part<LoadingBar>("Bar_shot")
            .setPercent(100 * float(rating["value"].toDouble()) / kMaxRating);
        // The text is copied into the click function, which runs long after this row has been
        // filled.
        row.click(SoundCue::Open,
                  [description = rating["about"].toText()] { newTip(description, 3); });
      },
      0);
}

}  // namespace

Attributes attributesOf(int growId) {
  const Value definitions = files().readJson("hall2/res/json/attributes.json");
  // Cannons are searched first, so the wing table is read only if no cannon has this id.
  if (const Value cannon = findWearable("CannonConfig", "id", growId))
    return {gradeOf(cannon), effectTextsOf(cannon, definitions["gun"]),
            shotRatingsOf(cannon, "lock", definitions["shots"]),
            shotRatingsOf(cannon, "fury", definitions["shots"])};
  Value wing = findWearable("FishWingConfig", "wingId", growId);
  if (!wing) return {};
  const int unlockItemId = int(wing["wingUnlockId"].toInt());
  // Locked means that the player's data knows the unlocking item but has none of it. An item that
  // the data doesn't know leaves the wing unlocked.
  const bool isLocked =
      data().player.hasGrow(unlockItemId) && data().player.count(unlockItemId) == 0;
  // "lock" is the name of the field that has the locked skill.
  if (isLocked) wing.set(wing["lock"].toText(), 0);
  Value effectTexts = effectTextsOf(wing, definitions["wing"]);
  if (isLocked) effectTexts.push("隐藏技能");
  // Wings have no shot ratings, so both lists stay empty.
  return {gradeOf(wing), effectTexts, {}, {}, isLocked, int(wing["unlockSpend"].toInt())};
}

void showAttributes(const Parts& parts, int growId) {
  const Attributes attributes = attributesOf(growId);
  parts.setText("Text_grade", attributes.grade);
  parts.fillList("ListView_texts", "Panel_text", attributes.effectTexts,
                 [](const Row& row, const Value& text) { row.setText("Text_line", text, 400); });
  // Wings and unknown ids have no ratings for "lock", which hides the panel.
  parts.setShown("Panel_props", !attributes.lockPropRatings.empty());
  showShotRatings(parts, "Panel_lock", attributes.lockPropRatings);
  showShotRatings(parts, "Panel_fury", attributes.furyPropRatings);
}
