// The jackpot of gold fish: its prizes and its winners. The arguments are {joined, joinedKing,
// rate, plans, winners, own}, where "own" are the player's wins. The game doesn't open it yet.
#include "engine/core/Text.h"
#include "engine/node/Label.h"
#include "engine/ui/CheckBox.h"
#include "module/game/data/PlayerSettings.h"
#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/data/TableFish.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/utils/PopupManager.h"
#include "module/kelpora/script/utils/Prompt.h"
#include "module/public/script/utils/VQTimeUtil.h"
#include "module/sdk/pb/Cmd.h"

namespace {

constexpr PlayerSetting<int> kPageSetting{"jackpotPage_"};  // 1: the winners, 2: the prizes

// A basis point is a hundredth of a percent: 1500 is 15%, 1234 is 12.34%.
std::string percentText(int64_t basisPoints) { return textf("%g%%", double(basisPoints) / 100); }

struct PopupJackpot : ViewBase {
  PopupJackpot() : ViewBase("kelpora/res/popup/Jackpot.csb") {}

  void onCreate() override {
    closeOnMaskTap(SoundCue::Click);
    // Only the initial state comes from the arguments. Later taps on the button change this
    // member, and showJoinState() updates the window from it.
    hasJoined_ = arguments()["joined"].toBool();
    part<CheckBox>("CheckBox_king").setSelected(arguments()["joinedKing"].toBool());
    showJoinState();
    click("Button_join", [this] {
      hasJoined_ = !hasJoined_;
      showJoinState();
    });
    click("Button_record", [this] { showPopup("mylottery", arguments()["own"]); });
    const int64_t playerId = data().player.getPlayerId();
    // Tab 0 holds the prizes and tab 1 the winners, but the setting stores 2 and 1 for them. Each
    // change of tab saves the page for this player, and any stored value other than 2 opens the
    // winners.
    setTabs(
        {"rewardDes", "luckyPlayer"},
        [this, playerId](size_t tab) {
          kPageSetting.set(playerId, tab ? 1 : 2);
          tab ? showWinners() : showPrizes();
        },
        kPageSetting.get(playerId) == 2 ? 0 : 1);
  }

  // The choice about the king is offered only while the player takes part.
  void showJoinState() {
    setText("Button_join", hasJoined_ ? "退出抽奖" : "参加抽奖");
    setShown("CheckBox_king", hasJoined_);
    setShown("Text_king", hasJoined_);
  }

  // Both pages share this table. The header and each row are filled by the same helper, so the
  // texts must come in the same column order in both.
  void showTable(const Value& header, const Value& rows) {
    const auto fillCells = [](const Parts& parts, const char* panel, const Value& texts) {
      parts.fillPanel(
          panel, "Text_word", texts,
          [](Row cell, const Value& text) {
            // The cast is to a reference, so a cell that isn't a Label throws std::bad_cast
            // instead of being skipped.
            dynamic_cast<Label&>(cell.node).setText(text.toText());
          },
          4);
    };
    fillCells(*this, "Panel_head", header);
    fillList("ListView_rows", "Panel_row", rows,
             [fillCells](Row row, const Value& texts) { fillCells(row, "Panel_words", texts); });
  }

  // Both pages use the same controls, so each one sets the description, the empty note and the
  // record button again. Otherwise they would keep the state of the other page.
  void showWinners() {
    setText("Text_des", "");
    setShown("Text_none", false);
    setShown("Button_record", true);
    Value rows = Value::list();
    for (const Value& win : arguments()["winners"]) {
      // A fish that isn't in the table leaves its cell empty, but the win is still listed.
      const FishKind* fish = tables().fish.getRecordById(int(win["fishKind"].toInt()));
      // The seven values follow the order of the titles below. Only the first five characters of
      // the time are kept, and a share of 1234 is shown as 12.34%.
      rows.push(Value::list({win["nick"],
                             VQTimeUtil::formatDayTimeString(win["time"].toInt()).substr(0, 5),
                             fish ? fish->chinesename : "", win["power"], win["level"],
                             percentText(win["winjackpotpercent"].toInt()), win["fishCoin"]}));
    }
    showTable(Value::list({"玩家", "时间", "捕获鱼种", "威力", "炮倍率", "奖池比", "金额"}), rows);
  }

  void showPrizes() {
    const Value& plans = arguments()["plans"];
    setShown("Button_record", false);
    setShown("Text_none", plans.empty());
    // The rate is put in front of the percent sign as it is, so it's a whole percentage and not in
    // basis points like the shares below.
    setText("Text_des", "击杀黄金鱼,赢巨额奖金！每次捕获黄金鱼,自动将掉落鱼币的" +
                            std::to_string(arguments()["rate"].toInt()) +
                            "%投入奖池进行抽奖。黄金鱼分值越高,中奖概率越大！");
    Value rows = Value::list();
    // A row is the level, then one cell for each tier, then the fixed rewards. Together they
    // should fill the four columns in the order of the titles.
    for (const Value& plan : plans) {
      Value row = Value::list({plan["level"]});
      // The guaranteed amount is the same share of the minimum: 1,000,000 at 1500 basis points
      // gives 150,000. Multiplying before the integer division keeps the precision, and a
      // remainder is dropped.
      for (const Value& tier : plan["rewards"])
        row.push(percentText(tier["rewardrate"].toInt()) + "大奖池，保底" +
                 std::to_string(tier["minireward"].toInt() * tier["rewardrate"].toInt() / 10000));
      for (const Value& fixedReward : plan["fixed"]) row.push(fixedReward);
      rows.push(row);
    }
    // Without plans the titles are left out too, and only the empty note remains.
    showTable(plans.empty() ? Value::list() : Value::list({"炮倍率", "一等奖", "二等奖", "三等奖"}),
              rows);
  }

  bool hasJoined_ = false;
};
REGISTER_POPUP("popupJackpot", PopupJackpot);

// An item in the bag, and what can be made of it. The arguments are {id, name, description,
// schemeName}.
const bool isItemPromptAdded = addPrompt("PopupItem", [](const Value& item) {
  return Prompt{item["name"].toText() + "\n" + item["description"].toText(),
                [schemeId = item["schemeName"]] {
                  // An item without a scheme has nothing to be made of it, so no command is sent.
                  if (schemeId) cmd("eca_compose", {{"schemeId", schemeId}});
                },
                true, true};
});

}  // namespace
