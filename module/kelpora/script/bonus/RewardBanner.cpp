#include "module/kelpora/script/bonus/RewardBanner.h"

#include <algorithm>

#include "module/hall2/script/component/ItemCell.h"
#include "module/hall2/script/views/items/CurrentAwardView.h"
#include "module/kelpora/script/catches/Catch.h"
#include "module/kelpora/script/utils/PopupManager.h"

namespace {

class RewardBanner : public ViewBase {
 public:
  RewardBanner() : ViewBase("kelpora/res/plays/RewardBanner.csb") {}
  virtual void addPrizes(const Value& message) = 0;

 protected:
  void onCreate() override {
    closeBy("But_ok");
    addPrizes(arguments());
  }
  void addItems(const Value& newUpperItems, const Value& newLowerItems) {
    stopAllActions();
    for (const Value& item : newUpperItems) upperItems_.push(item);
    for (const Value& item : newLowerItems) lowerItems_.push(item);
    fillRow("Panel_upper", upperItems_);
    fillRow("Panel_lower", lowerItems_);
    playAwardEntrance(part("Image_bg"));
    whenVisibleFor(*this, 5, [this] { removeSelf(); });
  }

 private:
  // Seven items fit next to each other. More are drawn smaller, down to half the size in two lines.
  void fillRow(std::string_view panel, const Value& items) {
    const float sizeFactor = std::clamp(float(items.size()) / 7, 1.f, 2.f);
    part(panel).setContentSize({820 * sizeFactor, 130 * sizeFactor});
    part(panel).setScale(1 / sizeFactor);
    fillPanel(panel, "awardBase", items, showItem, 16);
  }

  Value upperItems_ = Value::list(), lowerItems_ = Value::list();
};

class GodBanner : public RewardBanner {
 public:
  void addPrizes(const Value& message) override {
    setText("Text_title", godTitle(message["godId"].toInt()));
    addItems(godPrizes(message), droppedItems(message["dropGoodsInfo"]));
    // Not immediately: a tap that was meant for the game would close the banner.
    performWithDelay([this] { closeOnMaskTap(); }, 1);
  }
};

class WishBanner : public RewardBanner {
 public:
  void addPrizes(const Value& wish) override {
    addItems(itemsOf(wish["wishGrowId"], wish["wishGrowValue"]), lampPrizes(wish));
  }
};

REGISTER_POPUP("popupYaoChiShenDiGet", GodBanner, PopupKind::OnlyBackKey);
REGISTER_POPUP("popupNvWaSecretSeaGet", WishBanner, PopupKind::OnlyBackKey);

}  // namespace

void showRewardBanner(std::string_view popupKey, const Value& message) {
  if (auto* banner = getPopup<RewardBanner>(popupKey)) return banner->addPrizes(message);
  showPopup(popupKey, message);
}

Value godPrizes(const Value& message) {
  const Value& totalAward = message["godTotalAward"];
  return itemsOf(totalAward["growId"], totalAward["growCnt"]);
}

// Each wish lights one of five lamps. The prizes are: one if all five are lit now, one if the lamp
// wasn't lit before, and one if it was.
Value lampPrizes(const Value& wish) {
  static constexpr std::pair<const char*, const char*> kPrizeFields[] = {
      {"allGrowId", "allGrowVlaue"},
      {"firstGrowId", "firstGrowVlaue"},
      {"repetitionGrowId", "repetitionGrowVlaue"}};
  Value prizes = Value::list();
  for (const Value& lamp : wish["wishAwards"])
    for (const auto& [idField, amountField] : kPrizeFields)
      if (lamp[idField].toInt() > 0)
        prizes.push({{"growId", lamp[idField]}, {"value", lamp[amountField]}});
  return prizes;
}

std::string godTitle(int64_t godId) {
  static constexpr const char* kTitles[] = {"财神赐福", "福神赐福", "海神赐福",
                                            "赌神赐福", "酒神赐福", "火神赐福"};
  return godId >= 1 && godId <= std::ssize(kTitles) ? kTitles[godId - 1] : "众神赐福";
}
