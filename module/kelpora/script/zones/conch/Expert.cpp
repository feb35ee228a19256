// The rewards for the conches of a day: one for each stage, and a special one for the highest. One
// button claims all that are ready.
#include "module/hall2/script/component/ClaimRows.h"
#include "module/hall2/script/component/kit.h"
#include "module/kelpora/script/utils/PopupManager.h"

namespace {

// Serves both the ordinary stages and the special one, whose fields have other names in the reply;
// so the caller picks the values. Every state except NotReached counts as reached, which keeps a
// claimed stage highlighted beside its claimed mark.
void showStage(const Row& row, const Value& neededConches, const Value& items, const Value& state) {
  constexpr Color kNotReachedColor{168, 216, 238}, kReachedColor{255, 233, 168};
  const bool isReached = state.toInt() != int(AwardState::NotReached);
  if (!items.empty()) showItem(row, items[0]);
  row.setText("Text_leiJiCount", "累积海螺" + neededConches.toText());
  row.part<Label>("Text_leiJiCount").setTextColor(isReached ? kReachedColor : kNotReachedColor);
  row.setShown("Image_reached", isReached);
  row.setShown("Image_getOk", state == int(AwardState::Claimed));
}

class PopupTheConcher : public ViewBase {
 public:
  PopupTheConcher() : ViewBase("kelpora/res/zones/conch/Expert.csb") {}

 private:
  void onCreate() override {
    // Stays disabled until show() has seen a reply, so nothing can be claimed before the states
    // are known.
    setEnabled("But_getAward", false);
    click("But_getAward", SoundCue::Open,
          [this] { claim(*this, "fish_conch_day_award", {}, [this](const Value&) { reload(); }); });
    // Loads the day's info on opening; a claim runs the same path again, so the new states come
    // from the server and aren't patched here.
    reload();
  }

  void reload() {
    loadFromServer(*this, "fish_conch_day_info", {},
                   [this](const Value& dayInfo) { show(dayInfo); });
  }

  void show(const Value& dayInfo) {
    fillPanel(
        "Panel_stages", "Panel_stage", dayInfo["conchDayInfo"],
        [](Row row, const Value& stage) {
          showStage(row, stage["conch"], itemsOf(stage["growIds"], stage["values"]),
                    stage["state"]);
        },
        10);
    setShown("Panel_daRenAward", true);
    // The special panel is a single node outside the filled list, so it is wrapped in a Row for
    // showStage().
    showStage(Row(part("Panel_daRenAward")), dayInfo["conchExpert"],
              itemsOf(dayInfo["expertIds"], dayInfo["expertValues"]), dayInfo["expertState"]);
    setText("Text_progress", "今日海螺：" + dayInfo["todayConch"].toText("0") + "/" +
                                 dayInfo["conchExpert"].toText("0"));
    // One claimable reward is enough, in either place: with all stages claimed and the special
    // reward claimable, the button is enabled.
    const bool canClaim = dayInfo["expertState"] == int(AwardState::Claimable) ||
                          hasClaimableReward(dayInfo["conchDayInfo"]);
    setEnabled("But_getAward", canClaim);
    setShown("Skeleton_ready", canClaim);
  }
};
REGISTER_POPUP("popupconcher", PopupTheConcher);

}  // namespace
