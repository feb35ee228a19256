#include "module/hall2/script/views/CurrentAwardView.h"

#include "engine/action/Actions.h"
#include "engine/anim/Skeleton.h"
#include "engine/ui/Button.h"
#include "module/hall2/script/views/ItemCell.h"

REGISTER_VIEW(CurrentAwardView);

void CurrentAwardView::onCreate() {
  RefreshSize();
  click("Image_bg/But_ok", Cue::None, [this] { close(); });
  // A tap that was still meant for the game must not close it unseen.
  performWithDelay([this] { click("Panel_mask", Cue::None, [this] { close(); }); }, 1);
  performWithDelay([this] { close(); }, 5);
}

void CurrentAwardView::init(const Value& items, std::function<void()> onClosed) {
  if (onClosed) onClosed_.push_back(std::move(onClosed));
  part("Image_bg/Panel_items").removeAllChildren();
  constexpr size_t kRow = 5;
  if (items.size() <= kRow) {
    addRow(items, 0, items.size(), 165);
  } else {
    addRow(items, 0, kRow, 222.5f);
    addRow(items, kRow, items.size(), 102.5f);
  }
  playEntrance();
}

void CurrentAwardView::addRow(const Value& items, size_t from, size_t to, float y) {
  const Node& cell = part("Image_bg/awardBase");
  Node& panel = part("Image_bg/Panel_items");
  const float pitch = cell.getContentSize().width + 20;
  float x = (panel.getContentSize().width - pitch * float(to - from - 1)) / 2;
  for (size_t i = from; i < to; ++i, x += pitch) {
    Node& item = panel.addChild(cell.clone());
    item.setVisible(true);
    item.setPosition(x, y);
    fillItem(item, items[i]);
  }
}

void CurrentAwardView::playEntrance() {
  Node& panel = part("Image_bg");
  panel.setScale(0);
  panel.runAction(ease(Ease::BackOut, scaleTo(0.2, 1)));
  if (Node* before = panel.findChild("burst")) before->removeFromParent();
  auto& burst = panel.addChild(make<Skeleton>("Items/getAwardAction/gongxihuodexindc"), 1, "burst");
  burst.setPosition(panel.getContentSize().width / 2, panel.getContentSize().height / 2);
  burst.play("gxhdBZ", Skeleton::Play::Once);
  burst.performWithDelay([&burst] { burst.play("gxhdBT", Skeleton::Play::Once, 1); }, 0.2);
  playCue(Cue::Reward);
}

// Whoever goes on may open the next list, which must not meet this one.
void CurrentAwardView::close() {
  const auto waiting = std::move(onClosed_);
  removeSelf();
  for (const auto& goOn : waiting) guarded(goOn);
}
