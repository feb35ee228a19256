// The daily red packet for newcomers: opens today's, and shows the total in money or points.
#include "module/hall2/script/component/kit.h"
#include "module/hall2/script/data/CsvData.h"

namespace {

// Opens the day's packet on a tap or by itself after a short delay, or goes straight to the totals
// if it is already open. openPacket() fetches the content and marks the stored record, then
// showTotal() swaps the panels and loads the totals and days. The redPacketType in that record
// decides between money and points in all texts. The lines about winners run beside this on their
// own timer.
class RedBagView : public ViewBase {
 public:
  RedBagView() : ViewBase("hall2/res/monthcard/LayerSignBagView.csb") {}

 protected:
  void onCreate() override {
    constexpr double kAutoOpenDelay = 2;
    openOnClick("Button_duih", "showRedChange");
    openOnClick("Button_use", "showMonthCard");
    setShown("Button_use", redPacket()["expiredDay"].toInt() < 9);
    showWinners();
    if (redPacket()["state"].toInt() != 0) return showTotal();
    // Until the packet is open, a tap on the mask opens it too. Closing by a mask tap is set up
    // only in showTotal().
    for (const char* node : {"Button_open", "Panel_mask"}) click(node, [this] { openPacket(); });
    performWithDelay([this] { openPacket(); }, kAutoOpenDelay);
  }

 private:
  static const Value& redPacket() { return data().player.getPlayer()["redPacket"]; }
  // A record without a type counts as money, through the default of 1.
  bool paysMoney() const { return redPacket()["redPacketType"].toInt(1) == 1; }
  // Amounts come in hundredths: 1234 becomes 12.34.
  std::string moneyText(const Value& hundredths) const {
    return textf("%.2f%s", hundredths.toDouble() / 100, paysMoney() ? "元" : "积分");
  }

  void openOnClick(const char* button, const char* windowName) {
    click(button, [this, windowName] { hall().openInstead(*this, windowName); });
  }

  void openPacket() {
    // The delayed call still comes after a tap has opened the packet, and ends here.
    if (redPacket()["state"].toInt() != 0) return;
    askServer(*this, "red_packet_open", {}, [this](const Value& reply) {
      // Marks the stored record, which the check above and the next onCreate() read.
      data().player.setField("redPacket", "state", 1);
      setText("Text_moneynum", moneyText(reply["redMoney"]));
      Value items = Value::list();
      // Drops entries without an id or amount, and renames growValue to value for showItem().
      for (const Value& item : reply["growBeans"])
        if (item["growId"].toInt() && item["growValue"].toInt())
          items.push({{"growId", item["growId"]}, {"value", item["growValue"]}});
      fillPanel("Panel_items", "Panel_item", items, showItem);
      showTotal();
    });
  }

  void showTotal() {
    setShown("Panel_unOpen", false);
    setShown("Panel_Open", true);
    closeOnMaskTap();
    loadFromServer(*this, "red_packet_info", {}, [this](const Value& info) {
      // Goes into the text unchanged, unlike totalRedMoney, which moneyText() divides by 100.
      const std::string goalText = info["showMoney"].toText();
      setText("Text_je", moneyText(info["totalRedMoney"]));
      setText("Text_time", info["expiredDate"]);
      setText("Text_9", paysMoney() ? "" : "可使用红包积分兑换弹头");
      setText("Text_shuoming", paysMoney() ? "累积" + goalText + "元即可在微信中提现"
                                           : "累积" + goalText + "积分即可在兑换商城兑换弹头");
      fillPanel(
          "Panel_days", "Panel_day", info["redPacket"],
          [](Row row, const Value& day) {
            constexpr int kOpenedState = 2, kTodayState = 3;
            row.setText("Text_day", day["day"]);
            row.setShown("Image_got", day["state"] == kOpenedState);
            row.setChosen(day["state"] == kTodayState);
          },
          4);
    });
  }

  void showWinners() {
    const auto& winnerLines = data().csv.getRandRedData(paysMoney() ? 1 : 2);
    if (winnerLines.empty()) return;
    // The index only grows, and the remainder wraps it. With 5 lines, index 4 shows the last and
    // the first, and a second later the first and the second, so each line moves up once. A single
    // line appears twice.
    const size_t firstIndex = winnerIndex_++;
    setText("Panel_pnd", winnerLines[firstIndex % winnerLines.size()] + "\n" +
                             winnerLines[winnerIndex_ % winnerLines.size()]);
    performWithDelay([this] { showWinners(); }, 1);
  }

  size_t winnerIndex_ = 0;
};

}  // namespace

REGISTER_VIEW(RedBagView);
