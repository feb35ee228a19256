/*
 * Shows a list of received items and keeps the callbacks of those waiting for it to close. init
 * refills the same panel and adds to onClosed_, so one view can serve several openers. The button,
 * a tap on the mask and the timer lead to removeSelf, which closes the view and then runs the
 * callbacks. If the parent has stopped running instead, onExit runs them and asks the hall to show
 * items_ again.
 */
#include "module/hall2/script/views/CurrentAwardView.h"

#include "engine/action/Actions.h"
#include "engine/anim/Skeleton.h"
#include "engine/core/Scheduler.h"
#include "module/game/controller/KeepAlive.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/component/ItemCell.h"
#include "module/hall2/script/data/Data.h"

REGISTER_VIEW(CurrentAwardView);

void CurrentAwardView::onCreate() {
  click("Image_bg/But_ok", Cue::None, [this] { removeSelf(); });
  // A tap that was still meant for the game must not close it unseen.
  performWithDelay([this] { click("Panel_mask", Cue::None, [this] { removeSelf(); }); }, 1);
  // The five seconds count from creation: a list that init puts in later does not restart them.
  performWithDelay([this] { removeSelf(); }, 5);
}

void CurrentAwardView::init(const Value& items, const Object* owner,
                            std::function<void()> onClosed) {
  if (onClosed) onClosed_.push_back({Watch(owner), std::move(onClosed)});
  items_ = items;
  fillPanel("Image_bg/Panel_items", "awardBase", items, [](Row row, const Value& item) {
    showItem(row, item, kFull);
    row.part("Image_icon").setTouchEnabled(false);  // there is no time to read about it
  });
  playEntrance();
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
void CurrentAwardView::removeSelf() {
  // Closing may drop the last other reference, and goOn still needs onClosed_ afterwards.
  const Ref<Node> self(this);
  ViewBase::removeSelf();
  goOn();
}

void CurrentAwardView::onExit() {
  if (getParent()->isRunning()) return;  // it was closed
  goOn();
  scheduler().after(&hall(), 0, [items = items_] {
    if (keepAlive().isLogin()) hall().show_RewardList(items);
  });
  removeFromParent();
}

void CurrentAwardView::goOn() {
  // onClosed_ is emptied before the first call, so a callback runs once at most, even if it leads
  // back here.
  for (const auto& [owner, act] : std::exchange(onClosed_, {}))
    if (owner.alive()) guarded(act);
}
