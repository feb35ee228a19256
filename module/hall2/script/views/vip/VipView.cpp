// The advantages of each VIP level, and the gift for reaching it.
#include "engine/ui/RichText.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/Bars.h"
#include "module/hall2/script/component/Offer.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/SwitchData.h"
#include "module/hall2/script/kit.h"
#include "module/public/script/utils/Markup.h"

namespace {

class VipView : public ViewBase {
 public:
  VipView() : ViewBase("hall2/res/vip/LayerVip.csb") {}

 protected:
  void onCreate() override {
    fillTopBar(*this);
    click("Button_recharge", SoundCue::Open, [this] { leadToShop(*this); });
    click("Button_left", [this] { show(page_ - 1); });
    click("Button_right", [this] { show(page_ + 1); });
    observe(data().player.changed, [this](int id) {
      if (id == Grow::VIP) show(data().player.getMemberInfo().level);
      if (id == 0) showGift();
    });
    show(std::max(1, data().player.getMemberInfo().level));
  }

 private:
  void show(int level) {
    const int highest = int(data().csv.table("vip").size());
    page_ = std::clamp(level, 1, highest);
    setShown("Button_left", page_ > 1);
    setShown("Button_right", page_ < highest);
    setText("Text_level", "会员" + std::to_string(page_) + "特权");
    fillPanel("Panel_items", "Panel_item",
              awardItems(data().csv.getMember(page_)["levelAward"].toText()), showItem);
    showGift();
    showRights();
  }

  void showGift() {
    const auto& player = data().player;
    const bool isTaken = player.isVipAwardTaken(page_);
    const bool isNotReached = page_ > player.getMemberInfo().level;
    claimButton(part<Button>("Button_get"),
                isTaken        ? AwardState::Claimed
                : isNotReached ? AwardState::NotReached
                               : AwardState::Claimable,
                [this] { take(page_); }, {"未达到"});
  }

  // The reply contains neither the reward nor the level.
  void take(int level) {
    ask(*this, "vip_award_get", {{"index", level}}, {}, {}, [level](const Value&) {
      data().player.takeVipAward(level);
      addAndShowItems(awardItems(data().csv.getMember(level)["levelAward"].toText()));
    });
  }

  void showRights() {
    std::vector<Value> rights;
    for (const Value& right : data().csv.table("vip").at(page_)["des_list"])
      if (data().switches.isOn("sendTorpeno") ||
          right["des"].toText().find("弹头赠送") == std::string::npos)
        rights.push_back(right);
    std::ranges::stable_sort(rights, {}, [](const Value& right) { return right["rank"].toInt(); });
    setShown("Image_treasure", rights.size() <= 2);
    fillList("ListView_rights", "Panel_right", rights, [](Row row, const Value& right) {
      addMarkup(row.part<RichText>("Rich_text"), right["des"].toText(), {{26, 198, 254}, 22});
    });
  }

  int page_ = 1;
};

}  // namespace

REGISTER_VIEW(VipView);
