#include "module/hall2/script/views/items/CurrentAwardView.h"

#include "engine/action/Actions.h"
#include "engine/anim/Skeleton.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/component/HeldPrizes.h"
#include "module/hall2/script/component/ItemCell.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/GoodsGroup.h"
#include "module/hall2/script/managers/LoginManager.h"

REGISTER_VIEW(CurrentAwardView);

void CurrentAwardView::onCreate() {
  click("Image_bg/But_ok", SoundCue::None, [this] { close(); });
  click("Panel_mask", SoundCue::None, [this] {
    if (isSeen_) close();
  });
  setKeyEnable([this] { close(); });
  pressOnEnter("Image_bg/But_ok");
}

void CurrentAwardView::init(const Value& items, Callbacks waiting) {
  waiting_.push_back(std::move(waiting));
  for (const Value& item : items) items_.push(item);
  makeRoom();
  fillPanel("Image_bg/Panel_items", "awardBase", items_, fill);
  playAwardEntrance(part("Image_bg"));

  // A tap that was meant for the game must not close the list before the player has seen it.
  stopAllActions();
  isSeen_ = false;
  performWithDelay([this] { isSeen_ = true; }, 1);
  whenVisibleFor(*this, 5, [this] { close(); });
}

// Two rows of five. More items are scaled down.
void CurrentAwardView::makeRoom() {
  Node& room = part("Image_bg/Panel_items");
  if (room_.empty()) room_ = room.getContentSize();
  size_t lines = 2;
  while (lines * (lines * 5 / 2) < items_.size()) ++lines;
  const float more = float(lines) / 2;
  room.setContentSize({room_.width * more, room_.height * more});
  room.setScale(1 / more);
}

void CurrentAwardView::fill(const Row& row, const Value& item) {
  // A player can have these only once.
  constexpr int kUniqueGroups[] = {GoodsGroup::CardScenes, GoodsGroup::CardRoles};
  const int id = int(item["growId"].toInt());
  showItem(row, item, kFull);
  for (const int group : kUniqueGroups)
    if (data().csv.checkItemInThisShop(group, id)) row.setText("Text_count", "");
  row.part("Image_icon").setTouchEnabled(false);  // the list closes too soon to read about an item
}

void whenVisibleFor(Node& prizes, double seconds, std::function<void()> then) {
  prizes.scheduleUpdate([=, left = seconds](double passed) mutable {
    const bool isCovered = loginManager().state() == LoginManager::State::Relogining;
    if (!isCovered && (left -= passed) <= 0) then();
  });
}

void playAwardEntrance(Node& panel) {
  panel.setScale(0);
  panel.runAction(ease(Ease::BackOut, scaleTo(0.2, 1)));
  if (Node* before = panel.findChild("burst")) before->removeFromParent();
  auto& burst = panel.addChild(make<Skeleton>("Items/getAwardAction/gongxihuodexindc"), 1, "burst");
  burst.setPosition(panel.getContentSize().width / 2, panel.getContentSize().height / 2);
  burst.play("gxhdBZ", Skeleton::Play::Once);
  burst.performWithDelay([&burst] { burst.play("gxhdBT", Skeleton::Play::Once, 1); }, 0.2);
  playCue(SoundCue::Reward);
}

// The callers' functions may open the next list, so this one is removed first.
void CurrentAwardView::close() {
  const Ref<Node> self(this);
  ViewBase::removeSelf();
  goOn(false);
}

void CurrentAwardView::removeSelf() {
  const Ref<Node> self(this);
  ViewBase::removeSelf();
  goOn(true);
}

void CurrentAwardView::onExit() {
  if (getParent()->isRunning()) return;  // it was closed, and the scene is still open
  goOn(true);
  runWhenLoggedIn([items = items_] { hall().show_RewardList(items); });
  removeFromParent();
}

void CurrentAwardView::goOn(bool isTakenAway) {
  for (const auto& [owner, onClosed, next] : std::exchange(waiting_, {})) {
    if (owner.alive() && onClosed) guarded(onClosed);
    if (owner.alive() && next && !isTakenAway) guarded(next);
  }
}
