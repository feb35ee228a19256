/*
 * Shows prizes in one window and collects further ones while it is open, together with the
 * functions of their callers. Each way out ends in runCallbacks(): close() also lets the callers
 * open what comes next, while removeSelf() and a change of scene count as interruptions and skip
 * that. The stored functions are taken out before they run, so each is called at most once even if
 * two of these ways follow each other.
 */
#include "module/hall2/script/views/items/CurrentAwardView.h"

#include "engine/layout/Skeleton.h"
#include "engine/node/Actions.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/component/ItemCell.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/GoodsGroup.h"
#include "module/hall2/script/managers/LoginManager.h"

REGISTER_VIEW(CurrentAwardView);

void CurrentAwardView::onCreate() {
  click("Image_bg/But_ok", SoundCue::None, [this] { close(); });
  // Only the tap outside has to wait. The button and the key close the window at once.
  click("Panel_mask", SoundCue::None, [this] {
    if (wasVisibleLongEnough_) close();
  });
  setKeyEnable([this] { close(); });
  pressOnEnterKey("Image_bg/But_ok");
}

void CurrentAwardView::addItems(const Value& items, CallerCallbacks newCallbacks) {
  callbacksOfCallers_.push_back(std::move(newCallbacks));
  for (const Value& item : items) items_.push(item);
  fitPanel();
  // Fills the panel with the old and new items together, after fitPanel() has chosen the size for
  // their total number.
  fillPanel("Image_bg/Panel_items", "awardBase", items_, fillCell);
  playAwardEntrance(part("Image_bg"));

  // A tap that was meant for the game must not close the list before the player has seen it.
  stopAllActions();
  // Added items start the second anew, even if the list could already be closed by a tap.
  wasVisibleLongEnough_ = false;
  performWithDelay([this] { wasVisibleLongEnough_ = true; }, 1);
  whenVisibleFor(*this, 5, [this] { close(); });
}

// Two rows of five. More items are scaled down.
void CurrentAwardView::fitPanel() {
  Node& panel = part("Image_bg/Panel_items");
  // Kept from the first call only, because the size is overwritten below and would otherwise grow
  // with each added list.
  if (panelSize_.empty()) panelSize_ = panel.getContentSize();
  // A panel with n rows holds n * (n * 5 / 2) items, rounded down within the brackets: 2 * 5 = 10,
  // 3 * 7 = 21, 4 * 10 = 40. Twelve items need 3 rows, so the panel becomes 1.5 times as large and
  // is scaled by 2/3, which covers the same area on the screen.
  size_t rowCount = 2;
  while (rowCount * (rowCount * 5 / 2) < items_.size()) ++rowCount;
  const float sizeFactor = float(rowCount) / 2;
  panel.setContentSize({panelSize_.width * sizeFactor, panelSize_.height * sizeFactor});
  panel.setScale(1 / sizeFactor);
}

void CurrentAwardView::fillCell(const Row& row, const Value& item) {
  // A player can have these only once.
  constexpr int kUniqueGroups[] = {GoodsGroup::CardGameScenes, GoodsGroup::CardGameRoles};
  const int itemId = int(item["growId"].toInt());
  showItem(row, item, kFullAmountStyle);
  // Must follow showItem(), whose count this clears.
  for (const int group : kUniqueGroups)
    if (data().csv.checkItemInThisShop(group, itemId)) row.setText("Text_count", "");
  row.part("Image_icon").setTouchEnabled(false);  // the list closes too soon to read about an item
}

void whenVisibleFor(Node& view, double seconds, std::function<void()> done) {
  view.scheduleUpdate([=, secondsLeft = seconds](double frameSeconds) mutable {
    const bool isCovered = loginManager().state() == LoginManager::State::Relogining;
    // The time is only subtracted while nothing covers the view: after 3 of 5 seconds, a
    // reconnection of any length still leaves 2. At 0 or less, `done` would run in each frame
    // until the view is gone.
    if (!isCovered && (secondsLeft -= frameSeconds) <= 0) done();
  });
}

void playAwardEntrance(Node& panel) {
  panel.setScale(0);
  panel.runAction(ease(Ease::BackOut, scaleTo(0.2, 1)));
  // The panel may still have the burst of an earlier list, since addItems() plays this again on
  // the same panel.
  if (Node* previousBurst = panel.findChild("burst")) previousBurst->removeFromParent();
  auto& burst = panel.addChild(make<Skeleton>("Items/getAwardAction/gongxihuodexindc"), 1, "burst");
  burst.setPosition(panel.getContentSize().width / 2, panel.getContentSize().height / 2);
  burst.play("gxhdBZ", Skeleton::Play::Once);
  // The delay runs on the burst itself, so the reference is still valid when the function is
  // called.
  burst.performWithDelay([&burst] { burst.play("gxhdBT", Skeleton::Play::Once, 1); }, 0.2);
  playCue(SoundCue::Reward);
}

// The callers' functions may open the next list, so this one is removed first.
void CurrentAwardView::close() {
  // Removing the view may drop the last reference to it, and runCallbacks() still needs its
  // members.
  const Ref<Node> self(this);
  ViewBase::removeSelf();
  runCallbacks(false);
}

// For removal from outside. The callers learn that the list is closed, but don't open their next
// window.
void CurrentAwardView::removeSelf() {
  const Ref<Node> self(this);
  ViewBase::removeSelf();
  runCallbacks(true);
}

void CurrentAwardView::onExit() {
  if (getParent()->isRunning()) return;  // it was closed, and the scene is still open
  runCallbacks(true);
  // The function gets its own copy of the items, because this view is gone when the next scene
  // shows them.
  runWhenLoggedIn([items = items_] { hall().show_RewardList(items); });
  removeFromParent();
}

void CurrentAwardView::runCallbacks(bool wasInterrupted) {
  // Empties the member first, because a callback may open a new list or remove this view again.
  for (const auto& [owner, onClosed, openNext] : std::exchange(callbacksOfCallers_, {})) {
    if (owner.isAlive() && onClosed) runAndReportErrors(onClosed);
    // Checks the owner a second time, because onClosed may have destroyed it.
    if (owner.isAlive() && openNext && !wasInterrupted) runAndReportErrors(openNext);
  }
}
