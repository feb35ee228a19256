// The news of this version. After an update the player can claim a reward for it once.
#include "engine/ui/Widgets.h"
#include "module/hall2/script/component/Buttons.h"
#include "module/hall2/script/component/ItemCell.h"
#include "module/hall2/script/component/Requests.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/LoginData.h"
#include "module/public/script/mvc/ViewBase.h"
#include "module/public/script/utils/Markup.h"
#include "module/sdk/pb/Cmd.h"

namespace {

// With the argument {award: true} it offers a reward. Otherwise it shows only the news.
class UpdateTipsLayer : public ViewBase {
 public:
  UpdateTipsLayer() : ViewBase("hall2/res/UpdateTipsLayer/UpdateTipsLayer.csb") {}

 protected:
  void onCreate() override {
    // The layout can hold several nodes with this name, and each one gets its own copy of the
    // news.
    for (Node* scrollView : findAll("ScrollView_1"))
      showNews(dynamic_cast<ScrollView&>(*scrollView));
    const bool mayHaveAward = arguments()["award"].toBool();
    setShown("Panel_view", !mayHaveAward);
    setShown("Panel_view2", false);
    if (!mayHaveAward) return;
    // Until the reply arrives both panels are hidden. The timer below looks at Panel_view2 after
    // one second, so it doesn't cover an award that is already shown. A later reply sets both
    // panels again and so replaces the news if there is an award.
    loadFromServer(*this, "version_update_award_info", {},
                   [this](const Value& reply) { showAward(reply); });
    // If the reply takes long, shows the news meanwhile.
    performWithDelay([this] { setShown("Panel_view", !part("Panel_view2").isVisible()); }, 1);
  }

 private:
  // The inner area is never lower than the visible one. With a visible height of 400, a text of
  // 250 gives an inner height of 400 and stays at the top, while a text of 900 gives 900 and can
  // be scrolled.
  static void showNews(ScrollView& scrollView) {
    const auto [width, height] = scrollView.getContentSize();
    auto text = make<RichText>(width);
    addMarkup(*text, data().login.newsText, {.color = Color::parse("d5efff"), .fontSize = 22});
    const float textHeight = std::max(height, text->getContentSize().height);
    scrollView.setMinInnerSize({width, textHeight});
    // The anchor is the upper left corner and y grows upwards, so placing the text at y =
    // textHeight makes it hang from the top edge.
    text->setAnchorPoint({0, 1});
    text->setPosition(0, textHeight);
    scrollView.innerNode().addChild(text);
  }

  void showAward(const Value& reply) {
    enum { NoAward, Claimable };
    // 0 means no award and 1 an award that can be claimed. Any other value is treated as already
    // claimed: the items appear under a mask.
    const int64_t state = reply["awardState"].toInt();
    setShown("Panel_view", state == NoAward);
    setShown("Panel_view2", state != NoAward);
    if (state != NoAward) showItems(reply, state == Claimable);
  }
  // Used for the first reply and again after a successful claim, when isClaimable is false and the
  // same rows and button are redrawn as claimed.
  void showItems(const Value& reply, bool isClaimable) {
    fillPanel("Panel_items", "Panel_item", itemsOf(reply),
              [isClaimable](Row row, const Value& item) {
                showItem(row, item);
                row.setShown("Image_mask", !isClaimable);
              });
    setClaimButton(part<Button>("Button_comfirm"),
                   isClaimable ? AwardState::Claimable : AwardState::Claimed,
                   [this] { claimAward(); });
  }
  void claimAward() {
    // The items are redrawn from the reply to the claim, not from the earlier one. With a result
    // other than 1 the panel isn't redrawn.
    cmd("version_update_award", Value::record(), this, [this](const Value& reply) {
      if (reply["result"] == 1) showItems(reply, false);
    });
  }
};

}  // namespace

REGISTER_VIEW(UpdateTipsLayer);
