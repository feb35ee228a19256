// An older guide for new players. The argument is {kind}: 1 only darkens the room, 2 shows a hint
// about exchanges, 3 shows all hints together. Otherwise each tap shows one more hint.
// The game doesn't open it yet.
#include "engine/node/Actions.h"
#include "engine/ui/Control.h"
#include "module/kelpora/script/room/Room.h"
#include "module/kelpora/script/utils/KelporaUserDefault.h"
#include "module/kelpora/script/utils/PopupManager.h"

namespace {

struct Tip {
  const char* text;
  Vec2 position;  // for a player on the left side
  bool isMirroredForRightSeat = false;
};
constexpr Tip kTips[] = {{"点击海面，向鱼群开炮", {640, 540}},
                         {"点击这里，解锁更高的炮倍", {1040, 250}},
                         {"捕获黄金鱼，可参加抽奖", {270, 360}, true},
                         {"点击加减，切换炮倍", {639, 99}},
                         {"打开菜单，查看更多玩法", {1065, 365}, true}};

class GuideLayer : public ViewBase {
 public:
  GuideLayer() : ViewBase("kelpora/res/guides/GuideLayer.csb") {}

 private:
  // ExchangeTip is also saved as the guide's step.
  enum Kind { DarkenOnly = 1, ExchangeTip, AllTips };

  // Kinds 1 and 2 leave tipPanels_ empty, so for them the first tap closes the layer. For the
  // other kinds all five panels are created here, and later taps only change their visibility.
  void onCreate() override {
    const auto kind = arguments()["kind"].toInt();
    click("Panel_mask", [this] { showNextTipOrClose(); });
    if (kind == ExchangeTip) {
      addTip({"奖券可以兑换丰富的奖品", {300, 100}}).setVisible(true);
      Node& hand = part("Image_hand");
      hand.setVisible(true);
      hand.runAction(
          repeatForever(sequence(together(scaleTo(0.3, 1.03f), rotateTo(0.3, -6)),
                                 together(scaleTo(0.3, 1.179f), rotateTo(0.3, 7)), wait(0.3))));
      KelporaUserDefault::newcomerGuideStep.set(ExchangeTip);
    }
    if (kind == DarkenOnly || kind == ExchangeTip) return;
    const Room* room = Room::current();
    // Without a room the positions for the left side are kept. With a room but no own seat, the
    // side of seat 0 decides.
    const int seatNumber = room && room->ownSeat() ? room->ownSeat()->seatNumber : 0;
    const bool isOnRight = room && !room->fieldView.isLeft(seatNumber);
    for (Tip tip : kTips) {
      // Mirrors about the middle of the field: an x of 270 becomes the field's width minus 270.
      // Tips without the flag keep their place for both sides.
      if (isOnRight && tip.isMirroredForRightSeat)
        tip.position.x = FieldView::kFieldSize.width - tip.position.x;
      tipPanels_.push_back(&addTip(tip));
    }
    for (Node* tipPanel : tipPanels_)
      tipPanel->setVisible(kind == AllTips || tipPanel == tipPanels_.front());
    // Counts all panels as shown, so the first tap closes the layer and the guide's step isn't
    // saved.
    if (kind == AllTips) shownTipCount_ = tipPanels_.size();
  }

  // Puts a copy of the template into the parent of the mask. The callers set its visibility.
  Node& addTip(const Tip& tip) {
    Node& panel = part("Panel_mask").getParent()->addChild(part("Panel_tip").clone());
    panel.setAnchorPoint({0.5f, 0.5f});
    panel.setPosition(tip.position);
    Parts(panel).setText("Text_tip", tip.text);
    return panel;
  }

  // When the tips come one by one, taps 1 to 4 show tips 2 to 5, and the fourth also saves the
  // step. The fifth tap closes the layer.
  void showNextTipOrClose() {
    constexpr int kAllTipsSeen = 3;
    if (shownTipCount_ < tipPanels_.size()) {
      tipPanels_[shownTipCount_++]->setVisible(true);
      if (shownTipCount_ == tipPanels_.size())
        KelporaUserDefault::newcomerGuideStep.set(kAllTipsSeen);
      return;
    }
    removeSelf();
    // The last tip tells the player to open the menu, so closing a run of tips clicks the menu
    // button. Nothing is clicked if there were no tips or there is no room.
    if (Room* room = tipPanels_.empty() ? nullptr : Room::current())
      Parts(*room).part<Control>("Button_menu").click();
  }

  std::vector<Node*> tipPanels_;
  // Starts at 1 because onCreate() already shows the first tip.
  size_t shownTipCount_ = 1;
};
REGISTER_POPUP("guidelayer", GuideLayer);

}  // namespace
