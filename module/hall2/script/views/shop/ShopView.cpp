// The shop: a tab for each kind of goods that the current game sells. The pages are separate views,
// which tabs.json lists.
#include "module/game/controller/MainController.h"
#include "module/hall2/script/component/Bars.h"
#include "module/hall2/script/component/kit.h"
#include "module/hall2/script/data/ShopData.h"
#include "module/hall2/script/managers/LoginManager.h"

namespace {

// Every way to change the page goes through chooseTab: the opening argument, the gold and diamond
// buttons of the top bar, a tap on a tab, and a change of the player record. It filters the
// current game's tabs, picks one, redraws the tab list and puts that tab's page into Panel_page.
// chosenTabType_ keeps the type of the open tab, so that the list can disable its button and the
// observer knows whether the packs page is open.
constexpr int kGoldTab = 1, kDiamondsTab = 2, kPacksTab = 7;  // types of tabs

class ShopView : public ViewBase {
 public:
  ShopView() : ViewBase("hall2/res/shop/LayerShop.csb") {}

 protected:
  void onCreate() override {
    fillTopBar(*this);
    for (const char* nodeName : {"iv_money_bg", "btn_add_money"})
      click(nodeName, SoundCue::Open, [this] { chooseTab(kGoldTab); });
    for (const char* nodeName : {"iv_diamond_bg", "btn_add_diamond"})
      click(nodeName, SoundCue::Open, [this] { chooseTab(kDiamondsTab); });
    data().shop.updataActive();
    observe(loginManager().loggedInOrReconnected, [](const Value&) { data().shop.updataActive(); });
    chooseTab(arguments()["goodsType"].toInt());
    // The packs tab can stop being available while it is open. Choosing again then leaves it out
    // of the list and replaces its page.
    observe(data().player.changed, [this](int growId) {
      if (growId == PlayerStore::kPlayerRecord && chosenTabType_ == kPacksTab &&
          !ShopData::isCheckPaySale())
        chooseTab(0);
    });
  }

 private:
  // If there is no such tab, the first one is opened.
  void chooseTab(int64_t tabType) {
    Value tabs = Value::list(), chosenTab;
    for (const Value& tab : ShopData::getShopListByGameId(mainController().curGameId)) {
      if (tab["type"] == kPacksTab && !ShopData::isCheckPaySale()) continue;
      if (tab["type"] == tabType) chosenTab = tab;
      tabs.push(tab);
    }
    if (!chosenTab) chosenTab = tabs[0];
    // Taken from the tab that was found, since tabType may have matched none. It must be set
    // before fillList, whose rows compare their own type with it.
    chosenTabType_ = chosenTab["type"].toInt();
    fillList("ListView_tabs", "Panel_tab", tabs, [this](Row row, const Value& tab) {
      row.setText("Button_tab", tab["name"]);
      row.setEnabled("Button_tab", tab["type"] != chosenTabType_);
      row.click("Button_tab", [this, type = tab["type"].toInt()] { chooseTab(type); });
    });

    Node& pagePanel = part("Panel_page");
    // Without this the new page would lie on top of the previous one.
    pagePanel.removeAllChildren();
    Value pageArguments = chosenTab["shows"];
    pageArguments.set("itemId", arguments()["itemId"]);
    ViewBase& page = getApp().addView(chosenTab["page"].toText(), pageArguments, &pagePanel);
    // Half of the free width centres the page: a panel of 1000 and a root of 800 leave 200, so the
    // page moves right by 100. A page wider than the panel moves left.
    const float freeWidth =
        pagePanel.getContentSize().width - page.child("root").getContentSize().width;
    page.setPositionX(page.getPositionX() + freeWidth / 2);
  }

  int64_t chosenTabType_ = 0;
};

}  // namespace

REGISTER_VIEW(ShopView);
