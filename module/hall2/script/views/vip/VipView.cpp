// The advantages of each VIP level, and the gift for reaching it.
#include "engine/ui/RichText.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/Bars.h"
#include "module/hall2/script/component/Offer.h"
#include "module/hall2/script/component/kit.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/SwitchData.h"
#include "module/public/script/utils/Markup.h"

namespace {

// Shows one level at a time. Every turn of the page goes through showLevel(), which sets
// shownLevel_ first, because the gift button and the privileges are then filled from it.
class VipView : public ViewBase {
 public:
  VipView() : ViewBase("hall2/res/vip/LayerVip.csb") {}

 protected:
  void onCreate() override {
    fillTopBar(*this);
    click("Button_recharge", SoundCue::Open, [this] { openShopInstead(*this); });
    click("Button_left", [this] { showLevel(shownLevel_ - 1); });
    click("Button_right", [this] { showLevel(shownLevel_ + 1); });
    // A change of the VIP entry turns the page to the player's current level, even if he was
    // looking at another one. A new player record refreshes the claim button alone and leaves the
    // page as it is.
    observe(data().player.changed, [this](int growId) {
      if (growId == Grow::VIP) showLevel(data().player.getMemberInfo().level);
      if (growId == PlayerStore::kPlayerRecord) showGift();
    });
    // A player at level 0 starts on page 1, as there is no page 0.
    showLevel(std::max(1, data().player.getMemberInfo().level));
  }

 private:
  void showLevel(int level) {
    const int maxLevel = int(data().csv.table("vip").size());
    // The clamp lets the arrow buttons ask for a neighbour without a check: with 10 levels, 0
    // becomes 1 and 11 becomes 10.
    shownLevel_ = std::clamp(level, 1, maxLevel);
    setShown("Button_left", shownLevel_ > 1);
    setShown("Button_right", shownLevel_ < maxLevel);
    setText("Text_level", "会员" + std::to_string(shownLevel_) + "特权");
    fillPanel("Panel_items", "Panel_item",
              parseAwardItems(data().csv.getMember(shownLevel_)["levelAward"].toText()), showItem);
    showGift();
    showPrivileges();
  }

  void showGift() {
    const auto& player = data().player;
    const bool isClaimed = player.isVipAwardClaimed(shownLevel_);
    const bool isNotReached = shownLevel_ > player.getMemberInfo().level;
    setClaimButton(part<Button>("Button_get"),
                   isClaimed      ? AwardState::Claimed
                   : isNotReached ? AwardState::NotReached
                                  : AwardState::Claimable,
                   [this] { claimGift(shownLevel_); }, {"未达到"});
  }

  // The reply contains neither the reward nor the level.
  void claimGift(int level) {
    // The level is captured by value. The player can turn the page before the reply arrives, and
    // shownLevel_ would then mark and show the gift of another level.
    askServer(*this, "vip_award_get", {{"index", level}}, {}, {}, [level](const Value&) {
      data().player.markVipAwardClaimed(level);
      addAndShowItems(parseAwardItems(data().csv.getMember(level)["levelAward"].toText()));
    });
  }

  void showPrivileges() {
    std::vector<Value> privileges;
    for (const Value& privilege : data().csv.table("vip").at(shownLevel_)["des_list"])
      if (data().switches.isOn("sendTorpeno") ||
          privilege["des"].toText().find("弹头赠送") == std::string::npos)
        privileges.push_back(privilege);
    // Stable, so privileges of equal rank keep the order of the table.
    std::ranges::stable_sort(privileges, {},
                             [](const Value& privilege) { return privilege["rank"].toInt(); });
    // Counted after the filter: of three privileges with one hidden, two remain and the picture
    // appears.
    setShown("Image_treasure", privileges.size() <= 2);
    fillList("ListView_rights", "Panel_right", privileges, [](Row row, const Value& privilege) {
      addMarkup(row.part<RichText>("Rich_text"), privilege["des"].toText(), {{26, 198, 254}, 22});
    });
  }

  int shownLevel_ = 1;
};

}  // namespace

REGISTER_VIEW(VipView);
