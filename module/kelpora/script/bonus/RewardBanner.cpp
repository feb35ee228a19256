#include "module/kelpora/script/bonus/RewardBanner.h"

#include <algorithm>

#include "module/hall2/script/component/ItemCell.h"
#include "module/hall2/script/views/items/CurrentAwardView.h"
#include "module/kelpora/script/catches/Catch.h"
#include "module/kelpora/script/popup/PopupManager.h"

namespace {

class RewardBanner : public ViewBase {
 public:
  RewardBanner() : ViewBase("kelpora/res/plays/RewardBanner.csb") {}
  virtual void add(const Value& record) = 0;

 protected:
  void onCreate() override {
    closeBy("But_ok");
    add(arguments());
  }
  void show(const Value& upper, const Value& lower) {
    stopAllActions();
    for (const Value& item : upper) upperItems_.push(item);
    for (const Value& item : lower) lowerItems_.push(item);
    fill("Panel_upper", upperItems_);
    fill("Panel_lower", lowerItems_);
    playAwardEntrance(part("Image_bg"));
    whenVisibleFor(*this, 5, [this] { removeSelf(); });
  }

 private:
  // Seven items fit next to each other. More are drawn smaller, down to half the size in two lines.
  void fill(std::string_view row, const Value& items) {
    const float widthFactor = std::clamp(float(items.size()) / 7, 1.f, 2.f);
    part(row).setContentSize({820 * widthFactor, 130 * widthFactor});
    part(row).setScale(1 / widthFactor);
    fillPanel(row, "awardBase", items, showItem, 16);
  }

  Value upperItems_ = Value::list(), lowerItems_ = Value::list();
};

class GodBanner : public RewardBanner {
 public:
  void add(const Value& caught) override {
    setText("Text_title", godTitle(caught["godId"].toInt()));
    show(godPrizes(caught), goodsOf(caught["dropGoodsInfo"]));
    // Not immediately: a tap that was meant for the game would close the banner.
    performWithDelay([this] { closeByMask(); }, 1);
  }
};

class WishBanner : public RewardBanner {
 public:
  void add(const Value& wish) override {
    show(itemsOf(wish["wishGrowId"], wish["wishGrowValue"]), lampPrizes(wish));
  }
};

REGISTER_POPUP("popupYaoChiShenDiGet", GodBanner, PopupKind::OnlyBackKey);
REGISTER_POPUP("popupNvWaSecretSeaGet", WishBanner, PopupKind::OnlyBackKey);

}  // namespace

void showBanner(std::string_view popup, const Value& record) {
  if (auto* banner = getPopup<RewardBanner>(popup)) return banner->add(record);
  showPopup(popup, record);
}

Value godPrizes(const Value& caught) {
  const Value& total = caught["godTotalAward"];
  return itemsOf(total["growId"], total["growCnt"]);
}

// Each wish lights one of five lamps. The prizes are: one if all five are lit now, one if the lamp
// wasn't lit before, and one if it was.
Value lampPrizes(const Value& wish) {
  static constexpr std::pair<const char*, const char*> kPrizes[] = {
      {"allGrowId", "allGrowVlaue"},
      {"firstGrowId", "firstGrowVlaue"},
      {"repetitionGrowId", "repetitionGrowVlaue"}};
  Value prizes = Value::list();
  for (const Value& lamp : wish["wishAwards"])
    for (const auto& [id, count] : kPrizes)
      if (lamp[id].toInt() > 0) prizes.push({{"growId", lamp[id]}, {"value", lamp[count]}});
  return prizes;
}

std::string godTitle(int64_t god) {
  static constexpr const char* kTitles[] = {"财神赐福", "福神赐福", "海神赐福",
                                            "赌神赐福", "酒神赐福", "火神赐福"};
  return god >= 1 && god <= std::ssize(kTitles) ? kTitles[god - 1] : "众神赐福";
}
