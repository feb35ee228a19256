// The shop: a tab for each kind of goods that the current game sells. The pages are separate views,
// which tabs.json lists.
#include "module/game/controller/MainController.h"
#include "module/hall2/script/component/Bars.h"
#include "module/hall2/script/data/ShopData.h"
#include "module/hall2/script/kit.h"

namespace {

constexpr int kGold = 1, kDiamonds = 2, kPacks = 7;  // types of tabs

class ShopView : public ViewBase {
 public:
  ShopView() : ViewBase("hall2/res/shop/LayerShop.csb") {}

 protected:
  void onCreate() override {
    fillTopBar(*this);
    for (const char* node : {"iv_money_bg", "btn_add_money"})
      click(node, SoundCue::Open, [this] { choose(kGold); });
    for (const char* node : {"iv_diamond_bg", "btn_add_diamond"})
      click(node, SoundCue::Open, [this] { choose(kDiamonds); });
    data().shop.updataActive();
    choose(arguments()["goodsType"].toInt());
    observe(data().player.changed, [this](int id) {
      if (id == 0 && chosen_ == kPacks && !ShopData::isCheckPaySale()) choose(0);
    });
  }

 private:
  // If there is no such tab, the first one is opened.
  void choose(int64_t type) {
    Value tabs = Value::list(), chosen;
    for (const Value& tab : ShopData::getShopListByGameId(mainController().curGameId)) {
      if (tab["type"] == kPacks && !ShopData::isCheckPaySale()) continue;
      if (tab["type"] == type) chosen = tab;
      tabs.push(tab);
    }
    if (!chosen) chosen = tabs[0];
    chosen_ = chosen["type"].toInt();
    fillList("ListView_tabs", "Panel_tab", tabs, [this](Row row, const Value& tab) {
      row.setText("Button_tab", tab["name"]);
      row.setEnabled("Button_tab", tab["type"] != chosen_);
      row.click("Button_tab", [this, type = tab["type"].toInt()] { choose(type); });
    });

    Node& place = part("Panel_page");
    place.removeAllChildren();
    Value shows = chosen["shows"];
    shows.set("itemId", arguments()["itemId"]);
    ViewBase& page = getApp().addView(chosen["page"].toText(), shows, &place);
    const float left = place.getContentSize().width - page.child("root").getContentSize().width;
    page.setPositionX(page.getPositionX() + left / 2);
  }

  int64_t chosen_ = 0;
};

}  // namespace

REGISTER_VIEW(ShopView);
