// The shops of the special zones, which sell packs for money. Each shop is a row below. Most packs
// increase the score for a limited time, and can be bought again afterwards.
#include "module/hall2/script/component/kit.h"
#include "module/hall2/script/data/ShopData.h"
#include "module/kelpora/script/utils/PopupManager.h"
#include "module/public/script/component/Waiting.h"

namespace {

struct ScoreShop {
  const char *popupKey, *title;
  int shopTypeId;                    // the server's number for it
  const char* packsField;            // of the reply, with the packs
  std::vector<int> bonusEndItemIds;  // their counts are the times when a bonus ends; not shown
};

class ScoreShopView : public ViewBase {
 public:
  explicit ScoreShopView(const ScoreShop& shop)
      : ViewBase("kelpora/res/zones/ScoreShop.csb"), shop_(shop) {}

 private:
  void onCreate() override {
    setText("Text_title", shop_.title);
    observe(data().shop.goodsPaid, [this](const Value&, int) { reload(); });
    // The bonus arrives after the payment.
    observe(data().player.changed, [this](int growId) {
      if (std::ranges::count(shop_.bonusEndItemIds, growId)) reload();
    });
    reload();
    const Vec2 middle = boxOf(part("Panel_gifts")).center();
    spinner_ = &showLoading(part("Panel_gifts"), middle, [this] { reload(); });
  }

  void reload() {
    loadFromServer(*this, "fish_score_rank_shop_info", {{"scoreRankTypeId", shop_.shopTypeId}},
                   [this](const Value& reply) {
                     setShown("Text_none", spinner_ && reply[shop_.packsField].empty());
                     if (spinner_) spinner_->removeFromParent();
                     if (reply.has(shop_.packsField)) showPacks(reply[shop_.packsField]);
                   });
  }

  void showPacks(const Value& packs) {
    constexpr size_t kMaxPacks = 2;
    fillPanel("Panel_gifts", "Panel_gift", firstFew(packs, kMaxPacks),
              [this](Row row, const Value& pack) { showPack(row, pack); });
  }

  // A pack with a bonus can be bought if no bonus is active, the others a limited number of times.
  void showPack(const Row& row, const Value& pack) const {
    constexpr int64_t kNoLimit = -1;
    const bool hasBonus = !shop_.bonusEndItemIds.empty();
    const int64_t maxPurchases = pack["limitCount"].toInt(),
                  purchasesLeft =
                      std::max<int64_t>(maxPurchases - pack["alreadyBuyCount"].toInt(), 0);
    const bool canBeBought =
        hasBonus ? pack["canBuy"].toBool() : maxPurchases == kNoLimit || purchasesLeft > 0;
    Value goods = pack, itemIds = Value::list(), amounts = Value::list();
    for (const Value& item : itemsOf(pack))
      if (!std::ranges::count(shop_.bonusEndItemIds, item["growId"].toInt())) {
        itemIds.push(item["growId"]);
        amounts.push(item["value"]);
      }
    goods.set("growId", itemIds);
    goods.set("growValue", amounts);
    goods.set("alreadyBuy", !canBeBought);
    if (hasBonus) goods.set("limitCount", 0);  // so that only "canBuy" counts
    const std::string priceText = yuanText(pack["currentPrice"].toInt(), "元购买");
    showGoods(row, goods, {"元购买", hasBonus ? "已存在加成" : priceText.c_str()});
    if (!hasBonus && maxPurchases != kNoLimit)
      row.setText("Text_limit", "剩余" + std::to_string(purchasesLeft) + "次");
  }

  const ScoreShop shop_;
  Weak<Node> spinner_;
};

bool addShops(std::initializer_list<ScoreShop> shops) {
  for (const ScoreShop& shop : shops)
    addPopup(shop.popupKey, [shop] { return Ref<ViewBase>(make<ScoreShopView>(shop)); });
  return true;
}

const bool areShopsAdded = addShops({
    {"popupPirateTreasuryGift", "船长礼包", 1, "dragonBallGiftbagShop", {}},
    {"popupDragonIntegralGift", "神龙礼包", 2, "shopInfos", {1001500, 1001501}},
    {"popupMonkeyKingGift", "大圣礼包", 3, "monkeyShopInfos", {1001508, 1001509}},
    {"popupPointRaceGift", "竞技礼包", 4, "matchShopInfos", {1001589, 1001594}},
    {"popupSeaMonsterCaveGift", "海妖礼包", 5, "demonShopInfos", {1001514, 1001515}},
    {"popupGoldMedalGift", "金牌礼包", 7, "eliminateShopInfos", {1001530, 1001580, 1001583}},
    {"popupYaoChiShenDiGift", "神将礼包", 8, "godShopInfos", {1001524, 1001525}},
    {"popupNvWaSecretSeaGift", "女娲礼包", 9, "nuwaShopInfos", {}},
    {"popupconchgift", "海螺礼包", 10, "poseidonShopInfos", {1001502, 1001503}},
});

}  // namespace
