// The daily red packet for newcomers: opens today's, and shows the total in money or points.
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/kit.h"

namespace {

class RedBagView : public ViewBase {
 public:
  RedBagView() : ViewBase("hall2/res/monthcard/LayerSignBagView.csb") {}

 protected:
  void onCreate() override {
    constexpr double kAutoOpenDelay = 2;
    leadTo("Button_duih", "showRedChange");
    leadTo("Button_use", "showMonthCard");
    setShown("Button_use", record()["expiredDay"].toInt() < 9);
    showWinners();
    if (record()["state"].toInt() != 0) return showTotal();
    for (const char* node : {"Button_open", "Panel_mask"}) click(node, [this] { open(); });
    performWithDelay([this] { open(); }, kAutoOpenDelay);
  }

 private:
  static const Value& record() { return data().player.getPlayer()["redPacket"]; }
  bool isMoney() const { return record()["redPacketType"].toInt(1) == 1; }
  std::string moneyText(const Value& hundredths) const {
    return textf("%.2f%s", hundredths.toDouble() / 100, isMoney() ? "元" : "积分");
  }

  void leadTo(const char* button, const char* opener) {
    click(button, [this, opener] { hall().openInstead(*this, opener); });
  }

  void open() {
    if (record()["state"].toInt() != 0) return;
    ask(*this, "red_packet_open", {}, [this](const Value& reply) {
      data().player.setField("redPacket", "state", 1);
      setText("Text_moneynum", moneyText(reply["redMoney"]));
      Value items = Value::list();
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
    closeByMask();
    load(*this, "red_packet_info", {}, [this](const Value& info) {
      const std::string goal = info["showMoney"].toText();
      setText("Text_je", moneyText(info["totalRedMoney"]));
      setText("Text_time", info["expiredDate"]);
      setText("Text_9", isMoney() ? "" : "可使用红包积分兑换弹头");
      setText("Text_shuoming", isMoney() ? "累积" + goal + "元即可在微信中提现"
                                         : "累积" + goal + "积分即可在兑换商城兑换弹头");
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
    const auto& lines = data().csv.getRandRedData(isMoney() ? 1 : 2);
    if (lines.empty()) return;
    const size_t firstIndex = winnerIndex_++;
    setText("Panel_pnd",
            lines[firstIndex % lines.size()] + "\n" + lines[winnerIndex_ % lines.size()]);
    performWithDelay([this] { showWinners(); }, 1);
  }

  size_t winnerIndex_ = 0;
};

}  // namespace

REGISTER_VIEW(RedBagView);
