// The relief fund: gold for players who have little left, a few times a day. VIP players get more.
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/kit.h"
#include "module/hall2/script/data/CsvData.h"

namespace {

// Compares the player's gold and remaining claims with the rules of the VIP level, and sets the
// texts and the claim button from that. A claim needs no handling of its own here, since changes
// in the player store bring the window up to date.
class ReliefView : public ViewBase {
 public:
  ReliefView() : ViewBase("hall2/res/welfare/ReliefView.csb") {}

 protected:
  void onCreate() override {
    closeOnMaskTap();
    // The growId is ignored because gold, the claim count and the VIP level all matter here.
    observe(data().player.changed, [this](int) { refresh(); });
    refresh();
  }

 private:
  void refresh() {
    const auto& player = data().player;
    const int vipLevel = player.getMemberInfo().level;
    const Value& reliefRules = data().csv.getMember(vipLevel);
    const int64_t claimsLeft = player.count(Grow::RELIEF_CNT);
    // The limit itself is too much: with a limit of 3000, a player with 2999 qualifies and one
    // with 3000 does not.
    const bool hasLittleGold = player.count(Grow::GOLD) < reliefRules["gold"].toInt();
    setShown("Image_vipGrade", vipLevel > 0);
    setPicture("Image_vipGrade", get_vip_img(vipLevel));
    setText("reliefMoney_Num", "X" + reliefRules["goldnumber"].toText());
    setText("Text_GetCountsay", "剩余" + std::to_string(claimsLeft) + "次，金币小于" +
                                    reliefRules["gold"].toText() + "可领取，会员领取更多");
    // The count is tested first, so a player with no claims left sees that even with little gold.
    setClaimButton(part<Button>("Button_GetRelief"),
                   claimsLeft == 0 ? AwardState::Claimed
                   : hasLittleGold ? AwardState::Claimable
                                   : AwardState::NotReached,
                   [this] { claim(*this, "get_relief_fund"); }, {"领取", "领取", "今日已领完"});
  }
};

}  // namespace

REGISTER_VIEW(ReliefView);
